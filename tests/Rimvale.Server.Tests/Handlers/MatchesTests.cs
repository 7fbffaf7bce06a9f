using System.Net;
using System.Text.Json;
using System.Text.Json.Nodes;
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

public sealed class MatchesTests : IDisposable
{
    const string Shots = "pt2_total_goals:5,pt3_total_goals:2,pt1_success_goals:6,pt2_success_goals:3,pt3_success_goals:1";

    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Fact]
    public async Task Each_match_is_recorded_once_when_it_ends()
    {
        var trophies = TestServer.TrophiesPerWin;
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        await _server.Look(player, static state => state.balls = [.. state.balls, new() { ball_id = "o82", balls_count = 1, level = 1 }]);

        Assert.Equal("m1", (string?)(await Begin("m1", ball: 82))["matchId"]);
        Assert.Equal((500, 0), await GetMoney());
        var result = await Tell("m1", result: 1);
        Assert.Equal(0.3, (double)result["avgBallPerSec"]!, 0.001);
        Assert.Equal((1, false), ((int)result["mainWinStreakProgress"]!, (bool)result["isCarryForwardWinStreak"]!));
        var reward = JsonSerializer.Deserialize<MatchRewards>((string)result["rewardDetails"]!)!;
        Assert.Equal(("o277", "60"), (reward.boxType, reward.unlockDuration));
        Assert.Equal(reward, await _server.Look(player, static state => MatchRewards.Of(state.regularBoxes[^1])));
        Assert.Equal((525, trophies), await GetMoney());
        Assert.Equal((0, "o82", 9, 1), await _server.Look(player, static state =>
            (state.balls[^1].balls_count, state.profile.stats.selected_ball_id, state.profile.stats.pt1_total_goals,
                state.profile.stats.matches_won)));

        // A player who leaves a match loses it once, however often the game reports it.
        await Begin("m2");
        foreach (var match in (string[])["m1", "m2", "m2"])
            Assert.Equal("""{"status":200}""",
                (await client.Ask(player, $"{{onPendingGameResult(match_id:\"{match}\"){{status}}}}")).ToJsonString());
        Assert.Equal((500, trophies - 1), await GetMoney());
        Assert.False((bool?)(await Tell("m2", result: 1))["validationResult"]);

        await Begin("m3");
        await Begin("m4");
        Assert.Equal((475, trophies - 2), await GetMoney());
        Assert.Equal((-2, 1),
            await _server.Look(player, static state => (state.profile.stats.actual_streak, state.profile.stats.continuous_games_won)));
        // A loss doesn't cost league points.
        Assert.Equal(trophies, await _server.Look(player, static state => state.league_points));

        async Task<JsonNode> Begin(string id, int? ball = null) => await client.Ask(player, Start(id, ball));

        async Task<JsonNode> Tell(string id, int result)
        {
            _server.Pass(TimeSpan.FromSeconds(50));
            return await client.Ask(player, Result(id, result));
        }

        async Task<(long, long)> GetMoney() =>
            await _server.Look(player, static state => (state.profile.scores.coins, state.profile.scores.trophies));
    }

    [Theory]
    [InlineData("reported at once", 0, 40, 40, true)]
    [InlineData("decided early", 0, 5, 5, true)]
    [InlineData("without a match", 0, 0, 0, false)]
    [InlineData("both reported hours later", -7200, -7160, 0, true)]
    [InlineData("reported later, without a match", -7200, -7199, 0, false)]
    [InlineData("before the player existed", -90000, -88000, 0, false)]
    [InlineData("while the last match was played", -8000, -7900, 0, false)]
    [InlineData("in the future", 3600, 3640, 0, false)]
    [InlineData("with a clock that was set back", 0, -3000, 40, true)]
    [InlineData("with a clock that was ahead", 90000, 90040, 40, true)]
    [InlineData("with a server whose clock was set back", 0, 40, -3000, true)]
    [InlineData("with invented points", 0, 40, 40, false, 2_000_000_000)]
    [InlineData("with invented balls", 0, 40, 40, false, 20, 9000)]
    [InlineData("without a point", 0, 60, 60, false, 0)]
    [InlineData("ended early with too small a lead", 0, 15, 15, false, 19)]
    public async Task A_win_only_counts_if_there_was_time_for_its_match(
        string _, int begun, int ended, int passed, bool counts, int points = 20, int balls = 9)
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        _server.Pass(TimeSpan.FromDays(1));
        // The last match ended about two hours ago.
        await _server.Look(player, state => state.played_until = _server.Now.AddSeconds(-7500).ToUnixTimeSeconds());
        var start = _server.Now;

        await Send(Start("m1"), begun);
        _server.Pass(TimeSpan.FromSeconds(passed));
        var result = await Send(Result("m1", 1, points, balls), ended);

        Assert.Equal(counts, result["validationResult"] is null);
        // A player whose win is refused has lost the match, and can play the next one.
        await client.Ask(player, "{onPendingGameResult(match_id:\"m1\"){status}}");
        Assert.Equal(counts ? 525 : 475, await _server.Look(player, static state => state.profile.scores.coins));
        Assert.Null((await Send(Start("m2"), ended + 10))["validationResult"]);

        async Task<JsonNode> Send(string query, int seconds)
        {
            using var reply = await client.Send(client.Sign(player, query, time: start.AddSeconds(seconds)));
            return JsonNode.Parse(await reply.Content.ReadAsStringAsync())!["data"]!.AsObject().Single().Value!;
        }
    }

    [Fact]
    public async Task The_number_of_wins_that_can_be_reported_late_is_limited()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        _server.Pass(TimeSpan.FromDays(7));
        var time = _server.Now.AddDays(-6);
        var wins = 0;
        while (wins < 100 && await Win(seen: 0)) wins++;
        Assert.Equal(50, wins);
        // The limit is only for late reports. This win is reported on time, because the match's 40 seconds also pass on the server. A day
        // later, late reports are accepted again.
        Assert.True(await Win(seen: 40));
        _server.Pass(TimeSpan.FromDays(1));
        time = _server.Now.AddHours(-1);
        Assert.True(await Win(seen: 0));

        async Task<bool> Win(int seen)
        {
            await Send(Start("m"));
            time = time.AddSeconds(40);
            _server.Pass(TimeSpan.FromSeconds(seen));
            return (await Send(Result("m", 1)))["validationResult"] is null;
        }

        async Task<JsonNode> Send(string query)
        {
            using var reply = await client.Send(client.Sign(player, query, time: time));
            return JsonNode.Parse(await reply.Content.ReadAsStringAsync())!["data"]!.AsObject().Single().Value!;
        }
    }

    [Theory]
    [InlineData("the opponent left at once", "WonEarly", 1, 2, 525)]
    [InlineData("won at the end", "Won", 1, 50, 525)]
    [InlineData("a reported win that the rooms saw as a loss", "Lost", 1, 50, 475)]
    [InlineData("won faster than anybody can", "Won", 1, 2, 500)]
    [InlineData("a win that the game didn't report", "Won", 0, 50, 525)]
    [InlineData("a loss that the game didn't report", "Lost", 0, 50, 475)]
    [InlineData("a match that counts for nobody", "Void", 0, 50, 500)]
    public async Task The_outcome_reported_by_the_match_room_decides_a_live_match(
        string _, string outcome, int told, int seconds, long coins)
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        var other = await client.AddPlayer();
        await client.Ask(player, Start("m1").Replace("is_bot:true", "is_bot:false,opponent_name:\"Bob\""));
        // The opponent has an older game, which doesn't send the name of the player whom it meets.
        await client.Ask(other, Start("m1").Replace("is_bot:true", "is_bot:false"));
        _server.Pass(TimeSpan.FromSeconds(seconds));
        // A win isn't accepted before the rooms have seen the end of the match.
        Assert.False((bool?)(await client.Ask(player, Result("m1", 1)))["validationResult"]);
        await End("m1", (player, Enum.Parse<LiveOutcome>(outcome)), (other, LiveOutcome.Lost));
        if (told != 0) Assert.Equal(coins > 500, (await client.Ask(player, OneBall("m1", told)))["validationResult"] is null);
        // When the game starts again, it ends the match if it is still open.
        await client.Ask(player, "{onPendingGameResult(match_id:\"m1\"){status}}");
        Assert.Equal(coins, await _server.Look(player, static state => state.profile.scores.coins));
        // If the game hasn't reported the end, the player gets one notice of the result.
        if (told != 0) return;
        Assert.Equal((Enum.Parse<MissedEnd>(outcome), coins - 500),
            await _server.Look(player, static state => state.missed.matches is [var missed] ? (missed.end, missed.coins) : default));
        await client.Ask(player, "{seeMissedMatch(match_id:\"m1\"){status}}");
        Assert.Empty(await _server.Look(player, static state => state.missed.matches));
        await client.Ask(other, "{onPendingGameResult(match_id:\"m1\"){status}}");
        Assert.Empty(await _server.Look(other, static state => state.missed.matches));
    }

    [Theory]
    [InlineData("the game reports the loss", true)]
    [InlineData("the game was closed", false)]
    public async Task A_match_that_was_won_too_fast_costs_the_loser_nothing(string _, bool isTold)
    {
        using var client = _server.Connect();
        var (ann, bob) = (await client.AddPlayer(), await client.AddPlayer());
        await client.Ask(bob, Start("m1").Replace("is_bot:true", "is_bot:false,opponent_name:\"Ann\""));
        _server.Pass(TimeSpan.FromSeconds(2));
        await End("m1", (ann, LiveOutcome.Won), (bob, LiveOutcome.Lost));
        // The time of the match's end counts, not that of the report.
        if (isTold) Assert.False((bool?)(await client.Ask(bob, OneBall("m1", result: 2)))["validationResult"]);
        _server.Pass(TimeSpan.FromSeconds(50));
        await client.Ask(bob, "{onPendingGameResult(match_id:\"m1\"){status}}");
        Assert.Equal(500, await _server.Look(bob, static state => state.profile.scores.coins));
        Assert.Equal(MissedEnd.Void, await _server.Look(bob, static state => Assert.Single(state.missed.matches).end));
    }

    [Fact]
    public async Task An_early_win_because_the_opponent_left_only_counts_if_the_opponent_has_lost()
    {
        using var client = _server.Connect();
        var (ann, bob) = (await client.AddPlayer(), await client.AddPlayer());
        await Begin(ann, "m1");
        await End("m1", (ann, LiveOutcome.WonEarly), (bob, LiveOutcome.Lost));
        Assert.Equal(HttpStatusCode.TooManyRequests, await client.GetStatus(ann, OneBall("m1")));

        // Bob's game was slower to report that the match began.
        await Begin(bob, "m1");
        Assert.Null((await client.Ask(ann, OneBall("m1")))["validationResult"]);
        _server.Pass(TimeSpan.FromSeconds(50));
        Assert.False((bool?)(await client.Ask(bob, OneBall("m1")))["validationResult"]);
        await client.Ask(bob, "{onPendingGameResult(match_id:\"m1\"){status}}");
        Assert.Equal((525, 475), (await GetCoins(ann), await GetCoins(bob)));

        // Each loss allows only one win. But once the match could have been won without the opponent leaving, the win counts anyway.
        await Begin(ann, "m1");
        await End("m1", (ann, LiveOutcome.WonEarly), (bob, LiveOutcome.Lost));
        Assert.Equal(HttpStatusCode.TooManyRequests, await client.GetStatus(ann, OneBall("m1")));
        _server.Pass(TimeSpan.FromSeconds(30));
        Assert.Null((await client.Ask(ann, OneBall("m1")))["validationResult"]);

        // Ann's restarted game gets no win for m2: the match was too short to be won, and Bob has no loss that would allow an early win,
        // because his game never reported that it began m2.
        foreach (var outcome in (LiveOutcome[])[LiveOutcome.Won, LiveOutcome.WonEarly])
        {
            await Begin(ann, "m2");
            await End("m2", (ann, outcome), (bob, LiveOutcome.Lost));
            await client.Ask(ann, "{onPendingGameResult(match_id:\"m2\"){status}}");
            Assert.Equal(550, await GetCoins(ann));
        }

        Task<JsonNode> Begin(string player, string match) => client.Ask(player, Start(match).Replace("is_bot:true", "is_bot:false"));

        Task<long> GetCoins(string player) => _server.Look(player, static state => state.profile.scores.coins);
    }

    /// <summary>Returns a result with a single ball, which is possible even in a match of a few seconds.</summary>
    static string OneBall(string match, int result = 1) => Result(match, result, points: 1, balls: 1)
        .Replace(Shots, "pt2_total_goals:0,pt3_total_goals:0,pt1_success_goals:1,pt2_success_goals:0,pt3_success_goals:0");

    /// <summary>Saves the outcome of a match as the rooms saw it.</summary>
    Task<bool> End(string match, params (string, LiveOutcome)[] players) => _server.Change(context =>
    {
        context.Outcomes.Note(new(match, 0, players));
        return true;
    });

    [Theory]
    [InlineData("false", "false", 500)]
    [InlineData("true", "false", 475)]
    [InlineData("false", "true", 475)]
    public async Task A_match_between_two_players_that_a_server_restart_interrupted_costs_nothing(string isBot, string isLost, long coins)
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        await client.Ask(player, Start("m1").Replace("is_bot:true", $"is_bot:{isBot}"));
        _server.Pass(TimeSpan.FromSeconds(50));
        _server.Restart();
        using var again = _server.Connect();
        // A game that didn't get the answer asks again. The match then counts for quests a second time.
        for (var times = 1; times <= 2; times++)
        {
            await again.Ask(player, $"{{onPendingGameResult(match_id:\"m1\",is_lost:{isLost}){{status}}}}");
            Assert.Equal((coins, times),
                await _server.Look(player, static state => (state.profile.scores.coins, state.deeds.done[QuestEventType.COMPLETE_GAMES])));
        }
    }

    [Fact]
    public async Task A_finished_live_match_makes_a_player_a_regular_once_and_not_if_the_request_that_ends_it_is_refused()
    {
        using var client = _server.Connect();
        var (ann, bob, eve) = (await client.AddPlayer(), await client.AddPlayer(), await client.AddPlayer());
        await client.Ask(eve, Start("m1").Replace("is_bot:true", "is_bot:false"));
        _server.Pass(TimeSpan.FromSeconds(50));
        await End("m1", (bob, LiveOutcome.Won), (eve, LiveOutcome.Lost));
        await _server.Change(context =>
        {
            context.Matchmaker.MarkOnline(ann, context.Now);
            return true;
        });

        // A new match ends the open one. Regulars only meet each other at first, so Eve only finds Ann if she is a regular, too.
        await client.Ask(eve, Start("m2").Replace("entity_id:22", "entity_id:99"));
        Assert.Equal("", await FindOpponent());
        await client.Ask(eve, Start("m2"));
        Assert.Equal(ann, await FindOpponent());

        // She isn't a regular any more after she has met several of them without finishing a match. The old match doesn't count again.
        for (var meeting = 0; meeting < 3; meeting++) Assert.Equal(ann, await FindOpponent(isMet: true));
        _server.Pass(TimeSpan.FromSeconds(50));
        await client.Ask(eve, Start("m1").Replace("is_bot:true", "is_bot:false"));
        _server.Pass(TimeSpan.FromSeconds(50));
        await client.Ask(eve, Result("m1", 2));
        Assert.Equal("", await FindOpponent());

        Task<string?> FindOpponent(bool isMet = false) => _server.Change(context =>
        {
            context.Matchmaker.MarkMatchFinished(ann);
            var room = context.Matchmaker.Search(ann, "court", context.Now)!.Room;
            context.Matchmaker.MarkArrived(ann, room);
            var opponent = context.Matchmaker.Search(eve, "court", context.Now)?.Opponent;
            if (isMet) context.Matchmaker.MarkArrived(eve, room);
            return opponent;
        });
    }

    [Fact]
    public async Task Match_ids_that_are_too_long_are_refused()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        Assert.Equal(HttpStatusCode.OK, await client.GetStatus(player, Start($"{Guid.NewGuid()}")));
        Assert.Equal(HttpStatusCode.BadRequest, await client.GetStatus(player, Start(new('m', 42))));
    }

    internal static string Start(string id, int? ball = null, RGGameType kind = RGGameType.Regular) =>
        $"{{onGameStart(entity_id:22,entity_group_id:\"oc6\",is_free_entry:false,cards:\"50\",game_type:{(int)kind},is_bot:true,opponent_id:\"bot-Ida\","
        + $"room_service_id:\"{id}\",reward_cycle_id:1{(ball is null ? "" : $",ball:{ball}")}){{status,matchId}}}}";

    internal static string Result(string id, int result, int points = 15, int balls = 9) =>
        $"{{onGameResult(match_id:\"{id}\",match_result:{result},pt1_total_goals:{balls},{Shots},match_time:50,is_Tutorial:false,total_game_points:{points},"
            + "total_booster_cards_used:0,pending_cards:\",50\",entity_id:22,entity_group_id:\"oc6\",reward_cycle_id:1)"
            + "{status,version,avgBallPerSec,mainWinStreakProgress,mainWinStreakStartTime,rewardDetails,isCarryForwardWinStreak}}";

    [Theory]
    [InlineData("what everybody can play", 22, 85, "50,208", 25, 0, true)]
    [InlineData("a court that opens now", 23, 85, " ", 50, 30, true)]
    [InlineData("a court out of reach", 23, 85, " ", 50, 23, false)]
    [InlineData("an unknown court", 99, 85, " ", 50, 0, false)]
    [InlineData("a ball that isn't owned", 22, 82, " ", 25, 0, false)]
    [InlineData("a card that isn't owned", 22, 85, "50,301", 25, 0, false)]
    [InlineData("a card twice", 22, 85, "50,50", 25, 0, false)]
    [InlineData("too few coins", 22, 85, " ", 24, 0, false)]
    [InlineData("a video for the first court", 22, 85, " ", 0, 0, true, true, true)]
    [InlineData("a video for another court", 23, 85, " ", 50, 30, false, true, true)]
    [InlineData("a video for a match of another kind", 22, 85, " ", 25, 0, false, true, true, RGGameType.FriendVsFriend)]
    [InlineData("no video", 22, 85, " ", 25, 0, false, true)]
    public async Task Players_can_only_begin_a_match_with_courts_balls_cards_and_coins_that_they_have(
        string _, int court, int ball, string cards, long coins, long trophies, bool mayPlay, bool isFree = false, bool hasVideo = false,
        RGGameType kind = RGGameType.Regular)
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        await _server.Look(player, state =>
        {
            state.cards = [new() { card_id = "o50" }, new() { card_id = "o208" }];
            state.specialStats.has_unused_video = hasVideo;
            return (state.profile.scores.coins, state.profile.scores.trophies) = (coins, trophies);
        });

        var answer = await client.Ask(player,
            $"{{gameValidation(entity_group_id:\"6\",entity_id:{court},cards:\"{cards}\",ball:{ball},game_type:{(int)kind},"
            + $"is_free_entry:{(isFree ? "true" : "false")}){{validationResult}}}}");

        Assert.Equal(mayPlay, (bool)answer["validationResult"]!);
    }

    [Theory]
    [InlineData(-10, "profile_easy1")]
    [InlineData(1, "profile_easy2")]
    [InlineData(3, "profile_fair2")]
    [InlineData(50, "profile_ace1")]
    public async Task Every_streak_has_a_bot_of_matching_strength(long streak, string profile)
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        await _server.Look(player, state => state.profile.stats.actual_streak = streak);

        var text =
            (string)(await client.Ask(player, "{getPvPMatchMaking(entity_id:\"o22\", bucket_id:1){pvpMatchMaking}}"))["pvpMatchMaking"]!;

        var found = JsonSerializer.Deserialize<PVPMatchMakingInfo>(text)!;
        Assert.Equal((true, "", profile), (found.bot_override, found.opponent_details.opponent_ID, found.bot_details.bot_profile));
        Assert.InRange(found.queue_limit, 2, 3);
        Assert.StartsWith("<svg", await client.GetText($"/profile-images/{found.bot_details.profile_pic}"));
        await Assert.ThrowsAsync<HttpRequestException>(() => client.GetText("/profile-images/mila.svg"));
    }
}
