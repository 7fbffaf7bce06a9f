/*
 * Builds two complete faces for one tab, a current and an other one, and switches between them
 * instead of restyling a single face. OnCreated makes both through Fill, which adds the icon and
 * the label, and ends with the other face showing. Fit then lays out both faces for a width, and
 * ShowCurrent turns one on and the other off. Both methods use the faces, so they can only be
 * called after OnCreated.
 */
namespace Rimvale.Game;

/// <summary>
/// A tab that leads to a shelf of the store. It looks like a flap of the awning. The current shelf's tab is golden and longer.
/// </summary>
sealed class StoreTab(string category, int place, Action clicked) : Component, IUIParent
{
    public const float Height = 112;

    const float OtherHeight = 96;

    static readonly TextStyle OtherStyle = TextStyles.TextOnDark with { Size = 30, Weight = FontWeight.Bold };

    Area _current = null!;
    Area _other = null!;
    float _width;

    public static IEnumerable<string> Pictures =>
        ["store/awning-current", "store/awning-berry", "store/awning-paper", "icons/gift", "icons/calendar", "icons/coin", "boxes/crate",
            "balls/classic", "balls/light"];

    public void ShowCurrent(bool isCurrent)
    {
        // Checked before the faces are switched below, so the stretch plays only when the tab
        // becomes current, not on repeated calls.
        if (isCurrent && !_current.Object.IsOn)
        {
            _current.Object.Scale = new(1, 0.8f);
            _current.Object.TweenScale(1, 0.2f).Ease(Easing.OutBack).InRealTime();
        }
        (_current.Object.IsOn, _other.Object.IsOn) = (isCurrent, !isCurrent);
        // The current tab overlaps its neighbours, so draw it last.
        if (isCurrent) Object.Order = Object.Parent!.Children.Count;
    }

    /// <summary>Sets the tab's width, and centres the icon and the label in it.</summary>
    public void Fit(float width)
    {
        // The width starts at 0, so the first real width always gets through. A repeated width
        // skips the measuring.
        if (width == _width) return;
        _width = width;
        Object.Get<Area>().Width = width;
        Arrange(_current, 64, 12);
        Arrange(_other, 58, 16);

        void Arrange(Area face, float sign, float gap)
        {
            var label = face.Object.FindBelow<Label>()!;
            label.Sized(0, 0);
            // Long names are cut to leave 20 points free on each side. At width 300 with sign 64
            // and gap 12, words get at most 184, so the line runs from -130 to 130.
            var words = Math.Min(label.Measure().X + 4, width - sign - gap - 40);
            var left = -(sign + gap + words) / 2;
            face.Object.Find("Line/Sign")!.Position = new(left + sign / 2, 0);
            label.Sized(words, 52).At(left + sign + gap + words / 2, 0);
        }
    }

    protected override void OnCreated()
    {
        Object.Get<Area>().MakeButton(clicked);
        // Neighbours alternate: places 0, 2 and 4 are berry, 1 and 3 are paper.
        var isPaper = place % 2 == 1;
        _other = this.Part("Other").Filling(bottom: Height - OtherHeight);
        AddShadow(_other);
        _other.Picture(isPaper ? "store/awning-paper" : "store/awning-berry").Filling();
        Fill(_other, OtherStyle with { Fill = isPaper ? Palette.Ink : Palette.Paper }, 58, 4);
        _current = this.Part("Current").Filling(-4, 0, -4, 0);
        // With the pivot at the top edge, the stretch in ShowCurrent grows downwards.
        _current.MovePivot(new(0.5f, 1));
        AddShadow(_current);
        _current.Picture("store/awning-current").Filling();
        Fill(_current, TextStyles.Button, 64, 2);
        ShowCurrent(false);
    }

    static void AddShadow(Area face)
    {
        var shadow = face.Picture("kit/shadow").Filling(4, 40, 4, -16);
        shadow.Alpha = 0.8f;
    }

    /// <summary>
    /// The sizes passed here, 64 and 58, must match those in Fit, which also finds the icon by the
    /// path "Line/Sign".
    /// </summary>
    void Fill(Area face, TextStyle style, float size, float y)
    {
        var line = face.Part("Line").At(0, -y);
        var sign = line.Part("Sign", size, size);
        switch (category)
        {
            case VDConstants.BALLS_CATEORY:
                BallPicture.Build(sign, BallItem.Classic, 0.83f * size);
                break;
            case VDConstants.STORE_BOXES_CATEGORY:
                sign.Picture("boxes/crate", size, 0.87f * size).At(0, 0);
                break;
            default:
                sign.Picture(category switch
                {
                    VDConstants.STORE_OFFERS_CATEGORY => "icons/gift",
                    VDConstants.STORE_DAILY_CARDS_CATEGORY => "icons/calendar",
                    _ => "icons/coin",
                }, size, size).At(0, 0);
                break;
        }
        line.Words(StoreRow.NameOf(category), style);
    }
}
