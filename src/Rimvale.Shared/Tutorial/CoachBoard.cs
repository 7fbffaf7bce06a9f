namespace Rimvale.Shared;

/// <summary>A board with the text of a lesson, held by the valley's goat. It is as wide as the text needs.</summary>
public sealed class CoachBoard : Component, IUIParent
{
    /// <summary>The space that the goat needs above the board, in points.</summary>
    public const float CoachHeight = 376;

    /// <summary>The space that the hint needs below the board, in points.</summary>
    public const float HintHeight = 80;

    // The lengths of the animations, in real seconds.
    const float Arrival = 0.3f;
    const float Leaving = 0.15f;
    const float HintPop = 0.075f;

    /// <summary>The minimum width of the board in points, so that the goat fits on it.</summary>
    public const float MinWidth = 448;

    const float LineHeight = 56;
    const float MaxWidth = 860;
    const float Margin = 64;
    const float PaperEdge = 104;

    /// <summary>The distance from the middle of the goat to the nearer end of the board, in points.</summary>
    const float Coach = 168;

    /// <summary>The distance from the middle of the goat to each of its hooves, in points.</summary>
    const float Hoof = 112;

    static readonly string[] Pictures =
        ["tutorial/coach", "tutorial/coach-hoof", "tutorial/hole", "kit/panel", "kit/shadow", "kit/focus", "kit/pill"];

    static readonly TextStyle Speech = TextStyles.Text with { Size = 40, Weight = FontWeight.Bold };

    Area _goat = null!;
    Label _words = null!;
    Area _hint = null!;
    Area _hooves = null!;
    Tween? _motion;
    Routine? _arrival;

    public bool IsShown { get; private set; }

    public string Text => _words.Text;

    /// <summary>The size of the board, without the goat.</summary>
    public Vector2 Size => Object.Get<Area>().Size;

    public static CoachBoard Build(IUIParent on) => on.Part("Coach").Object.Add<CoachBoard>();

    /// <summary>Starts to load the pictures for the goat's entrance, including those of the dark layer behind it.</summary>
    public static ArtLoad LoadArt(Host host) => host.Art.Load(Pictures.Select(name => host.Art[name]));

    /// <summary>
    /// Centres the board on a point. A goat that looks left is mirrored, and stands at the board's right end instead of the left one.
    /// </summary>
    public void Place(Vector2 middle, bool looksLeft = false)
    {
        Object.Position = middle;
        var side = looksLeft ? -1 : 1;
        var x = side * (Coach - Size.X / 2);
        _goat.Object.Position = new(x, Size.Y / 2);
        _goat.Object.Scale = new(0.84f * side, 0.84f);
        _hooves.Object.Position = new(x, Size.Y / 2);
    }

    /// <summary>Shows a text on the board. If the goat isn't there yet, it appears.</summary>
    /// <param name="room">
    /// The width in points that the board should not exceed. A text that is too long for two lines of this width gets a wider board.
    /// </param>
    public void Say(string text, float room = MaxWidth)
    {
        HideHint();
        _words.Text = text;
        // Use two lines at most, and leave neither of them nearly empty.
        _words.Wraps = false;
        Object.Get<Area>().SetSize(new(2 * MaxWidth, PaperEdge));
        var width = _words.Measure().X;
        var (one, two) = (width + Margin * 2, Math.Clamp(width * 0.58f + Margin * 2, MinWidth, MaxWidth));
        var isLong = one > MaxWidth || one > room && two <= room;
        _words.Wraps = isLong;
        var board = isLong ? two : MathF.Max(one, MinWidth);
        Object.Get<Area>().SetSize(new(board, PaperEdge + LineHeight * (isLong ? 2 : 1)));
        if (IsShown) return;

        IsShown = true;
        Object.IsOn = true;
        _motion?.Stop();
        Object.Scale = Vector2.Zero;
        _arrival = Run(Arrive());

        // Load all pictures first, or the text would appear before the goat.
        IEnumerator<Wait> Arrive()
        {
            yield return Wait.For(LoadArt(Host));
            Object.Scale = new(0.6f);
            _motion = Object.TweenScale(1, Arrival).Ease(Easing.OutBack).InRealTime();
            _hooves.Object.Scale = Vector2.Zero;
            _hooves.Object.TweenScale(1, 0.12f).Ease(Easing.OutBack).Delay(Arrival * 0.7f).InRealTime();
        }
    }

    public void Leave()
    {
        if (!IsShown) return;
        IsShown = false;
        HideHint();
        _arrival?.Stop();
        _motion?.Stop();
        _motion = Object.TweenScale(0, Leaving).Ease(Easing.InQuad).InRealTime().Then(() => Object.IsOn = false);
    }

    /// <summary>Shows the hint "Tap to continue" below the board.</summary>
    public void ShowHint()
    {
        if (_hint.Object.IsOn) return;
        _hint.Object.IsOn = true;
        _hint.Object.Scale = Vector2.Zero;
        _hint.Object.TweenScale(1, HintPop).InRealTime();
    }

    public void HideHint() => _hint.Object.IsOn = false;

    protected override void OnCreated()
    {
        _goat = this.Part("Goat");
        _goat.Picture("tutorial/coach");
        this.Picture("kit/shadow").Filling(0, 10, 0, -10);
        this.Picture("kit/panel").Filling();
        _words = this.Text("", Speech).Filling(Margin - 16, 24, Margin - 16, 32);
        _hooves = this.Part("Hooves");
        foreach (var x in new[] { -Hoof, Hoof }) _hooves.Picture("tutorial/coach-hoof").Object.Position = new(x, -2);
        // The hint has a dark plate, so that it can be read on any background.
        _hint = this.Part("Hint", 0, 60).AtBottom(-76);
        _hint.Picture("kit/pill").Filling().Color = Palette.Ink.WithAlpha(0.75f);
        _hint.Width = _hint.Words("ftue_tap_continue", TextStyles.Button).Filling().Measure().X + 64;
        _hint.Object.IsOn = false;
        Object.IsOn = false;
    }
}
