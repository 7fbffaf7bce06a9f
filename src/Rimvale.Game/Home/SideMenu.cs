namespace Rimvale.Game;

/// <summary>The screens of the menu, from the top down.</summary>
public enum MENU_SCREEN { LEAGUES, TEAMS, HOME, COLLECTION, STORE }

/// <summary>
/// The rail with the buttons for the menu's screens. A tile is behind the button of the current screen, and moves along when the pages
/// scroll.
/// </summary>
public sealed class SideMenu : Component, IUIParent
{
    public const float Width = 196;

    const float Pitch = 208;

    readonly List<SideMenuEntry> _entries = [];
    readonly List<Button> _buttons = [];
    Area _rail = null!;
    Area _slider = null!;
    Vector2 _window;

    /// <summary>Raised when the player presses the button of a screen.</summary>
    public event Action<MENU_SCREEN>? Selected;

    /// <summary>Returns the pictures of the rail, which are loaded before the scene opens.</summary>
    public static IEnumerable<Picture> PicturesOf(Host host) =>
    [
        .. Enum.GetValues<MENU_SCREEN>().Select(screen => host.Art[$"home/menu-{NameOf(screen)}"]),
        host.Art["home/rail"], host.Art["kit/tile-gold"], host.Art["kit/shadow"], host.Art["kit/notice-badge"],
        host.Art["kit/notice-badge-wide"],
    ];

    /// <summary>Returns the badge with a number on the button of a screen.</summary>
    public NoticeBadge BadgeOf(MENU_SCREEN screen) => _entries[(int)screen].Badge;

    /// <summary>Returns the button that leads to a screen.</summary>
    public Button ButtonOf(MENU_SCREEN screen) => _buttons[(int)screen];

    /// <summary>
    /// Moves the tile to a position between the first button (0) and the last one (1). The button closest to the tile is drawn largest.
    /// </summary>
    public void SetSliderValue(float value)
    {
        var place = Math.Clamp(value, 0, 1) * (_entries.Count - 1);
        _slider.Object.Position = new(_slider.Object.Position.X, PlaceOf(place));
        for (var i = 0; i < _entries.Count; i++) _entries[i].Show(Math.Max(0, 1 - MathF.Abs(place - i)));
    }

    /// <summary>Sets the current screen. Its button makes no sound, because it leads nowhere.</summary>
    public void UpdateCurrentScreenIndex(MENU_SCREEN screen)
    {
        for (var i = 0; i < _buttons.Count; i++) _buttons[i].Sound = i == (int)screen ? null : SoundId.SOUND_ID_SFX_RIMVALE_BUTTON_TAP;
    }

    /// <summary>Shows an arrow on the leagues' button: upwards if the player has a better rank now, downwards if it is worse.</summary>
    public void EnableLeaguesArrow(bool isUp) => _entries[(int)MENU_SCREEN.LEAGUES].ShowArrow(isUp);

    public void DisableArrows() => _entries[(int)MENU_SCREEN.LEAGUES].ShowArrow(null);

    protected override void OnCreated()
    {
        this.Sized(Width, View.Size.Y);
        _rail = this.Picture("home/rail").Object.Get<Area>();
        _rail.TakesTouches = true;
        _slider = this.Part("Slider", 234, 224).AtLeft(-30);
        _slider.Picture("kit/shadow").Filling(top: 10, bottom: -10);
        _slider.Picture("kit/tile-gold").Filling();
        foreach (var screen in Enum.GetValues<MENU_SCREEN>())
        {
            var entry = this.Part($"{screen}", Width - 16, Pitch).AtLeft(0, PlaceOf((int)screen));
            _buttons.Add(entry.MakeButton(() => Selected?.Invoke(screen)));
            _entries.Add(entry.Object.Add(new SideMenuEntry(NameOf(screen))));
        }
        Fit();
        SetSliderValue((float)MENU_SCREEN.HOME / (_entries.Count - 1));
    }

    protected override void OnLateFrame()
    {
        if (Host.View.Window != _window) Fit();
    }

    static string NameOf(MENU_SCREEN screen) => screen.ToString().ToLowerInvariant();

    static float PlaceOf(float entry) => Pitch * ((int)MENU_SCREEN.HOME - entry);

    /// <summary>Places the rail at the window's left edge, and makes it as tall as the window.</summary>
    void Fit()
    {
        _window = Host.View.Window;
        var beyond = Vector2.Max(Vector2.Zero, _window - View.Size);
        this.AtLeft(-beyond.X / 2);
        _rail.Sized(Width, View.Size.Y + beyond.Y + 2);
    }
}

/// <summary>The contents of a button on the rail: icon, name and badge.</summary>
sealed class SideMenuEntry(string name) : Component, IUIParent
{
    const float minScale = 7 / 6f;

    /// <summary>The maximum size of the icon on the tile.</summary>
    static readonly Vector2 Largest = new(148, 130);

    Sprite _sign = null!;
    Label _name = null!;
    Label _heading = null!;
    Area? _arrow;
    float _maxScale;

    public NoticeBadge Badge { get; private set; } = null!;

    /// <param name="part">
    /// How close the rail's tile is to this button: from 0, when it is behind another button, to 1, when it is behind this one.
    /// </param>
    public void Show(float part)
    {
        _sign.Object.Scale = new(float.Lerp(minScale, _maxScale, part));
        _sign.Object.Position = Vector2.Lerp(new(-2, 24), new(6, 32), part);
        _name.Object.Position = _heading.Object.Position = Vector2.Lerp(new(-2, -56), new(6, -65), part);
        _name.Object.Scale = new(float.Lerp(1, 1.27f, part));
        _heading.Object.Scale = new(float.Lerp(0.79f, 1, part));
        // One text fades out before the other appears, because both together would be unreadable.
        (_name.Alpha, _heading.Alpha) = (Math.Clamp(1 - 2 * part, 0, 1), Math.Clamp(2 * part - 1, 0, 1));
        // The current screen needs no badge: the player sees there what is new.
        Badge.Object.Scale = new(1 - part);
    }

    public void ShowArrow(bool? isUp)
    {
        _arrow?.Object.Destroy();
        _arrow = null;
        if (isUp is not { } up) return;
        _arrow = this.Picture(up ? "icons/arrow-up" : "icons/arrow-down", 56, 56).At(58, 68).Object.Get<Area>();
        _arrow.Object.TweenPosition(_arrow.Object.Position + new Vector2(0, up ? 8 : -8), 0.5f).Ease(Easing.InOutQuad)
            .BackAndForth().InRealTime();
    }

    protected override void OnCreated()
    {
        _sign = this.Picture($"home/menu-{name}");
        var room = Largest / _sign.Picture!.Size;
        _maxScale = Math.Min(room.X, room.Y);
        _name = this.Words($"menu_{name}", TextStyles.TextOnDark).Sized(168, 40);
        _heading = this.Words($"menu_{name}", TextStyles.Button).Sized(160, 52);
        Badge = this.Badge().At(58, 68);
    }
}
