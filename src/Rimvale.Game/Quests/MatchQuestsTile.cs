namespace Rimvale.Game;

/// <summary>
/// The tile with the quests that have progressed in a match. It shows the two that are closest to their goal. In their bars, the earlier
/// progress is green, and what the match has added is gold.
/// </summary>
public sealed class MatchQuestsTile(IReadOnlyList<QuestMove> moves) : Component, IUIParent
{
    public const float Width = 512;
    public const float Height = 176;

    const float BarWidth = 450;
    const float BarX = 7;
    const int Max = 2;

    /// <summary>The style of all quest names. At this size, even the longest name in any language fits.</summary>
    static readonly TextStyle NameStyle = TextStyles.TextOnDark with { Size = 21, Weight = FontWeight.SemiBold };
    static readonly TextStyle CountStyle = TextStyles.Button with { Size = 22, OutlineWidth = 6, ShadowDrop = 0 };

    readonly List<(ProgressBar Bar, float To)> _bars = [];

    /// <summary>Lets the golden parts of the bars grow.</summary>
    public void Grow(float delay)
    {
        foreach (var (bar, to) in _bars) bar.TweenValue(to, 0.6f).Delay(delay).InRealTime();
    }

    protected override void OnCreated()
    {
        this.Picture("kit/shadow").Filling(0, 10, 0, -10);
        this.Picture("kit/tile-dusk").Filling();
        var icon = this.Picture("icons/quests").At(-248, 72).Object;
        (icon.Rotation, icon.Scale) = (6, new(0.56f));
        List<QuestMove> shown = [.. moves.OrderByDescending(static move => move.Quest.CompletedFraction).Take(Max)];
        foreach (var (row, move) in shown.Index()) AddRow(move, shown.Count == 1 ? 19 : 55 - 72 * row);
    }

    void AddRow(QuestMove move, float y)
    {
        var quest = move.Quest;
        this.Words(QuestItem.NameOf(quest), NameStyle).Sized(BarWidth, 36).At(BarX, y).Align = Align.Start;
        var bar = this.Bar(BarWidth, "gold").At(BarX, y - 35);
        var before = bar.Object.Get<Area>().Part("Before").Filling(4, 4, 4, 4).Part("Fill");
        before.Picture("kit/bar-fill-leaf").Filling();
        before.Object.Add(new ProgressBar { Fill = before }).Value = bar.Value = (float)move.Before / quest.goal;
        _bars.Add((bar, quest.CompletedFraction));
        if (quest.IsFinished) this.Picture("kit/done", 44, 44).At(212, y - 35);
        else this.Text(QuestItem.CountOf(quest), CountStyle).Sized(BarWidth - 28, 36).At(BarX, y - 35).Align = Align.End;
    }
}
