namespace Rimvale.Game;

/// <summary>The image of a court in the menus.</summary>
/// <param name="spriteId">The court's code.</param>
/// <param name="UnLockedSprite">The image in its full colours, for players who have reached the court.</param>
public sealed record WagerGateWayAssets(string spriteId, Picture UnLockedSprite)
{
    /// <summary>The <see cref="spriteId"/> for courts that don't have an image yet.</summary>
    public const string ComingSoon = "COMING-SOON";

    /// <summary>The tint of the image while the court is locked.</summary>
    public static Color LockColor { get; } = Color.FromHex("#5C578F");
}

/// <summary>The images of the courts. Downloaded ones replace those that ship with the game.</summary>
public sealed class MenuResourceManagement(MainGameHandler game)
{
    /// <summary>Returns the image of a court, or the one for courts that don't have an image yet.</summary>
    public WagerGateWayAssets GetWagerGateWayAsset(string spriteId) =>
        Find(spriteId) is { } picture ? new(spriteId, picture) : new(WagerGateWayAssets.ComingSoon, GetScenery(""));

    /// <summary>Returns the image of a scenery, or that of the whole valley if there is none.</summary>
    public Picture GetScenery(string scenery) => FindScenery(scenery) ?? game.Host.Art["home/court-valley"];

    /// <summary>Whether the court has an image.</summary>
    public bool IsRoomEnabled(string roomId) => Find(roomId) is not null;

    /// <summary>Returns the name of the image of a court's animal. Courts without an animal of their own have the cat.</summary>
    public string GetAnimal(WagerGateWayInfo? court) =>
        CourtAnimals.GuestOf(game.rgVDDataHolder.GetCourtModelWithID(court?.courtID ?? "")?.assetBundleName ?? "");

    Picture? Find(string roomId)
    {
        var configuration = game.rgVDDataHolder;
        if (game.gameSessionManager.GetWagerGateWayInfo(roomId) is not { } room) return null;
        return FindScenery(configuration.GetCourtModelWithID(room.courtID)?.assetBundleName);
    }

    Picture? FindScenery(string? scenery) => $"home/court-{scenery}" is var name && game.Host.Art.Has(name) ? game.Host.Art[name] : null;
}
