using System.Text.Json;
using System.Text.Json.Nodes;
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

public sealed class TournamentFieldTests : IDisposable
{
    const int Fee = 600;
    const int Bet = 150;
    const int Prize = 2000;

    readonly TestServer _server = new();
    TestClient _client;
    string _player = "";
    int _match;

    public TournamentFieldTests() => _client = _server.Connect();

    public void Dispose()
    {
        _client.Dispose();
        _server.Dispose();
    }

    [Fact]
    public async Task A_player_can_win_a_tournament_prize_despite_a_server_restart_in_each_round()
    {
        await AddPlayer(coins: 5000);
        await PassTo(static rounds => rounds[0].roundStart + 1);
        Assert.True(await Join(0));
        Assert.False(await Join(0));
        var coins = 5000 - Fee;

        var (won, lost) = (0, 0);
        foreach (var (round, matches) in new[] { (0, 10), (3, 8), (4, 12) })
        {
            await PassTo(rounds => rounds[round].roundStart + 60);
            for (var i = 0; i < matches; i++)
            {
                // In each round, the player leaves one match before its end.
                var isLeft = i == 1;
                Assert.Equal("m", ((string?)(await Begin())["matchId"])?[..1]);
                if (isLeft) Restart();
                if (isLeft) await _client.Ask(_player, $"{{onPendingGameResult(match_id:\"m{_match}\"){{status}}}}");
                else await Win();
                (won, lost, coins) = isLeft ? (won, lost + 1, coins - Bet) : (won + 1, lost, coins + Prize);
            }
            Assert.False((bool?)(await Begin())["validationResult"]);

            var board = await ReadPlaces();
            Assert.Equal(100, board.users.DistinctBy(static user => user.un).Count());
            var own = board.users[board.usersRank - 1];
            Assert.Equal((_player, won - lost, won, lost), (own.un, own.points, own.win_cnt, own.loss_cnt));
            Assert.Equal(own.win_cnt + own.loss_cnt, (await ReadScores(_player)).Count);
            Assert.All(board.users.Zip(board.users.Skip(1)), static pair => Assert.True(pair.First.points >= pair.Second.points));
            Assert.Equal((coins, matches, true), await _server.Look(_player, static state =>
                ((int)state.profile.scores.coins, state.tournament.playCount, state.tournament.isQualified)));

            await PassTo(rounds => rounds[round].roundEnd + TournamentTimers.TOURNAMENT_RESULT_WAITING_TIME + 1);
            Restart();
        }

        var info = await _client.Ask(_player, $"{{{SessionPartAttribute.GetQuestion(typeof(TournamentInfo))}}}");
        Assert.True((int)info["rank"]! is > 0 and <= 50);
        Assert.Equal((int)info["rank"]!, (await ReadPlaces()).usersRank);
        var claim = $"{{claimTournamentPrize(tournament:\"{info["startTime"]}\"){{rewardDetails,validationResult}}}}";
        Assert.True(JsonSerializer.Deserialize<MatchRewards>((string)(await _client.Ask(_player, claim))["rewardDetails"]!) is { coins: > 0,
            cards: not "" });
        Assert.Equal("", (string?)(await _client.Ask(_player, claim))["rewardDetails"]);
    }

    [Fact]
    public async Task Players_can_join_the_tournament_again_after_a_failed_day_and_only_need_one_good_day()
    {
        await AddPlayer(coins: 5000);
        await PassTo(static rounds => rounds[0].roundStart + 1);
        Assert.True(await Join(0));
        for (var i = 0; i < 3; i++)
        {
            await Begin();
            await _client.Ask(_player, $"{{onPendingGameResult(match_id:\"m{_match}\"){{status}}}}");
        }
        Assert.False(await Join(1));
        await PassTo(static rounds => rounds[1].roundStart + 1);
        Assert.Equal((false, 0, 1), await _server.Look(_player, static state =>
            (state.tournament.isQualified, state.tournament.index, state.tournament.disqualifiedDays.Count)));
        Assert.False((bool?)(await Begin())["validationResult"]);

        Assert.True(await Join(1));
        for (var i = 0; i < 8; i++)
        {
            await Begin();
            await Win();
        }
        Assert.Equal(8, (await ReadScores(_player)).Count);
        // Tournament matches also bring league points and count for the win streak.
        Assert.Equal((8 * TestServer.TrophiesPerWin, 8),
            await _server.Look(_player, static state => ((int)state.league_points, state.specialStats.main_win_streak_progress)));
        await PassTo(static rounds => rounds[2].roundStart + 1);
        Assert.False(await Join(2));
        Assert.Equal((true, 3, 0),
            await _server.Look(_player, static state =>
                (state.tournament.isQualified, state.tournament.index, state.tournament.playCount)));

        // A player who misses the next round is out, even if the server was off during the whole round.
        await PassTo(static rounds => rounds[4].roundEnd + 15 * 60, turns: false);
        // Without a match outside the tournament, the player would get an empty league board.
        await _server.Look(_player, static state => state.profile.stats.matches_won = 1);
        // It is Monday now, so the player's league week is also overdue. Request the league and the tournament together, so that the server
        // must update both.
        var answer = await _client.Ask(_player,
            $"{{getLeagueLeaderboard(page:1,limit:1){{leagueLbInfo}}{SessionPartAttribute.GetQuestion(typeof(TournamentInfo))}}}");
        var league = JsonNode.Parse((string)answer["getLeagueLeaderboard"]!["leagueLbInfo"]!)!;
        Assert.True((long)league["leagueExpiry"]! > _server.Now.ToUnixTimeSeconds());
        var info = answer["getTournamentInfo"]!;
        Assert.Equal((3, false), ((int)info["index"]!, (bool)info["isQualified"]!));
    }

