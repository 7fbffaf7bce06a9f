namespace Rimvale.Game;

/// <summary>The picture that stands for a court in the menus.</summary>
/// <param name="spriteId">The court's code.</param>
/// <param name="UnLockedSprite">The picture. Its colours are for those who may play there.</param>
public sealed record WagerGateWayAssets(string spriteId, Picture UnLockedSprite)
{
    /// <summary>Stands for a court that can't be shown yet.</summary>
    public const string ComingSoon = "COMING-SOON";

    /// <summary>Lies on the picture while the court is locked.</summary>
    public static Color LockColor { get; } = Color.FromHex("#5C578F");
}

/// <summary>Knows the courts' pictures: those that were downloaded, or else those that ship with the game.</summary>
public sealed class MenuResourceManagement(MainGameHandler game)
{
    /// <summary>The picture of a court by its code, or the one for courts that can't be shown yet.</summary>
    public WagerGateWayAssets GetWagerGateWayAsset(string spriteId) =>
        Find(spriteId) is { } picture ? new(spriteId, picture) : new(WagerGateWayAssets.ComingSoon, GetScenery(""));

    /// <summary>The picture of a scenery, or the one of the whole valley.</summary>
    public Picture GetScenery(string scenery) => FindScenery(scenery) ?? game.Host.Art["home/court-valley"];

    /// <summary>Whether there is a picture of a court.</summary>
    public bool IsRoomEnabled(string roomId) => Find(roomId) is not null;

    /// <summary>The picture of the animal that lives at a court. The cat is everywhere.</summary>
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
