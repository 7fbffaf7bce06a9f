namespace Rimvale.Rules;

/// <summary>
/// The values that don't belong to a single item. The defaults of these properties are for a game without a loaded configuration. Keys that
/// are missing in a configuration can have other defaults.
/// </summary>
public sealed record RGMasterValues
{
    public int Coins { get; set; }
    public int Gems { get; set; }
    public string supportMail { get; set; } = "";

    // The tutorial matches: their scores, their cards and balls, and the length of the aiming path.
    public float firstOpponent { get; set; } = 10;
    public float firstOpponentBotCap { get; set; } = 7;
    public float powerCardPlayerScore { get; set; } = 15;
    public float powerCardBotScore { get; set; } = 10;
    public string PowercardUse { get; set; } = "o208";
    public float ftuePowerCardCooldown { get; set; } = 8;
    public float slingShotArcLengthOverride { get; set; } = -1;
    public float firstOpponentArcLengthOverride { get; set; } = -1;
    public float powerCardArcLengthOverride { get; set; } = -1;
    public string firstOpponentTutorialBallId { get; set; } = "o85";
    public string powerCardTutorialBallId { get; set; } = "";
    public string powerCardTutorialLocalCardId { get; set; } = "o50";

    // The court of the first lessons.
    public float minSpawnY_Tutorial { get; set; }
    public float maxSpawnY_Tutorial { get; set; }
    public float hoopScale_Tutorial { get; set; }

    // The cards and balls that a new player has.
    public List<CardsSessionInfo> defaultCards { get; set; } = [];
    public List<BallsSessionInfo> defaultBalls { get; set; } = [];

    // The free boxes.
    public string spcialBoxType { get; set; } = "";
    public int specialBoxMaxCount { get; set; }

    /// <summary>The seconds that a free box takes to fill, or 0 for the usual duration of its type.</summary>
    public int specialBoxDuration { get; set; }

    public bool enableCheat { get; set; }
    public bool isVsFriendsEnabled { get; set; }
    public int showVideoAds { get; set; }
    public long adCountResetTime { get; set; }
    public bool showReplays { get; set; }
    public bool immediateDrawArc { get; set; }
    public bool isSkillUnlockCardsMode { get; set; }
    public bool isAutoPlayCards { get; set; }
    public int maxAdsPerDay { get; set; }
    public int postFTUEGamesCount { get; set; }
    public string PrivacyPolicy { get; set; } = "";
    public string TermsofService { get; set; } = "";

    /// <summary>The address where players can download a newer version of the game.</summary>
    public string gameLink { get; set; } = "";

    public int fbGiftRewards { get; set; }
    public int winstreakStatus { get; set; }
    public int Fb_friend_JoinCost { get; set; }
    public int adCourtEntry { get; set; }
    public int adOnGameOver { get; set; }
    public int adDailyCalendar { get; set; }
    public int showAdOnScreenTransitions { get; set; }
    public int adOnGameWinCount { get; set; }
    public int minVisitCount { get; set; }
    public int maxVisitCount { get; set; }
    public long videoAdResetDuration { get; set; }

    // The aim guides of the tutorial matches.
    public string SlingshotAimGuideConfig { get; set; } = "";
    public string FirstOpponentAimGuideConfig { get; set; } = "";
    public string SecondOpponentAimGuideConfig { get; set; } = "";
    public string PowerCardAimGuideConfig { get; set; } = "";

    public int EnableQuest { get; set; }

    /// <summary>Whether bots have names and pictures of their own.</summary>
    public bool botChanges { get; set; } = true;

    /// <summary>How matches against an opponent are displayed: 1 for the scoreboard, 2 for the tug-of-war bar.</summary>
    public int bucketID { get; set; } = 1;

    /// <summary>Whether matches against an opponent are decided by the tug-of-war bar.</summary>
    public bool IsTugOfWarMode => bucketID == 2;

    // The boxes of the first lessons, and their types.
    public string ftueBox1 { get; set; } = "";
    public string ftueBox2 { get; set; } = "";
    public string ftueBoxIds { get; set; } = "";

    // The name of what bucketID selects, for analytics.
    public string bucketCode { get; set; } = "";
    public string bucketName { get; set; } = "";

    /// <summary>The reward for linking a social account.</summary>
    public TutorialBox socialLoginRewardBox { get; set; } = new();

