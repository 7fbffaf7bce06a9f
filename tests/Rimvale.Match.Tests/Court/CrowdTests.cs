/*
 * The tests trigger reactions of the crowd on a headless host, let time pass and count the people
 * in a given mood. CountAfter does this for single shots; the end of a match is tested separately
 * because its mood must last.
 */
namespace Rimvale.Match.Tests;

public sealed class CrowdTests : IDisposable
{
    readonly Host _host = new(GameHost.Adapt(HostOptions.Headless));
    readonly Crowd _crowd;

    public CrowdTests() =>
        _crowd = _host.Scenes.Persistent.Root.Add("Backdrop").Add(new Backdrop { Folder = "courts/valley" }).Object.Get<Crowd>();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void A_clean_shot_makes_more_people_cheer_than_another_basket_and_for_longer()
    {
        var lucky = CountAfter(0.4f, Mood.Cheer, ShotKind.Basket);
        Assert.InRange(lucky, 1, 30);
        Assert.Equal(0, CountAfter(1.2f, Mood.Cheer, ShotKind.Basket));
        Assert.True(CountAfter(0.4f, Mood.Cheer, ShotKind.Clean) > lucky);
        Assert.True(CountAfter(1.2f, Mood.Cheer, ShotKind.Clean) > lucky);
    }

    [Fact]
    public void The_closer_a_miss_was_the_more_people_wince()
    {
        var airball = CountAfter(0.4f, Mood.Wince, ShotKind.Airball);
        var close = CountAfter(0.4f, Mood.Wince, ShotKind.RimOut);
        // This range checks two things at once: somebody winces at an airball, but fewer people
        // than at a ball that rims out.
        Assert.InRange(airball, 1, close - 1);
        // A lost streak of five outweighs the distance of the miss.
        Assert.True(CountAfter(0.4f, Mood.Wince, ShotKind.Airball, endedStreak: 5) > close);
        Assert.Equal(0, CountAfter(2, Mood.Wince, ShotKind.RimOut));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void People_keep_cheering_after_a_win_and_stay_worried_after_a_loss(bool hasPlayerWon)
    {
        _host.RunFor(1);
        _crowd.EndMatch(hasPlayerWon);
        // Reactions to single shots are over long before ten seconds, so whoever is still counted
        // reacts to the end of the match.
        _host.RunFor(10);
        Assert.Equal(hasPlayerWon, _crowd.Count(Mood.Cheer) > 10);
        Assert.Equal(!hasPlayerWon, _crowd.Count(Mood.Worry) > 10);
    }

    int CountAfter(float seconds, Mood mood, ShotKind kind, int endedStreak = 0)
    {
        // Earlier reactions must fade first, because tests call this several times on the same
        // crowd and compare the numbers.
        _host.RunFor(10);
        _crowd.ReactTo(new(IsOpponents: false, kind, Points: 0, Streak: 1, endedStreak));
        // Outside a match, the host doesn't run at match speed, so convert the match seconds.
        _host.RunFor(seconds * RimvaleConstants.timeScaleCorrection);
        return _crowd.Count(mood);
    }
}
