/*
 * Draws a past match at full-screen size and shrinks it into the television's window. OnCreated
 * builds the fixed parts, which Show and ShowNothing need. Show turns the snow on at once, and its
 * routine rebuilds the picture underneath from the next frame and turns the snow off when the
 * images are loaded. The scenery and the match have separate areas: the scenery stays while its
 * folder is the same, but the match's area is replaced for each match. ShowNothing leaves the snow
 * on, and OnFrame makes it flicker as long as it is visible.
 */
using static Rimvale.Game.WholeViewPanel;

namespace Rimvale.Game;

/// <summary>
/// The television's picture of a past match: the court with the final score, the balls and cards of both players, and the player's shot
/// statistics.
/// </summary>
sealed class MatchPicture(MainGameHandler game) : Component, IUIParent
{
    public const float Width = 960;
    public const float Height = 540;

    // Durations, in real seconds.
    const float SnowSeconds = 0.15f;
    const float GrainSeconds = 0.05f;

    /// <summary>The distance from one card to the next, in points of the full-screen court.</summary>
    const float CardPitch = 144;

    /// <summary>If a player has more cards than this, they are drawn smaller.</summary>
    const float MaxCards = 3;

    // Positions, in points of the full-screen court, which is scaled down to the television.
    const float CardsHeight = 924;
    static readonly Vector2 Hoop = new(398, 390);
    static readonly float[] Zones = [598, 960, 1322];

    static readonly TextStyle Shots = TextStyles.Heading with { Size = 80, OutlineWidth = 11 };
    static readonly TextStyle Rate = TextStyles.Heading with { Size = 52, OutlineWidth = 9, Fill = Color.FromHex("#FFE38A") };

    Area _sheet = null!;
    Area _land = null!;
    /// <summary>
    /// Null until the first match is shown. Draw and its helpers add everything to this area, so it
    /// must exist before they run.
    /// </summary>
    Area? _match;
    Sprite _snow = null!;
    Label _words = null!;
    /// <summary>
    /// The folder of the scenery that is now in the land area, not the court's name from the match.
    /// </summary>
    string _court = "";
    /// <summary>
    /// The real time from which the snow may change again.
    /// </summary>
    double _grain;

    /// <summary>The routine that shows snow until a match's picture is ready.</summary>
    public Routine? Tuning { get; private set; }

    /// <summary>Returns the percentage of throws from a zone that went in, rounded up.</summary>
    public static long RateOf(long made, long thrown) => thrown == 0 ? 0 : (100 * made + thrown - 1) / thrown;

    /// <summary>Shows a match, after a moment of snow.</summary>
    public void Show(RVMatchData match)
    {
        _words.Object.IsOn = false;
        _snow.Object.IsOn = true;
        // An earlier routine must not go on: it would turn off the snow while this match is still
        // being built.
        Tuning?.Stop();
        Tuning = Run(Tune());

        IEnumerator<Wait> Tune()
        {
            // Measured from the start, so the time for drawing and loading counts towards the
            // minimum duration of the snow.
            var end = Clock.RealNow + SnowSeconds;
            yield return Wait.NextFrame;
            ShowCourt(match.court);
            // This also removes what a stopped routine has left behind.
            _match?.Object.Destroy();
            _match = _sheet.Part("Match", View.Size.X, View.Size.Y);
            Draw(match);
            var sprites = new List<Sprite>();
            // Collects from the whole sheet, so the snow also hides scenery that isn't loaded yet.
            // Sprites without a picture are skipped below.
            _sheet.Object.CollectBelow(sprites);
            yield return Wait.For(Host.Art.Load(sprites.Select(static sprite => sprite.Picture).OfType<Picture>().Distinct()));
            yield return Wait.Until(() => Clock.RealNow >= end);
            _snow.Object.IsOn = false;
        }
    }

    /// <summary>Shows only snow, and a text with the reason.</summary>
    public void ShowNothing(Wording why)
    {
        // Otherwise a routine that is still waiting would turn the snow off behind the text.
        Tuning?.Stop();
        _snow.Object.IsOn = _words.Object.IsOn = true;
        _words.Object.Get<TextLocalizer>().Wording = why;
    }

    protected override void OnCreated()
    {
        var window = this.Part("Window", Width, Height);
        window.ClipsContent = true;
        _sheet = window.Part("Sheet", View.Size.X, View.Size.Y);
        // One factor for both directions keeps the proportions. A view 1920 points wide gives 960
        // / 1920 = 0.5.
        _sheet.Object.Scale = new(Width / View.Size.X);
        _land = _sheet.Part("Land", View.Size.X, View.Size.Y);
        _snow = window.Picture("replay/snow");
        _words = window.Paragraph("log_nothing", Width - 100, 200, TextStyles.Heading with { Size = 48, UpperCase = false });
        _words.Object.IsOn = false;
        this.Picture("replay/screen", Width + 12, Height + 12);
    }

    /// <summary>
    /// Mirrors the snow at random in both directions, so one picture gives four different ones.
    /// Each factor is 0 * 2 - 1 = -1 or 1 * 2 - 1 = 1.
    /// </summary>
    protected override void OnFrame()
    {
        if (!_snow.Object.IsOn || Clock.RealNow < _grain) return;
        _grain = Clock.RealNow + GrainSeconds;
        _snow.Object.Scale = new(Host.Random.Next(2) * 2 - 1, Host.Random.Next(2) * 2 - 1);
    }

