namespace Rimvale.Game;

/// <summary>What the game-state server answers to every update, spelt as it spells it. All else is named by the records of the requests.</summary>
public static class ServerGameStateConstants
{
    public const string VALIDATION_RESULT = nameof(UpdateResult.validationResult);
    public const string STATUS = nameof(UpdateResult.status);
}
