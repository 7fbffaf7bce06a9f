namespace Rimvale.Game;

/// <summary>
/// The managers for the individual parts of the configuration. Created once the player's session has loaded. They share the configuration's
/// records.
/// </summary>
public sealed class ConfigurationManagers(RG_VDDataHolder holder, MainGameHandler game)
{
    public WagerGateWayManager wagerGateWayManager { get; } = new(holder.itemListInfo);

    public RVNewsManager newsManager { get; } = new(holder.newsInfos, game);

    public DeckManager deckManager { get; } = new(holder.deckInfo, game);

    public HapticsManager hapticsManager { get; } = new(holder.hapticsConfigModel, game.RVNativeHelper.Vibrate, () =>
        game.gameSessionManager.UserProfile.haptic);

    public StoreManager storeManager { get; } = new(holder.storeItemsHashTable, game);

    public SpecialEventsManager specialEventsManager { get; } = new(holder.streakEventsInfo, game);

    public RV_ChallegeDataManager rvChallengeDataManager { get; } = new(holder.challengeMainConfigDetails, game);

    public RVHintManager hintManager { get; } = new(holder.hintsModelsTable);
}
