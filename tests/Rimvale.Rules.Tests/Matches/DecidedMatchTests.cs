namespace Rimvale.Rules.Tests.Matches;

public class DecidedMatchTests
{
    static readonly WagerGateWayInfo Court = new()
    {
        Cost = [new() { Coins = 100 }],
        rewards = [new() { WinTrophys = 30, loseTrophys = 20, MaxTrophys = 300 }],
    };

    [Theory]
    [InlineData("a win", RGGameType.Regular, false, true, 100, 100, 30)]
    [InlineData("a win near the court's cap", RGGameType.Regular, false, true, 290, 100, 10)]
    [InlineData("a win at the court's cap", RGGameType.Regular, false, true, 300, 100, 0)]
    [InlineData("a win above a cap that was lowered", RGGameType.Regular, false, true, 400, 100, 0)]
    [InlineData("a loss", RGGameType.Regular, false, false, 100, 100, 20)]
    [InlineData("a loss with fewer trophies than it costs", RGGameType.Regular, false, false, 12, 100, 12)]
    [InlineData("a win after a free entry", RGGameType.Regular, true, true, 0, 200, 30)]
    [InlineData("a loss after a free entry", RGGameType.Regular, true, false, 0, 0, 0)]
    [InlineData("a win against a friend", RGGameType.FriendVsFriend, false, true, 100, 100, 0)]
    [InlineData("a loss against a friend", RGGameType.FriendVsFriend, false, false, 100, 100, 0)]
    public void A_win_brings_and_a_loss_costs_the_fee_and_the_trophies_of_the_court(
        string _, RGGameType kind, bool isFree, bool hasWon, long earned, long coins, long trophies)
    {
        var room = new StageSessionInfo { trophies_won = earned };

        Assert.Equal((coins, trophies), new DecidedMatch(kind, Court, isFree, hasWon).RecordResult(new(), new(), new(), room));
        Assert.Equal(earned + (hasWon ? trophies : -trophies), room.EarnedTrophies);
    }

    [Theory]
    [InlineData(-3, true, 1, 4, 2)]
    [InlineData(4, true, 5, 5, 2)]
    [InlineData(4, false, -1, 4, 2)]
    [InlineData(-2, false, -3, 4, 3)]
    public void A_match_changes_the_current_streak_and_the_longest_ones(long streak, bool hasWon, long then, int mostWon, int mostLost)
    {
        var stats = new Stats { actual_streak = streak, continuous_games_won = 4, continuous_games_lost = 2 };

        new DecidedMatch(RGGameType.Regular, Court, IsFreeEntry: false, hasWon).RecordResult(new(), stats, new(), room: null);

        Assert.Equal((then, mostWon, mostLost), (stats.actual_streak, stats.continuous_games_won, stats.continuous_games_lost));
    }

    [Fact]
    public void Each_win_adds_the_next_box_of_the_courts_cycle_to_the_first_free_slot()
    {
        var game = new RG_VDDataHolder
        {
            boxCycleModelsListInfo = [new() { ID = "o3", cycleList = "o277,o278,o279", firstDurations = [20] }],
            rewardBoxTypes = [new() { code = "o277", unlockDuration = 40 }, new() { code = "o278", unlockDuration = 60 }],
        };
        var court = Court with { ID = "o24", boxCycleID = "oc8-o3" };
        var (won, lost) = (new DecidedMatch(RGGameType.Regular, court, false, HasWon: true),
            new DecidedMatch(RGGameType.Regular, court, false, HasWon: false));
        List<RewardCycleDetails> cycles = [];
        List<BoxesSessionInfo> boxes = [new() { slot_number = "3" }, new() { slot_number = "1" }];

        Assert.Null(lost.DropBox(game, cycles, boxes));
        Assert.Equal(
            [("2", "o277", "20"), ("4", "o278", "60"), (BoxesSessionInfo.NoSlot, "o279", "0"), (BoxesSessionInfo.NoSlot, "o277", "40")],
            Enumerable.Range(0, 4).Select(_ =>
            {
                var box = won.DropBox(game, cycles, boxes)!;
                return (box.slot_number, box.box_type, box.unlock_duration);
            }));
        Assert.Equal(new() { entity_id = "o24", slot_number = "4", box_type = "o278", unlock_duration = "60" }, boxes[^1]);
        Assert.Equal([new() { cycle_id = "3", win_count = 4 }], cycles);
    }
}
