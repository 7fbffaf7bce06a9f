namespace Rimvale.Match;

/// <summary>An animated portrait on a name board. It blinks, and reacts to shots for a short time.</summary>
sealed class LivelyPortrait : Component
{
    // In match seconds.
    const float LidsDown = 0.12f;
    const float MotionTime = 0.7f;

    static readonly RandomRange Awake = (1.8f, 5);

    // Don't use the match's random number generator for blinking: that would change how the match goes.
    readonly Random _random = new();
    Sprite _sprite = null!;
    Faces _faces = null!;
    Vector2 _home;
    Vector2 _motion;
    float _moved = 1;
    float _feelingLeft;
    float _untilBlink = 2;
    Mood _feeling;

    /// <summary>The name board, which hops and shakes with the portrait.</summary>
    public required SceneObject Board { get; init; }

    /// <summary>The mood that the portrait shows now.</summary>
    public Mood Mood { get; private set; }

    /// <summary>The mood that the portrait shows when it doesn't react to anything.</summary>
    public Mood AtRest { get; set; }

    public void Show(Picture calm)
    {
        _faces = new(Host, calm);
        _sprite.Picture = _faces[Mood];
    }

    /// <param name="mood">The mood to show.</param>
    /// <param name="seconds">The duration in match seconds.</param>
    /// <param name="motion">How far the portrait shakes sideways and how high it hops, in points.</param>
    public void Feel(Mood mood, float seconds, Vector2 motion)
    {
        (_feeling, _feelingLeft) = (mood, seconds);
        (_motion, _moved) = (motion * DesignSheet.UnitsPerPoint, 0);
    }

    protected override void OnCreated()
    {
        _sprite = Object.Get<Sprite>();
        _home = Board.Position;
        Show(_sprite.Picture!);
    }

    protected override void OnFrame()
    {
        var seconds = Clock.Delta / RimvaleConstants.timeScaleCorrection;
        _feelingLeft -= seconds;
        _untilBlink -= seconds;
        if (_untilBlink < -LidsDown) _untilBlink = Awake.Sample(_random);
        Mood = _feelingLeft > 0 ? _feeling : _untilBlink < 0 && AtRest == Mood.Calm ? Mood.Blink : AtRest;
        _sprite.Picture = _faces[Mood];

        if (_moved >= 1) return;
        _moved = Math.Min(1, _moved + seconds / MotionTime);
        Board.Position = _home
            + (1 - _moved) * _motion * new Vector2(MathF.Sin(_moved * 3 * MathF.Tau), MathF.Abs(MathF.Sin(_moved * MathF.Tau)));
    }
}
