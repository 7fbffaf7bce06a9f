namespace Rimvale.Game;

/// <summary>
/// The fields that the game-state server sends in every response to an update. The records of the requests define all others.
/// </summary>
public static class ServerGameStateConstants
{
    public const string VALIDATION_RESULT = nameof(UpdateResult.validationResult);
    public const string STATUS = nameof(UpdateResult.status);
}
