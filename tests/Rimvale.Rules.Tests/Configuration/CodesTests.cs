/*
 * Tests the pure helpers that split codes, map them to rewards and rarities, and scale stat bars.
 */
using Xunit;

namespace Rimvale.Rules.Tests;

public class CodesTests
{
    /// <summary>
    /// A code without a dash is returned whole, and anything after a second dash is dropped.
    /// </summary>
    [Theory]
    [InlineData("oc3-o7", "o7")]
    [InlineData("o7", "o7")]
    [InlineData("a-b-c", "b")]
    public void The_id_of_an_item_is_the_second_part_of_its_qualified_code(string code, string item) =>
        Assert.Equal(item, Codes.GetSecondPartOfCodeSeperatedByDash(code));

    /// <summary>
    /// Within oc2 the item decides: o1 is coins, o2 is cash and others are NONE. Null, empty or
    /// incomplete codes also give NONE instead of an exception.
    /// </summary>
    [Theory]
    [InlineData("oc1-o14", SG_REWARD_TYPE.CARD)]
    [InlineData("oc5-o5", SG_REWARD_TYPE.CARD)]
    [InlineData("oc3-o85", SG_REWARD_TYPE.BALL)]
    [InlineData("oc4-o40", SG_REWARD_TYPE.BALL)]
    [InlineData("oc23-o1", SG_REWARD_TYPE.BOX)]
    [InlineData("oc2-o1", SG_REWARD_TYPE.COINS)]
    [InlineData("oc2-o2", SG_REWARD_TYPE.CASH)]
    [InlineData("oc2-o3", SG_REWARD_TYPE.NONE)]
    [InlineData("oc2", SG_REWARD_TYPE.NONE)]
    [InlineData("", SG_REWARD_TYPE.NONE)]
    [InlineData(null, SG_REWARD_TYPE.NONE)]
    public void Codes_are_converted_to_kinds_of_rewards(string? code, SG_REWARD_TYPE kind) =>
        Assert.Equal(kind, Codes.GetRewardTypeWithCode(code));

    /// <summary>
    /// An empty code counts as COMMON, not as DEFAULT.
    /// </summary>
    [Theory]
    [InlineData("oc4-o386", CARD_BALL_TYPE.RARE)]
    [InlineData("oc4-o387", CARD_BALL_TYPE.DEFAULT)]
    [InlineData("oc5-o283", CARD_BALL_TYPE.LEGENDRAY)]
    [InlineData("oc5-o7", CARD_BALL_TYPE.EPIC)]
    [InlineData("", CARD_BALL_TYPE.COMMON)]
    public void Codes_are_converted_to_rarities(string code, CARD_BALL_TYPE rarity) => Assert.Equal(rarity, Codes.GetCardBallType(code));

    /// <summary>
    /// Math.Round would turn 1.5 into 2, so it can't replace MyRound.
    /// </summary>
    [Theory]
    [InlineData(0.49f, 0)]
    [InlineData(0.5f, 0)]
    [InlineData(1.5f, 1)]
    [InlineData(1.6f, 2)]
    [InlineData(2.51f, 3)]
    public void Stat_bars_round_halves_down(float value, int rounded) => Assert.Equal(rounded, StatBar.MyRound(value));

    /// <summary>
    /// The value's share of the range is multiplied by 10 and rounded: 37 of 100 gives 3.7, so 4. A
    /// range may run backwards, as from 3 to 0, where 1.5 is halfway. Values beyond the range stop
    /// at 10.
    /// </summary>
    [Theory]
    [InlineData(0, 100, 37, "4")]
    [InlineData(3, 0, 1.5f, "5")]
    [InlineData(0, 2, 9, "10")]
    public void Stat_bars_run_from_0_to_10(float min, float max, float value, string level) =>
        Assert.Equal(level, StatBar.CalculateMaxValue(min, max, value));
}
