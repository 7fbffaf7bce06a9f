namespace Rimvale.Game;

/// <summary>The quests that a match moved on, those that are nearest to their goal: green was there before, gold came with the match.</summary>
public sealed class MatchQuestsTile(IReadOnlyList<QuestMove> moves) : Component, IPlace
{
    public const float Width = 512;
    public const float Height = 176;

    const float BarWidth = 376;
    const int Most = 2;

    static readonly TextStyle LineStyle = TextStyles.TextOnDark with { Size = 26, Weight = FontWeight.SemiBold };

    readonly List<(ProgressBar Bar, float To)> _bars = [];

    /// <summary>Lets the bars grow by their gold part.</summary>
    public void Grow(float delay)
    {
        foreach (var (bar, to) in _bars) bar.TweenValue(to, 0.6f).Delay(delay).InRealTime();
    }

    protected override void OnCreated()
    {
        this.Picture("kit/shadow").Filling(0, 10, 0, -10);
        this.Picture("kit/tile-dusk").Filling();
        var icon = this.Picture("icons/quests").At(-205, 4).Object;
        (icon.Rotation, icon.Scale) = (6, new(0.84f));
        List<QuestMove> shown = [.. moves.OrderByDescending(static move => move.Quest.Part).Take(Most)];
        foreach (var (row, move) in shown.Index()) AddRow(move, shown.Count == 1 ? 19 : 55 - 72 * row);
    }

    void AddRow(QuestMove move, float y)
    {
        var quest = move.Quest;
        // A long name has all the room that the number leaves.
        var right = 44f;
        if (quest.IsFinished)
        {
            this.Picture("kit/done", right, right).At(208, y);
        }
        else
        {
            var count = this.Text(QuestItem.CountOf(quest), LineStyle);
            right = count.Measure().X + 2;
            count.Sized(right, 36).At(224 - right / 2, y);
        }
        var room = BarWidth - right - 12;
        this.Words(QuestItem.NameOf(quest), LineStyle).Sized(room, 36).At(-152 + room / 2, y).Align = Align.Start;
        var bar = this.Bar(BarWidth, "gold").At(36, y - 35);
        var before = bar.Object.Get<Area>().Part("Before").Filling(4, 4, 4, 4).Part("Fill");
        before.Picture("kit/bar-fill-leaf").Filling();
        before.Object.Add(new ProgressBar { Fill = before }).Value = bar.Value = (float)move.Before / quest.goal;
        _bars.Add((bar, quest.Part));
    }
}