    /// <summary>The room that unlocks challenges.</summary>
    public string challengeUnlockRoom { get; set; } = "";

    // The rewards for watched videos: coins, or the seconds by which the countdown of a box is shortened.
    public long videoRewardCoins { get; set; }
    public int videoRewardBoxTime { get; set; }

    /// <summary>The number of the test variant of the lessons.</summary>
    public int FtueABTestID { get; set; }

    /// <summary>How long the home screen shows an offer before the next one, in seconds.</summary>
    public float cycleOfferItemDelay { get; set; } = 5;

    internal static RGMasterValues Read(ConfigEntry values)
    {
        var amounts = values.Entries("DefaultCoinsAndGems", 2);
        var freeBox = values.Entries("Freebox", 2);
        var firstOpponent = values.Numbers<float>("1stOpponent", values.Optional("1stOpponent", "10,7"));
        var powerCard = values.Optional("PowercardUse", "30,30,o204").Split(',');
        var visits = values.Defaulted("showAdAfterScreenVisits", "1-3").Split('-');
        return new()
        {
            Coins = values.Number<int>("DefaultCoinsAndGems", amounts[0]),
            Gems = values.Number<int>("DefaultCoinsAndGems", amounts[1]),
            supportMail = values.Defaulted("supportMail", ""),
            firstOpponent = firstOpponent[0],
            firstOpponentBotCap = firstOpponent is [_, var cap, ..] ? cap : 7,
            powerCardPlayerScore = values.Number<float>("PowercardUse", powerCard[0]),
            powerCardBotScore = powerCard is [_, var score, ..] ? values.Number<float>("PowercardUse", score) : 10,
            PowercardUse = powerCard is [_, _, var card, ..] ? card : "o208",
            ftuePowerCardCooldown = values.Defaulted("FTUEPowerCardCooldown", values.Has("FTUEPowerCardCooldown") ? 0f : 8f),
            slingShotArcLengthOverride = values.Defaulted("TutorialSlingshot_ArcLength", -1f),
            firstOpponentArcLengthOverride = values.Defaulted("Tutorial1stOpponent_ArcLength", -1f),
            powerCardArcLengthOverride = values.Defaulted("TutorialPowerCard_ArcLength", -1f),
            firstOpponentTutorialBallId = values.Defaulted("TutorialFirstOpponent_BallId", "o85"),
            powerCardTutorialBallId = values.Defaulted("TutorialPowerCard_BallId", ""),
            powerCardTutorialLocalCardId = values.Defaulted("TutorialPowerCard_LocalCardId", "o50"),
            minSpawnY_Tutorial = values.Optional("minSpawnY_Tutorial", 2.44f),
            maxSpawnY_Tutorial = values.Optional("maxSpawnY_Tutorial", -0.22f),
            hoopScale_Tutorial = values.Optional("hoopScale_Tutorial", 1.1f),
            defaultCards = [.. values.Required("DefaultCards").Split(',').Select(card => OwnedCard(values, card))],
            defaultBalls =
            [
                .. values.Required("defaultball").Split(',')
                    .Select(ball => new BallsSessionInfo { ball_id = ball, balls_count = 1, level = 1 }),
            ],
            spcialBoxType = freeBox[0],
            specialBoxMaxCount = values.Number<int>("Freebox", freeBox[1]),
            specialBoxDuration = freeBox is [_, _, var seconds, ..] ? values.Number<int>("Freebox", seconds) : 0,
            enableCheat = values.Optional("enableCheat", "0") == "1",
            isVsFriendsEnabled = values.Optional("VsFriends", "1") == "1",
            showVideoAds = values.Defaulted("showVideoAds", 0),
            adCountResetTime = values.NullOptional("adCountResetTime", 86400L),
            showReplays = values.HasValue("showReplays") && values.Required("showReplays") == "1",
            immediateDrawArc = values.Defaulted("immediateDrawArc", false),
            isSkillUnlockCardsMode = values.Defaulted("isSkillUnlockCardsMode", true),
            isAutoPlayCards = values.Defaulted("isAutoPlayCards", false),
            maxAdsPerDay = values.NullOptional("maxAdsPerDay", 8),
            postFTUEGamesCount = values.Defaulted("postFTUEGamesCount", 20),
            PrivacyPolicy = values.Optional("PrivacyPolicy", ""),
            TermsofService = values.Optional("TermsofService", ""),
            gameLink = values.Optional("gameLink", ""),
            fbGiftRewards = values.NullOptional("fbGiftReward", 0),
            winstreakStatus = values.NullOptional("WinStreakStatus", 0),
            Fb_friend_JoinCost = values.NullOptional("FbFriendJoinCost", 0),
            adCourtEntry = values.Defaulted("adCourtEntry", 0),
            adOnGameOver = values.Defaulted("adOnGameOver", 0),
            adDailyCalendar = values.Defaulted("adDailyCalendar", -1),
            showAdOnScreenTransitions = values.Defaulted("showAdOnScreenTransitions", 0),
            adOnGameWinCount = values.Defaulted("adOnGameWinCount", 3),
            minVisitCount = visits is [var min, _, ..] ? values.Number<int>("showAdAfterScreenVisits", min) : 0,
            maxVisitCount = visits is [_, var max, ..] ? values.Number<int>("showAdAfterScreenVisits", max) : 0,
            videoAdResetDuration = values.NullOptional("videoAdResetDuration", 0),
            SlingshotAimGuideConfig = values.Optional("SlingshotAimGuideConfig", ""),
            FirstOpponentAimGuideConfig = values.Optional("FirstOpponentAimGuideConfig", ""),
            SecondOpponentAimGuideConfig = values.Optional("SecondOpponentAimGuideConfig", ""),
            PowerCardAimGuideConfig = values.Optional("PowerCardAimGuideConfig", ""),
            botChanges = values.Defaulted("botChanges", false),
            EnableQuest = values.Defaulted("EnableQuest", 0),
            bucketID = values.Defaulted("bucketID", 0),
            ftueBox1 = values.Defaulted("FTUEBox1", ""),
            ftueBox2 = values.Defaulted("FTUEBox2", ""),
            ftueBoxIds = values.Defaulted("FTUEBoxIds", ""),
            bucketCode = values.Defaulted("bucketCode", ""),
            bucketName = values.Defaulted("bucketName", ""),
            socialLoginRewardBox = Box("SocialLoginReward"),
            challengeUnlockRoom = values.Defaulted("ChallengeUnlockCondition", ""),
            videoRewardCoins = values.Defaulted("video-reward-coins", 0L),
            videoRewardBoxTime = values.Defaulted("video-reward-box-time", 0),
            FtueABTestID = values.Defaulted("FtueABTestID", 0),
            cycleOfferItemDelay = values.Defaulted("cycleOfferItemDelay", 5f),
        };

        TutorialBox Box(string key) => values.Converted(key, () => GetTutorialBox(values.Defaulted(key, "")));
    }

