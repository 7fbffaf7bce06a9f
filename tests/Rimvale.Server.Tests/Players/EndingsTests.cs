using System.Text.Json;
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

/// <summary>Players who earn a prize, leave before they claim it, and come back long afterwards.</summary>
public sealed class EndingsTests : IDisposable
{
    readonly TestServer _server = new();
    TestClient _client;
    string _player = "";

    public EndingsTests() => _client = _server.Connect();

    public static TheoryData<string, bool> Cases => new(
        from kind in (string[])["quest", "calendar", "streak", "duels", "event", "challenge", "cup", "league"]
        from isShared in (bool[])[false, true]
        select (kind, isShared));

    public void Dispose()
    {
        _client.Dispose();
        _server.Dispose();
    }

    /// <param name="isShared">Whether the server runs while the player is away. The game's own server doesn't.</param>
    [Theory]
    [MemberData(nameof(Cases))]
    public async Task A_prize_arrives_however_late_the_player_returns(string kind, bool isShared)
    {
        foreach (var days in (int[])[1, 9, 40, 400])
            foreach (var isInMatch in (bool[])[false, true])
            {
                var (end, finish, expected) = await Earn(kind, isInMatch);
                // If the server isn't running, nothing happens when the time to claim the prize ends, so only move the clock.
                if (isShared) await PassTo(end, isShared);
                else _server.Pass(DateTimeOffset.FromUnixTimeSeconds(end) - _server.Now);
                for (var part = 0; part < (isShared ? 8 : 1); part++)
                    await PassTo(_server.Now.AddDays(isShared ? days / 8.0 : days).ToUnixTimeSeconds(), isShared);
                // When the game starts again, it reports what the player did before it was closed.
                await finish();
                var (owed, boxes) = await _server.Look(_player, static state => (state.owed.prizes, state.league_boxes));
                var prizes = owed.Select(static prize => $"{prize.reason}:{prize.number}").Concat(boxes.Select(static _ => "League"));
                Assert.Equal(expected, string.Join(' ', prizes));
            }
    }

    [Fact]
    public async Task Prizes_are_kept_when_their_event_challenge_or_tournament_is_removed_from_the_configuration()
    {
        await Earn("event", isInMatch: false);
        var player = _player;
        await _server.Look(player, static state =>
        {
            state.tournament = new() { startTime = 1, leagueID = "4", index = 4, isQualified = true, rank = 2 };
            state.prize_lists["cup"] = new([new(OwedFor.Cup, "oc23-o277-1", 0, ""), new(OwedFor.Cup, "oc23-o278-1", 0, "")]);
            state.profile.challenges = [new() { challenge_id = 1, unique_id = "1-5", end_time = 6, points = 9 }];
            state.prize_lists["1-5"] = new([new(OwedFor.Challenge, "oc2-o2-5", 8, "1")]);
            (state.profile.PVPEventStarted, state.profile.PVPEventId, state.profile.stats.total_events_won) = (true, "o5-7", 3);
            state.profile.PVPEventRewardClaimed = [new() { RewardIndex = 3 }];
            state.prize_lists["o5-7"] = new([new(OwedFor.Event, "oc23-o279-1", 3, "o5")]);
            return 0;
        });
        var rewards = await _server.Change(context =>
        {
            context.Game.streakEventsInfo.Clear();
            context.Game.challengeMainConfigDetails.Clear();
            context.Game.tournamentStreak = null;
            var state = context.Players.Get(player);
            state.ApplyDue(context.Game, context.Now);
            state.ApplyDue(context.Game, context.Now);
            return state.owed.prizes.ConvertAll(static prize => $"{prize.reason} {prize.reward}");
        });
        Assert.Equal(["Challenge oc2-o2-5", "Event oc23-o279-1", "Event oc23-o277-1", "Cup oc23-o278-1"], rewards);
    }

