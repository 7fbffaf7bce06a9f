namespace Rimvale.Rules;

/// <summary>What a letter from one player to another is. The numbers travel and are stored.</summary>
public enum EMailMessageType
{
    NONE,

    /// <summary>An invitation to a team. It says the team's name and its id, joined by ":".</summary>
    TEAMJOIN,
}
