/*
 * Builds the panel once in OnCreated, from the back to the front: fans, floor with boards, hoop,
 * then the paper with the match ring and the figures. While building, it collects the number
 * labels, the fans and the zone captions in lists, which the later steps work on. ShowNumbers
 * redraws the numbers for a factor from 0 to 1, and the panel rests at 0 until Cheer runs that
 * factor up. Cheer therefore has to come after OnCreated. A press on the floor switches the zone
 * captions between shares and throws.
 */
using static Rimvale.Game.WholeViewPanel;

namespace Rimvale.Game;

/// <summary>
/// The statistics of the player's matches: the shots on the floor of a court, in front of some fans, and everything else on the paper
/// below.
/// </summary>
public sealed class StatisticsPanel(MainGameHandler game, Action close) : Component, IUIParent
{
    const float CountSeconds = 0.6f;

    /// <summary>How far the fans duck behind the boards before they jump up, in points.</summary>
    const float Duck = 130;

    static readonly Color Quiet = Color.FromHex("#5E6B8C");
    static readonly TextStyle FigureStyle = TextStyles.Text with { Size = 48, Weight = FontWeight.Bold, Slant = 8 };
    static readonly TextStyle AboutStyle = TextStyles.Text with { Size = 24, Fill = Quiet };
    static readonly TextStyle BoardStyle = TextStyles.Text with { Weight = FontWeight.Bold, Slant = 8, Fill = Color.FromHex("#E9DEFF") };

    /// <summary>The images of the fans, one for each court, in the order of the courts.</summary>
    static readonly string[] Fans =
    [
        "courts/meadow/fan-cow-cheer", "courts/market/fan-keeper-cheer", "courts/valley/fan-scarf", "courts/station/fan-skier-cheer",
        "courts/mill/fan-miller-cheer", "courts/quarry/fan-miner-cheer", "courts/railway/fan-master-cheer",
        "courts/castle/fan-knight-cheer", "courts/observatory/fan-astronaut-cheer",
        "courts/summit/fan-yeti-cheer",
    ];

    /// <summary>
    /// Each label is paired with its final amount, from which ShowNumbers computes the text for
    /// every step of the count.
    /// </summary>
    readonly List<(Label Label, long Amount)> _figures = [];
    readonly List<SceneObject> _fans = [];
    readonly List<(TextLocalizer Words, long Thrown)> _zones = [];
    SameSizeLabels _abouts = null!;
    Sprite _ring = null!;
    Label _winShare = null!;
    bool _showsThrows;

    Stats Stats => game.gameSessionManager.UserProfile.stats;

    /// <summary>
    /// The throws from all three zones. Both the overall hit rate and the share of each zone are
    /// computed from this sum.
    /// </summary>
    long Thrown => Stats.pt1_total_goals + Stats.pt2_total_goals + Stats.pt3_total_goals;

    /// <summary>Returns the percentage that a part is of a whole, or 0 if the whole is 0.</summary>
    public static int GetPercent(long part, long whole) => whole > 0 ? (int)Math.Round(100.0 * part / whole) : 0;

    /// <summary>Lets the fans jump up one by one, and the figures count up from 0.</summary>
    public void Cheer()
    {
        // Call this once for a panel: the fans move by Duck from wherever they are, so a second
        // call would lift them another 130 points and start a second hopping loop.
        Object.TweenNumber(0, 1, CountSeconds, ShowNumbers).Ease(Easing.OutCubic).InRealTime();
        for (var i = 0; i < _fans.Count; i++)
            _fans[i].TweenPosition(_fans[i].Position + new Vector2(0, Duck), 0.35f).Ease(Easing.OutBack).Delay(0.05f * i).InRealTime();
        Run(Hop());
    }

    protected override void OnCreated()
    {
        // The fans come first, so that the boards and the floor, added later, hide them while they
        // duck.
        AddFans();
        AddFloor();
        AddHoop();
        var paper = this.Part("Paper", 1248, 656).AtTopLeft(536, 352);
        paper.TakesTouches = true;
        paper.Picture("kit/panel-shadow").Filling(0, 12, 0, -12);
        paper.Picture("kit/panel").Filling();
        paper.RoundButton("icons/cross", "danger", close).AtTopRight(-24, -32).IsCloseButton = true;
        AddMatches();
        // This has to exist before AddFigures, because Write adds every caption to it.
        _abouts = Object.Add<SameSizeLabels>();
        AddFigures();
        // The labels were built with their final amounts. This sets them back to 0, and also gives
        // the ring and its percentage their first values, so it must follow AddMatches and
        // AddFigures.
        ShowNumbers(0);
    }

