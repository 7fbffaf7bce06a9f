/*
 * Checks effects that depend on the edges of the visible world, in a window narrower than 16:9 and
 * in a wider one. Both tests play a card and then follow the world positions of its sprites, which
 * Pictures finds by the beginning of their picture's name.
 */
namespace Rimvale.Match.Tests;

/// <summary>Matches in windows that aren't 16:9, in which more of the world is visible.</summary>
public sealed class WindowShapeTests : IDisposable
{
    readonly SimulatedMatch _match = new(duration: 120);

    public void Dispose() => _match.Dispose();

    [Theory]
    [InlineData(CARD_TYPE.HIDE_SCORE, false)]
    [InlineData(CARD_TYPE.HIDE_SCORE, true)]
    [InlineData(CARD_TYPE.KILL_THE_CLOCK, false)]
    [InlineData(CARD_TYPE.VAMPIRE_BUCKETS, false)]
    public void Cards_that_act_on_the_scoreboard_follow_it_to_the_upper_edge(CARD_TYPE kind, bool byOpponent)
    {
        _match.Begin();
        _match.PlayCard(kind, byOpponent);
        _match.RunFor(0.6f);
        // With the clock frozen the effect's own movement stops, so the difference between the two
        // measurements comes from the new window shape alone.
        _match.Host.Clock.Scale.Freeze();
        var before = Place();
        _match.Host.View.Fit(1024, 768);
        _match.RunFor(0.1f);
        Assert.Equal(2.1f, Place() - before, 0.01f);

        float Place() => Pictures("effects/").Where(static it => it.Object.FindAbove<HUDManager>() is not null)
            .Average(static it => it.Object.WorldPosition.Y);
    }

    [Theory]
    [InlineData(CARD_TYPE.WINDY, "effects/long-johns")]
    [InlineData(CARD_TYPE.KILL_THE_CLOCK, "effects/thief")]
    [InlineData(CARD_TYPE.ATTACK_COUNTER, "effects/card-legs")]
    public void Whatever_leaves_the_court_is_visible_as_far_as_the_edge_of_a_wide_window(CARD_TYPE kind, string picture)
    {
        _match.Host.View.Fit(3440, 1080);
        _match.Begin();
        _match.PlayCard(kind);
        // This card needs an opposing attack to counter before its picture appears.
        if (kind == CARD_TYPE.ATTACK_COUNTER) _match.PlayCard(CARD_TYPE.GRAVITY, byOpponent: true);
        _match.RunUntil(() => Pictures(picture).Any());
        var last = 0f;
        // Keeps the last distance from the centre, on either side, until the picture is gone; that
        // is where it vanished.
        _match.RunUntil(() =>
        {
            if (Pictures(picture).FirstOrDefault() is not { } it) return true;
            last = MathF.Abs(it.Object.WorldPosition.X);
            return false;
        });
        Assert.True(last > _match.Driver.cameraController.DistanceToEdge + 1, $"{last}");
    }

    /// <summary>
    /// The search starts at the driver's parent, so it also covers the driver's siblings. Sprites
    /// without a picture are skipped.
    /// </summary>
    IEnumerable<Sprite> Pictures(string name) => Screens.Find<Sprite>(_match.Driver.Object.Parent!)
        .Where(it => it.Picture?.Name.StartsWith(name, StringComparison.Ordinal) == true);
}
