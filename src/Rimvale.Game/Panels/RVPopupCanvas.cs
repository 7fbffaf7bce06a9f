namespace Rimvale.Game;

/// <summary>
/// The layer on which a scene's popups are stacked, above its other screens. Most popups have a dimming layer of their own, of which only
/// the topmost is dark. Alerts have a canvas like this to themselves.
/// </summary>
public sealed class RVPopupCanvas : Component, IUIParent
{
    /// <summary>The delay before the spinner appears, in real seconds. Shorter waits don't need one.</summary>
    const float UntilSpinner = 0.4f;

    Area? _loadingPanel;
    Tint _spinner = null!;

    RVPopupCanvas() => Waiting = new(ShowSpinner);

    /// <summary>Whether a panel is open.</summary>
    public bool HasPanel => TopPanel is not null;

    /// <summary>The uppermost open panel, or null if there is none.</summary>
    public VaziRiza? TopPanel
    {
        get
        {
            for (var i = Object.Children.Count - 1; i >= 0; i--)
                if (Object.Children[i].Find<VaziRiza>() is { IsClosing: false } panel)
                    return panel;
            return null;
        }
    }

    Hold Waiting { get; }

    /// <summary>Returns the popup canvas of the topmost scene.</summary>
    public static RVPopupCanvas Of(Host host)
    {
        var scene = host.Scenes.Open is [.., var uppermost] ? uppermost.Root : host.Scenes.Persistent.Root;
        return scene.Find(nameof(RVPopupCanvas))?.Get<RVPopupCanvas>() ?? Build(scene, CanvasOrder.Popups);
    }

    /// <summary>Opens a panel above the others on this canvas. The button that the player pressed is busy until the panel closes.</summary>
    /// <param name="panel">The panel, which builds itself.</param>
    /// <param name="enableBlackLayer">Whether everything below gets dark and takes no touches.</param>
    public T InstantiateGameobject<T>(T panel, bool enableBlackLayer = true) where T : VaziRiza
    {
        if (enableBlackLayer) RVDismissPanel.Build(this, panel);
        var it = this.Part(panel.panelName, View.Size.X, View.Size.Y).Object;
        it.Add(panel.MakeMotion());
        // The button waits for the panel to close, not for the requests that the panel sends by itself.
        Host.RunPlayerAction(() => it.Add(panel)).End();
        if (_loadingPanel is not null) _loadingPanel.Object.Order = Object.Children.Count;
        it.Add(new BusyWhileOpen());
        return panel;
    }

    /// <summary>Shows a loading spinner and blocks all touches until the returned object is disposed.</summary>
    /// <param name="pressed">The button at whose end the spinner is shown, or null for the centre of the view.</param>
    public IDisposable EnableLoadingSpinner(Button? pressed = null)
    {
        var hold = Waiting.Take();
        _spinner.Object.Position = Vector2.Zero;
        if (pressed?.Object.Find<Area>() is { } button)
            _spinner.Object.WorldPosition = button.Object.WorldPosition + new Vector2(button.Width / 2 - 64, 0);
        return hold;
    }

    /// <summary>Removes all popups at once, without their closing animations.</summary>
    public void DestroyPopup()
    {
        // Start with the topmost popup. Destroying it brings back the popup from which it was opened, which must then go as well.
        for (var i = Object.Children.Count - 1; i >= 0; i--)
            if (Object.Children[i].Find<VaziRiza>() is not null)
                Object.Children[i].Destroy();
    }

    internal static RVPopupCanvas Build(SceneObject below, int order)
    {
        var it = below.Add(nameof(RVPopupCanvas));
        it.Add(new Canvas { Order = order });
        it.Add(new TouchReceiver());
        it.Add(new Area()).SetSize(View.Size);
        return it.Add(new RVPopupCanvas());
    }

    void ShowSpinner(bool isOn)
    {
        if (_loadingPanel is null)
        {
            _loadingPanel = this.Part("LoadingPanel", View.Cover.X, View.Cover.Y);
            _loadingPanel.TakesTouches = true;
            _spinner = _loadingPanel.Spinner().Object.Add(new Tint());
        }
        _loadingPanel.Object.IsOn = isOn;
        _loadingPanel.Object.Order = Object.Children.Count;
        if (!isOn) return;
        _spinner.Alpha = 0;
        _spinner.TweenAlpha(1, 0.2f).Delay(UntilSpinner).InRealTime();
    }
}