    void AddFans()
    {
        const float Middle = 1229;
        const float Widest = 150;
        const float Room = 700;
        // At least one fan is needed, because Hop picks from the list without checking whether it
        // is empty. The upper limit keeps the index within Fans.
        var count = Math.Clamp(game.gameSessionManager.Rooms.Count, 1, Fans.Length);
        // Up to 5 fans stand 150 points apart. More of them share 700 points: 10 fans get 700 / 9,
        // about 78 points each.
        var step = Math.Min(Widest, Room / Math.Max(1, count - 1));
        for (var i = 0; i < count; i++)
        {
            var fan = this.Picture(Fans[i]).Object;
            // The row is centred on Middle: with 10 fans, the factor runs from -4.5 to 4.5. The y
            // given to Place counts downwards but Position counts upwards, so adding Duck in Cheer
            // brings the fan up to 192.
            fan.Position = Place(Middle + step * (i - (count - 1) / 2f), 192 + Duck);
            fan.Scale = new(1.06f);
            _fans.Add(fan);
        }
    }

    void AddFloor()
    {
        var stats = Stats;
        this.Picture("profile/boards", 924, 54).AtTopLeft(730, 162);
        long made = stats.pt1_success_goals + stats.pt2_success_goals + stats.pt3_success_goals;
        this.Words(new("profile_baskets", Parameter: made), BoardStyle).Sized(360, 40).AtTopLeft(812, 169);
        // The rate is rounded to a whole percent, with halves going to the even number: 1 hit in 8
        // throws is 12.5 and shows as 12.
        this.Words(new("profile_hits", Parameter: new object[] { GetPercent(made, Thrown), Thrown }), BoardStyle)
            .Sized(440, 40).AtTopLeft(1172, 169);

        var floor = this.Part("Floor", 1158, 148).AtTopLeft(613, 212);
        floor.Picture("profile/floor").Filling();
        floor.MakeButton(ToggleThrows);
        AddZone(floor, 259, stats.pt1_success_goals, stats.pt1_total_goals);
        AddZone(floor, 579, stats.pt2_success_goals, stats.pt2_total_goals);
        AddZone(floor, 899, stats.pt3_success_goals, stats.pt3_total_goals);
        ShowZones();
    }

    /// <summary>
    /// Centres a ball and the number of baskets around x, which is measured within the floor.
    /// </summary>
    void AddZone(Area floor, float x, long made, long thrown)
    {
        const float Ball = 56;
        const float Gap = 20;
        // The text has its final amount here, so the measured width fits the end of the count and
        // the ball needn't move meanwhile.
        var figure = floor.Text($"{made:N0}", TextStyles.Heading);
        var width = Math.Min(figure.Measure().X + 6, 200);
        // With a width of 100 and x = 579, the ball starts at 491 and the figure ends at 667,
        // equally far from x.
        var left = x - (Ball + Gap + width) / 2;
        figure.Sized(width, 72).AtTopLeft(left + Ball + Gap, 20);
        floor.Picture("balls/classic", Ball, Ball).AtTopLeft(left, 28).Object.Rotation = 15;
        floor.Picture("balls/light", Ball, Ball).AtTopLeft(left, 28);
        _figures.Add((figure, made));
        var words = floor.Words("profile_zone_share", TextStyles.Small with { Fill = Palette.Paper }).Sized(290, 32).AtTopLeft(x - 145, 92);
        // The caption has no parameter yet. ShowZones supplies it once all zones are in the list.
        _zones.Add((words.Object.Get<TextLocalizer>(), thrown));
    }

    void ToggleThrows()
    {
        _showsThrows = !_showsThrows;
        ShowZones();
    }

    void ShowZones()
    {
        // The share is the zone's part of all throws, not its hit rate. Each share is rounded by
        // itself, so three equal zones show 33 each.
        foreach (var (words, thrown) in _zones)
            words.Wording = _showsThrows
                ? new("profile_zone_throws", Parameter: thrown)
                : new("profile_zone_share", Parameter: GetPercent(thrown, Thrown));
    }

    void AddHoop()
    {
        var hoop = this.Part("Hoop");
        hoop.Object.Position = Place(752, 134);
        hoop.Object.Scale = new(0.4f);
        // The order is from back to front: the ball side of the net and rim comes last, over their
        // back halves.
        foreach (var part in (string[])["match/pole", "match/backboard", "match/backboard-square", "match/net-back", "match/rim-back",
            "match/net", "match/rim-front"])
            hoop.Picture(part).Object.Position = Vector2.Zero;
    }

