namespace Rimvale.Rules.Tests.Boxes;

public class BoxesSessionInfoTests
{
    static readonly RewardBoxType Type = new() { code = "o279", instantUnlockCost = "50", slotFullInstantUnlockCost = "42" };

    [Theory]
    [InlineData("", "3600", 1000, BOX_STATUS.LOCKED, 3600)]
    [InlineData("1000", "3600", 1000, BOX_STATUS.TIMER_RUNNING, 3600)]
    [InlineData("1000", "3600", 4599, BOX_STATUS.TIMER_RUNNING, 1)]
    [InlineData("1000", "3600", 4600, BOX_STATUS.OPEN, 0)]
    [InlineData("9000", "3600", 1000, BOX_STATUS.TIMER_RUNNING, 3600)]
    [InlineData("", "5", 1000, BOX_STATUS.OPEN, 0)]
    [InlineData("", "6", 1000, BOX_STATUS.LOCKED, 6)]
    public void A_box_counts_down_from_its_start_time(string start, string duration, long now, BOX_STATUS status, long left)
    {
        var box = new BoxesSessionInfo { start_time = start, unlock_duration = duration };

        Assert.Equal((status, left), (box.GetStatus(now), box.GetSecondsLeft(now)));
    }

    [Theory]
    [InlineData(1, 1)]
    [InlineData(900, 5)]
    [InlineData(1800, 10)]
    [InlineData(2115, 10)]
    [InlineData(3600, 13)]
    [InlineData(36000, 58)]
    [InlineData(64800, 88)]
    [InlineData(86400, 110)]
    [InlineData(200000, 110)]
    public void Opening_a_box_early_costs_more_gems_the_more_time_is_left(long secondsLeft, int gems) =>
        Assert.Equal(gems, RewardBoxHelper.GetRequiredGems(secondsLeft));

    [Theory]
    [InlineData("1", "", 50)]
    [InlineData("1", "1000", 13)]
    [InlineData("1", "-9000", 0)]
    [InlineData(BoxesSessionInfo.NoSlot, "", 42)]
    public void The_price_of_a_box_depends_on_its_slot_and_the_time_left(string slot, string start, int gems) => Assert.Equal(
        gems,
        RewardBoxHelper.GetPrice([Type],
            new() { box_type = "o279", slot_number = slot, start_time = start, unlock_duration = "3600" }, now: 1000));

    [Theory]
    [InlineData(1900, 0, 2800, 3700)]
    [InlineData(2000, 0, 2800, 3700)]
    [InlineData(9000, 0, 9000, 9900)]
    [InlineData(9000, 1, 9000, 9900)]
    public void Free_boxes_fill_one_after_the_other_and_wait_when_all_are_full(long now, int opened, long first, long second)
    {
        List<BoxesSessionInfo> boxes = [NewBox(), NewBox()];
        FreeBoxes.Number(boxes, start: 1000);
        Assert.Equal((1900, 2800), (FreeBoxes.GetEnd(boxes, 0), FreeBoxes.GetEnd(boxes, 1)));

        FreeBoxes.Replace(boxes, opened, NewBox(), now);

        Assert.Equal((first, second), (FreeBoxes.GetEnd(boxes, 0), FreeBoxes.GetEnd(boxes, 1)));
        Assert.Equal(["5", "6"], boxes.Select(static box => box.slot_number));
        Assert.Equal("0", boxes[1].start_time);

        static BoxesSessionInfo NewBox() => new() { unlock_duration = "900" };
    }
}
