namespace Rimvale.Game;

/// <summary>
/// The dark layer below a popup. It blocks touches on everything below. A tap on it closes the popup if
/// <see cref="VaziRiza.dismissPopupWithoutsideTouch"/> is true.
/// </summary>
sealed class RVDismissPanel : Component, IPointerClick
{
    const float FadeSeconds = 0.15f;

    Area _area = null!;
    Box _dark = null!;

    public required VaziRiza Popup { get; init; }

    bool IsNeeded => Popup is { IsActiveInHierarchy: true, IsClosing: false, IsHidden: false };

    public static void Build(IUIParent on, VaziRiza popup)
    {
        var area = on.Part("BlackLayer", View.Cover.X, View.Cover.Y);
        area.TakesTouches = true;
        area.Object.Add(new RVDismissPanel { Popup = popup });
    }

    public void OnPointerClick(Pointer pointer)
    {
        // Ignore taps while the popup is closing: going back would then close another one.
        if (IsNeeded && Popup.dismissPopupWithoutsideTouch) MainGameHandler.Find(Host)?.AndroidNativeHandle.OnBackButtonAction();
    }

    protected override void OnCreated()
    {
        _area = Object.Get<Area>();
        _dark = Object.Add(new Box { Color = Palette.Ink.WithAlpha(0) });
    }

    protected override void OnFrame()
    {
        // As soon as the popup starts to close, let touches through to the controls below. Host.Pointers makes sure that the second
        // click of a double click doesn't reach them.
        _area.TakesTouches = IsNeeded;
        var wanted = IsNeeded && !IsBelowAnother() ? Popup.Darkness : 0;
        var step = Clock.RealDelta * Popup.Darkness / FadeSeconds;
        _dark.Alpha += Math.Clamp(wanted - _dark.Alpha, -step, step);
        if (Popup.IsDestroyed && _dark.Alpha <= 0) Object.Destroy();
    }

    bool IsBelowAnother()
    {
        var siblings = Object.Parent!.Children;
        for (var i = siblings.Count - 1; i >= 0 && siblings[i] != Object; i--)
            if (siblings[i].Find<RVDismissPanel>() is { IsNeeded: true })
                return true;
        return false;
    }
}
