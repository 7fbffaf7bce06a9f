using System.Text.Json;
using System.Text.Json.Nodes;
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

public sealed class QuestsTests : IDisposable
{
    const string Wins = "daily-win";

    readonly TestServer _server = new();
    readonly List<QuestBucketDetails> _days = GameConfiguration.Load(Content.Root, DateTimeOffset.UtcNow).Game.questBucketDetails;

    public void Dispose() => _server.Dispose();

    [Fact]
    public async Task Daily_and_weekend_quests_are_renewed_whether_the_player_is_online_or_not()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        var random = new Random(5);
        // The tests begin on a Friday at noon.
        var first = _server.Now;
        var weekends = new HashSet<long>();
        for (var day = 0; day < 31; day++)
        {
            // On some days nobody plays, and sometimes the server restarts.
            if (day % 11 is 4 or 5 || day is 13)
            {
                _server.Pass(TimeSpan.FromDays(1));
                if (day % 2 == 0) _server.Restart();
                continue;
            }
            await _server.ApplyDue();
            using var today = _server.Connect();
            var quests = await Read(today, player);

            var ends = quests.Where(static quest => IsDaily(quest)).Select(static quest => quest.end_time).Distinct();
            Assert.Equal(first.AddDays(day + 1).ToUnixTimeSeconds(), Assert.Single(ends));
            Assert.Equal(quests.Count, quests.DistinctBy(static quest => quest.quest_id).Count());
            Assert.All(quests.Where(static quest => IsDaily(quest)), static quest =>
                Assert.Equal((0, false), (quest.progress, quest.claim_status)));
            var count = _days.Where(bucket => bucket.QuestBucketId == "daily"
                || bucket.QuestBucketId.Equals($"{_server.Now.DayOfWeek}", StringComparison.OrdinalIgnoreCase))
                .Sum(static bucket => bucket.questsPerDay);
            Assert.Equal(count, quests.Count(static quest => IsDaily(quest)));
            Assert.Equal([_server.Now.DayOfWeek], GetWeekdays(quests));
            var weekend = quests.FindAll(static quest => quest.quest_id.StartsWith("weekend", StringComparison.Ordinal));
            Assert.Equal(_server.Now.DayOfWeek is DayOfWeek.Friday or DayOfWeek.Saturday or DayOfWeek.Sunday ? 2 : 0, weekend.Count);
            weekend.ForEach(quest => weekends.Add(quest.end_time));

            // Finish and claim each quest. The last quest requires that all other quests of the day are finished.
            foreach (var quest in quests.Where(static quest => IsDaily(quest)).OrderBy(static quest => IsForAll(quest)))
            {
                if (!IsForAll(quest)) await Report(today, player, quest, quest.goal);
                Assert.NotEqual("", (string?)(await Claim(today, player, quest))["rewardDetails"]);
            }
            _server.Pass(TimeSpan.FromHours(random.Next(1, 12)));
            await _server.ApplyDue();
            // The quests stay the same until the player's quest day ends at noon.
            var later = (await Read(today, player)).FindAll(static quest => IsDaily(quest));
            Assert.Equal((count, count), (later.Count(static quest => quest.claim_status), later.Count));
            _server.Pass(first.AddDays(day + 1) - _server.Now);
        }
        // All quests of a weekend end together, when Sunday ends.
        Assert.Equal(5, weekends.Count);
        Assert.All(weekends, static end => Assert.Equal((DayOfWeek.Monday, TimeSpan.Zero),
            (DateTimeOffset.FromUnixTimeSeconds(end).DayOfWeek, DateTimeOffset.FromUnixTimeSeconds(end).TimeOfDay)));

        static bool IsDaily(UserQuests quest) => quest.end_time > 0 && !quest.quest_id.StartsWith("weekend", StringComparison.Ordinal);

        static bool IsForAll(UserQuests quest) => quest.quest_id.EndsWith("-all", StringComparison.Ordinal);

