using System.ComponentModel.DataAnnotations;

namespace Rimvale.Rules.Catalogue;

/// <summary>The rewards for wins in a row.</summary>
public sealed record WinStreak : Coded
{
    [Wire("label")] public required string Name { get; init; }
    [Wire("streakData")] public required IReadOnlyList<WinStreakStep> Steps { get; init; }
}

public sealed record WinStreakStep : Entry
{
    [Wire("Win_Count")] public int Wins => Position;
    public ItemCount? Reward { get; init; }
    [Wire("Reward", IfNone = "")] public string? RewardCode => Reward?.Code;

    /// <summary>The number of coins or gems. Null for a box, because there is always just one.</summary>
    [Wire("Count", IfNone = "")] public int? Count => Reward?.Item.Value is Box ? null : Reward?.Count;
    [Wire("ReviveCost")] public required int Revive { get; init; }

    internal override void Check(Expect expect)
    {
        expect(Reward is null || Reward.Item.Value is Currency or Box, "reward", "must be coins, gems or a box");
    }
}

public enum StreakEventKind { FreeShooter, RegularStreak, CleanStreak, PvpStreak }

/// <summary>A special event that runs from its first day to its last.</summary>
public sealed record StreakEvent : Coded, ISeasonal
{
    [Wire("label")] public required string Name { get; init; }
    [Wire("rules")] public required string Rules { get; init; }
    [Wire("eventType")] public required StreakEventKind Kind { get; init; }
    [Wire("courtid")] public required Ref<Stage> Stage { get; init; }
    [Wire("eventStartTime")] public required DateOnly FirstDay { get; init; }
    [Wire("eventEndTime")] public required DateOnly LastDay { get; init; }

    /// <summary>The time from the first day of one run to the first day of the next, or null if the event doesn't return.</summary>
    public TimeSpan? Repeats { get; init; }
    [Wire("duration")] public TimeSpan Time { get; init; } = TimeSpan.FromSeconds(60);
    [Wire("entryFee")] public int Gems { get; init; }
    [Wire("availablechances")] public int Chances { get; init; } = 3;
    [Wire("eventData"), Length(1, 100)] public required IReadOnlyList<StreakEventStep> Steps { get; init; }

    internal override void Check(Expect expect)
    {
        expect(FirstDay <= LastDay, "lastDay", "must not come before the first");
        expect(!(Repeats < TimeSpan.FromDays(LastDay.DayNumber - FirstDay.DayNumber + 8)), "repeats",
            "starts again within a week after the last day");
    }

    /// <summary>
    /// The event keeps its dates for a week after its end. Only then does it get those of its next run.
    /// </summary>
    DateTimeOffset? ISeasonal.Over => new(LastDay.AddDays(8), default, default);

    Entry ISeasonal.Later(Func<DateTimeOffset, DateTimeOffset> delay)
    {
        return this with { FirstDay = Move(FirstDay), LastDay = Move(LastDay) };

        DateOnly Move(DateOnly day) => DateOnly.FromDateTime(delay(new(day, default, default)).UtcDateTime);
    }
}

public sealed record StreakEventStep : Entry
{
    [Wire("Hoop_No")] public int Number => Position;
    [Wire("Hoop_Size"), Range(0.5, 2)] public double Hoop { get; init; } = 1;
    [Wire("AI_Card", IfNone = "")] public Ref<Card>? Card { get; init; }
    [Wire("Zone"), Range(1, 3)] public int Zone { get; init; } = 1;
    [Wire("Check_Point")] public bool Milestone => Reward is not null;
    [Wire("Reward", IfNone = "")] public Ref<Box>? Reward { get; init; }
}

/// <summary>A shooting challenge for a single player, with its times, rules and rewards.</summary>
[Always("1", "enabled")]
public sealed record Challenge : Coded, ISeasonal
{
    [Wire("categoryCode")] public string Group => GroupCode;
    [Wire("objectId")] public int Number => int.Parse(Code.AsSpan(1), System.Globalization.CultureInfo.InvariantCulture);
    [Wire("milestoneconfigid")] public string Rules => $"{VDConstants.SINGLEPLAYER_RULES_CONFIG}-{Code}";

