namespace Rimvale.Game;

/// <summary>What the store keeps for this player: the deals that were drawn last, and which bundles they have seen and had.</summary>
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

    /// <summary>Whether the player has bought a bundle or let its time pass. One that returns next season is a new one.</summary>
    public bool IsDone(StoreItemCategories bundle) => _done.Contains(new(bundle.objectCode, bundle.Run));

    /// <summary>Notes that there is nothing more to be had of a bundle.</summary>
    public void End(StoreItemCategories bundle)
    {
        if (!IsDone(bundle)) _done.Add(new(bundle.objectCode, bundle.Run));
        if (_notes.Known.bundleEnds.Remove(bundle.objectCode)) _notes.Save();
    }

    /// <summary>When a bundle's time is over; 0 if it has no end. The player's own time begins when they first see it.</summary>
    /// <param name="now">The server's time in seconds.</param>
    public long GetOrAddEnd(StoreItemCategories bundle, long now)
    {
        if (bundle.IsSeasonal) return bundle.offerEndTimeStamp;
        if (bundle.offerDuration == 0) return 0;
        var ends = _notes.Known.bundleEnds;
        // The store's page is ready before new players have learned to play and are offered anything.
        if (!_game.gameSessionManager.TutorialFinished(TutorialType.POWER_CARD)) return now + bundle.offerDuration;
        if (ends.TryAdd(bundle.objectCode, now + bundle.offerDuration)) _notes.Save();
        return ends[bundle.objectCode];
    }
}

/// <summary>What <see cref="PlayerOffers"/> notes on this machine.</summary>
public sealed record BundleNotes
{
    /// <summary>When the player's own time for a bundle is over, by its code.</summary>
    public Dictionary<string, long> bundleEnds { get; set; } = [];
}
