namespace Rimvale.Match;

/// <summary>
/// The highlight of a ball, which stays at the top while the ball turns. It also has the colours of this kind of ball, which the aim is
/// drawn in.
/// </summary>
public sealed class LightedBall : Component
{
    public required Color primaryColor { get; init; }
    public required Color secondaryColor { get; init; }

    /// <summary>Returns the picture of a ball without its highlight.</summary>
    public static Picture PictureOf(Art art, string ballId) => art[BallLook.Of(ballId).Picture];

    /// <summary>Registers templates for the highlights of all kinds of balls.</summary>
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

/// <summary>A component that keeps its object upright, however the parent is rotated.</summary>
public sealed class Billboard : Component
{
    protected override void OnLateFrame() => Object.WorldRotation = 0;
}
