using System.Globalization;

namespace Rimvale.Game;

/// <summary>A day of the calendar and its reward. Today is gold, and finished days are faded and ticked.</summary>
public sealed class CalendarRewardItem(MainGameHandler game, DailyRewardInfo reward, CalendarRewardItem.Time time) : Component, IUIParent
{
    public enum Time { Passed, Today, Later }

    /// <summary>The opacity of the layer that fades finished days, from 0 to 1.</summary>
    const float Veil = 0.58f;

    static readonly Color Sand = Color.FromHex("#F5EAD8");
    static readonly TextStyle DayStyle = TextStyles.Text with { Weight = FontWeight.Bold };

    bool IsLast => reward.dayNo == CalendarInfo.Days;

    protected override void OnCreated()
    {
        var area = Object.Get<Area>();
        area.MakeButton(TellName).Sound = null;
        if (time == Time.Today) DrawToday();
        else if (IsLast && time == Time.Later) DrawLast();
        else this.Picture("kit/list-row").Filling();

        var isDark = IsLast && time == Time.Later;
        var number = this.Text(reward.dayNo.ToString(CultureInfo.CurrentCulture),
            DayStyle with { Size = time == Time.Today ? 32 : 28, Fill = isDark ? Palette.Paper : Palette.Ink })
            .Sized(60, 40).AtTopLeft(time == Time.Today ? 22 : 18, time == Time.Today ? 26 : 18);
        number.Align = Align.Start;
        var things = QuestRewardItem.Build(this, game, reward.Reward, IsLast ? 290 : time == Time.Today ? 138 : 117)
            .At(0, IsLast ? 24 : time == Time.Today ? -8 : -12);
        things.SubtreeIgnoresTouches = true;
        if (IsLast) this.Text(Name, TextStyles.Button with { Size = 27, OutlineWidth = 5 }).Sized(area.Width - 32, 44).AtBottom(32);
        if (time == Time.Passed) Tick();
    }

    /// <summary>Fades the day and ticks it.</summary>
    void Tick()
    {
        this.Part("Veil").Filling(8, 8, 8, 14).Object.Add(new Box { Color = Sand.WithAlpha(Veil) });
        this.Picture("kit/done", 48, 48).AtTopRight(8, 8);
    }

    void DrawToday()
    {
        this.Picture("kit/shadow").Filling(0, 10, 0, -10);
        this.Picture("kit/tile-gold").Filling();
        Rays.Build(this, 8, IsLast ? 1 : 0.8f, 0.7f);
        var tag = this.Part("Today", 130, 52).AtTop(-20, IsLast ? 40 : 22);
        (tag.Object.Rotation, tag.Object.Order) = (4, 100);
        tag.Picture("kit/shadow").Filling(0, 8, 0, -8);
        tag.Picture("kit/notice-badge-wide").Filling();
        var word = tag.Words("calendar_today", TextStyles.Button with { Size = 26, OutlineWidth = 5 });
        tag.Width = word.Measure().X + 52;
        word.Filling(8, 2, 8, 6);
    }

    void DrawLast()
    {
        this.Picture("kit/tile-grape").Filling();
        Rays.Build(this, 16, 1, 1);
    }

    string Name => reward.Type switch
    {
        SG_REWARD_TYPE.CARD => game.rgVDDataHolder.GetCardName(reward.Item),
        SG_REWARD_TYPE.BALL => game.rgVDDataHolder.GetBallItemWithID(reward.Item)?.Name,
        SG_REWARD_TYPE.BOX => game.CommonBoxTextureManager.GetRewardBoxName(reward.Item),
        _ => "",
    } ?? "";

    Wording Words => reward.Type switch
    {
        SG_REWARD_TYPE.COINS => new("box_coins", Parameter: Count),
        SG_REWARD_TYPE.CASH => new("box_gems", Parameter: Count),
        _ => Wording.Plain(reward.rewardCount > 1 ? $"{Count} × {Name}" : Name),
    };

    string Count => reward.rewardCount.ToString("N0", CultureInfo.CurrentCulture);

    void TellName()
    {
        Object.PunchPosition(new(0, 14), 0.35f, 1).InRealTime();
        this.Tooltip(Words);
    }
}
