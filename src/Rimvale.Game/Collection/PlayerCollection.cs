using static Rimvale.Rules.QuestEventConditionType;
using static Rimvale.Rules.QuestEventType;

namespace Rimvale.Game;

/// <summary>The cards and balls that the player has, and which of them they haven't looked at yet.</summary>
public sealed class PlayerCollection
{
    readonly MainGameHandler _game;
    readonly LocalNotes<CollectionNotes> _notes;

    public PlayerCollection(MainGameHandler game)
    {
        (_game, _notes) = (game, new(game, "Collection"));
        game.SessionParts.Register<CardsInfo>(info =>
        {
            foreach (var card in info.cards) card.card_id = SessionReader.AddPrefix(card.card_id);
            Cards = info.cards;
        });
        game.SessionParts.Register<BallsInfo>(info =>
        {
            foreach (var ball in info.balls) ball.ball_id = SessionReader.AddPrefix(ball.ball_id);
            Balls = info.balls;
        });
        game.SessionParts.Register<DecksInfo>(info => Decks = info.deck);
    }

    /// <summary>
    /// Raised when the player's cards or balls change: new ones, their copies and levels, or which of them the player has looked at.
    /// </summary>
    public Signal<Action> OnChanged { get; } = new();

    public List<CardsSessionInfo> Cards { get; set; } = [];

    public List<BallsSessionInfo> Balls { get; set; } = [];

    /// <summary>The decks as the server stores them. <see cref="DeckManager"/> puts their cards into slots.</summary>
    public List<SessionDeckInfo> Decks { get; set; } = [];

    /// <summary>How many cards the player hasn't looked at yet.</summary>
    public int NewCards => New.unlockedCards.Count;

    RG_VDDataHolder Configuration => _game.rgVDDataHolder;

    InGameNotificationList New => _notes.Known.inGameNotifications;

    public CardsSessionInfo? FindCard(string id) => Cards.Find(card => card.card_id == id);

    public BallsSessionInfo? FindBall(string id) => Balls.Find(ball => ball.ball_id == id);

    /// <summary>
    /// Returns the card's level, from 1 to the highest level in the configuration. It is 1 if the player doesn't own the card.
    /// </summary>
    public int GetCardLevel(string id) =>
        FindCard(id) is { } owned ? Math.Min(owned.level, Configuration.GetCardItemWithID(id)?.cardUpgradeModels.Count ?? owned.level) : 1;

    /// <summary>Adds copies of a card. If the player doesn't own the card yet, they get it at level 1.</summary>
    /// <param name="isNewsForQuests">Whether a new card counts for quests to unlock cards.</param>
    public void AddCard(CardsRewardsList reward, bool isNewsForQuests = true)
    {
        var code = Codes.Qualify(VDConstants.CARDS_CATEGORY, reward.ID);
        var rarity = Codes.Qualify(VDConstants.CARD_UPGRADE_CATEGORY, Configuration.GetCardItemWithID(reward.ID)?.cardCattagoryType ?? "");
        if (FindCard(reward.ID) is { } owned)
        {
            owned.cards_count += reward.Count;
        }
        else
        {
            Cards.Add(new() { card_id = reward.ID, cards_count = reward.Count });
            if (isNewsForQuests) _game.questTaskHandler.UpdateQuest(UNLOCK_ITEM, CARDS, 1, code, rarity);
            MarkNew(reward.ID, isCard: true, reward.Count);
        }
        _game.questTaskHandler.UpdateQuest(COLLECT_CARD, CARDS, reward.Count, code, rarity);
        OnChanged.Listeners?.Invoke();
    }

    /// <summary>
    /// Adds copies of a ball, or removes some if the count is negative. If the player doesn't own the ball yet, they get it at level 1.
    /// </summary>
    /// <param name="isNewsForQuests">Whether a new ball counts for quests to unlock balls.</param>
    public void AddBall(BallsRewardsList reward, bool isNewsForQuests = true)
    {
        var code = Codes.Qualify(VDConstants.BALLS_CATEORY, reward.ID);
        var type = Configuration.GetBallItemWithID(reward.ID)?.type ?? "";
        var rarity = Codes.Qualify(VDConstants.BALLS_UPGRADEINFO_CATEGORY, type);
        if (FindBall(reward.ID) is { } owned)
        {
            owned.balls_count = Math.Max(0, owned.balls_count + reward.Count);
        }
        else
        {
            Balls.Add(new() { ball_id = reward.ID, level = 1, balls_count = reward.Count });
            if (isNewsForQuests) _game.questTaskHandler.UpdateQuest(UNLOCK_ITEM, BALLS, 1, code, rarity);
            MarkNew(reward.ID, isCard: false, reward.Count);
        }
        _game.questTaskHandler.UpdateQuest(COLLECT_BALL, BALLS, reward.Count, code, rarity);
        OnChanged.Listeners?.Invoke();
    }

    /// <summary>Adds levels and copies to a card that the player owns. Negative numbers remove them.</summary>
    public void ChangeCard(string id, int levels, int copies)
    {
        if (FindCard(id) is not { } owned) return;
        (owned.level, owned.cards_count) = (owned.level + levels, owned.cards_count + copies);
        OnChanged.Listeners?.Invoke();
    }

    /// <summary>Whether the player has the copies and the coins for the card's next upgrade.</summary>
    public bool IsReadyToUpgrade(string id) =>
        Configuration.GetCardItemWithID(id)?.CheckUpgrade(GetCardLevel(id), FindCard(id)?.cards_count ?? 0,
            _game.gameSessionManager.HudInfo.coins)
            == CardUpgradeState.Ready;

    /// <summary>Whether a card or ball is new, which means that the player hasn't looked at it yet.</summary>
    public bool IsNew(string id, bool isCard) => GetNew(isCard).Exists(item => item.ObjectCode == id);

    /// <summary>Marks a card or ball as new.</summary>
    public void MarkNew(string id, bool isCard, int copies = 1)
    {
        GetNew(isCard).Add(new() { ObjectCode = id, objectCount = copies });
        _notes.Save();
    }

    /// <summary>Removes the mark of a new card or ball, for example because the player has looked at it or played it.</summary>
    public void MarkSeen(string id, bool isCard)
    {
        if (GetNew(isCard).RemoveAll(item => item.ObjectCode == id) == 0) return;
        _notes.Save();
        OnChanged.Listeners?.Invoke();
    }

    List<InGameNoficationModel> GetNew(bool isCard) => isCard ? New.unlockedCards : New.unlockedBalls;
}

/// <summary>The data that <see cref="PlayerCollection"/> saves on this machine.</summary>
public sealed record CollectionNotes
{
    public InGameNotificationList inGameNotifications { get; set; } = new();
}

/// <summary>The cards and balls that the player hasn't looked at yet.</summary>
public sealed record InGameNotificationList
{
    public List<InGameNoficationModel> unlockedCards { get; set; } = [];
    public List<InGameNoficationModel> unlockedBalls { get; set; } = [];
}

public sealed record InGameNoficationModel
{
    public string ObjectCode { get; set; } = "";
    public int objectCount { get; set; }
}
