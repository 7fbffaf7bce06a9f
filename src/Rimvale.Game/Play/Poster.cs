namespace Rimvale.Game;

/// <summary>
/// A way to play, as it hangs among the others behind Play. The feature that it leads to makes it, and <see cref="WaysToPlay"/> has them
/// all.
/// </summary>
/// <param name="Name">What it is called in the tree.</param>
/// <param name="Now">Tells what there is to say of it at this moment. Without an answer the poster leaves.</param>
/// <param name="Play">Goes on from here.</param>
public sealed record Poster(string Name, Picture Picture, Wording Title, Func<PosterNews?> Now, Action Play)
{
    /// <summary>The picture of the court that is seen behind it, for ways to play that change their place.</summary>
    public Picture? Court { get; init; }

    /// <summary>Gets the pictures of what comes next, while the button still sinks.</summary>
    public Func<ArtLoad>? LoadNext { get; init; }
}

/// <summary>What a poster says now. It is asked every second.</summary>
/// <param name="About">What the paper below it says.</param>
public sealed record PosterNews(Wording About)
{
    /// <summary>The seconds on its clock, if it has one.</summary>
    public long? Clock { get; init; }

    public PosterTag? Tag { get; init; }

    /// <summary>What the button says. A poster that only lets the player look has a quiet one.</summary>
    public Wording Button { get; init; } = "play";

    public bool IsOnlyToLook { get; init; }

    /// <summary>Whether the player can't go there yet. A press tells why.</summary>
    public bool IsLocked { get; init; }
}

/// <summary>The little sign at a poster's upper corner.</summary>
/// <param name="Color">That of a tile: leaf, gold, berry and so on.</param>
/// <param name="Icon">The name of its picture.</param>
public sealed record PosterTag(string Color, string Icon, Wording Words)
{
    /// <summary>What the way costs, in berry for who can't pay.</summary>
    public static PosterTag Fee(string icon, int price, bool isEnough) =>
        new(isEnough ? "grape" : "berry", icon, Wording.Plain(Utilities.GetCoinsAndCashWithUSFormat(price)));
}
