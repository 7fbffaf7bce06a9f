namespace Rimvale.Match;

/// <summary>
/// The people behind the court. Most support the player, some the opponent, and each has their own pace and nerves. They react to the shots
/// that <see cref="ShotEvents"/> reports, to a close score near the end, and to the result.
/// </summary>
public sealed class Crowd : Component
{
    const float Sway = 1.3f;
    const float HopHeight = 24 * DesignSheet.UnitsPerPoint;
    const float HopsPerSecond = 2.1f;
    const float Slump = 9 * DesignSheet.UnitsPerPoint;

    // How strong joy and grief must be before they show.
    const float ArmsUp = 0.3f;
    const float HandsUp = 0.2f;

    // The middle of a face relative to the feet, in points. Children are smaller.
    static readonly Vector2 Face = new(6, 67);
    static readonly Vector2 ChildsFace = new(6, 53);

    /// <summary>One fan in this many supports the opponent.</summary>
    const int OpponentsFan = 4;

    /// <summary>How long a wave takes to run through the crowd, in match seconds.</summary>
    const float WaveTime = 0.9f;

    /// <summary>How long it takes until the whole crowd is tense, or calm again, in match seconds.</summary>
    const float TensionTime = 2;

    /// <summary>How happy the player's fans stay after the player has won, from 0 to 1.</summary>
    const float LastingJoy = 0.6f;

    // The crowd has its own random number generator. If it shared the match's generator, the crowd would change how matches go.
    readonly Random _random = new(1);
    readonly List<Fan> _fans = [];
    GameManager? _gameManager;
    float _time;
    float _tension;
    float _joltStrength;
    bool? _hasPlayerWon;

    public required Backdrop Backdrop { get; init; }

    /// <summary>Returns how many people show this mood now.</summary>
    public int Count(Mood mood) => _fans.Count(fan => fan.Mood == mood);

    /// <summary>Adds a person to the crowd.</summary>
    public void Add(Sprite sprite) => _fans.Add(new Fan
    {
        Sprite = sprite,
        Faces = new(Host, sprite.Picture!),
        Home = sprite.Object.Position,
        Pace = 0.8f + 0.4f * _random.NextSingle(),
        Nerves = 0.1f + 1.2f * _random.NextSingle(),
        IsForOpponent = _fans.Count % OpponentsFan == OpponentsFan - 1,
    });

    /// <summary>Makes everybody jump a little, because something has shaken the ground.</summary>
    /// <param name="strength">The height of the jump, compared with a jump for joy.</param>
    public void Jolt(float strength)
    {
        _joltStrength = strength;
        foreach (var fan in _fans) fan.Jolt = 1;
    }

    /// <summary>Puts something on everybody's face.</summary>
    /// <param name="thing">The picture of it.</param>
    /// <param name="scale">Its scale.</param>
    /// <param name="above">How far above the middle of the face it is placed, in points.</param>
    /// <returns>An action that takes it off again.</returns>
    public Action Wear(Picture thing, float scale, float above = 0)
    {
        var worn = new List<SceneObject>(_fans.Count);
        foreach (var fan in _fans)
        {
            var name = fan.Sprite.Picture!.Name;
            var isChild = name.Contains("beanie", StringComparison.Ordinal) || name.Contains("pennant", StringComparison.Ordinal);
            var it = fan.Sprite.Object.Add("Worn");
            it.Position = ((isChild ? ChildsFace : Face) + new Vector2(0, above)) * DesignSheet.UnitsPerPoint;
            it.Scale = Vector2.Zero;
            it.TweenScale(scale, 0.4f).Ease(Easing.OutBack).Delay(0.8f * _random.NextSingle());
            it.Add(new Sprite { Picture = thing });
            worn.Add(it);
        }
        return () =>
        {
            foreach (var it in worn) it.IfAlive()?.Destroy();
        };
    }

    /// <summary>Reacts to a shot of either side.</summary>
    public void ReactTo(ShotStory shot)
    {
        if (shot.IsBasket) Cheer(shot);
        else Suffer(shot);
    }

    /// <summary>
    /// Shows how the crowd takes the result. If the player has lost, even the opponent's fans are only glad for a moment.
    /// </summary>
    public void EndMatch(bool hasPlayerWon)
    {
        _hasPlayerWon = hasPlayerWon;
        foreach (var fan in _fans)
        {
            fan.Delay = 0.3f * _random.NextSingle();
            (fan.Joy, fan.Grief, fan.Sorrow) = fan.IsForOpponent == hasPlayerWon
                ? (0, 1, Mood.Wince)
                : (hasPlayerWon ? 1 : 0.5f, 0, Mood.Calm);
        }
    }

    protected override void OnStarted()
    {
        _gameManager = Host.Find<GameManager>();
        if (_gameManager is not null) Listen(_gameManager.ShotTeller.ShotFinished, ReactTo);
    }

