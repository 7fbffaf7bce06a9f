namespace Rimvale.Game;

/// <summary>The player's own offers: the deals that were drawn last, and the state of the bundles that they have seen or bought.</summary>
public sealed class PlayerOffers
{
    readonly MainGameHandler _game;
    readonly LocalNotes<BundleNotes> _notes;
    List<BoughtOffer> _done = [];

    public PlayerOffers(MainGameHandler game)
    {
        (_game, _notes) = (game, new(game, "Bundles"));
        game.SessionParts.Register<DailyRewardsModel>(deals => Daily = deals);
        game.SessionParts.Register<OffersInfo>(info => _done = info.offer);
    }

    public DailyRewardsModel Daily { get; set; } = new([]);

    /// <summary>
    /// Whether the player has bought a bundle or its time has run out. A bundle that returns in another season counts as new.
    /// </summary>
    public bool IsDone(StoreItemCategories bundle) => _done.Contains(new(bundle.objectCode, bundle.Run));

    /// <summary>Marks a bundle as bought or expired.</summary>
    public void End(StoreItemCategories bundle)
    {
        if (!IsDone(bundle)) _done.Add(new(bundle.objectCode, bundle.Run));
        if (_notes.Known.bundleEnds.Remove(bundle.objectCode)) _notes.Save();
    }

    /// <summary>
    /// Returns when a bundle expires, in seconds of the server's time, or 0 if it doesn't. If the bundle has a fixed duration, that starts
    /// with the first call after the first lessons.
    /// </summary>
    /// <param name="now">The server's time in seconds.</param>
    public long GetOrAddEnd(StoreItemCategories bundle, long now)
    {
        if (bundle.IsSeasonal) return bundle.offerEndTimeStamp;
        if (bundle.offerDuration == 0) return 0;
        var ends = _notes.Known.bundleEnds;
        // The store's page is built while new players are still in the first lessons and see no offers. The bundle's time must not start
        // yet.
        if (!_game.gameSessionManager.TutorialFinished(TutorialType.POWER_CARD)) return now + bundle.offerDuration;
        if (ends.TryAdd(bundle.objectCode, now + bundle.offerDuration)) _notes.Save();
        return ends[bundle.objectCode];
    }
}

/// <summary>The data that <see cref="PlayerOffers"/> saves on this machine.</summary>
public sealed record BundleNotes
{
    /// <summary>When each bundle expires for this player, by the bundle's code.</summary>
    public Dictionary<string, long> bundleEnds { get; set; } = [];
}