    /// <param name="begun">When the match begins, in seconds after the event's end.</param>
    /// <param name="isNewsFirst">Whether the server gets another update from after the end before it hears of the match.</param>
    [Theory]
    [InlineData("a match without a connection", -60, false, true)]
    [InlineData("a search for an opponent that began before the end", 30, false, true)]
    [InlineData("a match after the end", 130, false, false)]
    [InlineData("a match from before the last update", -60, true, false)]
    public async Task One_match_of_an_event_still_counts_when_it_is_reported_days_later(string _, int begun, bool isNewsFirst, bool counts)
    {
        var duels = await PassToEvent(static streak => streak.IsAgainstOthers);
        var (first, second) = (duels.mileStones[0].milestoneNumber, duels.mileStones[1].milestoneNumber);
        await _client.Send(_player, new EventEntryRequest("o85", event_id: duels.code));
        await _server.Look(_player, state => state.profile.stats.total_events_won = second - 1);
        await PassTo(duels.endUTCTimeStamp + 3 * 86_400, isShared: !isNewsFirst);
        if (isNewsFirst) await Report(200, "{seeCalendarDay(day:1){status}}");

        Assert.Equal(counts, await Report(begun, MatchesTests.Start("m", kind: RGGameType.SpecialEvent_PVP_Streak)));
        Assert.Equal(counts, await Report(begun + 50, MatchesTests.Result("m", 1)));
        Assert.Equal(counts ? $"Event:{first} Event:{second}" : $"Event:{first}", await GetOwed());

        // Neither the same match nor a second one is accepted, even if the game's clock is wrong.
        Assert.False(await Report(begun + 50, MatchesTests.Result("m", 1)));
        Assert.False(await Report(begun, MatchesTests.Start("n", kind: RGGameType.SpecialEvent_PVP_Streak)));

        Task<bool> Report(int seconds, string update) => ReportAt(duels.endUTCTimeStamp + seconds, update);
    }

    [Fact]
    public async Task An_events_prize_is_kept_if_the_games_clock_is_ahead_when_the_event_ends()
    {
        var duels = await PassToEvent(static streak => streak.IsAgainstOthers);
        await _client.Send(_player, new EventEntryRequest("o85", event_id: duels.code));
        await _server.Look(_player, state => state.profile.stats.total_events_won = duels.mileStones[0].milestoneNumber);
        _server.Pass(DateTimeOffset.FromUnixTimeSeconds(duels.endUTCTimeStamp + 1) - _server.Now);
        Assert.True(await ReportAt(duels.endUTCTimeStamp + 7200, "{updateUserProfile(music:true){status}}"));
        Assert.Equal($"Event:{duels.mileStones[0].milestoneNumber}", await GetOwed());
    }

    /// <param name="wins">The wins of the streak before the match.</param>
    /// <param name="ended">When the match ends, in seconds after the end of the streak's period.</param>
    /// <param name="expected">The prizes that the player is owed, and the wins of the new streak.</param>
    [Theory]
    [InlineData("a third win in time", 2, 1, -10, false, "WinStreak:3 0")]
    [InlineData("a win that brings no further prize", 1, 1, -10, false, "WinStreak:1 0")]
    [InlineData("the win that completes the streak", 6, 1, -10, false, "WinStreak:7 0")]
    [InlineData("a defeat in time", 3, 2, -10, false, "WinStreak:3 0")]
    [InlineData("a win after the end", 2, 1, 10, false, " 1")]
    [InlineData("a win from before the last update", 2, 1, -10, true, " 1")]
    public async Task One_late_match_counts_for_the_win_streak_of_its_own_period(
        string _, int wins, int result, int ended, bool isNewsFirst, string expected)
    {
        await AddPlayer();
        var end = await _server.Look(_player, state =>
        {
            state.specialStats.main_win_streak_progress = wins;
            return state.specialStats.PeriodEnd;
        });
        await PassTo(end + 3 * 86_400, isShared: !isNewsFirst);
        if (isNewsFirst) await ReportAt(end, "{seeCalendarDay(day:1){status}}");

        await Play("m", result);
        Assert.Equal(expected, await Describe());
        // The next match counts for the new streak, even if it seems to be from before the end.
        await Play("n", 1);
        Assert.Equal($"{expected[..^1]}{expected[^1] - '0' + 1}", await Describe());

        async Task Play(string match, int how)
        {
            Assert.True(await ReportAt(end + ended - 50, MatchesTests.Start(match)));
            _server.Pass(TimeSpan.FromSeconds(50));
            Assert.True(await ReportAt(end + ended, MatchesTests.Result(match, how)));
        }

        async Task<string> Describe() =>
            $"{await GetOwed()} {await _server.Look(_player, static state => state.specialStats.main_win_streak_progress)}";
    }

