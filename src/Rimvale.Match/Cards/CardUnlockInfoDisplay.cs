namespace Rimvale.Match;

/// <summary>
/// The lock on a card in the player's hand. It shows the points that are still needed, unless the card unlocks after some time.
/// </summary>
sealed class CardUnlockInfoDisplay : Component
{
    const float Unit = DesignSheet.UnitsPerPoint;

    static readonly TextStyle Number = TextStyles.TextOnDark with { Size = 26, Weight = FontWeight.Bold };

    Label _label = null!;
    RunningNumber _points = null!;
    SceneObject _pill = null!;
    SceneObject _lock = null!;
    Tint _tint = null!;

    public required Card Card { get; init; }

    /// <summary>Shows the points that are still needed. The displayed number changes step by step, unless atOnce is true.</summary>
    public void Show(int points, bool atOnce = false)
    {
        if (_points.Value != points || atOnce) _points.Set(points, atOnce);
    }

    /// <summary>Makes the lock burst, and removes it.</summary>
    public void Unlock()
    {
        _label.Object.IsOn = false;
        var burst = Object.Add("Burst");
        burst.Position = _lock.Position;
        burst.Add(new Particles
        {
            Pictures = [Host.Art["match/spark"]], Bursts = [(0, 14)], Speed = (2, 5), Drag = 2, Life = (0.5f, 1), Size = (0.6f, 1.2f),
            Sizes = new Curve((0, 1), (1, 0))
        });
        _lock.StopTweens();
        _lock.TweenScale(1.1f, FromMatchSeconds(0.12f)).Ease(Easing.OutQuad).Then(() =>
        {
            _lock.IsOn = false;
            _tint.TweenAlpha(0, FromMatchSeconds(0.2f));
        });
        After(FromMatchSeconds(1), Object.Destroy);
    }

    protected override void OnCreated()
    {
        _tint = Object.Add<Tint>();
        _pill = Object.Add("Pill");
        _pill.Add(new Sprite { Picture = Host.Art["match/points-left"], Size = new Vector2(108, 44) * Unit });
        _label = _pill.Add("Number").Add(new Label { Style = Number, Box = new Vector2(58, 0) * Unit, SmallestSize = 14 });
        _label.Object.Position = new Vector2(14, 0) * Unit;
        _points = new(_label);
        _lock = Object.Add("Lock");
        _lock.Add(new Sprite { Picture = Host.Art["icons/lock"] });
        var waits = Card.cooldownDuration > 0;
        _pill.IsOn = !waits;
        Object.Position = waits ? Vector2.Zero : new Vector2(0, 94) * Unit;
        _lock.Position = waits ? Vector2.Zero : new Vector2(-36, 2) * Unit;
        _lock.Scale = new(waits ? 0.62f : 0.42f);
        Show(Card.neededScoreToUnlock, atOnce: true);
    }
}
