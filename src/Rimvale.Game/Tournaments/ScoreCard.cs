using System.Globalization;

namespace Rimvale.Game;

/// <summary>A bar chart of a player's score in each of their matches. A goat stands on the best one.</summary>
public sealed class ScoreCard(TournamentUser user) : VaziRiza
{
    /// <summary>The number of matches in the first line of the chart. All others are in the second line.</summary>
    const int coloms = 15;

    const float Step = 88;
    const float ColumnWidth = 82;

    // The minimum and the maximum height of the chart's columns, in points.
    const float Lowest = 86;
    const float Highest = 209;

    const float GrowSeconds = 0.25f;

    static readonly TextStyle Score = TextStyles.Text with { Size = 23, Weight = FontWeight.Bold };
    static readonly TextStyle Number = TextStyles.Text with { Size = 24, Weight = FontWeight.Bold, Fill = Palette.DeepGrape };

    Area _panel = null!;
    Label _total = null!;
    Area _news = null!;

    public override bool dismissPopupWithoutsideTouch => true;

    protected override void OnCreated()
    {
        _panel = this.Panel(Wording.Plain(user.profileName), 1440, 848, OnClose).At(0, -4);
        var title = _panel.Words("tournament_scores", TextStyles.Text with { Size = 34, Weight = FontWeight.Bold })
            .Sized(760, 48).AtTopLeft(60, 84);
        title.Align = Align.Start;
        var pill = _panel.Part("Total", 200, 72).AtTopRight(60, 72);
        pill.Picture("kit/tile-night").Filling();
        _total = pill.Text("0", TextStyles.Button with { Size = 42 }).Sized(176, 56).At(0, 3);
        var total = _panel.Words("tournament_total", TextStyles.Text with { Fill = Palette.DeepGrape }).Sized(200, 40).AtTopRight(280, 88);
        total.Align = Align.End;
        for (var line = 0; line < 2; line++) _panel.Picture("kit/field", 1320, 52).At(0, -30 - 320 * line).Color = Color.FromHex("#F4E9D8");
        _news = _panel.Part("News");
        Ask();
    }

    void Ask()
    {
        foreach (var child in _news.Object.Children) child.Destroy();
        _news.Spinner();
        game.Tournament.Api.FetchScoreCardInfo(this, user.un, scores =>
        {
            foreach (var child in _news.Object.Children) child.Destroy();
            // Scale the scores as the matches displayed them.
            var scale = MatchRules.GetDisplayScale(game.rgVDDataHolder.IsTugOfWarMode());
            if (scores is not null) Show([.. scores.Select(score => score * scale)]);
            else _news.SecondaryButton(RVConstants.Try_Again, Ask).Sized(320, 96);
        });
    }

    void Show(int[] scores)
    {
        Object.TweenNumber(0, scores.Sum(), 0.6f, sum => _total.Text = MathF.Round(sum).ToString("N0", CultureInfo.CurrentCulture))
            .Ease(Easing.OutCubic).InRealTime();
        if (scores is []) return;
        var best = scores.Index().MaxBy(static score => score.Item).Index;
        var first = _panel.Part("First", 1320, 400).At(0, 144);
        AddColumns(first, scores, 0, Math.Min(coloms, scores.Length), best);
        if (scores.Length <= coloms) return;
        var second = _panel.SideScroll(1320, 400).At(0, -176);
        var (count, width) = (scores.Length - coloms, Math.Max(1320, (scores.Length - coloms) * Step));
        second.Content.Sized(width, 400);
        AddColumns(second.Content, scores, coloms, count, best);
    }

    void AddColumns(Area line, int[] scores, int from, int count, int best)
    {
        for (var i = 0; i < count; i++)
        {
            var (match, x) = (from + i, 44 + i * Step);
            var height = float.Lerp(Lowest, Highest, (float)(scores[match] - scores.Min()) / Math.Max(1, scores.Max() - scores.Min()));
            var column = line.Part($"{match + 1}", ColumnWidth, height).AtBottomLeft(x - ColumnWidth / 2, 44);
            column.Picture(match == best ? "kit/tile-gold" : "kit/tile-sky").Filling();
            column.Text($"{scores[match]}", Score).Sized(ColumnWidth - 10, 32).AtTop(16);
            line.Text($"{match + 1}", Number).Sized(ColumnWidth, 36).AtBottomLeft(x - ColumnWidth / 2, 2);
            column.MovePivot(new(0.5f, 0));
            column.Object.Scale = new(1, 0);
            column.Object.TweenScale(1, GrowSeconds).Ease(Easing.OutBack).Delay(0.03f * i).InRealTime();
            if (match != best) continue;
            var goat = line.Picture("home/goat").AtBottomLeft(x - 59, 44 + height - 8);
            goat.Object.Scale = new(0.84f);
        }
    }
}
