/*
 * Blows balls off course through Wind, and shows this with gusts, leaves, flying long johns and a
 * fluttering net. Build creates the pictures once, invisible or stopped. Begin and End go through
 * Unsuppress and Suppress, so a pause and the end of the card clear the scene in the same way.
 * Both set _blows, which decides whether UpdateWithDelta moves anything. Gusts, net and washing
 * are all computed from _time, which counts game seconds since the wind last started.
 */
namespace Rimvale.Match;

/// <summary>
/// The card that blows the opponent's balls away from the hoop. The path that the player sees while aiming ignores the wind.
/// </summary>
[CardKind(CARD_TYPE.WINDY)]
public sealed class WindFx : CardFx
{
    const float NetWind = 42;

    static readonly Gradient Passing = new((0, Color.White.WithAlpha(0)), (0.15f, Color.White), (0.85f, Color.White),
        (1, Color.White.WithAlpha(0)));

    // Where each gust passes on the design sheet, and its scale.
    static readonly (float X, float Y, float Size)[] Places =
        [(420, 270, 0.8f), (640, 470, 1.1f), (980, 610, 1), (1180, 300, 1), (560, 680, 0.9f), (1500, 480, 1.1f)];

    readonly Sprite[] _gusts = new Sprite[Places.Length];
    readonly List<Particles> _leaves = [];
    SceneObject _washing = null!;
    float _time;
    bool _blows;

    /// <summary>How strong the wind looks, as a factor.</summary>
    float Strength => Math.Clamp(Value / 3, 0.6f, 1.4f);

    public override float Wind => Value;

    public override bool MayPause => true;

    protected override void Build()
    {
        for (var i = 0; i < Places.Length; i++)
        {
            _gusts[i] = Draw("effects/gust", Places[i].X, Places[i].Y);
            _gusts[i].Object.Scale = new(Places[i].Size);
            _gusts[i].Object.Depth = 0.6f;
            _gusts[i].Alpha = 0;
        }
        // Lower depths are nearer to the viewer, so the first kind of leaf flies in front of the
        // second.
        foreach (var (picture, depth) in new[] { ("effects/leaf-1", -1.8f), ("effects/leaf-2", 0.7f) })
        {
            var leaves = Object.Add("Leaves");
            leaves.Position = DesignSheet.At(100, 540);
            leaves.Depth = depth;
            // Rate and Speed take Strength once, when Build runs. A Value of 3 gives Strength 1; a
            // Value of 1 is raised to 0.6, and a Value of 6 is capped at 1.4.
            _leaves.Add(leaves.Add(new Particles
            {
                PlaysAtOnce = false, Pictures = [Shown(picture)], Loops = true, Rate = 3.2f * Strength, EmitterSize = new(6, 8.5f),
                Direction = (-12, 14), Speed = (4 * Strength, 8 * Strength),
                Gravity = new(1.5f, -0.4f), Life = (2.4f, 3.4f), Size = (0.8f, 1.2f), Rotation = (0, 360),
                Spin = (-240, 240), Colors = Passing,
            }));
        }
        _washing = Draw("effects/long-johns", 0, 0).Object;
        _washing.Depth = -0.2f;
        _washing.IsOn = false;
    }

    protected override void Begin(CardContextData? context) => Unsuppress();

    protected override float End()
    {
        Suppress();
        return 0.3f;
    }

    public override void Suppress()
    {
        _blows = false;
        foreach (var leaves in _leaves)
        {
            leaves.Stop();
            // Stop alone would leave the leaves that are already in the air, which live up to 3.4
            // seconds.
            leaves.Clear();
        }
        // UpdateWithDelta returns early from now on, so gusts and net would otherwise keep their
        // last state.
        foreach (var gust in _gusts) gust.Alpha = 0;
        _washing.IsOn = false;
        Post.hoopGroup.netCloth.Wind = 0;
    }

    public override void Unsuppress()
    {
        _blows = true;
        _time = 0;
        foreach (var leaves in _leaves) leaves.Play();
        _washing.IsOn = true;
        Play(EffectSounds.Flapping, 0.8f);
    }

    public override void UpdateWithDelta(float gameSeconds)
    {
        if (!_blows) return;
        _time += gameSeconds;
        // At Strength 1, the net's wind swings between 27.3 and 56.7, and never drops to zero.
        Post.hoopGroup.netCloth.Wind = NetWind * Strength * (1 + 0.35f * MathF.Sin(_time * 5));
        for (var i = 0; i < _gusts.Length; i++)
        {
            // Each gust appears, passes and fades at its own time.
            var part = (_time * 0.55f * Strength + i * 0.37f) % 1;
            var (x, y, _) = Places[i];
            // A gust travels from 160 points left of its place to 260 points right of it. The sine
            // makes it invisible at both ends, which hides the jump back when part wraps to 0. At
            // time 0, the first four gusts have the parts 0, 0.37, 0.74 and 0.11.
            _gusts[i].Object.Position = DesignSheet.At(x - 160 + 420 * part, y);
            _gusts[i].Alpha = MathF.Sin(part * MathF.PI);
        }
        FlyWashing();
    }

    public override void BallThrown(RGBall ball)
    {
        if (_blows) ShowFlight(ball);
    }

    /// <summary>Makes somebody's long johns fly past, from one edge of the window to the other, again and again.</summary>
    void FlyWashing()
    {
        const float Way = 2.6f;
        const float Rest = 1.6f;
        // A round takes 4.2 game seconds: 2.6 in flight, then 1.6 hidden. At time 5, round is 0.8
        // and part about 0.31.
        var round = _time % (Way + Rest);
        _washing.IsOn = round < Way;
        var part = round / Way;
        // The two sines make the path bob. Sideways, part 0 to 1 leads from 1.7 units beyond the
        // left edge to as far beyond the right one.
        _washing.Position = DesignSheet.At(960, 430 - 170 * MathF.Sin(part * 5) + 40 * MathF.Sin(part * 17))
            + new Vector2((2 * part - 1) * (DistanceToEdge + 1.7f), 0);
        _washing.Rotation = 12 + 24 * MathF.Sin(part * 11) - 200 * part * part;
        _washing.Scale = new(1.05f, 1.05f + 0.12f * MathF.Sin(_time * 23));
    }
}
