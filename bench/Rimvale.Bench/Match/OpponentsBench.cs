using System.Text.Json;
using Rimvale.Game;
using Rimvale.Game.Tests;
using Rimvale.Server.Tests;

namespace Rimvale.Bench;

/// <summary>
/// A benchmark that counts how many live matches four players get while hostile accounts search for opponents on the same court. In each
/// round, the four players search at about the same time.
/// </summary>
static class OpponentsBench
{
    const int Rounds = 7;

    /// <summary>The seconds from one player's press on Play to the next one's.</summary>
    const double BetweenPlayers = 0.7;

    /// <summary>The duration of each match, in seconds. It must be long enough for the server to accept the result.</summary>
    const float MatchLength = 22;

    enum Trick { NeverCome, ComeAndSayNothing }

    /// <param name="speed">How many times faster than real time the games run. On a busy machine, use 1.</param>
    /// <param name="only">Part of the names of the attacks to measure. If it is empty, all are measured.</param>
    public static void Run(float speed, string only)
    {
        (string Name, int Accounts, Trick Trick, int Start, bool IsAfterRestart)[] attacks =
        [
            ("no attack", 0, default, 0, false),
            ("1 account that never joins the room", 1, Trick.NeverCome, 0, false),
            ("100 accounts that never join the room", 100, Trick.NeverCome, 0, false),
            ("1 account that joins but sends nothing", 1, Trick.ComeAndSayNothing, 0, false),
            ("100 of these, from the second round on", 100, Trick.ComeAndSayNothing, 1, false),
            ("100 of these, after the server's restart", 100, Trick.ComeAndSayNothing, 1, true),
            ("100 of these, before anybody has played", 100, Trick.ComeAndSayNothing, 0, false),
        ];
        Console.WriteLine($"{"live matches of four players, by attack",-44}{"all",8}   in each round");
        foreach (var (name, accounts, trick, start, isAfterRestart) in attacks)
        {
            if (!name.Contains(only, StringComparison.Ordinal)) continue;
            var matches = Play(accounts, trick, start, isAfterRestart, speed);
            Console.WriteLine($"{name,-44}{matches.Sum(),2} of {2 * Rounds}   {string.Join(' ', matches)}");
        }
    }

    /// <summary>Returns the number of live matches in each round.</summary>
    /// <param name="start">The round in which the attack begins.</param>
    /// <param name="isAfterRestart">Whether the server restarts just before.</param>
    static int[] Play(int accounts, Trick trick, int start, bool isAfterRestart, float speed)
    {
        using var games = new LiveGames(players: 4, speed);
        using var end = new CancellationTokenSource();
        using var client = new TestClient(games.Server.Address, games.Server.SigningKey);
        var port = new Uri(games.Server.Address).Port;
        var attack = Task.CompletedTask;
        var matches = new int[Rounds];
        for (var round = 0; round < Rounds; round++)
        {
            if (round == start && isAfterRestart) games.RestartServer();
            if (round == start)
                attack = Task.WhenAll(
                    Enumerable.Range(0, accounts).Select(_ => Task.Run(() => Attack(client, port, trick, speed, end.Token))));
            games.Meet(BetweenPlayers);
            matches[round] = games.Players.Count(static player => player.Opponent is not null) / 2;
            games.Shorten(MatchLength);
            games.RunUntil(() => games.Players.TrueForAll(static player => player.Results?.IsComplete == true));
            games.GoHome();
        }
        end.Cancel();
        attack.Wait();
        return matches;
    }

    static async Task Attack(TestClient client, int port, Trick trick, float speed, CancellationToken end)
    {
        var account = await client.AddPlayer();
        var court = ShippedCards.Configuration.itemListInfo[0].ID;
        var question = new QueryData(new FindOpponentQuestion(court, game_type: RGGameType.Regular)).ConstructQuery();
        while (!end.IsCancellationRequested)
        {
            var found = JsonSerializer.Deserialize<PVPMatchMakingInfo>((string)(await client.Ask(account, question))["pvpMatchMaking"]!)!;
            if (trick == Trick.NeverCome) await Task.Delay(TimeSpan.FromSeconds(1 / speed), CancellationToken.None);
            else await SitSilently(new(account, client.Secrets[account], port), found, speed, end);
        }
    }

    /// <summary>Joins the room that the server named, but sends nothing. Leaves with the opponent, or after the search timeout.</summary>
    static async Task SitSilently(RoomPlayer player, PVPMatchMakingInfo found, float speed, CancellationToken end)
    {
        var (isAsked, hasMet) = (false, false);
        var until = DateTime.UtcNow.AddSeconds(10 / speed);
        while (DateTime.UtcNow < until && !end.IsCancellationRequested)
        {
            await Task.Delay(20, CancellationToken.None);
            player.Connection.Poll();
            if (!isAsked && player.Has(RoomConnectState.kNetworkInitialized))
            {
                isAsked = true;
                if (found.opponent_details.opponent_ID is "") player.Connection.CreateRoom(found.matchMakeIdentifier);
                else player.Connection.JoinRoom(found.matchMakeIdentifier);
            }
            hasMet |= player.Connection.IsOtherThere;
            if (player.Has(RoomConnectState.kRoomJoinFailed) || (hasMet && !player.Connection.IsOtherThere)) break;
        }
        await player.Connection.Disconnect();
    }
}
