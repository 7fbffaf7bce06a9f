namespace Rimvale.Game;

/// <summary>A cat that sleeps on the edge of a panel, and opens an eye when something happens there.</summary>
/// <param name="coat">The folder with the cat's images. The game has several cats.</param>
sealed class SleepingCat(string coat = "courts/valley") : Component, IUIParent
{
    /// <summary>The folder of the ginger cat, which appears in the panels about teams and players.</summary>
    public const string Ginger = "teams";

    const float AwakeSeconds = 1.4f;
    const float FallSeconds = 0.3f;

    Sprite _head = null!;
    Routine? _look;

    /// <summary>Where the cat sleeps.</summary>
    Vector2? _place;

    public void LookUp()
    {
        _look?.Stop();
        _look = Run(Look());

        IEnumerator<Wait> Look()
        {
            yield return Wait.RealSeconds(0.15f);
            _head.Picture = Host.Art[$"{coat}/cat-head-wink"];
            _head.Object.TweenRotation(-9, 0.15f).Ease(Easing.OutBack).InRealTime();
            yield return Wait.RealSeconds(AwakeSeconds);
            _head.Picture = Host.Art[$"{coat}/cat-head"];
            _head.Object.TweenRotation(0, 0.4f).Ease(Easing.InOutQuad).InRealTime();
        }
    }

    /// <summary>Lets the cat drop from above onto the panel's edge, where it falls asleep.</summary>
    public void Land(float delay)
    {
        var place = _place ??= Object.Position;
        Object.StopTweens();
        Object.Position = place + new Vector2(60, 500);
        Object.TweenPosition(place, FallSeconds).Ease(Easing.InQuad).Delay(delay).InRealTime().Then(() =>
        {
            Object.PunchScale(new(0.12f, -0.2f), 0.4f, 2).InRealTime();
            LookUp();
        });
    }

    protected override void OnCreated()
    {
        var isGinger = coat == Ginger;
        Object.Scale = new(isGinger ? 1 : 1.5f);
        var body = this.Picture($"{coat}/cat").Object;
        _head = this.Picture($"{coat}/cat-head");
        (body.Position, _head.Object.Position) = (Vector2.Zero, isGinger ? new(-44, 2) : new(-31, 4));
        body.TweenScale(new Vector2(1.01f, 1.05f), 1.6f).Ease(Easing.InOutQuad).BackAndForth().InRealTime();
    }
}