        IEnumerable<DayOfWeek> GetWeekdays(List<UserQuests> quests) =>
            from quest in quests
            where IsForAll(quest)
            select Enum.Parse<DayOfWeek>(
                _days.Find(bucket => bucket.questMainDetails.Exists(known => known.QuestId == quest.quest_id))!.QuestBucketId,
                ignoreCase: true);
    }

    [Fact]
    public async Task A_finished_quest_gives_its_configured_reward_once()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        var quest = await Find(client, player, Wins);
        var coins = await _server.Look(player, static state => state.profile.scores.coins);

        await Report(client, player, quest, quest.goal - 1);
        Assert.False((bool?)(await Claim(client, player, quest))["validationResult"]);
        await Report(client, player, quest, 1000);
        // An old report that arrives late can't lower the progress.
        await Report(client, player, quest, 1);
        Assert.Equal((quest.goal, quest.goal), await _server.Look(player, state =>
        {
            var it = state.quests.quest.Find(static it => it.quest_id == Wins)!;
            return (it.progress, it.goal);
        }));
        Assert.Equal(60, (int?)JsonNode.Parse((string)(await Claim(client, player, quest))["rewardDetails"]!)!["coins"]);
        Assert.Equal("", (string?)(await Claim(client, player, quest))["rewardDetails"]);
        Assert.Equal(coins + 60, await _server.Look(player, static state => state.profile.scores.coins));

        // Yesterday's progress doesn't count for today's quest.
        _server.Pass(TimeSpan.FromDays(1));
        await _server.ApplyDue();
        await Report(client, player, quest, quest.goal);
        Assert.Equal(0, (await Find(client, player, Wins)).progress);
        Assert.Equal("", (string?)(await Claim(client, player, quest))["rewardDetails"]);

        // The prize of a finished quest that wasn't claimed in time is saved, together with the quest's id.
        quest = await Find(client, player, Wins);
        await Report(client, player, quest, quest.goal);
        // The prize of a quest that the configuration no longer has is saved, too.
        await _server.Look(player, state => { state.quests.quest.Add(quest with { quest_id = "gone", progress = quest.goal }); return 0; });
        _server.Pass(TimeSpan.FromDays(1));
        await _server.ApplyDue();
        var owed = await _server.Look(player, static state => state.owed.prizes);
        foreach (var id in (string[])[Wins, "gone"]) Assert.Contains(new(OwedFor.Quest, quest.reward_id, quest.goal, id), owed);
        Assert.Null(await Find(client, player, "gone"));
    }

    [Fact]
    public async Task Removed_quests_keep_their_prize_and_all_quests_of_the_day_can_still_be_completed()
    {
        var content = Directory.CreateTempSubdirectory("fewer-quests-");
        try
        {
            ContentCopy.Make(Content.Root, content.FullName);
            var config = Path.Combine(content.FullName, "config", "quests.json");
            using var before = _server.Connect();
            var player = await before.AddPlayer();
            var daily = await FindPlayed(before, player);
            File.WriteAllLines(config,
                File.ReadAllLines(config).Where(line => !line.Contains($"\"{daily.quest_id}\"") && !line.Contains("\"magnetic\"")));
            var career = await Find(before, player, "magnetic");
            await Report(before, player, career, career.goal);

            _server.Restart(options => options with { Content = content.FullName });

            using var client = _server.Connect();
            Assert.Equal(4, (await Find(client, player, "friday-all")).goal);
            var owed = await _server.Look(player, static state => state.owed.prizes);
            Assert.Equal([new(OwedFor.Quest, career.reward_id, career.goal, career.quest_id)], owed);
        }
        finally
        {
            content.Delete(recursive: true);
        }
    }

    [Fact]
    public async Task Late_quest_reports_only_finish_quests_of_the_day_that_they_belong_to()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        var quests = await Read(client, player);
        var yesterday = quests.Find(static quest => quest.quest_id == Wins)!;
        var crowned = quests.Find(static quest => quest.quest_id == "crowned")!;
        _server.Pass(TimeSpan.FromDays(1));
        await _server.ApplyDue();

        // The game was offline when the player won. The same wins don't count for today, whatever the game reports.
        await Tell(client, player, yesterday, yesterday.goal);
        Assert.Empty(await Owed());
        await Report(client, player, yesterday, yesterday.goal);
        await Tell(client, player, await Find(client, player, Wins), yesterday.goal);
        Assert.Equal(new(OwedFor.Quest, yesterday.reward_id, yesterday.goal, Wins), Assert.Single(await Owed()));
        Assert.Equal(0, (await Find(client, player, Wins)).progress);

        // An update that the game made today shows that it has nothing more to report from yesterday.
        using var reply = await client.Send(client.Sign(player, "{seeCalendarDay(day:1){status}}", time: _server.Now));
        reply.EnsureSuccessStatusCode();
        await Report(client, player, crowned, crowned.goal);
        Assert.Single(await Owed());

        Task<List<OwedPrize>> Owed() => _server.Look(player, static state => state.owed.prizes);
    }

    [Fact]
    public async Task Quests_that_were_finished_offline_are_paid_even_if_the_server_was_off_when_their_day_ended()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        var today = (await Read(client, player)).FindAll(static quest =>
            quest.end_time > 0 && !quest.quest_id.StartsWith("weekend", StringComparison.Ordinal));
        _server.Pass(TimeSpan.FromHours(33));
        _server.Restart();
        using var later = _server.Connect();
        foreach (var quest in today.Where(static quest => quest.quest_id != "friday-all")) await Report(later, player, quest, quest.goal);
        Assert.Equal(today.Select(static quest => quest.quest_id).Order(),
            await _server.Look(player, static state => state.owed.prizes.Select(static prize => prize.code).Order().ToList()));
    }

    [Fact]
    public async Task A_quest_of_yesterdays_first_match_is_paid_if_the_server_only_learns_today_that_the_match_has_ended()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        var quest = await FindPlayed(client, player);
        client.Clock = _server.Now;
        await client.Ask(player, MatchesTests.Start("m"));
        await Tell(client, player, quest, quest.goal);
        _server.Pass(TimeSpan.FromDays(1));
        await _server.ApplyDue();
        client.Clock = _server.Now;
        await client.Send(player, new PendingGameResultRequest("m"));
        Assert.Equal([new(OwedFor.Quest, quest.reward_id, quest.goal, quest.quest_id)],
            await _server.Look(player, static state => state.owed.prizes));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task Late_quest_reports_of_the_same_wins_finish_the_quest_of_only_one_day(bool isLastFirst)
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        var missed = new List<UserQuests>();
        for (var day = 0; day < 3; day++)
        {
            missed.Add(await Find(client, player, Wins));
            _server.Pass(TimeSpan.FromDays(1));
            await _server.ApplyDue();
        }
        if (isLastFirst) missed.Reverse();
        await Report(client, player, missed[0], missed[0].goal);
        foreach (var quest in missed) await Tell(client, player, quest, quest.goal);
        Assert.Single(await _server.Look(player, static state => state.owed.prizes));
    }

    [Fact]
    public async Task Reported_progress_without_a_match_does_not_finish_quests()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        foreach (var quest in await Read(client, player)) await Tell(client, player, quest, quest.goal);
        Assert.All(await Read(client, player), static quest => Assert.Equal(0, quest.progress));
        Assert.False((bool?)(await Claim(client, player, await Find(client, player, Wins)))["validationResult"]);

        // Progress that was reported before its match counts as soon as the server knows the match.
        await client.Ask(player, MatchesTests.Start("m1"));
        _server.Pass(TimeSpan.FromSeconds(50));
        await client.Ask(player, MatchesTests.Result("m1", 1));
        Assert.Equal(1, (await Find(client, player, Wins)).progress);
        Assert.Equal(TestServer.TrophiesPerWin, (await Find(client, player, "crowned")).progress);
        // The match was long enough for this.
        Assert.True((await FindPlayed(client, player)).IsFinished);
        Assert.Equal(0, (await Find(client, player, "upgrade-5")).progress);
    }

    [Fact]
    public async Task Wins_from_before_the_first_quests_count_for_achievements_but_not_for_daily_quests()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        await _server.Look(player, static state => (state.profile.stats.matches_won, state.due) = (7, 0));
        await _server.ApplyDue();
        Assert.Equal((7, 0), ((await Find(client, player, "win-10")).progress, (await Find(client, player, Wins)).progress));
    }

    [Fact]
    public async Task The_next_quest_of_a_chain_continues_where_the_last_one_ended()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        var before = (await Read(client, player)).FindIndex(static quest => quest.quest_id == "win-10");
        var quest = await Find(client, player, "win-10");
        await Report(client, player, quest, 10);
        await Claim(client, player, quest);

        var next = (await Read(client, player))[before];
        Assert.Equal(("win-50", 10, 50), (next.quest_id, next.progress, next.goal));
    }

    [Fact]
    public async Task Quests_end_on_time_after_the_servers_clock_was_ahead()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        _server.Pass(TimeSpan.FromDays(400));
        await _server.ApplyDue();
        _server.Pass(TimeSpan.FromDays(-400));
        await _server.ApplyDue();
        var quests = await Read(client, player);
        foreach (var quest in quests) Assert.InRange(quest.end_time, 0, _server.Now.AddDays(3.1).ToUnixTimeSeconds());
        // Only the quests of today's weekday are left.
        Assert.Single(quests, static quest => quest.quest_id.EndsWith("-all", StringComparison.Ordinal));
        _server.Pass(TimeSpan.FromDays(1.1));
        await _server.ApplyDue();
        Assert.InRange((await Find(client, player, Wins)).end_time, _server.Now.ToUnixTimeSeconds(),
            _server.Now.AddDays(1).ToUnixTimeSeconds());
    }

    [Fact]
    public async Task Quests_follow_the_calendar_of_the_players_time_zone()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        await SetZone("Pacific/Auckland");
        // It is Monday morning in Auckland.
        await TurnAt(new(2027, 1, 3, 20, 0, 0, TimeSpan.Zero));
        var last = (await Read(client, player)).Single(static quest => quest.quest_id.EndsWith("-all", StringComparison.Ordinal));
        var bucket = _days.Find(bucket => bucket.questMainDetails.Exists(known => known.QuestId == last.quest_id))!;
        Assert.Equal("monday", bucket.QuestBucketId);

        // In Berlin, summer time ends on Sunday, 31 October, which has 25 hours.
        await SetZone("Europe/Berlin");
        await TurnAt(new(2027, 10, 28, 20, 0, 0, TimeSpan.Zero));
        await TurnAt(new(2027, 10, 28, 22, 0, 0, TimeSpan.Zero));
        Assert.Equal(2, await _server.Look(player, static state => FindWeekend(state).Count(static quest => quest.claim_status = true)));
        await TurnAt(new(2027, 10, 31, 22, 59, 0, TimeSpan.Zero));
        Assert.Equal(2, await _server.Look(player, static state => FindWeekend(state).Count(static quest => quest.claim_status)));
        await TurnAt(new(2027, 10, 31, 23, 0, 0, TimeSpan.Zero));
        Assert.Empty(await _server.Look(player, static state => FindWeekend(state)));

        // It is still Sunday in Honolulu, but the player has already played that weekend. So the time zone doesn't change before Wednesday.
        await SetZone("Pacific/Honolulu");
        await TurnAt(new(2027, 11, 1, 8, 0, 0, TimeSpan.Zero));
        await TurnAt(new(2027, 11, 1, 23, 0, 0, TimeSpan.Zero));
        Assert.Equal("Europe/Berlin", await _server.Look(player, static state => state.quest_zone));
        await TurnAt(new(2027, 11, 4, 0, 0, 0, TimeSpan.Zero));
        Assert.Equal("Pacific/Honolulu", await _server.Look(player, static state => state.quest_zone));
        // These aren't time zones, although the first two are in the system's folder of zones.
        foreach (var name in new[] { "America", "leapseconds", "../zoneinfo/UTC", "Atlantis/Capital", "" })
        {
            await SetZone(name);
            await TurnAt(_server.Now.AddDays(7));
            Assert.Equal("Pacific/Honolulu", await _server.Look(player, static state => state.quest_zone));
        }

        Task SetZone(string name) => client.Ask(player, $"{{updateUserProfile(time_zone:\"{name}\"){{status}}}}");

        Task TurnAt(DateTimeOffset time)
        {
            _server.Pass(time - _server.Now);
            return _server.ApplyDue();
        }

        static List<UserQuests> FindWeekend(Player state) =>
            state.quests.quest.FindAll(static quest => quest.quest_id.StartsWith("weekend", StringComparison.Ordinal));
    }

    static async Task<UserQuests> Find(TestClient client, string player, string id) =>
        (await Read(client, player)).Find(quest => quest.quest_id == id)!;

    /// <summary>Returns one of Friday's quests about what the player does during matches, such as scoring baskets.</summary>
    Task<UserQuests> FindPlayed(TestClient client, string player) => Find(client, player,
        _days.Find(static bucket => bucket.QuestBucketId == "friday")!.questMainDetails.First(static quest =>
            quest.eventType is QuestEventType.PLAY_CARD or QuestEventType.SCORE_POINT or QuestEventType.CARD_BREAKER).QuestId);

    static async Task<List<UserQuests>> Read(TestClient client, string player) =>
        (await client.Ask(player, $"{{{SessionPartAttribute.GetQuestion(typeof(QuestsInfo))}}}")).Deserialize<QuestsInfo>()!.quest;

    /// <summary>Records every action that quests can require, and then reports the progress of one quest.</summary>
    async Task Report(TestClient client, string player, UserQuests quest, long progress)
    {
        await _server.Look(player, state =>
        {
            foreach (var deed in Enum.GetValues<QuestEventType>()) state.deeds.Add(deed, progress);
            return 0;
        });
        await Tell(client, player, quest, progress);
    }

    static Task<JsonNode> Tell(TestClient client, string player, UserQuests quest, long progress)
    {
        var list = new QuestDataList([new(quest.quest_id, progress, quest.end_time)]);
        return client.Ask(player,
            $"{{bulkUpdateQuest(quest_data:\"{Convert.ToBase64String(JsonSerializer.SerializeToUtf8Bytes(list))}\"){{status}}}}");
    }

    static Task<JsonNode> Claim(TestClient client, string player, UserQuests quest) =>
        client.Ask(player, $"{{onQuestClaim(quest_id:\"{quest.quest_id}\",end_time:{quest.end_time}){{status,rewardDetails}}}}");
}
