namespace Rimvale.Match;

/// <summary>The light on a ball, which stays above while the ball turns, and the colours of the ball's kind, in which the aim is shown.</summary>
public sealed class LightedBall : Component
{
    public required Color primaryColor { get; init; }
    public required Color secondaryColor { get; init; }

    /// <summary>The picture of a ball without its light.</summary>
    public static Picture PictureOf(Art art, string ballId) => art[BallLook.Of(ballId).Picture];

    /// <summary>Lets the host build the lights of all kinds of balls.</summary>
    internal static void Register(Templates templates)
    {
        foreach (var look in BallLook.All)
            templates.Add(RimvaleGameResourceConstants.lightedBallsPathPrefix + look.Id, parent =>
            {
                var light = parent.Add("Light");
                light.Add<Billboard>();
                light.Add(new Sprite { Picture = parent.Host.Art["balls/light"] });
                light.Add(new LightedBall { primaryColor = look.Primary, secondaryColor = look.Secondary });
                return light;
            });
    }
}

/// <summary>Keeps its object upright, however that is turned from above.</summary>
public sealed class Billboard : Component
{
    protected override void OnLateFrame() => Object.WorldRotation = 0;
}
