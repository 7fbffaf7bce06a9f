namespace Rimvale.Game;

/// <summary>A <see cref="Poster"/> in the row of posters from which the player chooses a way to play.</summary>
public sealed class GameSelectionModeItem(MainGameHandler game, Poster poster, PosterNews news, Action onClickItemCallBack) : Component
{
    const float RiseSeconds = 0.3f;

    static readonly Color Aside = Color.FromHex("#B3A8D6");

    readonly List<(Area Area, Vector2 Aside, Vector2 Middle, float Scale)> _things = [];
    ScrollItem _place = null!;
    Area _plate = null!;
    Sprite _bright = null!;
    Label _name = null!;
    Tint _light = null!;
    Area _clock = null!;
    Label _time = null!;
    Area? _tag;
    PosterTag? _shownTag;

    public Poster Poster => poster;

    public PosterNews News { get; private set; } = news;

    public void Tell(PosterNews news)
    {
        News = news;
        _time.Text = news.Clock is { } seconds ? game.timerManager.DisplayTimer(seconds) : "";
        _clock.Object.IsOn = news.Clock is not null;
        if (news.Tag == _shownTag) return;
        _shownTag = news.Tag;
        if (_tag is not null)
        {
            _things.RemoveAll(thing => thing.Area == _tag);
            _tag.Object.Destroy();
        }
        _tag = news.Tag is { } tag ? AddTag(tag) : null;
        Show();
    }

    /// <summary>Lets the poster rise from below.</summary>
    public void Rise(float delay)
    {
        _place.Face.Object.Position = new(0, -700);
        _place.Face.Object.TweenPosition(Vector2.Zero, RiseSeconds).Ease(Easing.OutBack).Delay(delay).InRealTime();
    }

    protected override void OnCreated()
    {
        _place = Object.Get<ScrollItem>();
        var face = _place.Face;
        var picture = face.Part("Poster", 560, 560).At(0, 104);
        _light = picture.Object.Add(new Tint());
        if (poster.Court is { } court) AddCourt(picture, court);
        picture.Picture(poster.Picture).Object.Position = Vector2.Zero;
        picture.MakeButton(onClickItemCallBack);
        _things.Add((picture, new(0, 104), new(0, 104), 0.95f));

        _plate = face.Part("Plate", 416, 96);
        _plate.Picture("kit/shadow").Filling(0, 10, 0, -10);
        _plate.Picture("kit/tile-night").Filling();
        _bright = _plate.Picture("kit/tile-dusk").Filling();
        _name = _plate.Words(poster.Title, TextStyles.Heading).Filling(20, 8, 20, 16);

        _clock = face.Part("Clock", 232, 64);
        _clock.Picture("kit/chip").Filling();
        _clock.Picture("icons/clock", 72, 72).AtLeft(-14);
        _time = _clock.Text("", TextStyles.Button with { Size = 32, UpperCase = false }).Filling(64, 0, 20, 0);
        _things.Add((_clock, new(8, -184), new(330, -150), 1));
        _place.Moved += Show;
        Tell(News);
        Show();
    }

    /// <summary>Adds the left part of the court's picture, which doesn't include the hoop.</summary>
    static void AddCourt(Area on, Picture court)
    {
        on.Picture("home/mode-frame").Object.Position = Vector2.Zero;
        var window = on.Part("Court", 572, 532).At(0, 0);
        window.ClipsContent = true;
        var land = window.Picture(court).Object;
        (land.Position, land.Scale) = (new(250, 0), new(1.72f));
    }

    Area AddTag(PosterTag tag)
    {
        var sign = _place.Face.Part("Tag", 232, 72);
        sign.Picture("kit/shadow").Filling(0, 10, 0, -10);
        sign.Picture($"kit/tile-{tag.Color}").Filling();
        sign.Picture(tag.Icon, 80, 80).AtLeft(-8, 6).Object.Rotation = 8;
        var words = sign.Words(tag.Words, TextStyles.Button with { Size = 32 });
        // All tags end at the same right edge, however short their text is.
        var width = Math.Min(sign.Size.X, words.Measure().X + 106);
        var outward = (sign.Size.X - width) / 2;
        sign.SetSize(new(width, sign.Size.Y));
        words.Filling(72, 4, 14, 12);
        sign.Object.Rotation = -8;
        _things.Add((sign, new(196 + outward, 290), new(250 + outward, 340), 1));
        return sign;
    }

    /// <summary>Arranges the poster's parts. Posters beside the middle one are smaller and darker.</summary>
    void Show()
    {
        var nearness = _place.Nearness;
        var share = 0.75f + 0.25f * nearness;
        foreach (var (area, aside, middle, scale) in _things)
        {
            area.Object.Position = Vector2.Lerp(aside, middle, nearness);
            area.Object.Scale = new(scale == 1 ? 1 : scale * share);
        }
        _light.Color = Color.Mix(Aside, Color.White, nearness);
        _plate.SetSize(Vector2.Lerp(new(344, 80), new(416, 96), nearness));
        _plate.Object.Position = new(0, float.Lerp(-92, -156, nearness));
        _bright.Alpha = nearness;
        _name.Object.Scale = new(float.Lerp(0.78f, 1, nearness));
    }
}
