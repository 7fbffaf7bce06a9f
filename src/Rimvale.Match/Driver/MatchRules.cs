namespace Rimvale.Match;

/// <summary>The rules of one match.</summary>
public sealed class MatchRules(RGMasterValues values, GameStartParameters parameters)
{
    /// <summary>Whether the match is displayed and decided with the tug-of-war bar.</summary>
    public bool useTugOfWar { get; } =
        values.IsTugOfWarMode
        && parameters is { isRegularGame: true, forceUseScoreBoard: false, gamePlayTutorial: not { UsesScoreBoard: true } };

    /// <summary>
    /// Whether cards unlock at a score instead of after a cooldown. This is only possible in a tug of war: the required scores refer to the
    /// points on its bar, which shows 50 for each scored point.
    /// </summary>
    public bool skillUnlockForCards => useTugOfWar && values.isSkillUnlockCardsMode;

    /// <summary>Whether the player's cards are played automatically soon after they unlock, if cards unlock at a score.</summary>
    public bool autoplayCards { get; } = values.isAutoPlayCards;

    /// <summary>The number of displayed points for each scored point. Cards also unlock by displayed points.</summary>
    public int displayScoreMultiplier => GetDisplayScale(useTugOfWar);

    public static int GetDisplayScale(bool isTugOfWar) => isTugOfWar ? 50 : 1;
}