    /// <param name="decided">When the player revived the lost streak, in seconds after the end of its period.</param>
    /// <param name="revived">What the player is owed then.</param>
    /// <param name="won">What they are owed after another win, 20 seconds later.</param>
    [Theory]
    [InlineData(3, -100, true, "WinStreak:3", "WinStreak:3")]
    [InlineData(2, -100, true, "", "WinStreak:3")]
    [InlineData(3, 10, false, "", "")]
    public async Task A_streak_that_was_revived_in_time_continues_even_if_the_request_arrives_late(
        int wins, int decided, bool counts, string revived, string won)
    {
        await AddPlayer();
        var (end, gems) = await _server.Look(_player, state =>
        {
            var streak = state.specialStats;
            (streak.main_win_streak_progress, streak.main_win_streak_lost, streak.main_win_streak_revive_count) = (wins, true, 1);
            return (streak.PeriodEnd, state.profile.scores.cash = 1000);
        });
        await PassTo(end + 3600, isShared: true);

        _client.Clock = DateTimeOffset.FromUnixTimeSeconds(end + decided);
        var cost = (await _client.Send(_player, new ReviveStreakRequest(is_revive: true, 1000))).cost;
        Assert.Equal((counts, 1000 - cost), (cost > 0, await _server.Look(_player, static state => state.profile.scores.cash)));
        Assert.Equal(revived, await GetOwed());
        // The player can't pay for the same streak twice.
        Assert.Equal(0, (await _client.Send(_player, new ReviveStreakRequest(is_revive: true, 1000))).cost);

        Assert.True(await ReportAt(end + decided + 10, MatchesTests.Start("m")));
        _server.Pass(TimeSpan.FromSeconds(50));
        Assert.True(await ReportAt(end + decided + 20, MatchesTests.Result("m", 1)));
        Assert.Equal(won, await GetOwed());
    }

    /// <summary>Sends an update that the game made at the given time, and returns whether the server accepts it.</summary>
    async Task<bool> ReportAt(long time, string update)
    {
        _client.Clock = DateTimeOffset.FromUnixTimeSeconds(time);
        return (bool?)(await _client.Ask(_player, update.Replace("{status", "{validationResult,status")))["validationResult"] is true;
    }

    async Task<string> GetOwed() => string.Join(' ',
        await _server.Look(_player, static state => state.owed.prizes.ConvertAll(static prize => $"{prize.reason}:{prize.number}")));

