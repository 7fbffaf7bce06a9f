namespace Rimvale.Game;

/// <summary>The gull on the page of teams. Its position is that of its feet. It looks to the left, and sometimes behind itself.</summary>
sealed class Gull : Component, IUIParent
{
    static readonly Vector2 Neck = new(-18, 44);

    Sprite _head = null!;

    public static IEnumerable<string> Pictures => ["courts/harbour/gull", "courts/harbour/gull-head"];

    /// <summary>Jumps up a little.</summary>
    public void Hop()
    {
        Object.StopTweens();
        Object.PunchPosition(new(0, 24), 0.35f, 1).InRealTime();
    }

    /// <summary>Flies to a place in an arc.</summary>
    /// <param name="goal">Returns the place where the gull will land. Called during the whole flight, because the place may move.</param>
    public void Fly(Func<Vector2> goal, float seconds, Action? landed = null)
    {
        const float Height = 90;
        Object.StopTweens();
        SoundManager.Of(Host).Play(EffectSounds.Flap, 0.4f);
        var (from, size) = (Object.Position, Math.Abs(Object.Scale.Y));
        var side = goal().X > from.X ? -1 : 1;
        Object.TweenNumber(0, 1, seconds, part =>
        {
            Object.Position = Vector2.Lerp(from, goal(), part) + new Vector2(0, Height * MathF.Sin(part * MathF.PI));
            Object.Scale = size * new Vector2(part < 1 ? side : 1, 1 + 0.2f * MathF.Sin(45 * part) * (1 - part));
        }).Ease(Easing.InOutQuad).InRealTime().Then(landed ?? (static () => { }));
    }

    protected override void OnCreated()
    {
        this.Picture("courts/harbour/gull").Object.Position = Vector2.Zero;
        _head = this.Picture("courts/harbour/gull-head");
        _head.Object.Position = Neck;
    }

    protected override void OnSwitchedOn() => Run(LookAbout());

    IEnumerator<Wait> LookAbout()
    {
        while (true)
        {
            yield return Wait.RealSeconds(2 + 3 * Host.Random.NextSingle());
            _head.Object.Scale = new(-_head.Object.Scale.X, 1);
            if (Host.Random.Next(3) > 0) continue;
            _head.Object.Rotation = 0;
            _head.Object.PunchRotation(14, 0.5f, 2).InRealTime();
        }
    }
}
