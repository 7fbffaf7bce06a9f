using System.Globalization;

namespace Rimvale.Game;

/// <summary>The shelf with all team badges, for players who want to start a team.</summary>
/// <param name="pressed">Called with the index of the badge that was clicked.</param>
sealed class BadgeShelf(Action<int> pressed) : Component, IUIParent
{
    // Points of the design sheet, from the left and from the top.
    const float Top = 968;
    const float Height = 112;
    const float BadgeY = 898;
    const float BadgeHeight = 160;
    const float Begin = 296;
    const float Pitch = 152;

    const float BadgeScale = 0.84f;

    readonly List<SceneObject> _badges = [];
    ScrollView _scroll = null!;
    Sprite _board = null!;
    Vector2 _window;

    public static IEnumerable<string> Pictures =>
        [.. Enumerable.Range(0, TeamBadges.Count).Select(static place => TeamBadges.PictureOf(TeamBadges.IdOf(place))),
            "collection/shelf", "icons/coin"];

    public SceneObject this[int place] => _badges[place];

    /// <summary>Scrolls to a badge.</summary>
    public void Reveal(int place) => _scroll.Reveal(_badges[place].Get<Area>());

    /// <summary>Scrolls to the first badge, and lets the badges pop up on the shelf.</summary>
    public void Arrive()
    {
        _scroll.NormalizedPosition = new(0, 1);
        for (var i = 0; i < _badges.Count; i++)
        {
            _badges[i].StopTweens();
            _badges[i].Scale = Vector2.Zero;
            _badges[i].TweenScale(BadgeScale, 0.3f).Ease(Easing.OutBack).Delay(0.1f + 0.02f * i).InRealTime();
        }
    }

    /// <summary>Lowers the shelf out of the window.</summary>
    public void Leave() => Object.TweenPosition(new(0, -300), 0.25f).Ease(Easing.InQuad).InRealTime();

    protected override void OnCreated()
    {
        _board = this.Picture("collection/shelf");
        var title = this.Words("find_teams_start", TextStyles.Button with { Size = 30, OutlineWidth = 4 });
        var hint = this.Words("find_teams_badge",
            TextStyles.TextOnDark with { Size = 26, Fill = Color.FromHex("#D9CCF7"), Weight = FontWeight.SemiBold });
        var price = PriceTag.Build(this, "icons/coin", Wording.Plain(TeamRules.Price.ToString("N0", CultureInfo.CurrentCulture)),
            TextStyles.TextOnDark with { Weight = FontWeight.Bold });
        var x = 232f;
        foreach (var (it, width) in ((Component, float)[])[(title, title.Measure().X), (hint, hint.Measure().X), (price, price.Width)])
        {
            it.Sized(width + 4, 44).AtTopLeft(x, 1000);
            x += width + 26;
        }
        _scroll = this.SideScroll(View.Size.X, BadgeHeight);
        _scroll.Area.ClipsContent = false;
        _scroll.Margin = Begin - 80;
        _scroll.OuterScrollView = Object.Parent!.FindAbove<ScrollView>();
        for (var i = 0; i < TeamBadges.Count; i++)
        {
            var place = i;
            var area = _scroll.Content.Part("Badge", 160, 176).AtLeft(Begin + Pitch * i - 80);
            area.Picture(TeamBadges.PictureOf(TeamBadges.IdOf(i)));
            area.MakeButton(() => pressed(place));
            area.Object.Scale = new(BadgeScale);
            _badges.Add(area.Object);
        }
        _scroll.Content.Width = Begin + Pitch * TeamBadges.Count;
        Fit();
    }

    protected override void OnLateFrame()
    {
        if (Host.View.Window != _window) Fit();
    }

    void Fit()
    {
        _window = Host.View.Window;
        var width = TeamRope.FitToWindow(_scroll, BadgeHeight, BadgeY);
        // Make the board wide enough that its ends aren't visible.
        _board.Sized(width, Height).At(150, View.Size.Y / 2 - Top - Height / 2);
    }
}
