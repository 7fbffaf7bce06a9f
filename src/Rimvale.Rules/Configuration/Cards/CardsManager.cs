namespace Rimvale.Rules;

/// <summary>
/// The card catalogue. Its records are shared: lookups that ask for the player's state write it into them.
/// </summary>
public sealed class CardsManager(List<CardModel> cardsList, List<WagerGateWayInfo> rooms, IPlayerState player)
{
    /// <summary>The group of the owned cards, beside those named after courts.</summary>
    public const string UnlockedGroup = "unlocked";

    /// <summary>The cards that the player chose last, in their slots.</summary>
    public CardModel?[] lastSelectedCard { get; } = new CardModel?[5];

    public void SetLastSetectedCardToNull() => Array.Clear(lastSelectedCard);

    /// <summary>The card as it was last looked up.</summary>
    public CardModel? GetCardItemWithID(string id) => cardsList.Find(card => card.CardID == id);

    /// <summary>The card with the player's copies and level.</summary>
    public CardModel? GetCardItemInfo(string id)
    {
        var card = GetCardItemWithID(id);
        if (card is not null)
            Refresh(card);
        return card;
    }

    /// <summary>All cards: the owned ones first, then the others, each by rarity.</summary>
    public List<CardModel> GetCardsList()
    {
        var (owned, others) = GetOwnedAndOthers();
        return [.. owned, .. others];
    }

    /// <summary>The owned cards under <see cref="UnlockedGroup"/>, then the others under the court that unlocks them.</summary>
    public OrderedDictionary<string, List<CardModel>> GetCourtBasedCardsList()
    {
        var (owned, others) = GetOwnedAndOthers();
        OrderedDictionary<string, List<CardModel>> groups = new() { [UnlockedGroup] = owned };
        foreach (var room in rooms)
            groups.Add(room.courtName, others.FindAll(card => card.roomUnlock == room.QualifiedCode));
        return groups;
    }

    /// <summary>The ids of the listed cards that are configured and of one of the rarities.</summary>
    public List<string> GetCardsListWithType(IEnumerable<string> qualifiedCodes, IReadOnlyCollection<string> rarities) =>
    [
        .. qualifiedCodes.Select(Codes.GetSecondPartOfCodeSeperatedByDash)
            .Where(id => GetCardItemWithID(id) is { } card && rarities.Contains(card.cardCattagoryType)),
    ];

    /// <summary>
    /// Draws a card of a rarity from the last of the rooms that has one: a card that the player lacks, or one that the player owns, and
    /// none of those already drawn. A free reward falls back on any card of the rarity.
    /// </summary>
    public CardModel? GetRandomCardsListWithType(
        string rarity, IReadOnlyCollection<string> existingCardID, bool isNewCard, string courtID, bool isFreeReward, Random? random = null)
    {
        var cards = GetCardsList();
        List<List<CardModel>> byRoom =
        [
            .. courtID.Split(',').Reverse().Select(room => cards.FindAll(card =>
                card.cardCattagoryType == rarity && card.roomUnlock == $"{VDConstants.RIMVALESEASON_CATAGORY}-{room}")),
        ];
        var choice = byRoom
            .Select(room => room.FindAll(card => card.isUnlocked != isNewCard && !existingCardID.Contains(card.CardID)))
            .Concat(isFreeReward ? byRoom : [])
            .FirstOrDefault(room => room is not []);
        return choice?[(random ?? Random.Shared).Next(choice.Count)];
    }

    /// <summary>The coins that the card's next upgrade costs the player.</summary>
    public int GetCardUpgradeCost(string id) => GetCardItemInfo(id) is { } card ? card.GetNextUpgrade(card.level)?.coinsCost ?? 0 : 0;

    (List<CardModel> Owned, List<CardModel> Others) GetOwnedAndOthers()
    {
        var cards = cardsList.OrderBy(card => card.cardTypeEnum).ToLookup(Refresh);
        return ([.. cards[true]], [.. cards[false]]);
    }

    /// <summary>Whether the player owns the card, whose record then tells how many and at which level.</summary>
    bool Refresh(CardModel card)
    {
        if (player.GetOwnedCard(card.CardID) is not { } owned)
            return false;
        (card.count, card.level, card.isUnlocked) = (owned.cards_count, owned.level, true);
        return true;
    }
}
