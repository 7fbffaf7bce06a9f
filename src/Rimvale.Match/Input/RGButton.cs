namespace Rimvale.Match;

/// <summary>A button that stands in the world. Its object has a collider on the layer for touches.</summary>
public sealed class RGButton : Component
{
    RGTouchInput? _touchInput;

    /// <summary>What happens when a finger comes down on it.</summary>
    public required Action onTouchDown { get; init; }

    protected override void OnStarted()
    {
        _touchInput = Host.Find<RGTouchInput>();
        _touchInput?.OnTouchStarted += Hear;
    }

    protected override void OnDestroyed() => _touchInput?.OnTouchStarted -= Hear;

    void Hear(RGTouchInput.TouchGesture gesture)
    {
        if (IsLive && gesture.pickedObject == Object) onTouchDown();
    }
}
