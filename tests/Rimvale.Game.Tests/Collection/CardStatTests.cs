/*
 * Checks the texts that CardStat.Of derives from a card's upgrade levels, and the countdown of
 * copies after an upgrade. Each stat case builds a card with one property per level, so at most
 * one stat is expected. The value comes from the entry of the given level, counted from 1, and the
 * gain from the difference to the next entry.
 */
namespace Rimvale.Game.Tests;

public sealed class CardStatTests : IDisposable
{
    readonly Host _host = new(HostOptions.Headless);

    public void Dispose() => _host.Dispose();

    /// <summary>
    /// The gain is empty if the next level changes nothing, as from 10 to 10 in 10,10,12. With
    /// 0,0,1 the stat is listed even at level 1, because a later level has a value, but 0,0 lists
    /// nothing.
    /// </summary>
    [Theory]
    [InlineData("duration", STATSICONS.DURATION, "0", "6,8", 1, "6 s", "+2")]
    [InlineData("1stUseCooldown", STATSICONS.LOAD_TIME, "0", "8,6.5", 1, "8 s", "−1.5")]
    [InlineData("effectivenesspercentage", STATSICONS.EFFECTIVENESS, " cards", "1,2", 1, "1 card", "+1")]
    [InlineData("effectivenesspercentage", STATSICONS.EFFECTIVENESS, "%", "10,10,12", 1, "10%", "")]
    [InlineData("CasterCleanShotMod", STATSICONS.SWISH_MODIFIER, "0", "0,0,1", 1, "0 pts", "")]
    [InlineData("CasterCleanShotMod", STATSICONS.SWISH_MODIFIER, "0", "0,0,1", 2, "0 pts", "+1")]
    [InlineData("CasterCleanShotMod", STATSICONS.SWISH_MODIFIER, "0", "0,0,1", 3, "1 pt", "")]
    [InlineData("CasterCleanShotMod", STATSICONS.SWISH_MODIFIER, "0", "0,0", 1, null, null)]
    [InlineData("effectiveness", STATSICONS.NONE, "0", "1,2", 1, null, null)]
    public void Card_stats_show_their_value_and_how_the_next_upgrade_changes_it(
        string key, STATSICONS icon, string info, string levels, int level, string? value, string? gain)
    {
        var card = new CardModel
        {
            cardUpgradeModels = [.. levels.Split(',').Select(number =>
                new CardUpgradeModel { propertyData = [new() { key = key, statsIcons = icon, infoValue = info, value = number }] })],
        };

        var stat = CardStat.Of(card, level, isReady: true, new(), LocalizationManager.Of(_host)).SingleOrDefault();

        Assert.Equal((value, gain), (stat?.Value, stat?.Gain));
        Assert.All(CardStat.Of(card, level, isReady: false, new(), LocalizationManager.Of(_host)), static stat => Assert.Empty(stat.Gain));
    }

    /// <summary>In tug-of-war matches, each scored point is displayed as 50, and cards are unlocked by these points.</summary>
    [Theory]
    [InlineData("CasterCleanShotMod", STATSICONS.SWISH_MODIFIER, "0", "50 pts", "+50")]
    [InlineData("effectivenesspercentage", STATSICONS.EFFECTIVENESS, " points", "50 pts", "+50")]
    [InlineData("effectivenesspercentage", STATSICONS.EFFECTIVENESS, " cards", "1 card", "+1")]
    [InlineData("1stUseCooldown", STATSICONS.LOAD_TIME, "0", "300 pts", "")]
    public void Card_stats_show_points_on_the_same_scale_as_a_match(string key, STATSICONS icon, string info, string value, string gain)
    {
        var card = new CardModel
        {
            unlockPoints = 300,
            cardUpgradeModels = [.. "12".Select(number =>
                new CardUpgradeModel { propertyData = [new() { key = key, statsIcons = icon, infoValue = info, value = $"{number}" }] })],
        };

        // Points 1 and 2 become 50 and a gain of 50, while a number of cards isn't scaled. The
        // load time gives way to unlockPoints, which is on the large scale already and equal at
        // both levels, hence 300 without a gain.
        var stat = CardStat.Of(card, 1, isReady: true, new() { bucketID = 2, isSkillUnlockCardsMode = true }, LocalizationManager.Of(_host))
            .Single();

        Assert.Equal((value, gain), (stat.Value, stat.Gain));
    }

    /// <summary>
    /// The countdown begins with the copies just paid included. From 13 to 3 it takes 11 numbers,
    /// but from 125 to 0 only 64, so a long one skips numbers and still ends on the exact count.
    /// </summary>
    [Theory]
    [InlineData(3, 0, 1)]
    [InlineData(3, 10, 11)]
    [InlineData(0, 125, 64)]
    public void After_an_upgrade_the_number_of_copies_counts_down_to_those_that_are_left(int left, int paid, int numbers)
    {
        var shown = CardInfoPanel.CountDown(left, paid).ToList();
        Assert.Equal((left + paid, left, numbers), (shown[0], shown[^1], shown.Count));
    }
}
