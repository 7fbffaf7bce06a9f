namespace Rimvale.Game;

/// <summary>
/// The base of all panels. While a panel is switched on, it is on the back stack, and is notified when another panel closes. A panel builds
/// its contents in <see cref="Component.OnCreated"/>.
/// </summary>
public abstract class VaziRiza : Component, IUIParent, IPending
{
    MainGameHandler? _game;
    BackEntry? _backEntry;
    IDisposable? _focus;
    bool _hasLedBack;

    /// <summary>The panel's name on the back stack and in analytics. If it is empty, the back key can't close the panel.</summary>
    public virtual string panelName => GetType().Name;

    /// <summary>The name of the panel or menu page from which this panel was opened.</summary>
    public string previousPanelName { get; private set; } = "";

    /// <summary>The panel's scale while it is open.</summary>
    public virtual float requiredScale => 1;

    /// <summary>Whether a tap beside the panel closes it.</summary>
    public virtual bool dismissPopupWithoutsideTouch => false;

    /// <summary>How dark everything below the panel gets, from 0 to 1.</summary>
    protected internal virtual float Darkness => 0.6f;

    /// <summary>Whether the panel is on the back stack.</summary>
    public bool isBackEnabled => _backEntry is { IsWaiting: true };

    public bool IsClosing { get; private set; }

    /// <summary>Whether this panel is hidden because another panel was opened from it.</summary>
    public bool IsHidden => Motion.IsHidden;

    /// <summary>Whether the panel has been destroyed or switched off.</summary>
    public bool IsDone => !IsActiveInHierarchy;

    protected MainGameHandler game =>
        _game ??= MainGameHandler.Find(Host) ?? throw new InvalidOperationException($"{panelName} needs a MainGameHandler.");

    /// <summary>Whether the panel is only a short message, so that the panel below still counts as the one that the player is on.</summary>
    protected virtual bool SkipPanelName => false;

    /// <summary>Whether the back key closes the panel. If not, the key does nothing while this panel is on top.</summary>
    protected virtual bool ClosesWithBack => true;

    /// <summary>Whether this panel, if it is hidden, appears again when the panel that was opened from it closes.</summary>
    protected virtual bool ComesBack => true;

    /// <summary>Whether the panel closes without raising <see cref="BackButtonCallBacks.OnBack"/>.</summary>
    protected virtual bool skipOnBackEvent => false;

    PlayUiAnimation Motion =>
        field ??= Object.Find<PlayUiAnimation>() ?? Object.Add(new PlayUiAnimation { Arrives = false, requiredScale = requiredScale });

    /// <summary>Creates the panel's animations for opening and closing.</summary>
    protected internal virtual PlayUiAnimation MakeMotion() => new() { requiredScale = requiredScale };

    /// <summary>Puts the panel on the back stack. This happens automatically when the panel is switched on.</summary>
    public void RegisterAndroidBack()
    {
        if (panelName == "" || isBackEnabled) return;
        _backEntry = game.AndroidNativeHandle.Subscribe(panelName, AndroidBack, Object.FindAbove<Canvas>()?.Order ?? 0);
    }

    /// <summary>Removes the panel from the back stack.</summary>
    public void OnDeRegister() => _backEntry?.Dispose();

    /// <summary>Hides this panel because another panel was opened from it. When the other panel closes, this one appears again.</summary>
    public void Hide() => Motion.Hide();

    /// <summary>Closes the panel. The back key and the panel's close button call this.</summary>
    public virtual void OnClose()
    {
        if (IsClosing) return;
        SetClosing(true);
        OnDeRegister();
        // Release the keyboard focus now, so that the player can continue with the keyboard during the closing animation.
        Release(_focus);
        LeadBack();
        Motion.PlayCloseTransition();
        Run(Leave());

        IEnumerator<Wait> Leave()
        {
            yield return Wait.RealSeconds(PlayUiAnimation.CloseSeconds);
            try { OnCloseButtonAction(); }
            finally { Object.Destroy(); }
        }
    }

    /// <summary>Loads the panel's images, so that the panel needn't appear piece by piece.</summary>
    protected ArtLoad LoadPictures()
    {
        var sprites = new List<Sprite>();
        Object.CollectBelow(sprites);
        return Host.Art.Load(sprites.Select(static sprite => sprite.Picture).OfType<Picture>().Distinct());
    }

    /// <summary>Called when the panel is switched on, before <see cref="OnRVEnable"/>.</summary>
    protected virtual void Init() { }

    /// <summary>Called when the panel is switched on, after <see cref="Init"/>.</summary>
    protected virtual void OnRVEnable() { }

    protected virtual void OnRvDestroy() { }

    /// <summary>Called at the end of the closing animation, just before the panel is destroyed.</summary>
    protected virtual void OnCloseButtonAction() { }

    protected override void OnSwitchedOn()
    {
        // A panel can also be shown in a scene without a game.
        _game ??= MainGameHandler.Find(Host);
        if (_game is null) return;
        SetClosing(false);
        _hasLedBack = false;
        RegisterAndroidBack();
        Init();
        OnRVEnable();
        RecordOrigin();
        Listen(game.BackButtonCallBacks.OnBack, HearBack);
        Listen(game.BackButtonCallBacks.OnGone, (name, origin) => previousPanelName = previousPanelName == name
            ? origin
            : previousPanelName);
        _focus = DisposeAtEnd(Host.Focus.BeginScope(Object));
    }

    protected override void OnSwitchedOff()
    {
        if (_game is not null) OnDeRegister();
    }

    protected override void OnDestroyed()
    {
        if (_game is null) return;
        LeadBack();
        OnRvDestroy();
    }

    /// <summary>
    /// Notifies the panel from which this one was opened, so that it appears again. Called when this panel closes, or when it is destroyed
    /// without having been closed.
    /// </summary>
    void LeadBack()
    {
        if (_hasLedBack) return;
        _hasLedBack = true;
        if (previousPanelName != "")
        {
            game.BackButtonCallBacks.OnGone.Listeners?.Invoke(panelName, previousPanelName);
            if (game.runTimeInfoHandler.currentScreenPanel == panelName) game.runTimeInfoHandler.currentScreenPanel = previousPanelName;
        }
        if (!skipOnBackEvent) game.BackButtonCallBacks.OnBack.Listeners?.Invoke(previousPanelName);
    }

    void AndroidBack()
    {
        if (!ClosesWithBack)
        {
            RegisterAndroidBack();
            return;
        }
        SoundManager.Of(Host).playSound(SoundId.SOUND_ID_SFX_RIMVALE_BUTTON_TAP);
        OnClose();
    }

    void RecordOrigin()
    {
        var current = game.runTimeInfoHandler.currentScreenPanel;
        // If this panel is only shown again, keep the name of the panel from which it was first opened.
        if (SkipPanelName || current == panelName) return;
        previousPanelName = current;
        game.runTimeInfoHandler.currentScreenPanel = panelName;
    }

    /// <summary>Called when another panel has closed.</summary>
    /// <param name="gotoScreen">The name of the panel or menu page from which it had been opened.</param>
    void HearBack(string gotoScreen)
    {
        if (IsHidden && ComesBack && panelName != "" && gotoScreen == panelName) Motion.PlayAnimation();
    }

    /// <summary>Sets whether the panel is closing. A closing panel doesn't receive touches.</summary>
    void SetClosing(bool isClosing)
    {
        IsClosing = isClosing;
        if (Object.Find<Area>() is { } area) area.SubtreeIgnoresTouches = isClosing;
    }
}
