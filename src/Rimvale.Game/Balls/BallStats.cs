/*
 * Draws three ball properties as rows of ten segments, in a small or a large layout. Creation adds
 * the segments to one shared list, row by row, and Show later only recolours them, so it needs the
 * rows to exist and can be called again for another ball.
 */
using System.Globalization;

namespace Rimvale.Game;

/// <summary>The three properties of a ball, as bars of ten segments.</summary>
/// <param name="isLarge">Whether there is space for icons and separator lines.</param>
sealed class BallStats(bool isLarge) : Component, IUIParent
{
    const int Segments = 10;

    static readonly Color Empty = Color.FromHex("#E9DCC6");

    static readonly (STATSICONS Stat, string Name)[] Rows =
    [
        (STATSICONS.THREE_POINT_RANGE, "stat_far_shots"), (STATSICONS.BALL_RESPAWN_SPEED, "stat_next_ball"),
        (STATSICONS.ARC_DRAW_LENGTH, "stat_aim"),
    ];

    /// <summary>
    /// Filled in the order of Rows, ten per row: the second row has indexes 10 to 19. Show relies
    /// on this order.
    /// </summary>
    readonly List<Sprite> _segments = [];

    public static BallStats Build(IUIParent on, bool isLarge = false) =>
        on.Part("Stats", isLarge ? 592 : 448, isLarge ? 216 : 120).Object.Add(new BallStats(isLarge));

    public void Show(BallModel ball)
    {
        for (var row = 0; row < Rows.Length; row++)
        {
            var value = ball.propertyList.Find(property => property.statsIcons == Rows[row].Stat)?.infoValue;
            // A missing property or text that isn't a whole number gives level 0, which leaves the
            // row empty.
            var level = int.TryParse(value, CultureInfo.InvariantCulture, out var number) ? number : 0;
            // Level 7 colours segments 0 to 6; levels above 10 just fill the row.
            for (var i = 0; i < Segments; i++) _segments[row * Segments + i].Color = i < level ? Palette.Sky : Empty;
        }
    }

    protected override void OnCreated()
    {
        // Large rows are centred at 72, 0 and -72, so at 72 high they exactly fill the height of
        // 216.
        for (var row = 0; row < Rows.Length; row++)
            if (isLarge) AddLargeRow(Rows[row].Stat, Rows[row].Name, 72 - 72 * row);
            else AddRow(Rows[row].Name, 41 - 41 * row);
    }

    void AddRow(string words, float y)
    {
        const float Step = 30;
        var name = this.Words(words, TextStyles.Text with { Size = 26 }).Sized(146, 36).At(-151, y);
        name.Align = Align.Start;
        for (var i = 0; i < Segments; i++) _segments.Add(this.Picture("kit/segment").At(-60 + Step * i, y));
    }

    void AddLargeRow(STATSICONS stat, string words, float y)
    {
        const float Step = 32;
        var row = this.Part(words, 592, 72).At(0, y);
        row.MakeButton(() => row.Tooltip($"{words}_info", 1));
        row.Picture(MainGameHandler.Find(Host)!.commonCardResourceManager.GetStatsIcons(stat)).Sized(54, 54).AtLeft(1);
        var name = row.Words(words, TextStyles.Text with { Weight = FontWeight.SemiBold }).Sized(200, 44).AtLeft(68);
        name.Align = Align.Start;
        for (var i = 0; i < Segments; i++) _segments.Add(row.Picture("collection/step").At(-8 + Step * i, 0));
        // The first row, at 72, gets no line, so lines appear only between rows.
        if (y < 72) row.Part("Line", 584, 3).AtTop(-1).Object.Add(new Box { Color = Palette.Ink.WithAlpha(0.12f) });
    }
}
