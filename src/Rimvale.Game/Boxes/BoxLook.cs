namespace Rimvale.Game;

/// <summary>
/// The images of a type of box, and how they are put together. All positions are relative to the middle of the box's lower edge.
/// </summary>
/// <param name="Name">The name of the small images in the folder "boxes".</param>
public sealed record BoxLook(string Name)
{
    /// <summary>All looks, in the order of <see cref="STORE_BOX_TYPE"/>.</summary>
    public static IReadOnlyList<BoxLook> All { get; } =
    [
        new("crate")
        {
            Body = "boxes/crate-body-large", Lid = "boxes/crate-lid-large", Rim = 240, LidPlace = new(-420, 66),
            CardsFoot = new(0, 98), CardsWidth = 168,
            Sticker = new(88, 62), Top = new(30, 318), StageScale = 0.9f, SlotScale = 0.84f,
        },
        new("bag")
        {
            Closed = "boxes/bag-large", Back = "boxes/bag-back-large", Body = "boxes/bag-front-large",
            CardsFoot = new(0, 60), CardsWidth = 186,
            Sticker = new(112, 56), Top = new(-112, 196), StageScale = 0.8f, SlotScale = 0.8f,
        },
        new("locker")
        {
            Closed = "boxes/locker-large", Back = "boxes/locker-open-large", CardsFoot = new(-10, 36), CardsWidth = 27,
            CardsRise = 108, CardScale = 0.48f,
            Sticker = new(82, 392), Top = new(26, 414), SlotScale = 0.74f, StepsAside = true,
        },
        new("trunk")
        {
            Body = "boxes/trunk-body-large", Lid = "boxes/trunk-lid-large", Rim = 176, LidPlace = new(-433, 68),
            CardsFoot = new(0, 36), CardsWidth = 216,
            Sticker = new(92, 66), Top = new(-60, 326), StageScale = 0.86f, SlotScale = 0.84f,
        },
        new("legendary")
        {
            Body = "boxes/legendary-body-large", Lid = "boxes/legendary-lid-large",
            Rim = 194, LidPlace = new(-480, 126), CardsFoot = new(0, 46), CardsWidth = 216,
            Sticker = new(178, 84), Top = new(-112, 320), StageScale = 0.74f, SlotScale = 0.72f,
        },
    ];

    /// <summary>The image of the closed box. Null if it is made up of <see cref="Body"/> and <see cref="Lid"/>.</summary>
    public string? Closed { get; init; }

    /// <summary>The image behind the cards of an open box.</summary>
    public string? Back { get; init; }

    /// <summary>The image in front of the cards of an open box.</summary>
    public string? Body { get; init; }

    public string? Lid { get; init; }

    /// <summary>The height of the rim on which the lid lies.</summary>
    public float Rim { get; init; }

    /// <summary>Where the lid lands after the box has sprung open.</summary>
    public Vector2 LidPlace { get; init; }

    /// <summary>The middle of the line on which the cards in the box stand.</summary>
    public Vector2 CardsFoot { get; init; }

    /// <summary>The distance between the feet of the two outer cards.</summary>
    public float CardsWidth { get; init; }

    /// <summary>The distance from the foot of a card to its middle.</summary>
    public float CardsRise { get; init; } = 172;

    public float CardScale { get; init; } = 0.52f;

    /// <summary>The position of the sticker with the court's number.</summary>
    public Vector2 Sticker { get; init; }

    /// <summary>Where the court's animal sits on the box.</summary>
    public Vector2 Top { get; init; }

    /// <summary>The scale of the large box in panels, chosen so that all types look about equally large.</summary>
    public float StageScale { get; init; } = 1;

    /// <summary>The scale of the small image in a slot on the home screen.</summary>
    public float SlotScale { get; init; }

    /// <summary>Whether the box is so tall that it must move aside for its rewards when it opens.</summary>
    public bool StepsAside { get; init; }

    /// <summary>The images of the large box, for loading them before it is shown.</summary>
    public IEnumerable<string> Pictures => new[] { Closed, Back, Body, Lid, "boxes/shadow", "boxes/glow", "cards/back" }.OfType<string>();
}
