namespace Rimvale.Rules;

/// <summary>The kind of a letter from one player to another. The numbers are sent and stored.</summary>
public enum EMailMessageType
{
    NONE,

    /// <summary>An invitation to a team. The letter's text is the team's name and its id, separated by ":".</summary>
    TEAMJOIN,
}
