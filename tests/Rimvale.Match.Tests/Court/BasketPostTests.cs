/*
 * A single test stacks changes of two cards on one hoop and removes them again, newest first, to
 * check which size and tilt remain at each step.
 */
namespace Rimvale.Match.Tests;

public class BasketPostTests
{
    [Fact]
    public void The_newest_card_determines_a_hoops_size_and_the_opponents_hoop_is_mirrored()
    {
        using var match = new SimulatedMatch();
        var (post, other) = (match.Driver.courtPack.leftBasketPost, match.Driver.courtPack.rightBasketPost);
        Assert.Equal(post.GetHoopMiddlePosition() * new Vector2(-1, 1), other.GetHoopMiddlePosition());

        var (first, second) = (TestCard.Make(CARD_TYPE.BASKET_LARGE), TestCard.Make(CARD_TYPE.DR_DIET));
        post.ApplyWorldMod(new RGHoopScaleMod(1.5f, first));
        post.ApplyWorldMod(new RGHoopScaleMod(0.6f, second));
        // The tilt belongs to the second card as well, so removing that card must undo both its
        // scale and its rotation.
        post.ApplyWorldMod(new RGHoopRotationMod(20, second));
        // While the rim is tilting, no ball counts as missed.
        Assert.False(post.DidBallMissTheHoop(new(0, -3), new(0, -5), 0));
        match.RunFor(1);
        // Cards scale a hoop relative to its usual size on this court.
        var size = match.Driver.courtPack.courtSettings.hoopScale;
        Assert.Equal(0.6f * size, post.hoopGroup.Object.Scale.X, tolerance: 1e-4f);
        // The same path of the ball as before now counts as a miss, because the rim has come to
        // rest.
        Assert.True(post.DidBallMissTheHoop(new(0, -3), new(0, -5), 0));

        // The scale goes back to the first card's 1.5, not to the court's usual size.
        post.RemoveModForCard(second);
        match.RunFor(1);
        Assert.Equal((1.5f * size, 0f), (post.currentHoopScale, post.hoopGroup.Object.Rotation));
        post.RemoveModForCard(first);
        match.RunFor(1);
        Assert.Equal(size, post.hoopGroup.Object.Scale.X, tolerance: 1e-4f);
    }
}
