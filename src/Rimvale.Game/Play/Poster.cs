namespace Rimvale.Game;

/// <summary>
/// The poster for a way to play, such as a duel. After a click on Play, the player chooses one of the posters. <see cref="WaysToPlay"/> has
/// them all.
/// </summary>
/// <param name="Name">The name of the poster's object.</param>
/// <param name="Now">Returns the poster's current texts and state, or null if the poster must not be shown.</param>
/// <param name="Play">Called when the player has chosen the poster.</param>
public sealed record Poster(string Name, Picture Picture, Wording Title, Func<PosterNews?> Now, Action Play)
{
    /// <summary>The court to draw behind <see cref="Picture"/>. Null if that has a background of its own.</summary>
    public Picture? Court { get; init; }

    /// <summary>Loads the images of the next screen while the pressed button is still sinking.</summary>
    public Func<ArtLoad>? LoadNext { get; init; }
}

/// <summary>The current texts and state of a poster, which are updated every second.</summary>
/// <param name="About">The text on the paper below the poster.</param>
public sealed record PosterNews(Wording About)
{
    /// <summary>The seconds that the poster's clock shows, or null if it has no clock.</summary>
    public long? Clock { get; init; }

    public PosterTag? Tag { get; init; }

    /// <summary>The text of the button below the poster.</summary>
    public Wording Button { get; init; } = "play";

    /// <summary>Whether there is only something to look at, but nothing to play. The button is less prominent then.</summary>
    public bool IsOnlyToLook { get; init; }

    /// <summary>Whether the way to play is still locked. A click tells the player why.</summary>
    public bool IsLocked { get; init; }
}

/// <summary>The small label at a poster's upper corner.</summary>
/// <param name="Color">The name of a tile's colour: leaf, gold, berry and so on.</param>
/// <param name="Icon">The image name of the icon.</param>
public sealed record PosterTag(string Color, string Icon, Wording Words)
{
    /// <summary>Creates a tag with the entry fee. Its colour is berry if the player can't pay.</summary>
    public static PosterTag Fee(string icon, int price, bool isEnough) =>
        new(isEnough ? "grape" : "berry", icon, Wording.Plain(Utilities.GetCoinsAndCashWithUSFormat(price)));
}
