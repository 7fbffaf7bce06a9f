namespace Rimvale.Game;

/// <summary>The challenge or match for which a friend is waiting. It is saved, so that the next run can cancel it.</summary>
sealed class DuelNotes
{
    /// <summary>The friend's user id.</summary>
    public string friend { get; set; } = "";

    /// <summary>The id of the challenge; empty if no friend is waiting.</summary>
    public string challenge { get; set; } = "";
}
