/*
 * Turns the streak into a level from 0 to 3 and applies it to the ball's wake, glow and sparks.
 * OnStarted sets the first level, and afterwards finished shots and activated cards lead back to
 * Show, which alone changes Heat. Show creates the glow, sparks and smoke at the first level above
 * 0, and OnFrame then eases the glow towards the current level.
 */
namespace Rimvale.Match;

/// <summary>
/// The effects on the player's ball that show the current streak of baskets: a glow, then sparks as well, then a trail of flame. When the
/// streak ends, the ball smokes. Only the card that sets balls on fire shows real fire.
/// </summary>
public sealed class BallHeat : Component
{
    const float GlowSpeed = 4;

    static readonly Gradient[] Wakes =
    [
        new(Color.FromHex("#FFF8EC66"), Color.FromHex("#FFF8EC00")),
        new(Color.FromHex("#FFD98ABB"), Color.FromHex("#FFC93C00")),
        new((0, Color.FromHex("#FFE9A8DD")), (0.35f, Color.FromHex("#FFB02ECC")), (1, Color.FromHex("#FF7A1A00"))),
        new((0, Color.FromHex("#FFF3C4F2")), (0.25f, Color.FromHex("#FFC93CEE")), (0.6f, Color.FromHex("#FF7A1ACC")),
            (1, Color.FromHex("#EF476F00"))),
    ];

    /// <summary>
    /// Heat is the index into these tables and Wakes, so each needs four entries, and a level
    /// outside 0 to 3 would throw.
    /// </summary>
    static readonly float[] WakeSeconds = [0.22f, 0.28f, 0.36f, 0.48f];
    static readonly float[] WakeWidths = [1.4f, 1.5f, 1.7f, 2];
    static readonly float[] Glows = [0, 0.55f, 0.8f, 1];
    static readonly float[] SparksPerSecond = [0, 0, 14, 34];

    static readonly Curve SparkSizes = new((0, 0.4f), (0.2f, 1), (1, 0));
    static readonly Curve SmokeSizes = new((0, 0.4f), (0.25f, 1), (1, 0));
    static readonly Gradient SmokeColors = new(Color.FromHex("#E6DFF2"), Color.FromHex("#A9A6C8"));

    // Created when first needed, because most balls are thrown without a streak.
    Sprite? _glow;
    Particles? _sparks;
    Particles? _smoke;

    float _time;

    public required RGBall Ball { get; init; }

    /// <summary>The level of the effects, from 0 to 3.</summary>
    public int Heat { get; private set; }

    protected override void OnStarted()
    {
        var match = Ball.gameManager;
        Listen(match.ShotTeller.ShotFinished, Hear);
        Listen(match.gameEventManager.OnCardActivated, OnCardActivated);
        // A new ball takes over the running streak here without a burst, since only Hear compares
        // levels.
        Show(ShotStory.HeatOf(match.ShotTeller.OwnStreak));
    }

    protected override void OnFrame()
    {
        if (_glow is null) return;
        var seconds = Clock.Delta / RimvaleConstants.timeScaleCorrection;
        _time += seconds;
        // Two sines of different speeds make the flicker uneven. At level 3 it changes the size by
        // at most 18%.
        var flicker = 1 + 0.06f * Heat * MathF.Sin(_time * 9) * MathF.Sin(_time * 5.3f);
        // The exponential makes the fade independent of the frame rate: a quarter of a second
        // closes about 63% of the gap.
        _glow.Alpha = float.Lerp(_glow.Alpha, Glows[Heat], 1 - MathF.Exp(-GlowSpeed * seconds));
        _glow.Object.Scale = new((0.8f + 0.14f * Heat) * flicker);
    }

    void Hear(ShotStory shot)
    {
        if (shot.IsOpponents) return;
        var before = Heat;
        Show(ShotStory.HeatOf(shot.Streak));
        // Rising from 1 to 2 bursts 16 sparks, and falling from 3 to 0 bursts 10 puffs.
        if (Heat > before) _sparks?.Burst(8 * Heat);
        else if (Heat < before) _smoke?.Burst(4 + 2 * before);
    }

    /// <summary>
    /// A card may have set the ball on fire, so this applies the level again. Heat then drops to 0
    /// without smoke.
    /// </summary>
    void OnCardActivated(Card card) => Show(Heat);

    void Show(int heat)
    {
        Heat = Ball.IsBurning ? 0 : heat;
        // This must come before the rate is set, or new sparks would miss it.
        if (Heat > 0 && _glow is null) LightUp();
        _sparks?.Rate = SparksPerSecond[Heat];
        var wake = Ball.Wake;
        (wake.Colors, wake.Seconds, wake.Width) = (Wakes[Heat], WakeSeconds[Heat], WakeWidths[Heat] * RGBall.Radius);
    }

    void LightUp()
    {
        Object.Add<Billboard>();
        _glow = Object.Add("Glow").Add(new Sprite { Picture = Host.Art["match/ball-heat"], Alpha = 0 });
        _sparks = Object.Add("Sparks").Add(new Particles
        {
            Pictures = [Host.Art["match/ball-spark"]],
            Loops = true,
            Radius = RGBall.Radius,
            Direction = (45, 135),
            Speed = (1, 2.8f),
            Gravity = new(0, 1.5f),
            Life = (0.4f, 1),
            Size = (0.5f, 1.05f),
            Sizes = SparkSizes,
        });
        _smoke = Object.Add("Smoke").Add(new Particles
        {
            PlaysAtOnce = false,
            Pictures = [Host.Art["effects/puff"]],
            Radius = RGBall.Radius * 0.8f,
            Direction = (50, 130),
            Speed = (0.8f, 2.2f),
            Gravity = new(0, 1),
            Drag = 1.2f,
            Life = (0.7f, 1.2f),
            Size = (0.35f, 0.65f),
            Sizes = SmokeSizes,
            Colors = SmokeColors,
        });
    }
}
