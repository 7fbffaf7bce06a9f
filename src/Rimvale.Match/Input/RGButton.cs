namespace Rimvale.Match;

/// <summary>A button that stands in the world. Its object has a collider on the layer for touches.</summary>
public sealed class RGButton : Component
{
    /// <summary>What happens when a finger comes down on it.</summary>
    public required Action onTouchDown { get; init; }

    protected override void OnStarted()
    {
        if (Host.Find<RGTouchInput>() is { } touchInput) Listen(touchInput.OnTouchStarted, Hear);
    }

    void Hear(RGTouchInput.TouchGesture gesture)
    {
        if (IsLive && gesture.pickedObject == Object) onTouchDown();
    }
}
