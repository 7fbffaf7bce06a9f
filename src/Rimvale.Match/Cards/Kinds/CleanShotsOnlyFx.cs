namespace Rimvale.Match;

/// <summary>The victim's balls may touch nothing but the net.</summary>
[CardKind(CARD_TYPE.CLEAN_SHOTS_ONLY)]
public sealed class CleanShotsOnlyFx : CardFx
{
    public override bool GoesWithBall => true;

    public override bool MayScore(RGBall ball) => !ball.didTouchPost;
}
