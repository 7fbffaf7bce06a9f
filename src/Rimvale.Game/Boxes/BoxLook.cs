namespace Rimvale.Game;

/// <summary>How a box is put together of its pictures. All places are seen from the middle of its foot.</summary>
/// <param name="Name">What its small pictures are called below "boxes".</param>
public sealed record BoxLook(string Name)
{
    /// <summary>All there are, in the order of <see cref="STORE_BOX_TYPE"/>.</summary>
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

    /// <summary>The whole box while it is closed, if it isn't <see cref="Body"/> and <see cref="Lid"/>.</summary>
    public string? Closed { get; init; }

    /// <summary>What lies behind the cards of an open box.</summary>
    public string? Back { get; init; }

    /// <summary>What lies before them.</summary>
    public string? Body { get; init; }

    public string? Lid { get; init; }

    /// <summary>How high the edge is on which the lid lies.</summary>
    public float Rim { get; init; }

    /// <summary>Where the lid lies when it has come off.</summary>
    public Vector2 LidPlace { get; init; }

    /// <summary>Where the cards in it stand, and how far apart the outer ones are.</summary>
    public Vector2 CardsFoot { get; init; }

    public float CardsWidth { get; init; }

    /// <summary>How far the middle of a card is from its foot.</summary>
    public float CardsRise { get; init; } = 172;

    public float CardScale { get; init; } = 0.52f;

    /// <summary>Where the number of its court is stuck on.</summary>
    public Vector2 Sticker { get; init; }

    /// <summary>Where an animal sits.</summary>
    public Vector2 Top { get; init; }

    /// <summary>Its size where it is described, so that all fill their stage alike.</summary>
    public float StageScale { get; init; } = 1;

    /// <summary>The size of its small picture in a slot at home.</summary>
    public float SlotScale { get; init; }

    /// <summary>Whether it is so tall that it makes room for what comes out of it.</summary>
    public bool StepsAside { get; init; }

    /// <summary>The pictures that it is shown with, for whoever gets them ready.</summary>
    public IEnumerable<string> Pictures => new[] { Closed, Back, Body, Lid, "boxes/shadow", "boxes/glow", "cards/back" }.OfType<string>();
}
