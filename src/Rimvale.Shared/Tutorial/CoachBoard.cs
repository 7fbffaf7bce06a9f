namespace Rimvale.Shared;

/// <summary>The valley's goat, who holds a board with what a lesson has to say. The board is as wide as its words.</summary>
public sealed class CoachBoard : Component, IUIParent
{
    /// <summary>The room that the coach needs above the board.</summary>
    public const float CoachHeight = 376;

    /// <summary>The room below the board that the hint needs.</summary>
    public const float HintHeight = 80;

    // Real seconds.
    const float Arrival = 0.3f;
    const float Leaving = 0.15f;
    const float HintPop = 0.075f;

    /// <summary>The narrowest board on which he finds room.</summary>
    public const float LeastWidth = 448;

    const float LineHeight = 56;
    const float MostWidth = 860;
    const float Margin = 64;
    const float PaperEdge = 104;

    /// <summary>Where he stands, seen from the board's upper left corner.</summary>
    const float Coach = 168;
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

    /// <summary>Whether he says something.</summary>
    public bool IsShown { get; private set; }

    public string Text => _words.Text;

    /// <summary>The size of the board without him.</summary>
    public Vector2 Size => Object.Get<Area>().Size;

    public static CoachBoard Build(IUIParent on) => on.Part("Coach").Object.Add<CoachBoard>();

    /// <summary>Makes the pictures ready that are seen when he comes.</summary>
    public static ArtLoad LoadArt(Host host) => host.Art.Load(Pictures.Select(name => host.Art[name]));

    /// <summary>Puts the board's middle somewhere. Whoever is mirrored looks to the left.</summary>
    public void Place(Vector2 middle, bool looksLeft = false)
    {
        Object.Position = middle;
        var side = looksLeft ? -1 : 1;
        var x = side * (Coach - Size.X / 2);
        _goat.Object.Position = new(x, Size.Y / 2);
        _goat.Object.Scale = new(0.84f * side, 0.84f);
        _hooves.Object.Position = new(x, Size.Y / 2);
    }

    /// <summary>Says something. If he is there already, only his words change.</summary>
    /// <param name="text">The words.</param>
    /// <param name="room">How wide the board should be at most. Words that don't get along with it are said as wide as they need.</param>
    public void Say(string text, float room = MostWidth)
    {
        HideHint();
        _words.Text = text;
        // At most two lines, of which neither is nearly empty.
        _words.Wraps = false;
        Object.Get<Area>().SetSize(new(2 * MostWidth, PaperEdge));
        var width = _words.Measure().X;
        var (one, two) = (width + Margin * 2, Math.Clamp(width * 0.58f + Margin * 2, LeastWidth, MostWidth));
        var isLong = one > MostWidth || one > room && two <= room;
        _words.Wraps = isLong;
        var board = isLong ? two : MathF.Max(one, LeastWidth);
        Object.Get<Area>().SetSize(new(board, PaperEdge + LineHeight * (isLong ? 2 : 1)));
        if (IsShown) return;

        IsShown = true;
        Object.IsOn = true;
        _motion?.Stop();
        Object.Scale = Vector2.Zero;
        _arrival = Run(Arrive());

        // Whole, or his words would hang in the air before him.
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

    /// <summary>Tells that any tap goes on.</summary>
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
        // To be read whatever lies behind it.
        _hint = this.Part("Hint", 0, 60).AtBottom(-76);
        _hint.Picture("kit/pill").Filling().Color = Palette.Ink.WithAlpha(0.75f);
        _hint.Width = _hint.Words("ftue_tap_continue", TextStyles.Button).Filling().Measure().X + 64;
        _hint.Object.IsOn = false;
        Object.IsOn = false;
    }
}
