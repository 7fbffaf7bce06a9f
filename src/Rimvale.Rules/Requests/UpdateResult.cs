namespace Rimvale.Rules;

/// <summary>
/// The result of an update of the player's state. An update that returns more has a record of its own, derived from this one.
/// </summary>
public record UpdateResult
{
    /// <summary>
    /// The result of an update that would have broken a rule, and so has changed nothing. Unless the update expects a refusal, the game
    /// then reloads everything from the server.
    /// </summary>
    public static UpdateResult Refused => new() { validationResult = false };

    public int status { get; } = 200;

    public bool validationResult { get; init; } = true;

    /// <summary>The number of times that the player's state has been updated.</summary>
    public long version { get; set; }
}
