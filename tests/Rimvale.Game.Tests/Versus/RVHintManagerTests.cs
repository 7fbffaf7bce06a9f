namespace Rimvale.Game.Tests;

public sealed class RVHintManagerTests
{
    [Fact]
    public void A_courts_own_hints_come_first_and_those_of_other_courts_never_appear()
    {
        var hints = new RVHintManager([Make("a"), Make("b", "oc2-o22"), Make("c", "oc2-o23"), Make("d"),
            Make("e", "oc2-o22"), Make("f", "o22")]);

        var found = hints.GetRandomModel(new() { ID = "o22" }, new(1)).Select(static hint => hint.hintText).ToArray();

        Assert.Equal(["b", "e"], found[..2].Order());
        Assert.Equal(["a", "d"], found[2..].Order());

        static HintsModel Make(string text, string court = "") => new() { hintText = text, unLockRoom = court };
    }
}
