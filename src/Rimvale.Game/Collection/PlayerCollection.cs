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

    /// <summary>There are other cards or balls, or other copies, levels or new ones of them.</summary>
    public Signal<Action> OnChanged { get; } = new();

    public List<CardsSessionInfo> Cards { get; set; } = [];

    public List<BallsSessionInfo> Balls { get; set; } = [];

    /// <summary>The decks as the server keeps them. The <see cref="DeckManager"/> has them in their places.</summary>
    public List<SessionDeckInfo> Decks { get; set; } = [];

    /// <summary>How many cards the player hasn't looked at yet.</summary>
    public int NewCards => New.unlockedCards.Count;

    RG_VDDataHolder Configuration => _game.rgVDDataHolder;

    InGameNotificationList New => _notes.Known.inGameNotifications;

    public CardsSessionInfo? FindCard(string id) => Cards.Find(card => card.card_id == id);

    public BallsSessionInfo? FindBall(string id) => Balls.Find(ball => ball.ball_id == id);

    /// <summary>The card's level from 1, as far as the configuration knows it; 1 when the player doesn't own it.</summary>
    public int GetCardLevel(string id) =>
        FindCard(id) is { } owned ? Math.Min(owned.level, Configuration.GetCardItemWithID(id)?.cardUpgradeModels.Count ?? owned.level) : 1;

    /// <summary>Gives the player copies of a card. The first ones come with the card itself, at level 1.</summary>
    /// <param name="isNewsForQuests">Whether quests hear that a card is new.</param>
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
        OnChanged.Tell?.Invoke();
    }

    /// <summary>Gives the player copies of a ball, or takes some. The first ones come with the ball itself, at level 1.</summary>
    /// <param name="isNewsForQuests">Whether quests hear that a ball is new.</param>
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
        OnChanged.Tell?.Invoke();
    }

    /// <summary>Raises a card, or takes copies of it.</summary>
    public void ChangeCard(string id, int levels, int copies)
    {
        if (FindCard(id) is not { } owned) return;
        (owned.level, owned.cards_count) = (owned.level + levels, owned.cards_count + copies);
        OnChanged.Tell?.Invoke();
    }

    /// <summary>Whether the player has the copies and the coins for the card's next upgrade.</summary>
    public bool IsReadyToUpgrade(string id) =>
        Configuration.GetCardItemWithID(id)?.CheckUpgrade(GetCardLevel(id), FindCard(id)?.cards_count ?? 0,
            _game.gameSessionManager.HudInfo.coins)
            == CardUpgradeState.Ready;

    /// <summary>Whether the player has a card or ball that they haven't looked at yet.</summary>
    public bool IsNew(string id, bool isCard) => GetNew(isCard).Exists(item => item.ObjectCode == id);

    /// <summary>Marks a card or ball that the player hasn't looked at yet.</summary>
    public void MarkNew(string id, bool isCard, int copies = 1)
    {
        GetNew(isCard).Add(new() { ObjectCode = id, objectCount = copies });
        _notes.Save();
    }

    /// <summary>The player has looked at a card or ball, or played it.</summary>
    public void MarkSeen(string id, bool isCard)
    {
        if (GetNew(isCard).RemoveAll(item => item.ObjectCode == id) == 0) return;
        _notes.Save();
        OnChanged.Tell?.Invoke();
    }

    List<InGameNoficationModel> GetNew(bool isCard) => isCard ? New.unlockedCards : New.unlockedBalls;
}

/// <summary>What <see cref="PlayerCollection"/> notes.</summary>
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
