namespace Rimvale.Game;

/// <summary>A board as wide as the window, with a row of items that scrolls sideways.</summary>
/// <param name="y">The board's upper edge, relative to the middle of the page.</param>
/// <param name="height">How much of the items is visible above the board.</param>
/// <param name="isBefore">Whether the board is drawn in front of the items and hides their lower ends.</param>
public sealed class CardShelf(float y, float height, bool isBefore) : Component, IUIParent
{
    /// <summary>The x position where the first item begins, to the right of the menu's rail.</summary>
    public const float Begin = 232;

    const float BoardHeight = 72;

    static readonly TextStyle NameStyle = TextStyles.Button with { Size = 26, OutlineWidth = 4, ShadowDrop = 3 };

    readonly List<(Label Label, float Width, float From, float To)> _names = [];
    Area _board = null!;
    Area _words = null!;
    Vector2 _window;

    public ScrollView Scroll { get; private set; } = null!;

    /// <summary>The area that holds the items. Their positions count from its left end.</summary>
    public Area Content => Scroll.Content;

    /// <summary>The x position where the next item would begin, which determines how far the shelf scrolls.</summary>
    public float Length
    {
        set => Content.Width = value + 56;
    }

    /// <summary>
    /// Writes a name on the board, below the items between two positions. It stays in view as long as any of these items does.
    /// </summary>
    public void AddName(Wording words, float from, float to)
    {
        var name = _words.Words(words, NameStyle);
        var width = name.Measure().X + 8;
        _names.Add((name.Sized(width, 40), width, from, to));
        PlaceNames();
    }

    public void ClearNames()
    {
        foreach (var name in _names) name.Label.Object.Destroy();
        _names.Clear();
    }

    protected override void OnCreated()
    {
        if (!isBefore) AddBoard();
        Scroll = this.SideScroll(View.Size.X, height + BoardHeight).At(0, y + (height - BoardHeight) / 2);
        // Vertical drags scroll through the menu's pages.
        Scroll.Margin = Begin;
        Scroll.OuterScrollView = Object.Parent!.FindAbove<ScrollView>();
        if (isBefore) AddBoard();
        Scroll.Scrolled += PlaceNames;
        Fit();
    }

    protected override void OnLateFrame()
    {
        if (Host.View.Window != _window) Fit();
    }

    void AddBoard()
    {
        _board = this.Picture("collection/shelf").Object.Get<Area>();
        _words = this.Part("Words");
    }

    void Fit()
    {
        _window = Host.View.Window;
        var width = Math.Max(_window.X, View.Size.X);
        Scroll.Sized(width, height + BoardHeight);
        // The board's left end is hidden behind the menu's rail, and its right end is outside the window.
        _board.Sized(width, BoardHeight).At(150, y - BoardHeight / 2);
        PlaceNames();
    }

    void PlaceNames()
    {
        var edge = Scroll.Area.Min.X;
        var begin = Content.Object.Position.X + Content.Min.X;
        foreach (var (label, width, from, to) in _names)
        {
            var left = Math.Clamp(edge + Begin, begin + from, begin + Math.Max(from, to - width));
            label.Object.Position = new(left + width / 2, y - 32);
        }
    }
}
