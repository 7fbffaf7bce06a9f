namespace Rimvale.Game;

/// <summary>The challenge or match for which a friend waits, saved so that the next run can call it off.</summary>
sealed class DuelNotes
{
    /// <summary>The friend's id at the chat.</summary>
    public string friend { get; set; } = "";

    /// <summary>The id of the challenge; empty if nobody waits.</summary>
    public string challenge { get; set; } = "";
}
