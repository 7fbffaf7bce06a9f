namespace Rimvale.Match;

public enum ColorBrightenStatus { Brigthen, OnlyBrightenForFull, DoNotBrigten }

/// <summary>
/// The light on a ball, which stays above while the ball turns, and the colours of the ball's kind, in which the aim and the player's
/// effects are shown.
/// </summary>
public sealed class LightedBall : Component
{
    /// <summary>What balls look like by their id. The first one stands in for balls that are not known here.</summary>
    static readonly (string Id, string Picture, string Primary, string Secondary)[] Kinds =
    [
        ("o85", "classic", "#FFF8EC", "#FFD08A"),
        ("o82", "street", "#FFF8EC", "#9FDCFF"),
        ("o84", "watermelon", "#FFF8EC", "#FFCBD5"),
        ("o86", "cheese", "#FFF8EC", "#FFDF6E"),
        ("o87", "snowball", "#FFFFFF", "#BFE0FF"),
        ("o88", "pumpkin", "#FFF8EC", "#FFB55C"),
        ("o89", "beach", "#FFF8EC", "#8FDCFF"),
        ("o90", "buoy", "#FFF8EC", "#FF9A8C"),
        ("o91", "ice", "#FFFFFF", "#A9E6FF"),
        ("o92", "cowbell", "#FFF8EC", "#FFD45C"),
        ("o93", "yarn", "#FFF8EC", "#FFB3D1"),
        ("o94", "ladybird", "#FFF8EC", "#FF8A8A"),
        ("o95", "lava", "#FFF1C9", "#FF9E5C"),
        ("o96", "television", "#FFF8EC", "#C9BBFF"),
        ("o97", "globe", "#FFF8EC", "#8FE0A0"),
        ("o98", "disco", "#FFFFFF", "#FF9ED6"),
        ("o99", "clockwork", "#FFF8EC", "#F0C46A"),
        ("o100", "golden", "#FFF8EC", "#FFC93C"),
        ("o101", "moon", "#FFF8EC", "#F2E3A6"),
        ("o102", "comet", "#FFFFFF", "#7FE0FF"),
        ("o103", "galaxy", "#FFF8EC", "#D3A6FF"),
        ("o104", "dragon-egg", "#FFF1C9", "#6FE0B4"),
        ("o105", "strawberry", "#FFF8EC", "#FF9AA8"),
        ("o106", "lantern", "#FFF1C9", "#FFA04D"),
        ("o107", "gingerbread", "#FFF8EC", "#E8B07A"),
    ];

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
    public static Picture PictureOf(Art art, string ballId) => art[$"balls/{Find(ballId).Picture}"];

    public static Color SemiBrighten(Color color, ColorBrightenStatus status) =>
        status == ColorBrightenStatus.Brigthen ? AtFullValue(color) : color;

    public static Color Brighten(Color color, ColorBrightenStatus status) =>
        status == ColorBrightenStatus.DoNotBrigten ? color : AtFullValue(color);

    /// <summary>Lets the host build the lights of all kinds of balls.</summary>
    internal static void Register(Templates templates)
    {
        foreach (var kind in Kinds)
            templates.Add(RimvaleGameResourceConstants.lightedBallsPathPrefix + kind.Id, parent =>
            {
                var light = parent.Add("Light");
                light.Add<Billboard>();
                light.Add(new Sprite { Picture = parent.Host.Art["balls/light"] });
                light.Add(new LightedBall { primaryColor = Color.FromHex(kind.Primary), secondaryColor = Color.FromHex(kind.Secondary) });
                return light;
            });
    }

    static (string Id, string Picture, string Primary, string Secondary) Find(string ballId)
    {
        foreach (var kind in Kinds)
            if (kind.Id == ballId)
                return kind;
        return Kinds[0];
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
