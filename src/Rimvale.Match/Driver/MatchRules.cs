namespace Rimvale.Match;

/// <summary>What one match goes by. Its driver has them.</summary>
public sealed class MatchRules(RGMasterValues values, GameStartParameters order)
{
    /// <summary>The match is shown and decided with the tug-of-war bar.</summary>
    public bool useTugOfWar { get; } =
        values.IsTugOfWarMode
        && order is { isRegularGame: true, forceUseScoreBoard: false, gamePlayTutorial: not { UsesScoreBoard: true } };

    /// <summary>Cards unlock by reaching a score, not after a cooldown. Only a tug of war counts the points that they ask for.</summary>
    public bool skillUnlockForCards => useTugOfWar && values.isSkillUnlockCardsMode;

    /// <summary>Cards play themselves soon after they unlock.</summary>
    public bool autoplayCards { get; } = values.isAutoPlayCards;

    /// <summary>What a scored point counts on the displays and toward unlocking cards.</summary>
    public int displayScoreMultiplier => GetDisplayScale(useTugOfWar);

    public static int GetDisplayScale(bool isTugOfWar) => isTugOfWar ? 50 : 1;
}
