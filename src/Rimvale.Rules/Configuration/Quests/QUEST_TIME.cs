namespace Rimvale.Rules;

/// <summary>The event that a countdown leads to, such as the start or the end of a quest.</summary>
public enum QUEST_TIME { NONE = -1, START_TIME, END_TIME, COOL_DOWN_TIME, GRACE_TIME }
