/*
 * Plays the collection with random input against a server and checks that the next start of the
 * game finds the same coins, gems, cards, balls and decks. Run starts a server and a game on the
 * test's folder, and the test calls it three times: to create the player, to play and to compare.
 * MakeRich edits the database between the first two runs, while no server is running. Describe
 * turns the state into one text that can be compared across runs.
 */
using System.Text.Json.Nodes;
using Microsoft.Data.Sqlite;
using Rimvale.Server;

namespace Rimvale.Game.Tests;

/// <summary>The collection on a real server, over several starts of the game.</summary>
public sealed class CollectionOnServerTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("rimvale-").FullName;

    string Data => Path.Combine(_folder, "server", "players.db");

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Theory]
    [InlineData(1)]
    [InlineData(3)]
    public void Game_and_server_agree_after_random_upgrades_purchases_and_swaps(int seed)
    {
        // A run without input is enough for the server to create the player whose row MakeRich
        // changes.
        Run(static _ => { });
        MakeRich();
        var known = "";
        Run(game =>
        {
            var page = game.Host.Scenes.Persistent.Root.Screen("Screen")
                .Part("Page", View.Size.X, View.Size.Y).Object.Add(new CardBallCollectionHandler());
            game.Host.RunUntil(page.Run(page.Build()));
            page.ShowPanel();
            // One seeded Random makes all choices, so a failing seed can be repeated. An
            // additional draw in the loop changes the steps that follow it.
            var (before, random, input) = (Describe(game), new Random(seed), new SimulatedInput(game.Host));
            for (var i = 0; i < 400; i++)
            {
                game.Host.RunUntil(random.Next(6) == 0
                    ? input.Drag(random.NextSingle() * 0.3f, Place(), Place())
                    : input.Tap(random.Next(3) == 0 ? Place() : FindButton()));
                if (random.Next(8) == 0) input.Strike(Key.Back);
                game.Host.RunFor(random.NextSingle() * 0.6f);
            }
            // The last tap may have bought something.
            game.RunUntil(() => game.Root.Outbox.Waiting.Count == 0 && !game.Root.Holds.TouchLock.IsTaken);
            known = Describe(game);
            // If the input had changed nothing, the comparison after the restart would prove
            // little.
            Assert.NotEqual(before, known);

            Vector2 Place() => new(random.Next(200, 1900), random.Next(40, 1040));

            Vector2 FindButton()
            {
                var buttons = new List<Button>();
                game.Host.Scenes.Persistent.Root.CollectBelow(buttons);
                buttons.RemoveAll(static button => !button.IsActiveInHierarchy);
                // Few random taps would hit an upgrade or a swap, so half of the draws choose
                // among these buttons only, if there are any.
                var tempting = buttons.FindAll(static button =>
                    button.Object.Texts().Any(static text => text.Contains("Upgrade") || text is "Use" or "OK"));
                var those = tempting.Count > 0 && random.Next(2) == 0 ? tempting : buttons;
                var button = those[random.Next(those.Count)];
                // World positions are counted from the middle of the view and input positions from
                // its corner, hence the added half.
                return button.Object.ToWorld(button.Area.Center) + View.Size / 2;
            }
        });
        Run(game => Assert.Equal(known, Describe(game)));
    }

    /// <summary>
    /// Cards and balls are sorted, so their order in the session doesn't matter. The decks keep
    /// their order, since the place of a card in its slot counts.
    /// </summary>
    static string Describe(TestGame game) => string.Join(
        '\n',
        [
            $"{game.Session.HudInfo.coins} coins, {game.Session.HudInfo.cash} gems",
            .. game.Session.SessionCardDetails.Select(static card => $"{card.card_id}: {card.cards_count} at level {card.level}").Order(),
            .. game.Session.SessionBallsDetails.Select(static ball => $"{ball.ball_id}: {ball.balls_count}").Order(),
            .. game.Root.Managers!.deckManager.GetDeckDatas.Select(static deck => $"deck {deck.code}: {DeckManager.Join(deck)}"),
        ]);

    /// <summary>Gives the only player half of all cards, and coins.</summary>
    void MakeRich()
    {
        // Without pooling, the file is closed when this method ends, and doesn't stay locked for
        // the next server or for the deletion of the folder.
        using var file = new SqliteConnection($"Data Source={Data};Pooling=False");
        file.Open();
        using var command = file.CreateCommand();
        command.CommandText = "SELECT state FROM players";
        var state = JsonNode.Parse((string)command.ExecuteScalar()!)!;
        (state["profile"]!["scores"]!["coins"], state["profile"]!["scores"]!["cash"]) = (30_000, 500);
        // The second place counts only the cards that were kept: the first gets 0 copies at level
        // 1, the next 3 at level 2, then 6 at level 3 and 9 at level 1.
        state["cards"] = new JsonArray([.. ShippedCards.Configuration.cardModelInfo.Where(static (_, place) => place % 2 == 0)
            .Select(static (card, place) =>
                new JsonObject { ["card_id"] = card.CardID, ["cards_count"] = place * 3, ["level"] = 1 + place % 3 })]);
        command.CommandText = "UPDATE players SET state = $state";
        command.Parameters.AddWithValue("$state", state.ToJsonString());
        command.ExecuteNonQuery();
    }

    /// <summary>Starts the server and the game, calls the function, and stops both.</summary>
    void Run(Action<TestGame> play)
    {
        // The game is disposed before its server, in reverse order of declaration. Both use
        // folders that outlast the run, so the next run continues with the same player.
        using var server = GameServer.Start(new() { Data = Data, Content = HostOptions.Headless.ContentFolder });
        using var game = new TestGame(new(server.Address, server.GameStateAddress, server.SigningKey), Path.Combine(_folder, "game"));
        game.Root.InitVDOperations();
        game.RunUntil(() => game.Root.runTimeInfoHandler.launchOperationsCompleted);
        play(game);
    }
}
