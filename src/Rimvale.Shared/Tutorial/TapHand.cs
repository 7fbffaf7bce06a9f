namespace Rimvale.Shared;

/// <summary>
/// A hand that taps on something repeatedly, to show the player what to do. It moves in real time, because the game may be paused. Its
/// position is in points from the middle of the view, both on a canvas and in the world.
/// </summary>
public sealed class TapHand : Component
{
    // The lengths of the animations, in real seconds. The first one is the time from one tap to the next.
    const float Every = 1.2f;
    const float Press = 0.14f;
    const float Spread = 0.6f;
    const float Arrival = 0.25f;
    const float Leaving = 0.15f;

    /// <summary>The position of the hand between two taps, in points from its target.</summary>
    static readonly Vector2 Lift = new(26, -30);

    float _unit = 1;
    Sprite _hand = null!;
    Sprite _ring = null!;
    Tween? _leaving;
    Routine? _taps;

    public bool IsShown => _taps is not null;

    /// <summary>The position at which the hand taps, in points from the middle of the view.</summary>
    public Vector2 Place => Object.Position / _unit;

    /// <param name="below">The parent of the hand.</param>
    /// <param name="sortingLayer">The sorting layer in the world. Null on a canvas.</param>
    public static TapHand Build(SceneObject below, string? sortingLayer = null)
    {
        var it = below.Add("TapHand");
        if (sortingLayer is not null) it.Add(new SortingGroup { SortingLayer = sortingLayer, SortingOrder = 1 });
        return it.Add<TapHand>();
    }

    /// <summary>Shows the hand, which taps at a point until Leave is called. If the hand is shown already, it moves there.</summary>
    public void PointAt(Vector2 place)
    {
        Object.Position = place * _unit;
        if (IsShown) return;
        _leaving?.Stop();
        Object.IsOn = true;
        Object.Scale = new(0.6f);
        Object.TweenScale(1, Arrival).Ease(Easing.OutBack).InRealTime();
        _hand.Alpha = 0;
        _hand.TweenAlpha(1, Arrival).InRealTime();
        _taps = Run(Tap());
    }

    public void Leave()
    {
        if (!IsShown) return;
        _taps!.Stop();
        _taps = null;
        _ring.Object.IsOn = false;
        _leaving = _hand.TweenAlpha(0, Leaving).InRealTime().Then(() => Object.IsOn = false);
    }

    protected override void OnCreated()
    {
        if (Object.FindAbove<Canvas>() is null) _unit = Host.Options.UnitsPerPoint;
        _ring = Object.Add("Ring").Add(new Sprite { Picture = Host.Art["match/hand-ring"] });
        _hand = Object.Add("Hand").Add(new Sprite { Picture = Host.Art["match/hand"] });
        _ring.Object.IsOn = Object.IsOn = false;
    }

    IEnumerator<Wait> Tap()
    {
        var (hand, ring) = (_hand.Object, _ring.Object);
        while (true)
        {
            _hand.Picture = Host.Art["match/hand"];
            hand.TweenPosition(Lift * _unit, Press * 2).Ease(Easing.OutQuad).InRealTime();
            yield return Wait.RealSeconds(Every / 2);
            yield return Wait.For(hand.TweenPosition(Vector2.Zero, Press).Ease(Easing.InQuad).InRealTime());

            _hand.Picture = Host.Art["match/hand-pressed"];
            ring.IsOn = true;
            ring.Scale = new(0.3f);
            ring.TweenScale(1.7f, Spread).Ease(Easing.OutQuad).InRealTime();
            _ring.Alpha = 1;
            _ring.TweenAlpha(0, Spread).InRealTime();
            yield return Wait.RealSeconds(Every / 2 - Press);
        }
    }
}
