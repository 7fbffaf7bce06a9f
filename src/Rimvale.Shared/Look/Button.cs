namespace Rimvale.Shared;

/// <summary>
/// A button that sinks while it is pressed and acts when it is released. It stays down and ignores further presses until everything that it
/// started has ended, such as a request or a screen that it opened.
/// </summary>
public sealed class Button : Control, IPointerDown, IPointerUp, IPointerClick, IFocusable
{
    const float KeyboardPress = 0.1f;

    /// <summary>How long the button ignores further presses after one, in real seconds. Such quick presses are accidental.</summary>
    const float Rest = 0.3f;

    /// <summary>The opacity of the icons on a disabled button.</summary>
    const float Faded = 0.55f;

    static readonly Color Pressed = new(205, 205, 220);

    bool _isDown;
    bool _isBusy;

    public event Action? Clicked;

    /// <summary>Whether every press counts, however quickly they follow each other, as on an arrow that turns pages.</summary>
    public bool Repeats { get; set; }

    /// <summary>The sound of a press, or null for none.</summary>
    public SoundId? Sound { get; set; } = SoundId.SOUND_ID_SFX_RIMVALE_BUTTON_TAP;

    /// <summary>The pictures of the button. Null if it is invisible or has pictures of its own.</summary>
    public ButtonLook? Look
    {
        get;
        set
        {
            field = value;
            if (IsActiveInHierarchy) Refresh();
        }
    }

    /// <summary>The tint that darkens a button without a Look while it is pressed.</summary>
    public Tint? Light { get; init; }

    /// <summary>The object with the text and the icons on the button. It sinks with the button.</summary>
    public SceneObject? Face { get; init; }

    /// <summary>Whether the button looks enabled even while it is disabled.</summary>
    public bool KeepsLook { get; set; }

    public bool CanFocus => IsEnabled && IsActiveInHierarchy;

    public bool IsCloseButton { get; set; }

    public bool IsMain { get; set; }

    public bool IsCostlyOrFinal { get; set; }

    public void OnPointerDown(Pointer pointer)
    {
        if (!_isBusy) Sink(IsEnabled);
    }

    public void OnPointerUp(Pointer pointer)
    {
        if (!_isBusy) Sink(false);
    }

    public void OnPointerClick(Pointer pointer) => Click();

    /// <summary>Acts as if the player had clicked the button.</summary>
    public void Click()
    {
        if (!IsEnabled || _isBusy) return;
        if (Sound is { } sound) SoundManager.Of(Host).playSound(sound);
        if (Repeats) Clicked?.Invoke();
        else Run(Act());

        IEnumerator<Wait> Act()
        {
            PlayerAction? playerAction = null;
            try
            {
                _isBusy = true;
                Host.Pointers.IgnoreDoubleClick(Object);
                playerAction = Host.RunPlayerAction(() => Clicked?.Invoke(), Object);
                if (!playerAction.IsDone) Sink(true);
                yield return Wait.RealSeconds(Rest);
                yield return Wait.For(playerAction);
            }
            finally
            {
                playerAction?.End();
                _isBusy = false;
                Sink(false);
            }
        }
    }

    public bool TryHandle(Stroke stroke)
    {
        if (stroke.Key != Key.Enter) return false;
        if (!_isDown && !_isBusy) Run(Press());
        return true;

        IEnumerator<Wait> Press()
        {
            Sink(true);
            yield return Wait.RealSeconds(KeyboardPress);
            Sink(false);
            Click();
        }
    }

    protected override void OnSwitchedOff() => _isDown = false;

    protected override void Refresh()
    {
        if (Look is not { } look)
        {
            Light?.Color = _isDown ? Pressed : Color.White;
            return;
        }
        var isFaded = !IsEnabled && !KeepsLook || look.Color == ButtonLook.Disabled;
        if (Object.Find<Sprite>() is { } sprite) sprite.Picture = Host.Art[look.PictureOf(_isDown, isFaded)];
        if (Face is null) return;
        Face.Position = Face.Position with { Y = Area.Center.Y + look.Rise - (_isDown ? look.Lip : 0) };
        var label = Face.FindBelow<Label>();
        if (label is not null) Write(label);
        foreach (var other in Face.Children)
        {
            if (other == label?.Object) continue;
            // A price gets the same colours as the button's text, unless it has a colour of its own.
            if (other.Find<Label>() is { } price && (price.Style.Fill == Palette.Paper || price.Style.Fill == Palette.PaleMist))
                Write(price);
            else if ((other.Find<Tint>() ?? (isFaded ? other.Add<Tint>() : null)) is { } tint) tint.Alpha = isFaded ? Faded : 1;
        }

        void Write(Label text) => text.Style = text.Style with
        {
            Fill = isFaded ? Palette.PaleMist : Palette.Paper,
            Outline = isFaded ? Palette.DeepMist : Palette.Ink,
        };
    }

    void Sink(bool isDown)
    {
        if (isDown == _isDown) return;
        _isDown = isDown;
        if (IsActiveInHierarchy) Refresh();
    }
}

/// <summary>The pictures of a button, one for each state, such as "kit/button-main" and "kit/button-main-pressed".</summary>
/// <param name="Shape">The shape in the pictures' names, such as "button" or "round".</param>
/// <param name="Color">The colour in the pictures' names, such as "main".</param>
/// <param name="Lip">How far the button sinks when it is pressed, in points.</param>
public sealed record ButtonLook(string Shape, string Color, float Lip)
{
    /// <summary>
    /// The colour of disabled buttons. An enabled button can have it too: a press then tells the player why the action isn't available.
    /// </summary>
    public const string Disabled = "disabled";

    /// <summary>How far the text and the icons are above the middle of the button while it isn't pressed, in points.</summary>
    internal float Rise => Lip / 2;

    internal string PictureOf(bool isDown, bool isFaded) =>
        $"kit/{Shape}-{(isFaded ? Disabled : Color)}{(isDown ? "-pressed" : "")}";
}
