/*
 * Sends six clouds from a cellar up to the hoop and blurs the shot advice; the clouds are only
 * pictures and have no colliders here. Build stacks them unseen at the cellar, Begin sends each to
 * its entry in Places, and UpdateWithDelta sways them and plays coughs. Where Side.IsOwn holds,
 * Begin also adds AimInFront and puts pegs on the crowd, which End takes off through the stored
 * action.
 */
namespace Rimvale.Match;

/// <summary>
/// The card that opens a cheese cellar, so that clouds drift in front of the opponent's hoop. They stop no balls, and have holes to see
/// through.
/// </summary>
[CardKind(CARD_TYPE.FART_CLOUD)]
public sealed class FartCloudFx : CardFx
{
    const float CellarScale = 0.86f;
    const float Density = 0.93f;

    // The position, scale and angle of each cloud, from the cellar to the hoop, on the design sheet.
    static readonly (float X, float Y, float Scale, float Turn)[] Places =
        [(826, 846, 0.48f, 6), (740, 776, -0.7f, -5), (900, 700, 0.86f, 5), (610, 640, -1.05f, -4),
            (760, 480, 1.2f, 6), (395, 440, 1.42f, 0)];

    /// <summary>
    /// Cloud i belongs to Places[i], so a new entry in Places brings its own cloud.
    /// </summary>
    readonly Sprite[] _clouds = new Sprite[Places.Length];
    SceneObject _cellar = null!;
    Particles _wisps = null!;
    Action? _takePegsOff;
    float _time;
    float _untilCough = 1.2f;

    /// <summary>How large the clouds are at the card's level.</summary>
    float Thickness => 0.85f + 0.2f * Value;

    /// <summary>
    /// At a Value of 1 this adds 0.4, and the clouds are drawn at 1.05 times their listed scale.
    /// </summary>
    public override void Advise(ref ShotAdvice advice) => advice.Blur += 0.4f * Value;

    protected override void Build()
    {
        _cellar = Draw("effects/cellar", 840, 890).Object;
        _cellar.Depth = 3;
        // Full width but no height, so that Begin can raise it from the floor.
        _cellar.Scale = new(CellarScale, 0);
        for (var i = 0; i < Places.Length; i++)
        {
            _clouds[i] = Draw("effects/cheese-cloud", 840, 880);
            // A smaller depth is drawn further in front. The small steps give overlapping clouds a
            // fixed order, with the one at the hoop foremost.
            _clouds[i].Object.Depth = -1.7f - 0.01f * i;
            _clouds[i].Object.Scale = Vector2.Zero;
            _clouds[i].Alpha = Density;
        }
        var wisps = Object.Add("Wisps");
        wisps.Position = DesignSheet.At(740, 700);
        wisps.Depth = -1.9f;
        _wisps = wisps.Add(new Particles
        {
            PlaysAtOnce = false, Pictures = [Shown("effects/gas-wisp")], Loops = true, Rate = 2.5f, EmitterSize = new(5.5f, 3.5f),
            Direction = (80, 100), Speed = (0.5f, 1), Life = (1.4f, 2), Size = (0.6f, 0.95f),
            Colors = new((0, Color.White.WithAlpha(0)), (0.3f, Color.White), (1, Color.White.WithAlpha(0))), Rotation = (-12, 12),
        });
    }

    protected override void Begin(CardContextData? context)
    {
        _cellar.TweenScale(CellarScale, FromMatchSeconds(0.25f)).Ease(Easing.OutBack);
        for (var i = 0; i < Places.Length; i++)
        {
            // The clouds leave one after another: the first after 0.15, the last after 0.7.
            var (cloud, delay) = (_clouds[i].Object, FromMatchSeconds(0.15f + 0.11f * i));
            var scale = Places[i].Scale * Thickness;
            // A negative scale in Places mirrors the cloud. Only the width may keep the sign, or
            // the cloud would also stand on its head: at a Thickness of 1.05, -0.7 becomes -0.735
            // wide and 0.735 high.
            cloud.TweenScale(new Vector2(scale, MathF.Abs(scale)), FromMatchSeconds(0.5f)).Ease(Easing.OutBack).Delay(delay);
            cloud.TweenPosition(DesignSheet.At(Places[i].X, Places[i].Y), FromMatchSeconds(0.6f)).Ease(Easing.OutQuad).Delay(delay);
        }
        _wisps.Play();
        Play(EffectSounds.CellarOpens);
        Play(EffectSounds.GasHiss);
        // The rest is only for the player whose hoop is clouded.
        if (!Side.IsOwn) return;
        Object.Add(new AimInFront { Game = Game });
        _takePegsOff = Host.Find<Crowd>()?.Wear(Host.Art["effects/nose-peg"], 0.95f, above: -6);
    }

    protected override float End()
    {
        _wisps.Stop();
        // Wisps can live for up to 2 seconds, longer than the closing takes, so remove those in
        // the air as well.
        _wisps.Clear();
        // Null if the side isn't the player's own or no crowd was found.
        _takePegsOff?.Invoke();
        foreach (var cloud in _clouds)
        {
            // A cloud may still be on its way. Stop it first, so that it drifts up from where it
            // is now.
            cloud.Object.StopTweens();
            cloud.Object.TweenPosition(cloud.Object.Position + new Vector2(0, 1), FromMatchSeconds(0.3f));
            cloud.TweenAlpha(0, FromMatchSeconds(0.3f));
        }
        _cellar.StopTweens();
        _cellar.TweenScale(new Vector2(CellarScale, 0), FromMatchSeconds(0.15f)).Ease(Easing.InQuad);
        Play(EffectSounds.CellarShuts);
        return 0.4f;
    }

    public override void UpdateWithDelta(float gameSeconds)
    {
        _time += gameSeconds;
        // Each cloud sways 2.5 degrees to either side of its own angle, and i keeps them out of
        // step.
        for (var i = 0; i < Places.Length; i++) _clouds[i].Object.Rotation = Places[i].Turn + 2.5f * MathF.Sin(_time * 0.9f + i);
        _untilCough -= gameSeconds;
        if (_untilCough > 0) return;
        // The next cough comes after 2.5 to 4.5 seconds.
        _untilCough = 2.5f + 2 * Random.Shared.NextSingle();
        Play(EffectSounds.Cough, 0.6f);
    }
}
