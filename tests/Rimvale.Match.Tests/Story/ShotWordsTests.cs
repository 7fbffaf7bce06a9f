namespace Rimvale.Match.Tests;

public sealed class ShotWordsTests : IDisposable
{
    readonly SimulatedMatch _match = new(duration: 20);

    public ShotWordsTests() => _match.Begin();

    public void Dispose() => _match.Dispose();

    [Theory]
    [InlineData(ShotKind.Airball, "match_airball")]
    [InlineData(ShotKind.RimOut, "match_rim")]
    [InlineData(ShotKind.OffTheGlass, "match_glass")]
    public void Each_kind_of_miss_has_its_own_texts_and_none_is_used_twice_in_a_row(ShotKind kind, string key)
    {
        var all = LocalizationManager.Of(_match.Host).GetAll(key);
        var said = Enumerable.Range(0, 400).Select(_ => Miss(kind)).ToList();
        Assert.Equal(all.Order(), said.Distinct().Order());
        Assert.All(said.Zip(said.Skip(1)), static pair => Assert.NotEqual(pair.First, pair.Second));
    }

    [Fact]
    public void The_end_of_a_streak_is_mentioned_in_the_players_language()
    {
        LocalizationManager.Of(_match.Host).LoadLanguage(LocalizationConst.SPANISH);
        for (var i = 0; i < 4; i++) _match.Driver.ShotTeller.Tell(isOpponents: false, ShotKind.Basket, points: 1);
        Miss(ShotKind.RimOut);
        Assert.Equal("4 seguidas. ¡Buena racha!", Words.LastStreak);
        Miss(ShotKind.RimOut);
        Assert.Empty(Words.LastStreak);
    }

    [Fact]
    public void Only_one_text_about_a_shot_is_visible_at_a_time_and_none_after_the_match()
    {
        foreach (var kind in (ShotKind[])[ShotKind.Clean, ShotKind.Basket, ShotKind.Clean, ShotKind.Airball, ShotKind.Clean])
        {
            _match.Driver.ShotTeller.Tell(isOpponents: false, kind, points: 1);
            Assert.Equal(1, Words.Shown);
        }
        _match.Driver.gsm.GameOverWithTugOfWar(true, 0);
        _match.RunFor(0.1f);
        Assert.Equal(0, Words.Shown);
    }

    [Fact]
    public void The_ball_gets_hotter_with_a_streak_and_cools_with_a_miss()
    {
        _match.RunUntil(() => _match.Driver.worldSimulation.ball is not null);
        _match.RunFor(0.1f);
        var heats = new List<int>();
        for (var i = 0; i < 11; i++)
        {
            _match.Driver.ShotTeller.Tell(isOpponents: false, ShotKind.Basket, points: 1);
            heats.Add(Heat);
        }
        Assert.Equal([0, 0, 1, 1, 2, 2, 2, 2, 2, 3, 3], heats);
        _match.Driver.ShotTeller.Tell(isOpponents: true, ShotKind.Airball, points: 0);
        Assert.Equal(3, Heat);
        Miss(ShotKind.Airball);
        Assert.Equal(0, Heat);
    }

    ShotWords Words => _match.Host.Find<ShotWords>()!;

    int Heat => _match.Host.Find<BallHeat>()!.Heat;

    string Miss(ShotKind kind)
    {
        _match.Driver.ShotTeller.Tell(isOpponents: false, kind, points: 0);
        return Words.Text;
    }
}
