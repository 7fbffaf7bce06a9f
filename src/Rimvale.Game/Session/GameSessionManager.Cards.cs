using static Rimvale.Rules.QuestEventConditionType;
using static Rimvale.Rules.QuestEventType;

namespace Rimvale.Game;

partial class GameSessionManager
{
    /// <summary>The cards chosen for the next match.</summary>
    public List<CardModel> SelectedCardsList { get; } = [];

    /// <summary>The numbers of the chosen cards, joined by ",".</summary>
    public string GetSelectedCardsInStringFormate() =>
        string.Join(',', SelectedCardsList.Select(static card => card.CardID.Replace("o", "", StringComparison.Ordinal)));

    /// <summary>The records with which the chosen cards enter the match.</summary>
    public List<MultiplayerCardData> GetSelectedCardDatas() => [.. SelectedCardsList.Select((card, index) => GetCardData(card, index + 1))];

    public MultiplayerCardData GetCardData(CardModel card, int uniqueCardId) =>
        CardDataUtils.GetMultiplayerCardData(card, GetCardLevelIndex(card.CardID), uniqueCardId);

    /// <summary>The cards in the slots of a deck, joined by ",".</summary>
    /// <param name="isWithOutString">Whether only their numbers are wanted.</param>
    public static string GetDeckCardsDataString(DeckData deck, bool isWithOutString = false)
    {
        var cards = string.Join(',', deck.slotsData.Select(static slot => slot.cardId).Where(static card => !string.IsNullOrEmpty(card)));
        return isWithOutString ? cards.Replace("o", "", StringComparison.Ordinal) : cards;
    }

    /// <summary>Gives the player copies of a card. The first ones come with the card itself, at level 1.</summary>
    /// <param name="isRequirToTriggerQuest">Whether quests hear that a card is new.</param>
    public void UpdateCardDetails(CardsRewardsList reward, bool isRequirToTriggerQuest = true)
    {
        var code = Codes.Qualify(VDConstants.CARDS_CATEGORY, reward.ID);
        var rarity = Codes.Qualify(VDConstants.CARD_UPGRADE_CATEGORY, GetCard(reward.ID)?.cardCattagoryType ?? "");
        if (FindCard(reward.ID) is { } owned)
        {
            owned.cards_count += reward.Count;
        }
        else
        {
            SessionCardDetails.Add(new() { card_id = reward.ID, cards_count = reward.Count });
            if (isRequirToTriggerQuest) game.questTaskHandler?.UpdateQuest(UNLOCK_ITEM, CARDS, 1, code, rarity);
            userLocalDB.gameLocalData.inGameNotifications.unlockedCards.Add(new() { ObjectCode = reward.ID, objectCount = reward.Count });
            SaveUserLocalDB();
        }
        game.questTaskHandler?.UpdateQuest(COLLECT_CARD, CARDS, reward.Count, code, rarity);
        onCollectionChanged.Tell?.Invoke();
    }

    /// <summary>Takes copies of a card from the player.</summary>
    public void DecreaseCardCount(string id, int count)
    {
        if (FindCard(id) is not { } owned) return;
        owned.cards_count -= count;
        onCollectionChanged.Tell?.Invoke();
    }

    public void IncrementCardLevel(string id, int levels)
    {
        if (FindCard(id) is not { } owned) return;
        owned.level += levels;
        onCollectionChanged.Tell?.Invoke();
    }

    public int GetCardCount(string id) => FindCard(id)?.cards_count ?? 0;

    /// <summary>The card's level from 1, as far as the configuration knows it; 1 when the player doesn't own it.</summary>
    public int GetCardLevel(string id) =>
        FindCard(id) is { } owned ? Math.Min(owned.level, GetCard(id)?.cardUpgradeModels.Count ?? owned.level) : 1;

    public int GetCardLevelIndex(string id) => GetCardLevel(id) - 1;

    public CardModel? GetCard(string id) => Configuration.cardModelInfo.Find(card => card.CardID == id);

    public bool IsBoosterCardUnlocked(string id) => FindCard(id) is not null;

    public bool IsBoosterCardUpgradedToMaxLevel(string id) =>
        FindCard(id) is { } owned && GetCard(id) is { } card && owned.level >= card.cardUpgradeModels.Count;

    /// <summary>The copies that the card's next upgrade uses up.</summary>
    public int UsesRequiredToUpgradeBoosterCard(CardModel card) => GetCopies(card, GetCardLevel(card.CardID));

    /// <summary>The copies that the upgrade after the next one uses up.</summary>
    public int getUpgradeCardCount(CardModel card) => GetCopies(card, GetCardLevel(card.CardID) + 1);

    /// <summary>Whether the player has the copies and the coins for the card's next upgrade.</summary>
    public bool IsCardReadyToUpgrade(string id) =>
        GetCard(id)?.CheckUpgrade(GetCardLevel(id), GetCardCount(id), HudInfo.coins) == CardUpgradeState.Ready;

    static int GetCopies(CardModel card, int level) => card.GetNextUpgrade(Math.Min(level, card.cardUpgradeModels.Count - 1))?.cardCount ?? 0;

    CardsSessionInfo? FindCard(string id) => SessionCardDetails.Find(card => card.card_id == id);
}