    void ShowCourt(string court)
    {
        var folder = Scenery.FolderOf(Host, court);
        // Compares folders, so two courts with the same scenery don't cause a new drawing.
        if (_court == folder) return;
        _court = folder;
        foreach (var child in _land.Object.Children) child.Destroy();
        Scenery.DrawLand(_land, folder, hasPeople: true);
        Put(_land, "replay/zones", 0, 0);
        Put(_land, "match/vignette", 0, 0);
    }

    void Draw(RVMatchData match)
    {
        var summary = match.battleMetaData;
        var far = _match!.Part("Far");
        far.Object.Position = Place(View.Size.X - Hoop.X, Hoop.Y);
        // The hoop's parts are drawn for the near side, so the far one is mirrored. Its tint
        // applies to this area only; the opponent's ball is added to the match's area instead and
        // stays opaque.
        far.Object.Scale = new(-1, 1);
        far.Object.Add(new Tint { Alpha = 0.4f });
        DrawHoop(far, null);
        var near = _match!.Part("Near");
        near.Object.Position = Place(Hoop.X, Hoop.Y);
        DrawHoop(near, summary.pbId);
        var ball = _match!.Part("Ball", 110, 110);
        ball.Object.Position = Place(1322, 320);
        BallPicture.Build(ball, summary.ebId, 110).Object.Rotation = 20;

        DrawScore("opponent", 792, summary.eps);
        DrawScore("own", 1128, summary.lps);
        for (var zone = 0; zone < Zones.Length; zone++)
        {
            // The counts come from a saved file and may have fewer than three zones. A missing
            // zone counts as 0 and shows 0/0 and 0%. One hit in three throws shows (100 + 3 - 1) /
            // 3 = 34%.
            var (made, thrown) = (CountIn(summary.numMade, zone), CountIn(summary.numThrown, zone));
            Write($"{made}/{thrown}", Shots, Zones[zone], 934, 340);
            Write($"{RateOf(made, thrown)}%", Rate, Zones[zone], 1012, 200);
        }
        DrawHand("opponent", 260, summary.ec);
        DrawHand("own", 1660, summary.pc);

        static long CountIn(long[] counts, int zone) => zone < counts.Length ? counts[zone] : 0;
    }

    /// <summary>
    /// Builds a hoop around the area's origin, with a ball in it unless the ball is null. The order
    /// matters: the ball comes after the back parts and before the front of the net and rim, so it
    /// appears inside the net.
    /// </summary>
    static void DrawHoop(Area on, string? ball)
    {
        foreach (var part in (string[])["hoop-shadow", "pole", "backboard", "backboard-square", "net-back", "rim-back"])
            on.Picture($"match/{part}").Object.Position = Vector2.Zero;
        if (ball is not null)
        {
            var place = on.Part("Ball", 120, 120);
            place.Object.Position = new(0, 54);
            BallPicture.Build(place, ball, 120).Object.Rotation = -12;
        }
        foreach (var part in (string[])["net", "rim-front"]) on.Picture($"match/{part}").Object.Position = Vector2.Zero;
    }

    void DrawScore(string side, float x, int score)
    {
        Put(_match!, $"match/score-plate-{side}", x, 122).Object.Scale = new(1.4f);
        Write($"{score}", TextStyles.Heading with { Size = 108, OutlineWidth = 11 }, x, 119, 290);
    }

    /// <summary>Draws the cards of one side, with a tick on each card that was played.</summary>
    void DrawHand(string side, float x, List<CardData> cards)
    {
        var rack = Put(_match!, $"match/card-rack-{side}", x, 1030);
        rack.Sized(456, rack.Picture!.Size.Y);
        // Cards that the game's data doesn't know are dropped before counting, so they leave no
        // gap in the row.
        var known = cards.Select(card => (Played: card.u, Model: game.rgVDDataHolder.GetCardItemWithID(card.c)))
            .Where(static card => card.Model is not null).ToList();
        // MaxCards is a float, so this isn't an integer division. Four cards give 3 / 4 = 0.75. No
        // cards give infinity, which becomes 1, and the loop doesn't run.
        var scale = Math.Min(1, MaxCards / known.Count);
        for (var i = 0; i < known.Count; i++)
        {
            var place = _match!.Part("Card");
            // Centres the row on x. Four cards are 144 * 0.75 = 108 points apart, at -162, -54, 54
            // and 162. Smaller cards also move down towards the rack, here by 82 * 0.25 = 20.5
            // points.
            place.Object.Position = Place(x + (i - (known.Count - 1) / 2f) * CardPitch * scale, CardsHeight + 82 * (1 - scale));
            place.Object.Scale = new(scale);
            SelectedCard.Build(place, known[i].Model!, game);
            if (known[i].Played)
            {
                place.Picture("kit/round-confirm", 58, 63).At(48, 70);
                place.Picture("icons/check", 40, 40).At(48, 74);
            }
            else
            {
                place.Picture("match/card-veil");
            }
        }
    }

    /// <summary>
    /// Adds a text to the match's area. The box's height follows from the font size, so callers
    /// give only its width.
    /// </summary>
    void Write(string text, TextStyle style, float x, float y, float width) =>
        _match!.Text(text, style).Sized(width, style.Size * 1.4f).Object.Position = Place(x, y);

    static Sprite Put(Area on, string picture, float x, float y)
    {
        var it = on.Picture(picture);
        it.Object.Position = Place(x, y);
        return it;
    }
}