    protected override void OnFrame()
    {
        var seconds = Clock.Delta / RimvaleConstants.timeScaleCorrection;
        _time += seconds * Backdrop.Breath;
        var isTense = _gameManager.IfAlive() is { } match && Suspense.IsIn(match);
        _tension = Math.Clamp(_tension + (isTense ? seconds : -seconds) / TensionTime, 0, 1);
        foreach (var fan in _fans) Move(fan, seconds);
    }

    /// <summary>
    /// Makes most fans of the side that scored jump, or all of them after a clean shot or when a streak reaches its next stage. When the
    /// player's streak reaches the second stage or a later one, they jump in a wave.
    /// </summary>
    void Cheer(ShotStory shot)
    {
        var isWild = shot.Kind == ShotKind.Clean || shot.StreakStep > 0;
        foreach (var fan in _fans)
        {
            if (fan.IsForOpponent != shot.IsOpponents || !isWild && _random.NextSingle() < 0.35f) continue;
            fan.Joy = Math.Max(fan.Joy, isWild ? 1 : 0.65f);
            fan.Grief = 0;
            fan.Delay = shot is { StreakStep: > 1, IsOpponents: false }
                ? WaveTime * (0.5f + fan.Home.X / GameHost.ScreenWidth) : 0.25f * _random.NextSingle();
        }
    }

    /// <summary>
    /// Makes the fans of the side that missed suffer. If the miss ended a streak, all of them wince. Otherwise, more of them wince the
    /// closer the ball was, and some of the others look worried.
    /// </summary>
    void Suffer(ShotStory shot)
    {
        var (wincing, ashamed) = shot switch
        {
            { EndedStreak: >= ShotStory.ProudStreak } => (1, 0),
            { Kind: ShotKind.RimOut } => (0.8f, 0.1f),
            { Kind: ShotKind.OffTheGlass } => (0.5f, 0.25f),
            _ => (0.25f, 0.55f),
        };
        foreach (var fan in _fans)
        {
            if (fan.IsForOpponent != shot.IsOpponents) continue;
            var sensitivity = _random.NextSingle();
            fan.Sorrow = sensitivity < wincing ? Mood.Wince : sensitivity < wincing + ashamed ? Mood.Worry : Mood.Calm;
            (fan.Joy, fan.Grief) = (0, 1);
            fan.Delay = 0.2f * _random.NextSingle();
        }
    }

    void Move(Fan fan, float seconds)
    {
        fan.Delay -= seconds;
        var up = 0f;
        if (fan.Delay <= 0)
        {
            fan.Joy = Math.Max(_hasPlayerWon == true && !fan.IsForOpponent ? LastingJoy : 0, fan.Joy - 0.42f * seconds);
            fan.Grief = Math.Max(0, fan.Grief - 0.8f * seconds);
            fan.Hop = fan.Joy > 0 ? fan.Hop + seconds * HopsPerSecond * fan.Pace : 0;
            up = fan.Joy * HopHeight * MathF.Abs(MathF.Sin(fan.Hop * MathF.PI)) - Slump * MathF.Sin(fan.Grief * MathF.PI);
            fan.Mood = Feel(fan);
            fan.Sprite.Picture = fan.Faces[fan.Mood];
        }
        if (fan.Jolt > 0)
        {
            fan.Jolt = Math.Max(0, fan.Jolt - 2.5f * seconds);
            up += _joltStrength * fan.Pace * HopHeight * MathF.Sin(fan.Jolt * MathF.PI);
        }
        fan.Sprite.Object.Position = fan.Home + new Vector2(0, up);
        fan.Sprite.Object.Rotation = (Sway + 3 * fan.Joy) * MathF.Sin((_time * 0.9f + fan.Hop) * fan.Pace + fan.Home.X * 5);
    }

    Mood Feel(Fan fan) =>
        fan.Joy > ArmsUp ? Mood.Cheer
        : fan.Grief > HandsUp ? fan.Sorrow
        : _hasPlayerWon == false || _tension > fan.Nerves ? Mood.Worry
        : Mood.Calm;

    sealed class Fan
    {
        public required Sprite Sprite { get; init; }
        public required Faces Faces { get; init; }
        public required Vector2 Home { get; init; }
        public required float Pace { get; init; }

        /// <summary>The tension above which the person looks worried. With 1 or more, tension never shows.</summary>
        public required float Nerves { get; init; }

        public required bool IsForOpponent { get; init; }

        public Mood Mood { get; set; }

        /// <summary>Match seconds until the person reacts.</summary>
        public float Delay { get; set; }

        /// <summary>How happy the person is, from 0 to 1. It fades with time.</summary>
        public float Joy { get; set; }

        public float Grief { get; set; }

        /// <summary>The mood that shows the person's grief.</summary>
        public Mood Sorrow { get; set; } = Mood.Wince;

        /// <summary>How much of the last jolt is left, from 1 to 0.</summary>
        public float Jolt { get; set; }

        /// <summary>How many jumps the person has made, including a part of the current one.</summary>
        public float Hop { get; set; }
    }
}
