/*
 * Short-lived effects on the stage as the box lands, opens and gives its rewards. Dust, coins,
 * gems and confetti are each a new object with a particle burst, which Vanish destroys after a
 * fixed time, so callers keep no reference. Bats are instead kept in _bats until Next destroys
 * them before the following reward.
 */
namespace Rimvale.Game;

// The particles and bats that fly around an open box.
partial class BoxRewardsAnimationPanel
{
    void Puff(Vector2 at, int count)
    {
        var dust = Stage.Object.Add("Dust");
        dust.Position = at;
        dust.Add(new Particles
        {
            Pictures = [Host.Art["effects/puff"]], Bursts = [(0, count)], Duration = 0.1f, IsInRealTime = true,
            EmitterSize = new(320, 10), Direction = (10, 170),
            Speed = (80, 420), Drag = 4, Life = (0.35f, 0.7f), Size = (0.12f, 0.34f), Sizes = new((0, 0.6f), (1, 1.5f)),
            Colors = new((0, Color.White.WithAlpha(0.5f)), (1, Color.Transparent)), Rotation = (0, 360), Spin = (-60, 60),
        });
        Vanish(dust, 1);
    }

    /// <summary>
    /// The tween changes nothing and only serves as a timer. The time must outlast the longest
    /// particle life, or particles disappear in mid-air: coins live up to 1.3 seconds and get 1.6.
    /// </summary>
    static void Vanish(SceneObject it, float seconds) => it.TweenNumber(0, 1, seconds, static _ => { }).InRealTime().Then(it.Destroy);

    /// <summary>Throws coins or gems into the air around the reward.</summary>
    void Shower(Picture picture)
    {
        var shower = Stage.Object.Add("Shower");
        shower.Position = Middle;
        shower.Add(new Particles
        {
            Pictures = [picture], Bursts = [(0, 14)], Duration = 0.1f, IsInRealTime = true, Radius = 90,
            Direction = (35, 145), Speed = (700, 1300),
            Gravity = new(0, -2800), Life = (1, 1.3f), Size = (0.4f, 0.75f), Rotation = (0, 360), Spin = (-300, 300),
        });
        Vanish(shower, 1.6f);
    }

    void Celebrate(CARD_BALL_TYPE rarity)
    {
        var isLegendary = rarity == CARD_BALL_TYPE.LEGENDRAY;
        var confetti = Stage.Object.Add("Confetti");
        confetti.Position = Middle;
        confetti.Add(new Particles
        {
            Pictures = Confetti.PicturesOf(Host),
            Bursts = isLegendary ? [(0, 90), (0.35f, 50)] : [(0, 50)], Duration = 0.4f, IsInRealTime = true,
            Radius = 60, Direction = (0, 360),
            Speed = (300, 1500), Gravity = new(0, -620), Drag = 1.5f, Life = (2, 3.6f), Size = (0.9f, 1.5f),
            Rotation = (0, 360), Spin = (-320, 320),
        });
        // A legendary reward's second burst starts at 0.35 seconds and lives up to 3.6, so the
        // last piece is gone by 3.95.
        Vanish(confetti, 4.5f);
    }

    /// <summary>Adds two flocks of bats, for the reveal of the vampire card.</summary>
    void LetBatsOut()
    {
        ReadOnlySpan<(Vector2 At, float Scale)> flights = [(Place(664, 250), 1.5f), (Place(1300, 560), 1.1f)];
        foreach (var (at, scale) in flights)
        {
            var bats = Put("courts/castle/bats", 960, 420).Object;
            bats.Scale = Vector2.Zero;
            // A negative horizontal scale mirrors the picture, so flocks on opposite sides of X =
            // 0 face opposite ways.
            bats.TweenScale(new Vector2(at.X < 0 ? scale : -scale, scale), 0.5f).Ease(Easing.OutBack).InRealTime();
            // Hovering starts only on arrival, because both tweens set the position.
            bats.TweenPosition(at, 0.6f).Ease(Easing.OutCubic).InRealTime()
                .Then(() => bats.TweenPosition(at + new Vector2(0, 26), 0.9f).Ease(Easing.InOutQuad).BackAndForth().InRealTime());
            _bats.Add(bats);
        }
    }
}