    static CardsSessionInfo OwnedCard(ConfigEntry values, string card) => card.Split('-') is [var id, var count, ..]
        ? new() { card_id = id, cards_count = values.Number<int>("DefaultCards", count) }
        : throw values.Error("DefaultCards", $"\"{card}\" isn't a card of the form code-count");

    /// <summary>Returns the box that a text describes, or an empty box for an empty text.</summary>
    /// <exception cref="FormatException">The text doesn't describe a box.</exception>
    public static TutorialBox GetTutorialBox(string boxData)
    {
        if (boxData == "")
            return new();
        var box = TutorialBox.Parse(boxData, out var fields);
        if (fields is [_, _, _, _, _, var duration, ..])
            box.unlockDuration = TutorialBox.Number(duration);
        return box;
    }

    /// <summary>Returns the box that a lesson gives.</summary>
    /// <exception cref="FormatException">The configuration has no such box.</exception>
    public TutorialBox GetTutorialBox(TutorialBoxType tutorialBoxType)
    {
        var text = tutorialBoxType switch
        {
            TutorialBoxType.FirstOpponent => ftueBox1,
            TutorialBoxType.PowerCard => ftueBox2,
            _ => throw new ArgumentOutOfRangeException(nameof(tutorialBoxType), tutorialBoxType, "isn't a box of the tutorial"),
        };
        var box = TutorialBox.Parse(text, out var fields);
        box.speedupCost = fields is [_, _, _, _, _, var cost, _, ..] ? TutorialBox.Number(cost) : 1;
        return box;
    }
}
