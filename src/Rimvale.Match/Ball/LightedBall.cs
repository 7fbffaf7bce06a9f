namespace Rimvale.Match;

public enum ColorBrightenStatus { Brigthen, OnlyBrightenForFull, DoNotBrigten }

/// <summary>
/// The light on a ball, which stays above while the ball turns, and the colours of the ball's kind, in which the aim and the player's
/// effects are shown.
/// </summary>
public sealed class LightedBall : Component
{
    /// <summary>Whether the ball's usual glow would spoil it.</summary>
    public bool disableUsualGlow { get; init; }

    public required Color primaryColor { get; init; }
    public required Color secondaryColor { get; init; }
    public ColorBrightenStatus primaryColorBrightenStatus { get; init; } = ColorBrightenStatus.OnlyBrightenForFull;
    public ColorBrightenStatus secondaryColorBrightenStatus { get; init; } = ColorBrightenStatus.OnlyBrightenForFull;

    // The aim's colours.
    public Color semiBrightenedPrimaryColor => SemiBrighten(primaryColor, primaryColorBrightenStatus);
    public Color semiBrightenedSecondaryColor => SemiBrighten(secondaryColor, secondaryColorBrightenStatus);

    // The colours of the player's effects.
    public Color brightenedPrimaryColor => Brighten(primaryColor, primaryColorBrightenStatus);
    public Color brightenedSecondaryColor => Brighten(secondaryColor, secondaryColorBrightenStatus);

    /// <summary>The picture of a ball without its light.</summary>
    public static Picture PictureOf(Art art, string ballId) => art[BallLook.Of(ballId).Picture];

    public static Color SemiBrighten(Color color, ColorBrightenStatus status) =>
        status == ColorBrightenStatus.Brigthen ? AtFullValue(color) : color;

    public static Color Brighten(Color color, ColorBrightenStatus status) =>
        status == ColorBrightenStatus.DoNotBrigten ? color : AtFullValue(color);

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

    /// <summary>The same hue, as bright as it can be.</summary>
    static Color AtFullValue(Color color)
    {
        var most = Math.Max(color.R, Math.Max(color.G, color.B));
        return most == 0 ? Color.White : new(Scale(color.R), Scale(color.G), Scale(color.B));

        byte Scale(byte part) => (byte)MathF.Round(part * 255f / most);
    }
}

/// <summary>Keeps its object upright, however that is turned from above.</summary>
public sealed class Billboard : Component
{
    protected override void OnLateFrame() => Object.WorldRotation = 0;
}
