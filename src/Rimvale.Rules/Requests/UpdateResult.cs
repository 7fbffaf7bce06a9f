namespace Rimvale.Rules;

/// <summary>How an update of the player's state ended. One that gives back more has a record of its own, derived from this.</summary>
public record UpdateResult
{
    /// <summary>The update would break a rule, so that nothing was changed. Unless it expects that, the game then begins anew with what the server knows.</summary>
    public static UpdateResult Refused => new() { validationResult = false };

    public int status { get; } = 200;

    public bool validationResult { get; init; } = true;

    /// <summary>How often the player's state was updated.</summary>
    public long version { get; set; }
}
