namespace Rimvale.Game;

/// <summary>
/// The tile for the quests in the main menu. It shows one unfinished quest, or else the time until there are new ones, and how many rewards
/// can be claimed.
/// </summary>
/// <param name="open">Opens the panel with all quests.</param>
public sealed class QuestMenuItem(MainGameHandler game, Action open) : Component, IUIParent
{
    public const float Width = 336;
    public const float Height = 240;

    static readonly TextStyle SmallStyle = TextStyles.TextOnDark with { Size = 24, Weight = FontWeight.SemiBold };

    Area? _content;
    NoticeBadge _badge = null!;
    string _shown = "";
    long _second;

    /// <summary>The button that opens the panel with all quests.</summary>
    public Button Button { get; private set; } = null!;

    protected override void OnCreated()
    {
        Button = Object.Get<Area>().MakeButton(open);
        this.Picture("kit/shadow").Filling(0, 10, 0, -10);
        this.Picture("kit/tile-dusk").Filling();
        var icon = this.Picture("icons/quests").At(-96, 76).Object;
        (icon.Rotation, icon.Scale) = (6, new(1.16f));
        this.Words("quests", TextStyles.Button).Sized(176, 48).At(70, 71).Align = Align.Start;
        _badge = this.Badge().At(158, 112);
        Listen(game.quests.OnQuestDataUpdated, Show);
        Listen(game.rewardBoxes.OnBoxesChanged, Show);
        Show();
    }

    protected override void OnFrame()
    {
        // Update the count every second, because free boxes become ready as time passes.
        var now = game.serverTimer.ServerTimeStamp;
        if (now == _second) return;
        _second = now;
        ShowCount();
    }

    void ShowCount()
    {
        var count = game.quests.ReadyToClaim + game.rewardBoxes.ReadyFreeBoxes;
        if (_badge.Count == count) return;
        _badge.Count = count;
        _badge.Object.PunchScale(new(0.25f), 0.4f, 1).InRealTime();
    }

    void Show()
    {
        ShowCount();
        var quest = game.quests.Tracked;
        var look = $"{quest?.quest_id} {quest?.progress} {quest?.goal} {game.quests.DailyEnd}";
        if (look == _shown) return;
        _shown = look;
        _content?.Object.Destroy();
        _content = this.Part("Content").Filling();
        if (quest is null)
        {
            TimeLeft.Build(_content, game, game.quests.DailyEnd, "", TextStyles.Button with { UpperCase = false }).At(0, -34);
            return;
        }
        // Quests that stay until they are done have no clock.
        if (quest.end_time > 0) AddClock(quest.end_time);
        var name = _content.Paragraph(QuestItem.NameOf(quest), 214, 68, SmallStyle).At(-33, -24);
        name.Align = Align.Start;
        var bar = _content.Bar(192, "gold").At(-44, -80);
        bar.Value = quest.CompletedFraction;
        bar.Text(QuestItem.CountOf(quest), TextStyles.Button with { Size = 28, OutlineWidth = 5 }).Filling(8, -2, 8, 0);
        QuestRewardItem.Build(_content, game, quest.reward_id, 95).At(106, -58).SubtreeIgnoresTouches = true;
    }

    void AddClock(long end)
    {
        var clock = TimeLeft.Build(_content!, game, end, "", SmallStyle);
        clock.Object.Get<Area>().Pivot = new(0, 0.5f);
        clock.Object.Position = new(-18, 28);
    }
}