    [Fact]
    public async Task Players_who_did_not_join_can_watch_a_tournament_once_it_is_too_late_to_join()
    {
        await AddPlayer(coins: 5000);
        var onlooker = _player;
        await AddPlayer(coins: 5000);
        var entrant = _player;
        await PassTo(static rounds => rounds[0].roundStart + 1);
        Assert.True(await Join(0));
        for (var i = 0; i < 10; i++)
        {
            await Begin();
            await Win();
        }
        _player = onlooker;
        Assert.Empty((await ReadPlaces()).users);
        await PassTo(static rounds => rounds[3].roundStart + 60);
        var seen = await ReadPlaces();
        Assert.Equal(0, seen.usersRank);
        Assert.Equal(10, Assert.Single(seen.users, user => user.un == entrant).win_cnt);
        Assert.Equal(10, (await ReadScores(entrant)).Count);
    }

    [Fact]
    public async Task Joining_the_next_tournament_keeps_the_prize_of_the_previous_one()
    {
        await AddPlayer(coins: 5000);
        await PassTo(static rounds => rounds[TournamentTimers.WeekendRound].roundStart + 1);
        var next = await _server.Change(context =>
        {
            var timers = new TournamentTimers(context.Game.tournamentStreak!, context.Now.ToUnixTimeSeconds());
            var player = context.Players.Get(_player);
            player.tournament = new()
            {
                startTime = timers.Start, leagueID = "4", index = TournamentTimers.WeekendRound, isQualified = true, playCount = 1
            };
            TournamentField.Enter(context, player, timers, TournamentTimers.WeekendRound);
            return new TournamentTimers(context.Game.tournamentStreak!,
                timers.Start + context.Game.tournamentStreak!.tournamentModel.repeattimer + 1).Start;
        });
        // The server was off, and hasn't updated this player yet.
        _server.Pass(DateTimeOffset.FromUnixTimeSeconds(next + 1) - _server.Now);
        // A refused request must not touch the results of the previous tournament.
        Assert.False(await Join(0, fee: Fee - 1));
        Assert.True(await Join(0));
        Assert.Equal([OwedFor.Cup],
            await _server.Look(_player, static state => state.owed.prizes.ConvertAll(static prize => prize.reason)));
    }

    [Theory]
    [InlineData("in the first league", "1", 5000, 10, Fee)]
    [InlineData("without the coins", "4", Fee - 1, 10, Fee)]
    [InlineData("at another price", "4", 5000, 10, 200)]
    [InlineData("before it begins", "4", 5000, -10, Fee)]
    public async Task Players_cannot_join_a_tournament_too_early_without_the_right_fee_or_in_the_first_league(
        string _, string league, int coins, int after, int fee)
    {
        await AddPlayer(coins, league);
        await PassTo(rounds => rounds[0].roundStart + after);
        Assert.False(await Join(0, fee));
        Assert.Equal(coins, await _server.Look(_player, static state => state.profile.scores.coins));
    }

