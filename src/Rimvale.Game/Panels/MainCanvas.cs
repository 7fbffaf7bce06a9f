namespace Rimvale.Game;

/// <summary>The sheet that the menu's own screens lie on, below all popups.</summary>
public sealed class MainCanvas : Component, IUIParent
{
    MainCanvas()
    {
        LockedTouches = new(isHeld => Object.Get<TouchReceiver>().IsOn = !isHeld);
        Covered = new(isHeld => OnCovered.Tell?.Invoke(isHeld));
    }

    /// <summary>Nothing on the sheet can be tapped, such as while one screen makes room for the next. Popups can.</summary>
    public Hold LockedTouches { get; }

    /// <summary>A screen takes the whole view, and the menu makes room for it.</summary>
    public Hold Covered { get; }

    public Signal<Action<bool>> OnCovered { get; } = new();

    /// <summary>Coins or gems were won, and are to fly from this place in the world to where they are counted.</summary>
    public Signal<Action<SG_REWARD_TYPE, Vector2>> OnCollected { get; } = new();

    /// <summary>The one of the scene, if the player is in the menu.</summary>
    public static MainCanvas? Find(Host host) => host.Find<MainCanvas>();

    public static MainCanvas Build(SceneObject scene) => scene.Screen(nameof(MainCanvas)).Object.Add(new MainCanvas());
}
