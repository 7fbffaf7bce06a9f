using System.Globalization;
using System.Text.Json.Nodes;
using static Rimvale.Game.ServerGameStateConstants;

namespace Rimvale.Game;

/// <summary>The kinds of update that change a player's state on the server.</summary>
public enum SERVER_UPDATE_REQUEST_TYPE
{
    TUTORIAL = 0,
    CARD_UPGRADE = 3,
    GAME_VALIDATION = 8,
    GAME_START = 9,
    GAME_RESULT = 10,
    PENDING_GAME_RESULT = 11,
    EVENT_STREAK_RESULT = 12,
    REWARD_UNLOCK = 13,
    REWARDBOX_TIMER_UPDATE = 15,
    EVENT_ENTRY = 16,
    UPDATE_EVENT_STREAK = 17,
    UPDATE_USERPROFILE = 18,
    REVIVE_WINSTREAK = 19,
    ON_PURCHASE_ITEM = 20,
    ON_PURCHASE_DAILY_REWARD_ITEM = 21,
    REQUEST_FB_GIFT = 30,
    ACCEPT_FB_GIFT = 31,
    UPDATE_OFFER_DATA = 32,
    BULK_UPDATE_QUEST = 34,
    QUEST_CLAIM = 35,
    REMOVE_QUEST = 36,
    SEND_PUSH_MESSAGE = 37,
    UPDATE_DECKINFO = 38,
    GET_FBSTAT = 39,
    UPDATE_FBSTATS = 41,
    PURCHASE_BALLCOUNT = 43,
    CHALLENGE_REWARD_CLAIM = 44,
    CHALLENGE_END = 45,
    UPDATE_DAILY_OFFERS_DATA = 46,
    DELETE_CHALLENGE = 49,
    VIDEO_Ads_REWARDS = 50,
    DAILY_CALENDAR_REWARDS = 52,
}

/// <summary>One update of the player's state: what to do, with what, and which parts of the state to send back.</summary>
public sealed record QueryData(SERVER_UPDATE_REQUEST_TYPE requestUpdateType)
{
    /// <summary>The arguments by name, in order: whole numbers, booleans and texts. Anything else travels as text.</summary>
    public OrderedDictionary<string, object> keyValuePairs { get; init; } = [];

    public List<string> statusResponseString { get; init; } = [];

    /// <summary>The text that the server reads.</summary>
    public string ConstructQuery()
    {
        var arguments = string.Join(',', keyValuePairs.Select(static pair => $"{pair.Key}:{Write(pair.Value)}"));
        return $"{{{GetRequestUpdateType(requestUpdateType)}({arguments}){{{string.Join(',', [STATUS, .. statusResponseString])}}}}}";
    }

    /// <summary>A text between quotes, such that nothing in it can end it early.</summary>
    public static string Quote(string text) => JsonValue.Create(text).ToJsonString();

    static string Write(object value) => value switch
    {
        int number => number.ToString(CultureInfo.InvariantCulture),
        bool flag => flag ? "true" : "false",
        _ => Quote(Convert.ToString(value, CultureInfo.InvariantCulture)!),
    };

    static string GetRequestUpdateType(SERVER_UPDATE_REQUEST_TYPE type) => type switch
    {
        SERVER_UPDATE_REQUEST_TYPE.TUTORIAL => "updateTutorialStepsInfoD",
        SERVER_UPDATE_REQUEST_TYPE.CARD_UPGRADE => "upgradeCardLevel",
        SERVER_UPDATE_REQUEST_TYPE.GAME_VALIDATION => "gameValidation",
        SERVER_UPDATE_REQUEST_TYPE.GAME_START => "onGameStart",
        SERVER_UPDATE_REQUEST_TYPE.GAME_RESULT => "onGameResult",
        SERVER_UPDATE_REQUEST_TYPE.PENDING_GAME_RESULT => "onPendingGameResult",
        SERVER_UPDATE_REQUEST_TYPE.EVENT_STREAK_RESULT => "onEventEnd",
        SERVER_UPDATE_REQUEST_TYPE.REWARD_UNLOCK => "onRewardClaim",
        SERVER_UPDATE_REQUEST_TYPE.REWARDBOX_TIMER_UPDATE => "setRewardBoxTimer",
        SERVER_UPDATE_REQUEST_TYPE.EVENT_ENTRY => "onChallengeEntry",
        SERVER_UPDATE_REQUEST_TYPE.UPDATE_EVENT_STREAK => "updateEventStreak",
        SERVER_UPDATE_REQUEST_TYPE.UPDATE_USERPROFILE => "updateUserProfile",
        SERVER_UPDATE_REQUEST_TYPE.REVIVE_WINSTREAK => "onRevive",
        SERVER_UPDATE_REQUEST_TYPE.ON_PURCHASE_ITEM => "onPurchaseItem",
        SERVER_UPDATE_REQUEST_TYPE.ON_PURCHASE_DAILY_REWARD_ITEM => "onPurchaseDayReward",
        SERVER_UPDATE_REQUEST_TYPE.REQUEST_FB_GIFT => "onRequestFBGift",
        SERVER_UPDATE_REQUEST_TYPE.ACCEPT_FB_GIFT => "onAcceptFBGift",
        SERVER_UPDATE_REQUEST_TYPE.UPDATE_OFFER_DATA => "updateOfferData",
        SERVER_UPDATE_REQUEST_TYPE.BULK_UPDATE_QUEST => "bulkUpdateQuest",
        SERVER_UPDATE_REQUEST_TYPE.QUEST_CLAIM => "onQuestClaim",
        SERVER_UPDATE_REQUEST_TYPE.REMOVE_QUEST => "removeQuest",
        SERVER_UPDATE_REQUEST_TYPE.SEND_PUSH_MESSAGE => "sendPush",
        SERVER_UPDATE_REQUEST_TYPE.UPDATE_DECKINFO => "updateDeckInfo",
        SERVER_UPDATE_REQUEST_TYPE.GET_FBSTAT => "getFBStat",
        SERVER_UPDATE_REQUEST_TYPE.UPDATE_FBSTATS => "updateFBStats",
        SERVER_UPDATE_REQUEST_TYPE.PURCHASE_BALLCOUNT => "purchaseBallCount",
        SERVER_UPDATE_REQUEST_TYPE.CHALLENGE_REWARD_CLAIM => "unlockChallenegReward",
        SERVER_UPDATE_REQUEST_TYPE.CHALLENGE_END => "onChallengeEnd",
        SERVER_UPDATE_REQUEST_TYPE.UPDATE_DAILY_OFFERS_DATA => "resetDailyReward",
        SERVER_UPDATE_REQUEST_TYPE.DELETE_CHALLENGE => "deleteChallenge",
        SERVER_UPDATE_REQUEST_TYPE.VIDEO_Ads_REWARDS => "processVideoAdRewards",
        SERVER_UPDATE_REQUEST_TYPE.DAILY_CALENDAR_REWARDS => "onCliamDailyCalendarReward",
        _ => throw new ArgumentOutOfRangeException(nameof(type), type, "is no kind of update"),
    };
}
