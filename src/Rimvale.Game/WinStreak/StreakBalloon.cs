namespace Rimvale.Game;

/// <summary>
/// The balloon of the win streak. The prize for the latest win hangs on it. When the streak is lost, it is a parachute instead. Its origin
/// is the middle of the ball, which is 300 points wide.
/// </summary>
static class StreakBalloon
{
    const float BallSize = 300;

    /// <summary>The height at which the ropes meet, relative to the middle of the ball.</summary>
    const float RopesEnd = -312;

    /// <param name="prize">The code of the prize, such as "oc2-o1-50". Empty if there is none.</param>
    public static Area Build(IUIParent on, MainGameHandler game, string prize, bool isLost = false)
    {
        var balloon = on.Part("Balloon");
        if (isLost)
        {
            var chute = balloon.Picture("streak/chute").Object;
            (chute.Position, chute.Scale) = (new(0, RopesEnd), new(1.19f));
            AddFlame(balloon, -220, 1.2f);
        }
        else
        {
            balloon.Picture("streak/ropes").Object.Position = Vector2.Zero;
            AddFlame(balloon, -208, 1.7f);
            BallPicture.Build(balloon.Part("Ball", BallSize, BallSize), VDConstants.DEFAULT_BALL, BallSize).Object.Rotation = 14;
        }
        if (prize is "") balloon.Picture("streak/ring").Object.Position = new(0, RopesEnd);
        else QuestRewardItem.Build(balloon, game, prize, 216).At(0, RopesEnd - 72);
        balloon.Object.TweenRotation(2, 2.4f).Ease(Easing.InOutQuad).BackAndForth().InRealTime();
        return balloon;
    }

    static void AddFlame(Area on, float y, float scale)
    {
        var flame = on.Picture("icons/flame").Object;
        (flame.Position, flame.Scale) = (new(0, y), new(scale));
        flame.TweenScale(new Vector2(scale * 0.94f, scale * 1.08f), 0.35f).Ease(Easing.InOutQuad).BackAndForth().InRealTime();
    }
}
