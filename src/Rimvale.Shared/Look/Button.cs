namespace Rimvale.Shared;

/// <summary>
/// A key that sinks under the finger and does something when it is let go. It acts once: until everything is over that a press set going,
/// such as a request or a screen that it opened, it stays down and takes no other.
/// </summary>
public sealed class Button : Control, IPointerDown, IPointerUp, IPointerClick, IFocusable
{
    const float KeyboardPress = 0.1f;

    /// <summary>The real seconds in which a second press is the same one by mistake.</summary>
    const float Rest = 0.3f;

    /// <summary>How strong what lies beside the word is seen on a key that can't be used.</summary>
    const float Faded = 0.55f;

    static readonly Color Pressed = new(205, 205, 220);

    bool _isDown;
    bool _isBusy;

    public event Action? Clicked;

    /// <summary>Whether every press counts, however quickly they come, as on an arrow that leafs through pages.</summary>
    public bool Repeats { get; set; }

    /// <summary>What a press sounds like; nothing for one that changes nothing.</summary>
    public SoundId? Sound { get; set; } = SoundId.SOUND_ID_SFX_RIMVALE_BUTTON_TAP;

    /// <summary>The pictures of the key; none for an invisible one.</summary>
    public ButtonLook? Look
    {
        get;
        set
        {
            field = value;
            if (IsActiveInHierarchy) Refresh();
        }
    }

    /// <summary>What gets darker under the finger, of a button without a key.</summary>
    public Tint? Light { get; init; }

    /// <summary>What lies on the key and sinks with it.</summary>
    public SceneObject? Face { get; init; }

    /// <summary>Whether a button that can't be used looks as if it could.</summary>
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

    /// <summary>Does what a click does.</summary>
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
            // A price rests like the word beside it, unless it has a colour of its own.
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

/// <summary>The pictures of a button: "kit/button-main" and its like, one for each state.</summary>
/// <param name="Shape">Such as "button" or "round".</param>
/// <param name="Color">Such as "main".</param>
/// <param name="Lip">How high the key stands, in points.</param>
public sealed record ButtonLook(string Shape, string Color, float Lip)
{
    /// <summary>The colour of what can't be used. A button that bears it by itself can be pressed, to tell why not.</summary>
    public const string Disabled = "disabled";

    /// <summary>How far the middle of the face lies above the middle of the whole.</summary>
    internal float Rise => Lip / 2;

    internal string PictureOf(bool isDown, bool isFaded) =>
        $"kit/{Shape}-{(isFaded ? Disabled : Color)}{(isDown ? "-pressed" : "")}";
}
