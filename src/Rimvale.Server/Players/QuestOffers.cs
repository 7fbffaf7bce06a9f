using System.Globalization;

namespace Rimvale.Server;

/// <summary>
/// The rules by which a player gets the configuration's quests, which are grouped in buckets. On the days on which a bucket is open, it
/// offers its quests, all at once or one after the other, until they end.
/// </summary>
sealed class QuestOffers(RG_VDDataHolder game, Player player, DateTimeOffset now)
{
    const long Day = 86_400;

    /// <summary>
    /// The end of a day, or of a quest that isn't daily, is corrected only if it is too late by more than this, in seconds. Smaller
    /// differences don't matter: the clock may have been slightly ahead when the end was set.
    /// </summary>
    const long Tolerance = 60;

    readonly long _now = now.ToUnixTimeSeconds();
    long _next;

    List<UserQuests> Quests => player.quests.quest;

    /// <summary>
    /// The player's time zone, or null if it is unknown: games before 1.1 don't send it. The server's UTC offset is used then.
    /// </summary>
    TimeZoneInfo? Zone => FindZone(player.quest_zone);

    /// <summary>The present date and time where the player is.</summary>
    DateTime Today => GetLocalTime(_now);

    /// <summary>Finds the quests that end at a certain time, and those that the configuration no longer has.</summary>
    public static IEnumerable<Ending> FindEndings(Player player, RG_VDDataHolder game, DateTimeOffset now)
    {
        foreach (var quest in player.quests.quest)
        {
            var deed = game.questMainDetails.Find(known => known.QuestId == quest.quest_id)?.eventType;
            if (quest.end_time > 0) yield return new(quest.end_time, () =>
            {
                player.quests.quest.Remove(quest);
                player.deeds.End(quest, deed);
                return TakePrize(quest);
            });
            // Games don't show quests that the configuration lacks, so players couldn't claim their prizes.
            if (deed is null) yield return new(0, () => TakePrize(quest));
        }

        static List<OwedPrize> TakePrize(UserQuests quest)
        {
            if (!quest.IsReadyToClaim) return [];
            quest.claim_status = true;
            return [new(OwedFor.Quest, quest.reward_id, quest.goal, quest.quest_id)];
        }
    }

    /// <summary>Begins the player's next quest day if it is due, and ends daily quests that belong to other weekdays.</summary>
    public void BeginDay()
    {
        // Days begin every 24 hours, however late this is called.
        var end = player.quests.daily_end;
        var zone = player.profile.time_zone;
        if (end <= _now && CanChangeZone(end) && FindZone(zone) is not null) player.quest_zone = zone;
        if (end is 0 || end > _now + Day + Tolerance) end = _now + Day;
        else if (end <= _now) end = _now + Day - (_now - end) % Day;
        player.quests.daily_end = end;
        EndOtherDays();
    }

    /// <summary>
    /// Whether the quests can switch to another time zone: only on Wednesdays, or later if the server was off on Wednesday. Otherwise a
    /// zone further west could bring back a weekend that has just ended, and its prizes could be claimed again.
    /// </summary>
    /// <param name="end">When the player's last day ended.</param>
    bool CanChangeZone(long end)
    {
        if (Zone is null) return true;
        var last = GetLocalTime(end).Date;
        return last.AddDays((DayOfWeek.Wednesday - last.DayOfWeek + 7) % 7) <= Today;
    }

    /// <summary>Offers the quests that are open now. Call this after closing those that have ended.</summary>
    public void Renew()
    {
        _next = player.quests.daily_end;
        foreach (var bucket in game.questBucketDetails) Renew(bucket);
        QuestBucketDetails.UpdateCompleteAllProgress(game.questBucketDetails, Quests);
        player.quests.quests_due = Quests.Where(static quest => quest.end_time > 0)
            .Select(static quest => quest.end_time).Append(_next).Min();
    }

    /// <summary>
    /// Marks a quest as claimed. If the quest has a cooldown, it can be offered again once that is over. Once all quests of a bucket are
    /// claimed, all of them can be offered again, if the bucket repeats or has a cooldown.
    /// </summary>
    public void Claim(UserQuests quest)
    {
        quest.claim_status = true;
        var (bucket, details) = Find(quest);
        if (details?.cooldown > 0) EndIn(quest, details.cooldown);
        if (bucket is null
            || !bucket.questMainDetails.TrueForAll(known => Quests.Exists(own => own.quest_id == known.QuestId && own.claim_status)))
            return;
        var repeats = game.GetQuestScheduleDetails(bucket.ScheduleProfileID)?.repeatcycle == 1;
        if (!repeats && bucket.BucketCooldown <= 0) return;
        foreach (var own in Of(bucket)) EndIn(own, repeats ? 0 : bucket.BucketCooldown);
    }

