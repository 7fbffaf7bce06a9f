namespace Rimvale.Game;

/// <summary>The layer with the menu's own screens, below all popups.</summary>
public sealed class MainCanvas : Component, IUIParent
{
    MainCanvas()
    {
        LockedTouches = new(isHeld => Object.Get<TouchReceiver>().IsOn = !isHeld);
        Covered = new(isHeld => OnCovered.Listeners?.Invoke(isHeld));
    }

    /// <summary>Blocks touches on this layer. Popups still receive them.</summary>
    public Hold LockedTouches { get; }

    /// <summary>Held by panels that cover the whole view. The menu hides itself meanwhile.</summary>
    public Hold Covered { get; }

    public Signal<Action<bool>> OnCovered { get; } = new();

    /// <summary>Raised when the player has got coins or gems. They then fly from this position in the world to their counter.</summary>
    public Signal<Action<SG_REWARD_TYPE, Vector2>> OnCollected { get; } = new();

    /// <summary>Returns the scene's menu layer, or null if the player isn't in the menu.</summary>
    public static MainCanvas? Find(Host host) => host.Find<MainCanvas>();

    public static MainCanvas Build(SceneObject scene) => scene.Screen(nameof(MainCanvas)).Object.Add(new MainCanvas());
}
