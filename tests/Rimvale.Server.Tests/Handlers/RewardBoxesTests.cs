/*
 * Checks how players get, start and open reward boxes: regular boxes that count down, free boxes
 * in slots 5 and 6 that fill again, and a single box without a slot. The tests usually write boxes
 * and balances straight into the player's state, move the server's clock with Pass, and then claim
 * through Open, whose reply only has rewardDetails if the box was opened. Where a test depends on
 * work that falls due with time, it calls ApplyDue after moving the clock and before looking at
 * the result.
 */
using System.Text.Json.Nodes;
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

public sealed class RewardBoxesTests : IDisposable
{
    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Fact]
    public async Task The_first_box_of_a_new_player_opens_without_a_countdown_and_is_replaced_by_the_second()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();

        var box = Assert.Single(
            (await client.Ask(player, "{getRewardBoxInfo{regularBoxes{slot_number box_type cards}}}"))["regularBoxes"]!.AsArray())!;
        // This compares the exact JSON text, so the order of the fields matters, and so does the
        // slot number being a string.
        Assert.Equal("""{"slot_number":"1","box_type":"o001","cards":"o301-3"}""", box.ToJsonString());
        var opened = await Open(client, player, slot: 1, type: 0);

        Assert.NotNull(opened["rewardDetails"]);
        // The three copies are those that the box announced as "o301-3". Single also makes sure
        // that the opened box is gone and didn't stay next to its successor.
        Assert.Equal((3, "o002"),
            (await Copies(player), await _server.Look(player, static state => Assert.Single(state.regularBoxes).box_type)));

        async Task<int> Copies(string id) =>
            await _server.Look(id, static state => state.cards.Find(card => card.card_id == "o301")!.cards_count);
    }

    /// <summary>
    /// An empty start means a locked box, a null seen sends no price, and a null cost expects a
    /// refusal. The price of the running box falls from 13 to 12 after 225 seconds. At 226 seconds
    /// a player who saw 13 still pays 13, and at 224 seconds 12 is already accepted, because the
    /// game's clock may be a second ahead. Ten seconds are too many: at 3590 of 3600 seconds the
    /// box doesn't open for nothing.
    /// </summary>
    [Theory]
    [InlineData("a locked box", "", 0, 50, 50)]
    [InlineData("a locked box for less", "", 0, 49, null)]
    [InlineData("a running box", "0", 0, 13, 13)]
    [InlineData("a running box for less", "0", 0, 12, null)]
    [InlineData("a box that became cheaper on the way", "0", 1800, 13, 13)]
    [InlineData("a second after the price fell", "0", 226, 13, 13)]
    [InlineData("a second before the price falls, but not by the game's clock", "0", 224, 12, 12)]
    [InlineData("a box that is ready", "0", 3600, 0, 0)]
    [InlineData("a box that is ready by the game's clock", "0", 3599, 0, 0)]
    [InlineData("a box that isn't ready", "0", 3590, 0, null)]
    [InlineData("without a price", "0", 0, null, 13)]
    [InlineData("more than the player has", "0", -1, 1000, null)]
    public async Task A_box_opens_for_the_price_that_the_player_saw(string _, string start, int passed, int? seen, int? cost)
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        var now = _server.Now.ToUnixTimeSeconds();
        await _server.Look(player, state =>
        {
            // A negative time marks the row with the poor player, who has one gem less than the
            // running box costs. Math.Max below keeps it from moving the clock.
            state.profile.scores.cash = passed < 0 ? 12 : 100;
            // A locked box only has the fixed price of its type if its countdown is at least as long as the type's.
            var duration = start is "" ? "28800" : "3600";
            state.regularBoxes = [new()
            {
                slot_number = "2", box_type = "o279", unlock_duration = duration, start_time = start is "" ? "" : $"{now}", gems = 1000
            }];
            return true;
        });
        _server.Pass(TimeSpan.FromSeconds(Math.Max(0, passed)));

        var opened = await Open(client, player, slot: 2, type: 0, seen);

        Assert.Equal(cost is not null, opened["rewardDetails"] is not null);
        // An opened box adds its own 1000 gems, so a price of 13 leaves 100 + 1000 - 13 = 1087. In
        // the poor player's row the balance stays at 12, so the gems inside a box can't help to
        // pay for it.
        Assert.Equal(cost is null ? (passed < 0 ? 12 : 100) : 1100 - cost,
            (int)await _server.Look(player, static state => state.profile.scores.cash));
    }

    [Fact]
    public async Task Only_one_box_counts_down_at_a_time()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        await _server.Look(player, static state => state.regularBoxes = [NewBox("1"), NewBox("3")]);

        Assert.Equal($"{_server.Now.ToUnixTimeSeconds()}", (string?)(await Start(3))["startTime"]);
        // Slot 1 has to wait for the box in slot 3, slot 3 is already counting down, and slot 4
        // has no box.
        foreach (var slot in (int[])[1, 3, 4]) Assert.False((bool?)(await Start(slot))["validationResult"]);

        // The game's clock may be a second ahead.
        _server.Pass(TimeSpan.FromSeconds(1799));
        // Only 1799 of the 1800 seconds of slot 3 have passed, but its box no longer blocks the
        // next one.
        Assert.NotNull((await Start(1))["startTime"]);

        Task<JsonNode> Start(int slot) => client.Ask(player, $"{{setRewardBoxTimer(slot_id:{slot}){{status,startTime}}}}");

        static BoxesSessionInfo NewBox(string slot) => new() { slot_number = slot, box_type = "o277", unlock_duration = "1800" };
    }

    [Fact]
    public async Task Free_boxes_fill_by_themselves()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        Assert.Equal(["5", "6"], (await Read()).Select(static box => (string)box!["slot_number"]!));
        Assert.False((bool?)(await Open(client, player, slot: 5, type: 1))["validationResult"]);

        // The contents depend on the court that the player has reached when a box fills.
        _server.Pass(TimeSpan.FromMinutes(30));
        await _server.ApplyDue();
        // After half an hour slot 5 is full and slot 6 is still empty.
        Assert.Equal([true, false], (await Read()).Select(static box => (int)box!["coins"]! > 0));
        await _server.Look(player, static state => { state.rooms.Add(new() { room_id = "o23" }); return true; });
        _server.Pass(TimeSpan.FromDays(3));
        await _server.ApplyDue();
        // Slot 5 was filled before the player reached the new court and keeps its old contents,
        // while slot 6 was filled afterwards.
        Assert.Equal(["o22", "o23"], (await Read()).Select(static box => (string)box!["entity_id"]!));

        var coins = await _server.Look(player, static state => state.profile.scores.coins);
        // After three days slot 5 can be opened twice in a row, but not a third time. Both slots
        // stay listed throughout.
        foreach (var isFull in (bool[])[true, true, false])
        {
            var opened = await Open(client, player, slot: 5, type: 1);
            Assert.Equal(isFull, opened["rewardDetails"] is not null);
            Assert.Equal(2, (await Read()).Count);
        }
        Assert.InRange(await _server.Look(player, static state => state.profile.scores.coins) - coins, 15 + 30, 30 + 50);

        // Players saved by an older server get free boxes at once, too.
        await _server.Look(player, static state => { (state.specialBoxes, state.due) = ([], 0); return true; });
        // The boxes are listed even before ApplyDue has run. The count after it shows that they
        // aren't added twice.
        Assert.Equal(2, (await Read()).Count);
        await _server.ApplyDue();
        Assert.Equal(2, await _server.Look(player, static state => state.specialBoxes.Count));

        async Task<JsonArray> Read() =>
            (await client.Ask(player, "{specialBoxesInfo{specialBoxes{entity_id slot_number coins}}}"))["specialBoxes"]!.AsArray();
    }

    [Fact]
    public async Task Boxes_are_not_delayed_after_the_servers_clock_was_ahead()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        _server.Pass(TimeSpan.FromDays(400));
        await _server.Change(context =>
        {
            var state = context.Players.Get(player);
            // The player's state begins anew while the clock is 400 days ahead, so times that are
            // saved now lie far in the future once the clock is set back.
            state.BeginAnew(context.Game, context.Now);
            state.regularBoxes = [new()
            {
                slot_number = "2", box_type = "o279", unlock_duration = "3600", start_time = $"{context.Now.ToUnixTimeSeconds()}", gems = 1
            }];
            return true;
        });
        _server.Pass(TimeSpan.FromDays(-400));
        _server.Restart();
        // Ten hours are more than the 3600 seconds of the box in slot 2, which must therefore open
        // for 0 gems despite its start time in the future.
        _server.Pass(TimeSpan.FromHours(10));
        await _server.ApplyDue();

        using var later = _server.Connect();
        Assert.NotNull((await Open(later, player, slot: 5, type: 1))["rewardDetails"]);
        Assert.NotNull((await Open(later, player, slot: 2, type: 0, 0))["rewardDetails"]);
    }

    [Fact]
    public async Task A_box_without_a_slot_can_be_opened_once()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        await _server.Look(player, static state =>
        {
            state.profile.scores.cash = 100;
            state.match_box = new() { slot_number = BoxesSessionInfo.NoSlot, box_type = "o279", unlock_duration = "28800" };
            return true;
        });

        Assert.NotNull((await Open(client, player, slot: 7, type: 3, seen: 42))["rewardDetails"]);
        Assert.Equal(58, await _server.Look(player, static state => state.profile.scores.cash));
        // The remaining 58 gems would pay the 42 again, so this refusal isn't caused by the
        // balance.
        Assert.False((bool?)(await Open(client, player, slot: 7, type: 3, seen: 42))["validationResult"]);
    }

    /// <summary>
    /// Without a seen price the query leaves out the gems argument altogether, which is not the
    /// same as sending 0.
    /// </summary>
    static Task<JsonNode> Open(TestClient client, string player, int slot, int type, int? seen = null) => client.Ask(
        player, $"{{onRewardClaim(slot_id:{slot},reward_type:{type}{(seen is null ? "" : $",gems:{seen}")}){{status,rewardDetails}}}}");
}
