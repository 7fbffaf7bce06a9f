using System.Globalization;

namespace Rimvale.Game;

/// <summary>How good a ball is at the three things that balls are good at, in bars of ten segments.</summary>
sealed class BallStats : Component, IPlace
{
    const int Segments = 10;
    const float Step = 30;

    static readonly Color Empty = Color.FromHex("#E9DCC6");

    static readonly (STATSICONS Stat, string Name)[] Rows =
    [
        (STATSICONS.THREE_POINT_RANGE, "stat_far_shots"), (STATSICONS.BALL_RESPAWN_SPEED, "stat_next_ball"), (STATSICONS.ARC_DRAW_LENGTH, "stat_aim"),
    ];

    readonly List<Sprite> _segments = [];

    public static BallStats Build(IPlace on) => on.Part("Stats", 448, 120).Object.Add(new BallStats());

    public void Show(BallModel ball)
    {
        for (var row = 0; row < Rows.Length; row++)
        {
            var value = ball.propertyList.Find(property => property.statsIcons == Rows[row].Stat)?.infoValue;
            var level = int.TryParse(value, CultureInfo.InvariantCulture, out var number) ? number : 0;
            for (var i = 0; i < Segments; i++) _segments[row * Segments + i].Color = i < level ? Palette.Sky : Empty;
        }
    }

    protected override void OnCreated()
    {
        for (var row = 0; row < Rows.Length; row++)
        {
            var y = 41 - 41 * row;
            var name = this.Words(Rows[row].Name, TextStyles.Text with { Size = 26 }).Sized(146, 36).At(-151, y);
            name.Align = Align.Start;
            for (var i = 0; i < Segments; i++) _segments.Add(this.Picture("kit/segment").At(-60 + Step * i, y));
        }
    }
}
