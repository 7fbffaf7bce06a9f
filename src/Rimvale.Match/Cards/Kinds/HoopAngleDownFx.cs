/*
 * Hangs a rain cloud on both boards while the base class turns the hoops down. Build makes one
 * Gloom per post in the order of Posts, so index 0 belongs to the player's own hoop and index 1 to
 * the opponent's, and BasketScored relies on that order. Begin and End call the base class first,
 * which applies or removes the rotation, and then move the clouds and run the particles.
 */
namespace Rimvale.Match;

/// <summary>The card that tilts both hoops down. Each hangs its head below a small rain cloud.</summary>
[CardKind(CARD_TYPE.HOOP_TILT_DOWN)]
public sealed class HoopAngleDownFx : HoopAngleFx
{
    readonly Gloom[] _glooms = new Gloom[2];

    protected override bool IsUp => false;

    protected override void Build()
    {
        for (var i = 0; i < 2; i++)
        {
            var post = Posts[i];
            var cloud = DrawOn(post.OnBoard, "effects/gloom-cloud", 318, 146);
            // A white silhouette of the cloud lies just in front of it, invisible until
            // BasketScored raises its alpha.
            var cheer = cloud.Object.Add("Cheer")
                .Add(new Sprite { Picture = cloud.Picture!.With(Look.Silhouette(Color.White)), Alpha = 0 });
            cheer.Object.Depth = -0.01f;
            var drops = AddTo(post.OnBoard, "Drops");
            drops.Depth = BasketPost.FrontDepth - 0.1f;
            var rain = AddTo(post.OnBoard, "Rain");
            rain.Position = DesignSheet.At(318, 172) - BasketPost.Place;
            rain.Depth = 0.01f;
            // The cloud has no size until Begin lets it grow.
            cloud.Object.Scale = Vector2.Zero;
            var drop = post.Side.ApplyLook(Host.Art["effects/gloom-drop"]);
            _glooms[i] = new(post, cloud.Object, cheer,
                drops.Add(new Particles
                {
                    PlaysAtOnce = false, Loops = true, Pictures = [drop], Rate = 1.8f, Gravity = new(0, -9), Life = 0.9f, Size = (0.6f, 1)
                }),
                rain.Add(new Particles
                {
                    PlaysAtOnce = false, Pictures = [drop], Rate = 40, Duration = 0.6f, EmitterSize = new(0.9f, 0.1f),
                    Gravity = new(0, -14), Life = (0.35f, 0.5f), Size = (0.4f, 0.7f)
                }));
        }
    }

    protected override void Begin(CardContextData? context)
    {
        base.Begin(context);
        foreach (var gloom in _glooms)
        {
            gloom.Cloud.TweenScale(0.95f, FromMatchSeconds(0.5f)).Ease(Easing.OutBack);
            gloom.Drops.Play();
        }
        Play(HoopSounds.Sink);
    }

    protected override float End()
    {
        base.End();
        foreach (var gloom in _glooms)
        {
            gloom.Drops.Stop();
            gloom.Rain.Play();
            // Ends the growth from Begin if it is still running, so that it doesn't work against
            // the shrinking.
            gloom.Cloud.StopTweens();
            gloom.Cloud.TweenScale(0, FromMatchSeconds(0.6f)).Ease(Easing.InQuad);
        }
        Play(HoopSounds.Drip);
        return 0.9f;
    }

    public override void BasketScored(RGBall ball, BallThrowResult result)
    {
        var gloom = _glooms[ball.enemyBall ? 1 : 0];
        // The cloud brightens for a moment.
        gloom.Cheer.Alpha = 0.75f;
        // The brightness stays at 0.75 for 0.8 match seconds and then fades within 0.4.
        gloom.Cheer.TweenAlpha(0, FromMatchSeconds(0.4f)).Delay(FromMatchSeconds(0.8f));
        gloom.Cloud.PunchScale(new(0.2f), FromMatchSeconds(0.5f), swings: 2);
        if (ball.Side.IsOwn) Play(HoopSounds.Drip, 0.5f);
    }

    protected override void OnLateFrame()
    {
        // The edge of the rim moves when the hoop tilts, but the drops belong to the board, so
        // they are put below that edge again in each frame.
        foreach (var gloom in _glooms) gloom.Drops.Object.WorldPosition = gloom.Post.GetHoopGroupEdgePointPosition() - new Vector2(0, 0.2f);
    }

    sealed record Gloom(BasketPost Post, SceneObject Cloud, Sprite Cheer, Particles Drops, Particles Rain);
}