    /// <summary>Returns the bucket and the details of a quest. Each is null if the configuration no longer has it.</summary>
    (QuestBucketDetails? Bucket, QuestMainDetails? Details) Find(UserQuests quest)
    {
        var details = game.questMainDetails.Find(known => known.QuestId == quest.quest_id);
        return (game.questBucketDetails.Find(bucket => bucket.QuestBucketId == details?.questBucketID), details);
    }

    /// <summary>
    /// Ends the daily quests of buckets that aren't open today. If the clock was ahead, such quests are left over from another weekday, and
    /// would be shown together with today's.
    /// </summary>
    void EndOtherDays()
    {
        foreach (var bucket in game.questBucketDetails)
            if (bucket.Category == QuestCatagory.DAILY && game.GetQuestScheduleDetails(bucket.ScheduleProfileID) is { } schedule
                && !IsOpen(bucket, schedule))
                foreach (var quest in Of(bucket)) EndIn(quest, 0);
    }

    void Renew(QuestBucketDetails bucket)
    {
        foreach (var quest in Of(bucket)) Correct(bucket, quest);

        if (game.GetQuestScheduleDetails(bucket.ScheduleProfileID) is not { } schedule) return;
        if (!IsOpen(bucket, schedule))
        {
            ScheduleOpening(bucket, schedule);
            return;
        }
        var most = Math.Min(bucket.questsPerDay, Of(bucket).Count(static quest => quest.claim_status) + bucket.questCap);
        foreach (var details in bucket.questMainDetails.Take(most))
            if (!Quests.Exists(quest => quest.quest_id == details.QuestId))
                Offer(bucket, schedule, details);
    }

    /// <summary>Limits a quest's end to what the configuration allows now, and updates the goal of an unclaimed quest.</summary>
    void Correct(QuestBucketDetails bucket, UserQuests quest)
    {
        var details = bucket.questMainDetails.Find(known => known.QuestId == quest.quest_id)!;
        // If the clock was ahead when the quest was offered, its end is too far in the future.
        var latest = bucket.Category == QuestCatagory.DAILY ? player.quests.daily_end
            : Tolerance + GetEnd(new[] { bucket.BucketDuration, details.Duration, bucket.BucketCooldown, details.cooldown }.Max());
        if (!HasFixedEnd(bucket, details) && quest.end_time > latest) quest.end_time = latest;
        if (!quest.claim_status) SetGoal(bucket, details, quest);
    }

    void Offer(QuestBucketDetails bucket, QuestScheduleProfileInfo schedule, QuestMainDetails details)
    {
        var (start, end) = FindTime(bucket, schedule, details);
        if (start > _now) _next = Math.Min(_next, start);
        if (start > _now || end > 0 && end <= _now) return;

        var quest = new UserQuests { quest_id = details.QuestId, end_time = end };
        var place = Quests.Count;
        if (bucket.Category == QuestCatagory.ACHIEVEMENT && details.requiredQuestID is not "")
        {
            // The next quest of a chain continues at the goal of the one before, and takes its place in the list.
            place = Quests.FindIndex(known => known.quest_id == details.requiredQuestID && known.claim_status);
            if (place < 0) return;
            if (details.eventType != QuestEventType.UNLOCK_COURT) quest.progress = Quests[place].goal;
        }
        quest.court_id = (bucket.Category == QuestCatagory.ACHIEVEMENT ? 1 : Math.Clamp(player.rooms.Count, 1, 10))
            .ToString(CultureInfo.InvariantCulture);
        SetGoal(bucket, details, quest);
        if (quest.goal <= 0) return;
        Quests.Insert(place, quest);
        player.deeds.Begin(quest, details.eventType, _now);
    }

    void SetGoal(QuestBucketDetails bucket, QuestMainDetails details, UserQuests quest)
    {
        var court = int.Parse(quest.court_id, CultureInfo.InvariantCulture) - 1;
        quest.reward_id = details.Court_Reward.ElementAtOrDefault(court) ?? "";
        var goal = game.questGoalsInfo.Find(goal => goal.Goalid == details.GoalID);
        quest.goal = details.eventType == QuestEventType.COMPLETE_ALL
            ? CountOthers(bucket)
            : goal?.Court_Value.ElementAtOrDefault(court) ?? 0;
        // Count what was done before the quest began, for example while the previous quest still waited to be claimed: each court opens
        // only once, and achievements for wins count all wins since the player's first match.
        var done = details.eventType switch
        {
            QuestEventType.UNLOCK_COURT => player.rooms.Count - 1,
            QuestEventType.WIN_GAME when bucket.Category == QuestCatagory.ACHIEVEMENT && goal?.ConditionValue1 is "" =>
                player.profile.stats.matches_won,
            _ => 0,
        };
        quest.progress = Math.Max(quest.progress, Math.Min(quest.goal, done));
    }

