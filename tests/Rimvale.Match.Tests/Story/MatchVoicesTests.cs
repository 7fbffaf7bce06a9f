namespace Rimvale.Match.Tests;

public sealed class MatchVoicesTests : IDisposable
{
    const ShotKind Basket = ShotKind.Basket;

    readonly SimulatedMatch _match = new(duration: 30);

    public void Dispose() => _match.Dispose();

    [Theory]
    [InlineData(0, ShotKind.Airball, "Airball")]
    [InlineData(0, ShotKind.RimOut, "Gasp")]
    [InlineData(2, ShotKind.OffTheGlass, "Sigh")]
    [InlineData(3, ShotKind.Airball, "Heartbreak")]
    [InlineData(1, Basket, "Applause")]
    [InlineData(0, ShotKind.Clean, "Ovation")]
    [InlineData(2, Basket, "Streak", 0)]
    [InlineData(4, ShotKind.Clean, "Streak", 1)]
    [InlineData(9, Basket, "Streak", 2)]
    public void The_crowd_reacts_to_each_kind_of_shot(int basketsBefore, ShotKind kind, string expected, int take = -1)
    {
        for (var i = 0; i < basketsBefore; i++) Tell(Basket);
        var heard = Assert.Single(Tell(kind));
        var clipVariations = (ClipVariations)typeof(Sounds).GetProperty(expected)!.GetValue(null)!;
        Assert.Contains(heard.Clip, take < 0 ? clipVariations : [clipVariations[take]]);
    }

    [Fact]
    public void The_crowd_does_not_gasp_if_it_has_held_its_breath()
    {
        _match.Driver.Voices.HoldBreath();
        Assert.Contains(Assert.Single(Tell(ShotKind.RimOut)).Clip, Sounds.Sigh);
        Assert.Contains(Assert.Single(Tell(ShotKind.RimOut)).Clip, Sounds.Gasp);
    }

    [Fact]
    public void Reactions_to_the_opponents_shots_are_quieter_and_the_bot_comments_on_few_of_them()
    {
        var own = Assert.Single(Tell(Basket)).Volume;
        var words = 0;
        for (var i = 0; i < 20; i++)
        {
            var heard = Tell(i % 2 == 0 ? Basket : ShotKind.RimOut, isOpponents: true);
            Assert.All(heard, voice => Assert.InRange(voice.Volume, 0.1f, own * 0.7f));
            words += heard.Count(static voice => Sounds.OttoGlad.Contains(voice.Clip) || Sounds.OttoGrumbles.Contains(voice.Clip));
            _match.RunFor(1);
        }
        Assert.InRange(words, 1, 6);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_crowd_celebrates_only_if_the_player_wins(bool hasWon)
    {
        var heard = Hear(() => _match.Driver.Voices.EndMatch(hasWon));
        Assert.Equal(hasWon, heard.Any(static voice => Sounds.Triumph.Contains(voice.Clip)));
        Assert.NotEmpty(heard);
    }

    [Fact]
    public void The_music_gets_faster_when_time_is_short()
    {
        var band = _match.Host.Sound.Voices.Select(static voice => voice.Clip).OfType<Band>().Single();
        _match.Begin();
        _match.RunFor(10);
        Assert.False(band.Hurries);
        _match.RunFor(9);
        Assert.True(band.Hurries);
    }

    List<Voice> Tell(ShotKind kind, bool isOpponents = false) => Hear(() => _match.Driver.ShotTeller.Tell(isOpponents, kind, points: 1));

    /// <summary>Returns the sounds that an action starts.</summary>
    List<Voice> Hear(Action action)
    {
        var before = _match.Host.Sound.Voices.ToList();
        action();
        return [.. _match.Host.Sound.Voices.Except(before)];
    }
}