    [Wire("label"), Wire("challengename")] public required string Name { get; init; }

    /// <summary>The short name in the list of modes.</summary>
    [Wire("challengeid")] public required string Title { get; init; }
    [Wire("description")] public required string Text { get; init; }

    /// <summary>
    /// The difficulty. It decides which reward table of a box is used: the second, third or fourth. Without it, the player's court decides.
    /// </summary>
    [Wire("difficultyflag")] public CHALLENGE_MODETYPE Difficulty { get; init; }
    [Wire("starttime")] public required DateTimeOffset Start { get; init; }
    [Wire("endtime")] public required DateTimeOffset End { get; init; }

    /// <summary>The time from one start to the next, or null if the challenge doesn't return.</summary>
    public TimeSpan? Repeats { get; init; }
    [Wire("shotsallowed"), Range(1, 100)] public required int Shots { get; init; }
    [Wire("freetickets")] public int FreeTickets { get; init; } = 1;

    [Wire("courtid")] public required Ref<Stage> Stage { get; init; }
    [Wire("balloverride")] public Ref<Ball>? Ball { get; init; }
    [Wire("balloverridelevel")] public int BallLevel { get; init; } = 3;
    [Wire("shottime")] public TimeSpan? SecondsPerBall { get; init; }

    /// <summary>Whether the cards change with every ball. Otherwise they change when a part of the challenge is completed.</summary>
    [Wire("challengetype")] public bool NewCardsEveryBall { get; init; } = true;
    [Wire("arcademode")] public bool Arcade { get; init; }
    [Wire("usePointZonesForScoring")] public bool ZonesCount { get; init; }
    [Wire("rulesAndSequences"), Length(1, 100)] public required IReadOnlyList<ChallengePart> Parts { get; init; }
    [Wire("milestones"), Length(1, 20)] public required IReadOnlyList<ChallengeMilestone> Milestones { get; init; }

    /// <summary>The extra points for a hit, by the number of hits in a row before it.</summary>
    public IReadOnlyList<int> StreakPoints { get; init; } = [];
    [Wire("streaktunables")] public IReadOnlyList<StreakPoint> Streak =>
        [.. StreakPoints.Select(points => new StreakPoint { Points = points })];

    internal override void Check(Expect expect)
    {
        expect(Start < End, "end", "must come after the start");
        expect(!(Repeats < Over - Start), "repeats", "starts again while points of the last run can still be spent");
        expect(Milestones.Zip(Milestones.Skip(1)).All(step => step.First.Points < step.Second.Points),
            "milestones", "must ask for more points each time");
    }

    DateTimeOffset Over => End.AddSeconds(ChallengeRuns.Grace);

    DateTimeOffset? ISeasonal.Over => Over;

    Entry ISeasonal.Later(Func<DateTimeOffset, DateTimeOffset> delay) => this with { Start = delay(Start), End = delay(End) };
}

[Always("-1", "PointMultiplier")]
public sealed record StreakPoint : Entry
{
    [Wire("PointModifier")] public int Points { get; init; }
}

public sealed record ChallengePart : Entry
{
    [Wire("Cards")] public required IReadOnlyList<Ref<Card>> Cards { get; init; }
    [Wire("CardLevels"), Range(1, 15)] public required IReadOnlyList<int> Levels { get; init; }
    [Wire("SpawnId", IfNone = "")] public Ref<SpawnArea>? Spawns { get; init; }

    /// <summary>The number of hits that complete this part of the challenge.</summary>
    [Wire("SequenceValue"), Range(1, 100)] public int Hits { get; init; } = 1;

    internal override void Check(Expect expect)
    {
        expect(Cards.Count == Levels.Count, "levels", "must be as many as the cards");
        foreach (var (card, level) in Cards.Zip(Levels))
            expect(level <= card.Value.Levels, "levels", $"go beyond the last level of \"{card}\"");
    }
}

public sealed record ChallengeMilestone : Entry
{
    [Wire("MilestoneThreshold"), Range(1, 10000)] public required int Points { get; init; }
    [Length(1, 10)] public required IReadOnlyList<ItemCount> Rewards { get; init; }
    [Wire("CompletionReward")] public IEnumerable<string> Codes => Rewards.Select(reward => reward.Code);
    [Wire("RewardCount")] public IEnumerable<int> Counts => Rewards.Select(reward => reward.Count);
}

