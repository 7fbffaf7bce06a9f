namespace Rimvale.Rules;

/// <summary>The moment that a countdown leads to.</summary>
public enum QUEST_TIME { NONE = -1, START_TIME, END_TIME, COOL_DOWN_TIME, GRACE_TIME }
