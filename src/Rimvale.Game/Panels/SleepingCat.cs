namespace Rimvale.Game;

/// <summary>Sleeps on the edge of a panel. When something happens below, the cat opens an eye.</summary>
sealed class SleepingCat : Component, IPlace
{
    const float AwakeSeconds = 1.4f;
    const float FallSeconds = 0.3f;

    Sprite _head = null!;
    Routine? _look;

    public void LookUp()
    {
        _look?.Stop();
        _look = Run(Look());

        IEnumerator<Wait> Look()
        {
            yield return Wait.RealSeconds(0.15f);
            _head.Picture = Host.Art["courts/valley/cat-head-wink"];
            _head.Object.TweenRotation(-9, 0.15f).Ease(Easing.OutBack).InRealTime();
            yield return Wait.RealSeconds(AwakeSeconds);
            _head.Picture = Host.Art["courts/valley/cat-head"];
            _head.Object.TweenRotation(0, 0.4f).Ease(Easing.InOutQuad).InRealTime();
        }
    }

    /// <summary>Comes from above, lands on the edge and goes to sleep.</summary>
    public void Land(float delay)
    {
        var place = Object.Position;
        Object.Position = place + new Vector2(60, 500);
        Object.TweenPosition(place, FallSeconds).Ease(Easing.InQuad).Delay(delay).InRealTime().Then(() =>
        {
            Object.PunchScale(new(0.12f, -0.2f), 0.4f, 2).InRealTime();
            LookUp();
        });
    }

    protected override void OnCreated()
    {
        Object.Scale = new(1.5f);
        var body = this.Picture("courts/valley/cat").Object;
        _head = this.Picture("courts/valley/cat-head");
        (body.Position, _head.Object.Position) = (Vector2.Zero, new(-31, 4));
        body.TweenScale(new Vector2(1.01f, 1.05f), 1.6f).Ease(Easing.InOutQuad).BackAndForth().InRealTime();
    }
}