/// <summary>A month of the daily calendar, with a reward for each of its first days.</summary>
public sealed record CalendarMonth : Coded
{
    [Wire("categoryCode")] public string Group => GroupCode;
    [Wire("monthId")] public int Month => Position;
    [Wire("objectId")] public int Number => int.Parse(Code.AsSpan(1), System.Globalization.CultureInfo.InvariantCulture);
    [Wire("label"), Wire("month")] public required string Name { get; init; }
    [Length(15, 15)] public required IReadOnlyList<ItemCount> Rewards { get; init; }
    [Wire("rewardTable")] public IReadOnlyList<CalendarDay> Days =>
        [.. Rewards.Select((reward, day) => new CalendarDay { Day = day + 1, Reward = reward })];
}

public sealed record CalendarDay : Entry
{
    [Wire("id"), Wire("DayNo")] public int Day { get; init; }
    public required ItemCount Reward { get; init; }
    [Wire("RewardName")] public string Name => Reward.Item.Value.Name;
    [Wire("RewardCode")] public string Item => Reward.Code;
    [Wire("RewardCount")] public int Count => Reward.Count;
}

/// <summary>A quest. Its goal and its reward can depend on how many courts the player has.</summary>
public sealed record Quest : Entry
{
    /// <summary>The text that players read. "{0}" is replaced with the goal.</summary>
    [Wire("Display_Text"), Wire("Analytics_Display_Text")] public required string Text { get; init; }
    [Wire("Enabled")] public bool On { get; init; } = true;
    [Wire("QuestId"), Wire("GoalID"), Wire("Goalid")] public string Key => Id;
    [Wire("questBucketID")] public required Ref<QuestBucket> Bucket { get; init; }
    [Wire("sequence")] public int Sequence => Position;
    [Wire("eventType")] public required QuestEventType Event { get; init; }

    /// <summary>
    /// The condition that an event must meet to count for the quest: a certain item, any card or ball of a rarity, or one of the three
    /// zones.
    /// </summary>
    [Wire("Event_Condition1")] public QuestEventConditionType Condition => Object switch
    {
        Ref<Item> { Value: Box } => QuestEventConditionType.BOX_TYPE,
        Ref<Item> { Value: Ball } or Ref<BallRarity> => QuestEventConditionType.BALLS,
        Ref<Item> { Value: Card } or Ref<CardRarity> => QuestEventConditionType.CARDS,
        Ref<Item> { Value: Currency } => QuestEventConditionType.CURRENCIES,
        int => QuestEventConditionType.POINT_RANGE,
        _ => QuestEventConditionType.NONE,
    };
    [Wire("ConditionValue1", IfNone = "")] public object? Object => Conditions.FirstOrDefault();
    public Ref<Item>? Item { get; init; }
    public Ref<CardRarity>? CardRarity { get; init; }
    public Ref<BallRarity>? BallRarity { get; init; }
    [Range(1, 3)] public int? Zone { get; init; }
    IEnumerable<object> Conditions => new object?[] { Item, CardRarity, BallRarity, Zone }.OfType<object>();

    /// <summary>The quest that must be claimed before this one is offered. It only has an effect in buckets of achievements.</summary>
    [Wire("requiredQuestID", IfNone = "")] public Ref<Quest>? After { get; init; }

    // The period in which the quest is available to everybody. Without Start and End, Time is how long each player has the quest.
    [Wire("startDate")] public DateTimeOffset? Start { get; init; }
    [Wire("endDate")] public DateTimeOffset? End { get; init; }
    [Wire("Duration")] public TimeSpan Time { get; init; }

    /// <summary>
    /// The time from the claim until the quest is offered again. With 0, the quest stays claimed until it ends or its bucket restarts.
    /// </summary>
    [Wire("cooldown")] public TimeSpan Pause { get; init; }

    public required Curve Goal { get; init; }
    [Wire("Court_{0}_Value")] public IEnumerable<decimal> Goals => Goal.Over(10);