    void AddMatches()
    {
        this.Picture("profile/ring").AtTopLeft(651, 399);
        // The full ring lies exactly on the empty one, and ShowNumbers uncovers as much of it as
        // the share of wins.
        _ring = this.Picture("profile/ring-full").AtTopLeft(651, 399);
        _ring.FillDirection = FillDirection.Clockwise;
        _winShare = this.Text("", FigureStyle with { Size = 38 }).Sized(110, 52).AtTopLeft(686, 462);
        this.Words(new("profile_won_lost", Parameter: new object[] { Stats.matches_won, Stats.matches_lost }),
            AboutStyle with { Size = 22 }).Sized(264, 32).AtTopLeft(608, 584);
    }

    void AddFigures()
    {
        const float Upper = 435;
        const float Lower = 547;
        // The columns are so far apart that two neighbouring captions can't be read as one, even in a language with long words.
        const float First = 892;
        const float Second = 1120;
        const float Third = 1358;
        const float Fourth = 1582;
        var stats = Stats;
        // In tug-of-war mode, a match displays several points for each scored one. Use the same scale here.
        var scale = MatchRules.GetDisplayScale(game.rgVDDataHolder.IsTugOfWarMode());
        Add(First, Upper, 186, stats.matches_won + stats.matches_lost, "profile_matches");
        Add(Second, Upper, 196, stats.total_game_points * scale, "profile_scored");
        Add(Third, Upper, 178, stats.best_game_points * scale, "profile_best");
        Add(First, Lower, 186, stats.continuous_games_won, "profile_wins_in_a_row");
        Add(Second, Lower, 196, stats.games_won_with_out_booster_cards, "profile_wins_without_cards");
        Add(Third, Lower, 178, stats.continuous_games_lost, "profile_losses_in_a_row");
        Add(Fourth, Lower, 170, stats.total_booster_cards_used, "profile_cards_played");
        // A name can't count up, so this one bypasses Add and stays out of _figures. Without an
        // unlocked court, the figure is empty.
        Write(Fourth, Upper, 170, game.gameSessionManager.MaxUnlockedCourt?.Name ?? "", "profile_highest_court");

        // The caption gets the final amount and keeps it while the figure above it counts.
        void Add(float x, float y, float width, long amount, string about) =>
            _figures.Add((Write(x, y, width, $"{amount:N0}", new(about, Parameter: amount)), amount));
    }

    /// <summary>
    /// Here y is the middle of the figure, which reaches from y - 30 to y + 30. The caption starts
    /// just below, at y + 27.
    /// </summary>
    Label Write(float x, float y, float width, string text, Wording about)
    {
        var figure = this.Text(text, FigureStyle).Sized(width, 60).AtTopLeft(x, y - 30);
        var label = this.Words(about, AboutStyle).Sized(width, 36).AtTopLeft(x, y + 27);
        figure.Align = label.Align = Align.Start;
        _abouts.Add(label);
        return figure;
    }

    /// <summary>Shows all numbers multiplied by a factor, which rises from 0 to 1 so that they count up.</summary>
    void ShowNumbers(float factor)
    {
        // At factor 1, the amount is used as it is, so that rounding in floating point can't
        // change the final number. Before that, fractions are cut off: half of 1,235 shows as 617.
        foreach (var (label, amount) in _figures) label.SetText($"{(factor < 1 ? (long)(amount * (double)factor) : amount):N0}");
        var (won, matches) = (Stats.matches_won, Stats.matches_won + Stats.matches_lost);
        // The factor comes first to make this a float division. With 3 wins in 4 matches and a
        // factor of 0.5, the ring is filled to 0.375.
        _ring.Fill = matches > 0 ? factor * won / matches : 0;
        _winShare.Text = $"{(int)MathF.Round(factor * GetPercent(won, matches))}%";
    }

    /// <summary>Lets one of the fans hop now and then.</summary>
    IEnumerator<Wait> Hop()
    {
        var random = new Random();
        // Even the last of 10 fans has landed after 0.05 * 9 + 0.35 = 0.8 seconds, so no hop
        // starts from a place in the middle of the jump.
        yield return Wait.RealSeconds(1.2f);
        while (true)
        {
            var fan = _fans[random.Next(_fans.Count)];
            var place = fan.Position;
            fan.Sequence().Add(fan.TweenPosition(place + new Vector2(0, 18), 0.14f).Ease(Easing.OutQuad))
                .Add(fan.TweenPosition(place, 0.16f).Ease(Easing.InQuad)).InRealTime();
            // A hop takes 0.3 seconds and the wait is at least 0.35, so a fan picked twice in a
            // row is back at its place before that place is read again. Otherwise it would creep
            // upwards.
            yield return Wait.RealSeconds(0.35f + 0.9f * random.NextSingle());
        }
    }
}
