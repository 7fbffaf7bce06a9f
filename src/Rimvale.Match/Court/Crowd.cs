namespace Rimvale.Match;

/// <summary>The people behind the court. Most are for the player, some for the opponent, and each has a pace of his own.</summary>
public sealed class Crowd : Component
{
    const float Sway = 1.3f;
    const float HopHeight = 24 * DesignSheet.UnitsPerPoint;
    const float HopsPerSecond = 2.1f;
    const float Slump = 7 * DesignSheet.UnitsPerPoint;

    /// <summary>How lively a fan must be to throw his arms up.</summary>
    const float ArmsUp = 0.3f;

    /// <summary>Every so many-th fan is for the opponent.</summary>
    const int OpponentsFan = 4;

    // The crowd must not touch the match's dice, or a match would play differently with it.
    readonly Random _dice = new(1);
    readonly List<Fan> _fans = [];
    float _time;

    public required Backdrop Backdrop { get; init; }

    /// <summary>How many people are out of their minds right now.</summary>
    public int Cheering => _fans.Count(static fan => fan is { Delay: <= 0, Joy: > ArmsUp });

    /// <summary>The picture that shows a fan cheering, if there is one.</summary>
    public static Picture? FindCheering(Host host, string fan) =>
        host.Files.Content.Has($"art/{fan}-cheer.svg") ? host.Art[$"{fan}-cheer"] : null;

    /// <summary>Takes somebody into the crowd.</summary>
    public void Add(Sprite sprite)
    {
        var calm = sprite.Picture!;
        _fans.Add(new Fan
        {
            Sprite = sprite,
            Calm = calm,
            Cheering = FindCheering(Host, calm.Name) ?? calm,
            Home = sprite.Object.Position,
            Pace = 0.8f + 0.4f * _dice.NextSingle(),
            IsForOpponent = _fans.Count % OpponentsFan == OpponentsFan - 1,
        });
    }

    /// <summary>One side scored. Its fans jump, and a clean shot gets all of them off their feet.</summary>
    public void Cheer(bool forOpponent, bool isClean)
    {
        foreach (var fan in _fans)
        {
            if (fan.IsForOpponent != forOpponent || !isClean && _dice.NextSingle() < 0.35f) continue;
            fan.Joy = Math.Max(fan.Joy, isClean ? 1 : 0.65f);
            fan.Delay = _dice.NextSingle() * 0.25f;
        }
    }

    /// <summary>One side missed.</summary>
    public void Sigh(bool forOpponent)
    {
        foreach (var fan in _fans)
            if (fan.IsForOpponent == forOpponent)
                (fan.Grief, fan.Delay) = (1, _dice.NextSingle() * 0.2f);
    }

    protected override void OnStarted()
    {
        if (Host.Find<GameManager>() is { } match) Listen(match.gameEventManager.OnBallResolved, React);
    }

    protected override void OnFrame()
    {
        var seconds = Clock.Delta / RimvaleConstants.timeScaleCorrection;
        _time += seconds * Backdrop.Breath;
        foreach (var fan in _fans) Move(fan, seconds);
    }

    void React(RGBall ball, BallThrowResult result)
    {
        if (result.didScore) Cheer(ball.enemyBall, result.isCleanShot);
        else Sigh(ball.enemyBall);
    }

    void Move(Fan fan, float seconds)
    {
        fan.Delay -= seconds;
        var up = 0f;
        if (fan.Delay <= 0)
        {
            fan.Joy = Math.Max(0, fan.Joy - 0.42f * seconds);
            fan.Grief = Math.Max(0, fan.Grief - 0.9f * seconds);
            fan.Hop = fan.Joy > 0 ? fan.Hop + seconds * HopsPerSecond * fan.Pace : 0;
            up = fan.Joy * HopHeight * MathF.Abs(MathF.Sin(fan.Hop * MathF.PI)) - Slump * MathF.Sin(fan.Grief * MathF.PI);
            fan.Sprite.Picture = fan.Joy > ArmsUp ? fan.Cheering : fan.Calm;
        }
        fan.Sprite.Object.Position = fan.Home + new Vector2(0, up);
        fan.Sprite.Object.Rotation = (Sway + 3 * fan.Joy) * MathF.Sin((_time * 0.9f + fan.Hop) * fan.Pace + fan.Home.X * 5);
    }

    sealed class Fan
    {
        public required Sprite Sprite { get; init; }
        public required Picture Calm { get; init; }
        public required Picture Cheering { get; init; }
        public required Vector2 Home { get; init; }
        public required float Pace { get; init; }
        public required bool IsForOpponent { get; init; }

        /// <summary>Seconds until he notices.</summary>
        public float Delay { get; set; }

        /// <summary>How happy he is, from 0 to 1. It passes.</summary>
        public float Joy { get; set; }

        public float Grief { get; set; }

        /// <summary>How many hops he has made.</summary>
        public float Hop { get; set; }
    }
}
