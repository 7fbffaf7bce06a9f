namespace Rimvale.Shared;

/// <summary>The look of a kind of ball.</summary>
/// <param name="Id">The ball's code.</param>
/// <param name="Picture">The name of the picture of the ball's body.</param>
/// <param name="Primary">One of the two alternating colours of the dots that show the path of the aimed ball.</param>
/// <param name="Secondary">The other colour of these dots.</param>
public sealed record BallLook(string Id, string Picture, Color Primary, Color Secondary)
{
    /// <summary>The looks of all known balls. The first one stands in for unknown ones.</summary>
    public static IReadOnlyList<BallLook> All { get; } =
    [
        Make("o85", "classic", "#FFF8EC", "#FFD08A"),
        Make("o82", "street", "#FFF8EC", "#9FDCFF"),
        Make("o84", "watermelon", "#FFF8EC", "#FFCBD5"),
        Make("o86", "cheese", "#FFF8EC", "#FFDF6E"),
        Make("o87", "snowball", "#FFFFFF", "#BFE0FF"),
        Make("o88", "pumpkin", "#FFF8EC", "#FFB55C"),
        Make("o89", "beach", "#FFF8EC", "#8FDCFF"),
        Make("o90", "buoy", "#FFF8EC", "#FF9A8C"),
        Make("o91", "ice", "#FFFFFF", "#A9E6FF"),
        Make("o92", "cowbell", "#FFF8EC", "#FFD45C"),
        Make("o93", "yarn", "#FFF8EC", "#FFB3D1"),
        Make("o94", "ladybird", "#FFF8EC", "#FF8A8A"),
        Make("o95", "lava", "#FFF1C9", "#FF9E5C"),
        Make("o96", "television", "#FFF8EC", "#C9BBFF"),
        Make("o97", "globe", "#FFF8EC", "#8FE0A0"),
        Make("o98", "disco", "#FFFFFF", "#FF9ED6"),
        Make("o99", "clockwork", "#FFF8EC", "#F0C46A"),
        Make("o100", "golden", "#FFF8EC", "#FFC93C"),
        Make("o101", "moon", "#FFF8EC", "#F2E3A6"),
        Make("o102", "comet", "#FFFFFF", "#7FE0FF"),
        Make("o103", "galaxy", "#FFF8EC", "#D3A6FF"),
        Make("o104", "dragon-egg", "#FFF1C9", "#6FE0B4"),
        Make("o105", "strawberry", "#FFF8EC", "#FF9AA8"),
        Make("o106", "lantern", "#FFF1C9", "#FFA04D"),
        Make("o107", "gingerbread", "#FFF8EC", "#E8B07A"),
    ];

    public static BallLook Of(string id)
    {
        foreach (var look in All)
            if (look.Id == id)
                return look;
        return All[0];
    }

    static BallLook Make(string id, string picture, string primary, string secondary) =>
        new(id, $"balls/{picture}", Color.FromHex(primary), Color.FromHex(secondary));
}