    [Theory]
    [InlineData("the game was killed", 50, null, 1, new[] { 0 })]
    [InlineData("the game reports the loss", 50, 20, 1, new[] { 20 })]
    [InlineData("nobody can win so fast", 2, null, 0, new int[0])]
    public async Task A_match_lost_to_another_player_counts_once_and_before_the_game_reports_it(
        string _, int seconds, int? points, int lost, int[] scores)
    {
        await AddPlayer(coins: 5000);
        await PassTo(static rounds => rounds[0].roundStart + 1);
        Assert.True(await Join(0));
        await _client.Ask(_player, MatchesTests.Start("m", kind: RGGameType.Tournament_Streak).Replace("is_bot:true", "is_bot:false"));
        _server.Pass(TimeSpan.FromSeconds(seconds));
        await _server.Change(context =>
        {
            context.Outcomes.Note(new("m", 0, [(_player, LiveOutcome.Lost), ("winner", LiveOutcome.Won)]));
            return true;
        });
        // Changes are made one after the other, so the loss counts after this one.
        Assert.Equal(1, await _server.Look(_player, static state => state.tournament.playCount));
        Assert.Equal(1, await CountLosses());

        await _client.Ask(_player, points is { } own ? MatchesTests.Result("m", 2, own) : "{onPendingGameResult(match_id:\"m\"){status}}");
        Assert.Equal((lost, lost), (await CountLosses(), await _server.Look(_player, static state => state.tournament.playCount)));
        Assert.Equal(scores, await ReadScores(_player));

        async Task<int> CountLosses() => (await ReadPlaces()).users.Find(user => user.un == _player)!.loss_cnt;
    }

    [Fact]
    public async Task A_lost_match_counts_even_if_it_was_decided_before_its_report_or_is_decided_again_after_a_restart()
    {
        await AddPlayer(coins: 5000);
        await PassTo(static rounds => rounds[0].roundStart + 1);
        Assert.True(await Join(0));
        // On a slow connection, the game's report of the beginning arrives after the decision.
        await Decide(0, LiveOutcome.Lost);
        await _client.Ask(_player, MatchesTests.Start("m", kind: RGGameType.Tournament_Streak).Replace("is_bot:true", "is_bot:false"));
        Assert.Equal([0], await ReadScores(_player));
        Restart();
        // The player returns to the room, but the opponent has already left.
        await Decide(null, LiveOutcome.Void);
        await _client.Ask(_player, "{onPendingGameResult(match_id:\"m\"){status}}");
        Assert.Equal([0], await ReadScores(_player));
        Assert.Equal(1, await _server.Look(_player, static state => state.tournament.playCount));

        Task<bool> Decide(int? match, LiveOutcome outcome) => _server.Change(context =>
        {
            context.Outcomes.Note(new("m", match, [(_player, outcome)]));
            return true;
        });
    }

    async Task AddPlayer(int coins, string league = "4")
    {
        _player = await _client.AddPlayer();
        await _server.Look(_player, state => (state.profile.scores.coins, state.specialStats.leagueId) = (coins, league));
    }

    /// <summary>Sets the clock to a time in the player's tournament, or in the next tournament if they haven't joined one.</summary>
    async Task PassTo(Func<List<TournamentRound>, long> getTime, bool turns = true)
    {
        var known = await _server.Look(_player, static state => state.tournament.startTime);
        var now = _server.Now.ToUnixTimeSeconds();
        var rounds = await _server.Change(context =>
            new TournamentTimers(context.Game.tournamentStreak!, known > 0 ? known + 1 : now + 8 * 24 * 3600).Rounds);
        _server.Pass(TimeSpan.FromSeconds(getTime(rounds) - now));
        if (turns) await _server.ApplyDue();
    }

    void Restart()
    {
        _client.Dispose();
        _server.Restart();
        _client = _server.Connect();
    }

    async Task<bool> Join(int round, int fee = Fee)
    {
        var start = await _server.Change(context =>
            new TournamentTimers(context.Game.tournamentStreak!, _server.Now.ToUnixTimeSeconds()).Start);
        return (bool)(await _client.Ask(_player,
            $"{{joinTournament(tournament:\"{start}\",round:{round},fee:{fee}){{status,validationResult}}}}"))["validationResult"]!;
    }

    Task<JsonNode> Begin() => _client.Ask(_player, MatchesTests.Start($"m{++_match}", kind: RGGameType.Tournament_Streak));

    async Task Win()
    {
        _server.Pass(TimeSpan.FromSeconds(50));
        Assert.Null((await _client.Ask(_player, MatchesTests.Result($"m{_match}", 1)))["validationResult"]);
    }

    async Task<TournamentUsers> ReadPlaces() =>
        (await _client.Call($"tournaments/tournamentLB.json?username={_player}&page=1&limit=100", _player))["tournamentUsers"]
            .Deserialize<TournamentUsers>()!;

    async Task<List<int>> ReadScores(string name) =>
        (await _client.Call($"tournaments/getMatchScores.json?username={name}", _player))["matchScores"].Deserialize<List<int>>()!;
}