    /// <summary>Returns the goal of the quest that asks to finish all others, which is their number.</summary>
    int CountOthers(QuestBucketDetails bucket) => game.questBucketDetails
        .Where(other => other == bucket
            || other.CountsTogetherWith(bucket) && game.GetQuestScheduleDetails(other.ScheduleProfileID) is { } schedule
                && IsOpen(other, schedule))
        .Sum(static other => other.questMainDetails.Count) - 1;

    /// <summary>Returns the start and end of a quest that is offered now. An end of 0 means that it has none.</summary>
    (long Start, long End) FindTime(QuestBucketDetails bucket, QuestScheduleProfileInfo schedule, QuestMainDetails details)
    {
        if (bucket.Category == QuestCatagory.DAILY) return (schedule.starttime, player.quests.daily_end);
        if (schedule.endtime > 0) return (schedule.starttime, schedule.endtime);
        if (details.endDate > 0) return (details.startDate, details.endDate);
        // If a bucket has a duration, all its quests end together.
        if (bucket.BucketDuration > 0)
        {
            var end = Of(bucket).Find(static quest => quest.end_time > 0)?.end_time ?? GetEnd(bucket.BucketDuration);
            return (0, Math.Min(end, FindLastMidnight(schedule)));
        }
        return (0, details.Duration > 0 ? _now + details.Duration : 0);
    }

    /// <summary>Whether a bucket offers quests today.</summary>
    bool IsOpen(QuestBucketDetails bucket, QuestScheduleProfileInfo schedule)
    {
        // A player's day may begin at noon and last past midnight. It keeps the quests of the weekday on which it began.
        var day = bucket.Category == QuestCatagory.DAILY ? GetLocalTime(player.quests.daily_end - Day) : Today;
        return schedule.IsOpenOn(day.DayOfWeek);
    }

    /// <summary>Schedules the next update for the day on which a closed bucket opens. Daily quests are updated each day anyway.</summary>
    void ScheduleOpening(QuestBucketDetails bucket, QuestScheduleProfileInfo schedule)
    {
        if (bucket.Category == QuestCatagory.DAILY) return;
        for (var days = 1; days < 7; days++)
            if (schedule.IsOpenOn(Today.AddDays(days).DayOfWeek))
            {
                _next = Math.Min(_next, MidnightIn(days));
                break;
            }
    }

    /// <summary>
    /// Returns the midnight at which a bucket that is open today closes, or the highest value if it is open every day. A bucket for
    /// weekends closes on Sunday night, even if the player only gets its quests on Sunday.
    /// </summary>
    long FindLastMidnight(QuestScheduleProfileInfo schedule)
    {
        for (var days = 1; days < 7; days++)
            if (!schedule.IsOpenOn(Today.AddDays(days).DayOfWeek))
                return MidnightIn(days);
        return long.MaxValue;
    }

    long MidnightIn(int days) => GetTime(Today.Date.AddDays(days));

    /// <summary>
    /// Returns the end of a duration that begins now. Days end at the same local time, even if one has 23 or 25 hours because the clocks
    /// change.
    /// </summary>
    long GetEnd(long seconds) => GetTime(Today.AddSeconds(seconds));

    DateTime GetLocalTime(long time)
    {
        var moment = DateTimeOffset.FromUnixTimeSeconds(time);
        return (Zone is { } zone ? TimeZoneInfo.ConvertTime(moment, zone) : moment.ToOffset(now.Offset)).DateTime;
    }

    long GetTime(DateTime local) => new DateTimeOffset(local, Zone?.GetUtcOffset(local) ?? now.Offset).ToUnixTimeSeconds();

    /// <summary>
    /// Returns the time zone, or null if the name is unknown. Linux and macOS keep each zone in a file of that name, so names that could
    /// lead to other files are rejected.
    /// </summary>
    static TimeZoneInfo? FindZone(string name) =>
        name is not "" && char.IsAsciiLetter(name[0])
            && name.All(static it => char.IsAsciiLetterOrDigit(it) || it is '/' or '_' or '-' or '+')
            && TimeZoneInfo.TryFindSystemTimeZoneById(name, out var zone) ? zone : null;

    bool HasFixedEnd(QuestBucketDetails bucket, QuestMainDetails details) =>
        bucket.Category != QuestCatagory.DAILY
        && (game.GetQuestScheduleDetails(bucket.ScheduleProfileID)?.endtime > 0 || details.endDate > 0);

    List<UserQuests> Of(QuestBucketDetails bucket) =>
        Quests.FindAll(quest => bucket.questMainDetails.Exists(details => details.QuestId == quest.quest_id));

    void EndIn(UserQuests quest, long seconds) =>
        quest.end_time = quest.end_time is 0 ? _now + seconds : Math.Min(quest.end_time, _now + seconds);
}