    /// <summary>The rewards by court. The last one also applies to all further courts.</summary>
    [Length(1, 10)] public required IReadOnlyList<ItemCount> Reward { get; init; }
    [Wire("Court_{0}_Reward")] public IEnumerable<ItemCount> Rewards =>
        Enumerable.Range(0, 10).Select(court => Reward[Math.Min(court, Reward.Count - 1)]);

    internal override void Check(Expect expect)
    {
        expect(Goal.Fits(10), "goal", "must have one number, two, or one for each of ten courts");
        expect(Goal.Points.All(point => point >= 1 && decimal.IsInteger(point)), "goal", "must be whole numbers from 1");
        expect(Conditions.Count() <= 1, "", "must have at most one of item, cardRarity, ballRarity and zone");
        expect(After is null || After.Value.Position < Position && After.Value.Bucket.Id == Bucket.Id,
            "after", "must be an earlier quest of the same bucket");
        expect(Start is null == End is null && !(Start >= End), "end", "must come after the start");
        var bucket = Bucket.Value;
        var endsTogether = bucket.Category == QuestCatagory.DAILY || bucket.Schedule.Value.End is not null;
        expect(End is null || !endsTogether, "end", $"has no effect, because all quests of \"{Bucket}\" end together");
        expect(Time == default || End is null && !endsTogether && bucket.Time == default, "time",
            "has no effect, because something else ends the quest");
    }
}

/// <summary>Quests that are offered together.</summary>
public sealed record QuestBucket : Entry
{
    [Wire("QuestBucketId")] public string Key => Id;
    [Wire("Category")] public required QuestCatagory Category { get; init; }
    [Wire("ScheduleProfileID")] public required Ref<QuestSchedule> Schedule { get; init; }
    [Wire("questsPerDay"), Range(1, 100)] public required int PerDay { get; init; }
    [Wire("questCap"), Range(1, 100)] public required int AtOnce { get; init; }
    [Wire("BucketDuration")] public TimeSpan Time { get; init; }
    [Wire("BucketCooldown")] public TimeSpan Pause { get; init; }
    [Wire("sequence")] public int Sequence => Position;
}

/// <summary>The days and the period in which quests are offered.</summary>
[Always("1", "enabled")]
public sealed record QuestSchedule : Coded
{
    [Wire("label")] public string Name => Id;
    public IReadOnlyList<DayOfWeek>? Days { get; init; }

    // The digits of the weekdays form one number, which can't begin with 0. So Sunday (0) comes last.
    [Wire("availabledays")] public string DayDigits => Days is null ? "-1" : string.Concat(Days.Select(day => (int)day).OrderDescending());
    [Wire("starttime")] public DateTimeOffset? Start { get; init; }
    [Wire("endtime")] public DateTimeOffset? End { get; init; }
    [Wire("repeatcycle")] public bool Repeats { get; init; }

    internal override void Check(Expect expect)
    {
        expect(Start is null == End is null && !(Start >= End), "end", "must come after the start");
    }
}

/// <summary>A survey that is offered to players after a number of days or matches.</summary>
public sealed record Survey : Entry
{
    [Wire("SurveyLink")] public required Uri Link { get; init; }
    [Wire("Days")] public required int Days { get; init; }
    [Wire("Games")] public required int Matches { get; init; }
}

/// <summary>A piece of news.</summary>
public sealed record News : Entry
{
    [Wire("id")] public string Key => Id;
    [Wire("offerTitle")] public required string Title { get; init; }
    [Wire("description")] public required string Text { get; init; }

    /// <summary>
    /// The name of a picture in content/news, which is shown instead of the title and the text. The texts of a language can name a
    /// translated picture under "announced_ID_picture".
    /// </summary>
    public string? Picture { get; init; }
    public required DateOnly Date { get; init; }
    internal DateTimeOffset Midnight => new(Date, default, default);

    /// <summary>The time after which the news appears again, or null if it appears only once.</summary>
    public TimeSpan? Repeats { get; init; }
    [Wire("fromDate")] public string Day => Date.ToString("yyyy-MM-dd", System.Globalization.CultureInfo.InvariantCulture);

    internal override void Check(Expect expect) => expect(!(Repeats < TimeSpan.FromDays(1)), "repeats", "must be at least a day");
}