    /// <summary>Adds a player who earns a prize but doesn't claim it.</summary>
    /// <param name="isInMatch">Whether the game is closed during a match, and only reports later what the player earned in it.</param>
    /// <returns>
    /// When the time to claim the prize ends, what the game reports when it starts again, and the prizes that must then wait for the
    /// player.
    /// </returns>
    async Task<(long End, Func<Task> Finish, string Expected)> Earn(string kind, bool isInMatch)
    {
        switch (kind)
        {
            case "quest":
                await AddPlayer();
                var quest = await _server.Look(_player, static state => state.quests.quest.Find(static it => it.quest_id == "daily-win")!);
                return await Report(quest.end_time, $"Quest:{quest.goal}", Finish);

                async Task Finish()
                {
                    await _server.Look(_player, state =>
                    {
                        state.deeds.Add(QuestEventType.WIN_GAME, quest.goal);
                        return 0;
                    });
                    await _client.Send(_player, new QuestProgressRequest(new([new(quest.quest_id, quest.goal, quest.end_time)])));
                }

            case "calendar":
                await AddPlayer();
                var day = await _server.Look(_player, static state => state.calendar.day);
                await _client.Send(_player, new SeeDayRequest(day));
                return (await _server.Look(_player, static state => state.calendar.due), Nothing, $"Day:{day}");

            case "streak":
                await AddPlayer();
                var wins = await _server.Change(static context =>
                    1 + context.Game.winStreakListInfo.FindIndex(static step => step.HasReward));
                await _server.Look(_player, state => state.specialStats.main_win_streak_progress = wins);
                return (await _server.Look(_player, static state => state.specialStats.PeriodEnd), Nothing, $"WinStreak:{wins}");

            case "duels":
                var duels = await PassToEvent(static streak => streak.IsAgainstOthers);
                await _client.Send(_player, new EventEntryRequest("o85", event_id: duels.code));
                var (first, second) = (duels.mileStones[0].milestoneNumber, duels.mileStones[1].milestoneNumber);
                await _server.Look(_player, state => state.profile.stats.total_events_won = second - 1);
                if (!isInMatch) return (duels.endUTCTimeStamp + 1, Nothing, $"Event:{first}");
                await _client.Ask(_player, MatchesTests.Start("m", kind: RGGameType.SpecialEvent_PVP_Streak));
                return (duels.endUTCTimeStamp + 1, Win, $"Event:{first} Event:{second}");

            case "event":
                // After the event, its prizes can still be claimed on its own screen. So they aren't added to the owed prizes.
                var alone = await PassToEvent(static streak => !streak.IsAgainstOthers);
                var match = (await _client.Send(_player, new EventEntryRequest("o85", event_id: alone.code))).matchId;
                _server.Pass(TimeSpan.FromMinutes(1));
                return await Report(alone.endUTCTimeStamp + 1, "", () => _client.Send(_player, new EventStreakRequest(match)), async () =>
                {
                    var box = new OpenBoxRequest(1, OpenBoxRequest.Event, entity_id: alone.code);
                    Assert.NotEqual("", (await _client.Send(_player, box)).rewardDetails);
                });

            case "challenge":
                var run = await _server.Change(static context => ChallengeRuns.RunOf(context.Game.challengeMainConfigDetails[0]));
                if (run.end_time < _server.Now.ToUnixTimeSeconds())
                {
                    await PassTo(run.end_time + ChallengeRuns.Grace + 1, isShared: true);
                    run = await _server.Change(static context => ChallengeRuns.RunOf(context.Game.challengeMainConfigDetails[0]));
                }
                await PassTo(run.end_time - 3600, isShared: true);
                await AddPlayer();
                await _client.Send(_player, new EventEntryRequest("o85", unique_id: run.unique_id, challenge_id: run.challenge_id));
                _server.Pass(TimeSpan.FromMinutes(1));
                // These points pay for two prizes.
                var result = new ChallengeEndRequest(run.unique_id, 24);
                return await Report(run.end_time + ChallengeRuns.Grace, "Challenge:16 Challenge:8", () => _client.Send(_player, result));

            case "cup":
                await AddPlayer();
                var (start, end) = await _server.Change(static context =>
                {
                    var timers = new TournamentTimers(context.Game.tournamentStreak!, context.Now.ToUnixTimeSeconds());
                    return (timers.Start, timers.End + context.Game.tournamentStreak!.tournamentModel.leaderboarddisplaytime);
                });
                var place = new TournamentInfo { startTime = start, leagueID = "4", index = 4, isQualified = true, rank = 12 };
                await _server.Look(_player, state => state.tournament = place);
                return (end, Nothing, "Cup:12");

            default:
                await AddPlayer();
                await _client.Ask(_player, MatchesTests.Start("m"));
                _server.Pass(TimeSpan.FromSeconds(50));
                await Win();
                var group = await _server.Look(_player, static state => (state.league_points = 100_000, state.league_group).league_group);
                // The match also brings the first prize for a win streak.
                return (await _server.Change(context => context.SharedRecords.Find<LeagueGroup>(group)!.due),
                    Nothing, "WinStreak:1 League");
        }

        async Task<(long, Func<Task>, string)> Report(long end, string expected, Func<Task> report, Func<Task>? check = null)
        {
            if (!isInMatch) await report();
            return (end, async () =>
            {
                if (isInMatch) await report();
                if (check is not null) await check();
            }, expected);
        }

        Task Win() => _client.Ask(_player, MatchesTests.Result("m", 1));

        static Task Nothing() => Task.CompletedTask;
    }

    async Task AddPlayer()
    {
        _player = await _client.AddPlayer();
        await _server.Look(_player, static state =>
        {
            state.rooms = [new() { room_id = "o22" }, new() { room_id = "o23" }, new() { room_id = "o24" }];
            return state.profile.scores.cash = 100;
        });
    }

    /// <summary>Adds a player an hour before the next event of a kind ends.</summary>
    async Task<RGStreak> PassToEvent(Predicate<RGStreak> isWanted)
    {
        var next = await Find();
        await PassTo(next.endUTCTimeStamp - 3600, isShared: true);
        await AddPlayer();
        return next;

        Task<RGStreak> Find() => _server.Change(context => context.Game.streakEventsInfo
            .Where(streak => isWanted(streak) && streak.endUTCTimeStamp > context.Now.ToUnixTimeSeconds() + 3600)
            .MinBy(static streak => streak.endUTCTimeStamp)!);
    }

    async Task PassTo(long time, bool isShared)
    {
        _server.Pass(DateTimeOffset.FromUnixTimeSeconds(time) - _server.Now);
        if (isShared)
        {
            await _server.ApplyDue();
            return;
        }
        _client.Dispose();
        _server.Restart();
        _client = _server.Connect();
    }
}
