namespace Rimvale.Match;

/// <summary>Makes the cards of both sides, and settles how those get along that work at the same time.</summary>
public sealed class GameManagerCardHelper : Component
{
    readonly HashSet<(MatchSide, string)> _createdCards = [];
    readonly List<Card> _overridden = [];

    GameManager _gameManager = null!;

    public void Init(GameManager gameManager) => _gameManager = gameManager;

    /// <summary>Makes a card and puts it into a place of its side's hand, where it locks.</summary>
    public void CreateCard(MultiplayerCardData record, MatchSide side, int slot)
    {
        if (_gameManager.metaGameAdapter.GetCardModelWithId(record.cCID ?? "") is not { } model)
        {
            Log.Warning($"There is no card \"{record.cCID}\" to be dealt.");
            return;
        }
        var card = Make(record, model, side, side.Hand.Object);
        card.Lock(isFirstUse: _createdCards.Add((side, record.cCID!)));
        side.Hand.ForceAddCard(card, slot);
        var look = card.Object.Add(new CardLook { Card = card });
        if (_gameManager.gsm.didBeginGame) look.ComeUp();
        // The first hand comes up when play begins. A lesson may begin at a standstill, with its cards there already.
        else if (_gameManager.gameStartParameters.gamePlayTutorial is not { skipCardEntryAnimations: true }) look.WaitInRack();
    }

    /// <summary>Lets a side play a card that isn't in its hand.</summary>
    /// <param name="model">The card.</param>
    /// <param name="upgradeIndex">Its level, from 0.</param>
    /// <param name="side">The side.</param>
    public Card PlaySinglePlayerEventCard(CardModel model, int upgradeIndex, MatchSide side)
    {
        var card = Make(CardDataUtils.GetMultiplayerCardData(model, Math.Max(0, upgradeIndex), uniqueCardID: -1), model, side,
            _gameManager.hudManager.centralHUD);
        card.Object.Add(new CardLook { Card = card });
        card.ImmediateActivate(null);
        return card;
    }

    /// <summary>The entrance of both hands.</summary>
    public void FinalPlayCardEntranceAnimation()
    {
        _gameManager.Opponent.Hand.AnimateCardEntrances();
        _gameManager.Own.Hand.AnimateCardEntrances();
    }

    /// <summary>A card begins to work.</summary>
    public void CardActivated(Card card, CardContextData? context)
    {
        var isRepelled = IsRepelled(card);
        if (isRepelled)
        {
            // Another game may still send a result for it.
            _gameManager.CardBook.CardEnded(card);
            card.cardFx!.Object.Destroy();
            card.Repel();
        }
        else
        {
            _gameManager.CardBook.CardActivated(card);
            _gameManager.hudManager.CardActivated(card);
            _gameManager.effectsManager.PlayCardEffect(card, context);
        }
        if (card.Side is { IsOwn: true, Player.DecidesHere: true }) _gameManager.metaGameAdapter.IncrementBoosterCardUsedAchievement();
        _gameManager.gameEventManager.NotifyCardActivated(card);
        if (isRepelled) return;
        LetOverride(card);
        UpdateCardInteractionsForCardsPlayedBy(card.Side);
    }

    /// <summary>A card's time is over.</summary>
    public void CardDeactivated(Card card)
    {
        _gameManager.CardBook.CardDeactivated(card);
        _gameManager.hudManager.CardDeactivated(card);
        _gameManager.effectsManager.EndCardEffect(card);
        _gameManager.gameEventManager.NotifyCardDeactivated(card);
        var cards = card.Side.State.activeCards;
        foreach (var other in cards)
            if (other.suppresed && !cards.Exists(third => third != other && other.IsUnsuppressStoppedByCard(third)))
                other.UnsuppressIfNeeded();
        UpdateCardInteractionsForCardsPlayedBy(card.Side);
    }

    Card Make(MultiplayerCardData record, CardModel model, MatchSide side, SceneObject below) =>
        below.Add($"Card {record.uCID}").Add(new Card
        {
            gameManager = _gameManager, cardData = record, Side = side, cardBehaviour = model.cardbehaviour,
            localizedCardName = model.CardName,
        });

    /// <summary>Whether a card of the opponent drives an attack away that is about to work.</summary>
    static bool IsRepelled(Card card) =>
        card.IsAttackCard()
        && card.Side.Other.State.activeCards.Exists(other => other is { activated: true, suppresed: false } && other.cardFx!.Repels(card));

    /// <summary>The newer one of two cards counts, unless the older one overrides it.</summary>
    void LetOverride(Card card)
    {
        _overridden.Clear();
        foreach (var other in card.Side.State.activeCards)
        {
            if (card.DoesOverrideCard(other))
            {
                _overridden.Add(other);
            }
            else if (other.DoesOverrideCard(card))
            {
                card.OverridenByCard(other);
                return;
            }
        }
        foreach (var other in _overridden) other.OverridenByCard(card);
    }

    /// <summary>Fits a low ceiling to what else its owner has put there, and keeps the other side's balls below it.</summary>
    void UpdateCardInteractionsForCardsPlayedBy(MatchSide side)
    {
        var (room, highest) = (float.MinValue, float.MaxValue);
        foreach (var card in side.State.activeCards)
        {
            if (card.markedToDeactivate || card.suppresed) continue;
            if (card.cardData.minCeilingCardValue is not (0 or -1) and var least) room = MathF.Max(room, least);
            if (card.cardData.maxSpawnY is not (0 or -1) and var most) highest = MathF.Min(highest, most);
        }
        foreach (var card in side.State.activeCards) card.cardFx!.ConstrainCardValueToRange(room, float.MaxValue);
        side.Other.Balls.HighestSpot = highest;
    }
}
