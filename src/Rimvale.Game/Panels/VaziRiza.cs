namespace Rimvale.Game;

/// <summary>
/// The base of all panels. While a panel is on, the back key closes it, and it hears when another one goes; from its first moment to its
/// last it hears the panels' bus. What it is made of, it builds in <see cref="Component.OnCreated"/>.
/// </summary>
public abstract class VaziRiza : Component, IUIParent, IPending
{
    MainGameHandler? _game;
    BackEntry? _backEntry;
    IDisposable? _focus;
    bool _hasLedBack;

    /// <summary>The name by which the way back and analytics know the panel. Without one, the back key doesn't see it.</summary>
    public virtual string panelName => GetType().Name;

    /// <summary>The panel from which this one was opened.</summary>
    public string previousPanelName { get; private set; } = "";

    /// <summary>The scale at which the panel rests.</summary>
    public virtual float requiredScale => 1;

    /// <summary>Whether a tap beside the panel closes it.</summary>
    public virtual bool dismissPopupWithoutsideTouch => false;

    /// <summary>How dark everything below the panel gets, from 0 to 1.</summary>
    protected internal virtual float Darkness => 0.6f;

    /// <summary>Whether the back key can close the panel.</summary>
    public bool isBackEnabled => _backEntry is { IsWaiting: true };

    /// <summary>Whether the panel is on its way out.</summary>
    public bool IsClosing { get; private set; }

    /// <summary>Whether the panel waits unseen for the one that was opened from it.</summary>
    public bool IsHidden => Motion.IsHidden;

    /// <summary>Whether the panel has gone.</summary>
    public bool IsDone => !IsActiveInHierarchy;

    protected MainGameHandler game =>
        _game ??= MainGameHandler.Find(Host) ?? throw new InvalidOperationException($"{panelName} needs a game to belong to.");

    /// <summary>Whether the panel is only a word in between, so that the player still counts as being on the one below.</summary>
    protected virtual bool SkipPanelName => false;

    /// <summary>Whether the back key closes the panel. If not, it leads nowhere as long as nothing lies above the panel.</summary>
    protected virtual bool ClosesWithBack => true;

    /// <summary>Whether the panel is seen again when one goes that was opened from it.</summary>
    protected virtual bool ComesBack => true;

    /// <summary>Whether the panel goes without telling the others.</summary>
    protected virtual bool skipOnBackEvent => false;

    PlayUiAnimation Motion =>
        field ??= Object.Find<PlayUiAnimation>() ?? Object.Add(new PlayUiAnimation { Arrives = false, requiredScale = requiredScale });

    /// <summary>How the panel comes and goes above the others.</summary>
    protected internal virtual PlayUiAnimation MakeMotion() => new() { requiredScale = requiredScale };

    /// <summary>Lets the back key close the panel. That is so whenever it is switched on.</summary>
    public void RegisterAndroidBack()
    {
        if (panelName == "" || isBackEnabled) return;
        _backEntry = game.AndroidNativeHandle.Subscribe(panelName, AndroidBack, Object.FindAbove<Canvas>()?.Order ?? 0);
    }

    /// <summary>Takes the panel off the way back.</summary>
    public void OnDeRegister() => _backEntry?.Dispose();

    /// <summary>Makes room for a panel that is opened from here. The panel lives on, and is back when the other one goes.</summary>
    public void Hide() => Motion.Hide();

    /// <summary>Closes the panel. The back key and the panel's cross do this.</summary>
    public virtual void OnClose()
    {
        if (IsClosing) return;
        SetClosing(true);
        OnDeRegister();
        // The player can go on at once, with keys too.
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

    /// <summary>Gets ready what the panel is drawn with. One that came piece by piece would be no sight.</summary>
    protected ArtLoad LoadPictures()
    {
        var sprites = new List<Sprite>();
        Object.CollectBelow(sprites);
        return Host.Art.Load(sprites.Select(static sprite => sprite.Picture).OfType<Picture>().Distinct());
    }

    /// <summary>The panel was switched on. Called first.</summary>
    protected virtual void Init() { }

    /// <summary>The panel was switched on, and is set up.</summary>
    protected virtual void OnRVEnable() { }

    protected virtual void OnRvDestroy() { }

    /// <summary>The panel has closed, and is destroyed after this.</summary>
    protected virtual void OnCloseButtonAction() { }

    protected override void OnSwitchedOn()
    {
        // A scene that is looked at by itself has no game.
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
    /// Shows the panel again from which this one was opened. A panel that is destroyed without being closed does it only then.
    /// </summary>
    void LeadBack()
    {
        if (_hasLedBack) return;
        _hasLedBack = true;
        if (previousPanelName != "")
        {
            game.BackButtonCallBacks.OnGone.Tell?.Invoke(panelName, previousPanelName);
            if (game.runTimeInfoHandler.currentScreenPanel == panelName) game.runTimeInfoHandler.currentScreenPanel = previousPanelName;
        }
        if (!skipOnBackEvent) game.BackButtonCallBacks.OnBack.Tell?.Invoke(previousPanelName);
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
        // A panel that is shown again still goes back to where it came from.
        if (SkipPanelName || current == panelName) return;
        previousPanelName = current;
        game.runTimeInfoHandler.currentScreenPanel = panelName;
    }

    /// <summary>Another panel has gone.</summary>
    /// <param name="gotoScreen">The panel from which it had been opened.</param>
    void HearBack(string gotoScreen)
    {
        if (IsHidden && ComesBack && panelName != "" && gotoScreen == panelName) Motion.PlayAnimation();
    }

    /// <summary>What is on its way out takes no touches any more.</summary>
    void SetClosing(bool isClosing)
    {
        IsClosing = isClosing;
        if (Object.Find<Area>() is { } area) area.IgnoresTouches = isClosing;
    }
}
