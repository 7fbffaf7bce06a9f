namespace Rimvale.Rules;

/// <summary>The card catalogue. It gets the player's own cards from their state.</summary>
public sealed class CardsManager(RG_VDDataHolder game, IPlayerState player)
{
    public List<CardModel> GetOwnedCards() => GetOwnedAndOthers().Owned;

    /// <summary>Returns all cards: the owned ones first, then the others. Both groups are sorted by rarity.</summary>
    public List<CardModel> GetCardsList()
    {
        var (owned, others) = GetOwnedAndOthers();
        return [.. owned, .. others];
    }

    /// <summary>Returns the ids of the given cards that are configured and have one of these rarities.</summary>
    public List<string> GetCardsListWithType(IEnumerable<string> qualifiedCodes, IReadOnlyCollection<string> rarities) =>
    [
        .. qualifiedCodes.Select(Codes.GetSecondPartOfCodeSeperatedByDash)
            .Where(id => game.GetCardItemWithID(id) is { } card && rarities.Contains(card.cardCattagoryType)),
    ];

    /// <summary>
    /// Picks a random card of a rarity that one of the rooms in <c>courtID</c> unlocks, if possible the last of these rooms. If
    /// <c>isNewCard</c> is true, it is a card that the player lacks, otherwise a card that they own. The cards in <c>existingCardID</c> are
    /// excluded. If no card is left, a free reward can be any card of this rarity from these rooms, preferably one that isn't excluded.
    /// Otherwise, the result is null.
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
            .Select(room => room.FindAll(card => IsOwned(card) != isNewCard && !existingCardID.Contains(card.CardID)))
            .Concat(isFreeReward ? [.. byRoom.Select(room => room.FindAll(card => !existingCardID.Contains(card.CardID))), .. byRoom] : [])
            .FirstOrDefault(room => room is not []);
        return choice?[(random ?? Random.Shared).Next(choice.Count)];
    }

    (List<CardModel> Owned, List<CardModel> Others) GetOwnedAndOthers()
    {
        var cards = game.cardModelInfo.OrderBy(card => card.cardTypeEnum).ToLookup(IsOwned);
        return ([.. cards[true]], [.. cards[false]]);
    }

    bool IsOwned(CardModel card) => player.GetOwnedCard(card.CardID) is not null;
}
