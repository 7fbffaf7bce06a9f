/*
 * Swaps the picture of the post's backboard for an eaten one and hides the wooden board while the
 * card lasts. Build prepares the worm and its crumbs, Begin makes the swap and starts both moving,
 * and End puts the picture and the board back. In between, a ball that the card acts on makes the
 * worm nod, whether it scores or not.
 */
namespace Rimvale.Match;

/// <summary>The card that lets balls fly through the opponent's backboard, because a woodworm has eaten it.</summary>
[CardKind(CARD_TYPE.BACKBOARD_GONE)]
public sealed class BackboardGoneFx : CardFx
{
    SceneObject _worm = null!;
    Particles _crumbs = null!;

    protected override void Build()
    {
        _worm = Draw("effects/woodworm", 214, 290).Object;
        SitOnArm(_worm, 114);
        _worm.Scale = new(1.5f);
        _worm.Depth = -0.01f;
        var crumbs = Object.Add("Crumbs");
        crumbs.Depth = -0.5f;
        crumbs.Position = DesignSheet.At(312, 300);
        // With PlaysAtOnce off, the crumbs wait for the Play call in Begin.
        _crumbs = crumbs.Add(new Particles
        {
            PlaysAtOnce = false, Pictures = [Shown("effects/wood-crumb")], Rate = 34, Duration = 0.9f, EmitterSize = new(0.5f, 2.2f),
            Direction = (40, 140), Speed = (0.5f, 2.5f),
            Gravity = new(0, -12), Life = (0.7f, 1), Size = (0.5f, 1.1f), Rotation = (0, 360), Spin = (-300, 300),
        });
    }

    protected override void Begin(CardContextData? context)
    {
        Post.woodenBoardRenderer.Picture = Shown("effects/backboard-eaten");
        Post.HideWoodenBoard();
        _crumbs.Play();
        Play(HoopSounds.Munch);
        Arrive(_worm, new(-3, -0.5f));
        After(FromMatchSeconds(0.5f), () => _worm.PunchRotation(8, FromMatchSeconds(0.7f), swings: 5));
    }

    protected override float End()
    {
        // Undoes the two Post changes made in Begin; without both, the board would stay eaten or
        // hidden after the card.
        Post.woodenBoardRenderer.Picture = Shown("match/backboard");
        Post.ShowWoodenBoard();
        _worm.StopTweens();
        _worm.PunchScale(new(0.2f), FromMatchSeconds(0.3f), swings: 1);
        Play(HoopSounds.Burp);
        After(FromMatchSeconds(0.45f), () => Leave(_worm, new(-3, -0.5f)));
        return 0.9f;
    }

    public override void BasketScored(RGBall ball, BallThrowResult result) => LookAfter(ball);

    public override void BasketNotScored(RGBall ball, BallThrowResult result) => LookAfter(ball);

    /// <summary>Makes the worm nod after a ball.</summary>
    void LookAfter(RGBall ball)
    {
        if (!ActsOn(ball)) return;
        // A ball can come while the worm still nods. Stopping that tween may leave it slanted, so
        // the angle returns to 0 first, or the tilts would add up.
        _worm.StopTweens();
        _worm.Rotation = 0;
        _worm.PunchRotation(-10, FromMatchSeconds(0.9f), swings: 3);
    }
}
