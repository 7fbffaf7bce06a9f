using System.ComponentModel.DataAnnotations;
using System.Net.Mail;

namespace Rimvale.Rules.Catalogue;

/// <summary>
/// How a match against an opponent is displayed, and how its cards unlock. The card lesson doesn't work with other combinations of the two.
/// </summary>
public enum Scoring
{
    /// <summary>Matches show the scoreboard, and cards unlock after a cooldown.</summary>
    Board = 1,

    /// <summary>Matches show the tug-of-war bar, and cards unlock by scoring.</summary>
    TugOfWar = 2,
}

/// <summary>The values for the whole game. Those that aren't required have defaults.</summary>
public sealed record MasterValues : Entry
{
    public required Scoring Scoring { get; init; }
    [Wire("bucketID")] public int Bucket => (int)Scoring;
    [Wire("isSkillUnlockCardsMode")] public bool CardsUnlockByScore => Scoring == Scoring.TugOfWar;
    [Wire("bucketName"), Wire("bucketCode")] public string BucketName => Scoring.ToString();
    [Wire("isAutoPlayCards")] public bool CardsPlayThemselves { get; init; }

    // The coins, gems, cards and balls that a new player has.
    public required int Coins { get; init; }
    public required int Gems { get; init; }
    [Length(1, 20)] public required IReadOnlyList<ItemCount> Cards { get; init; }
    [Wire("defaultball", Bare = true), Length(1, 20)] public required IReadOnlyList<Ref<Ball>> Balls { get; init; }
    [Wire("DefaultCoinsAndGems")] public IReadOnlyList<int> Money => [Coins, Gems];
    [Wire("DefaultCards")] public IEnumerable<string> CardCopies => Cards.Select(card => $"{card.Item.Value.Code}-{card.Count}");

    // The type of the free boxes on the home screen, and how many of them there are.
    public required Ref<Box> FreeBox { get; init; }
    [Range(1, 2)] public int FreeBoxes { get; init; } = 2;

    /// <summary>
    /// How long a free box takes to fill. Boxes of the same type that are won in matches can take a different time to open.
    /// </summary>
    public required TimeSpan FreeBoxTime { get; init; }
    [Wire("Freebox")]
    public IReadOnlyList<string> FreeBoxText => [FreeBox.Value.QualifiedCode, $"{FreeBoxes}", $"{FreeBoxTime.TotalSeconds}"];

    // The first matches: the score that wins, the score that the opponent reaches, the card of each side, and the player's ball.
    [Wire("1stOpponent"), Length(2, 2)] public IReadOnlyList<int> FirstOpponent { get; init; } = [10, 7];
    [Length(2, 2)] public IReadOnlyList<int> PowerCardMatch { get; init; } = [15, 10];
    public required Ref<Card> PowerCardOpponent { get; init; }
    [Wire("PowercardUse")] public IReadOnlyList<string> PowerCardText =>
        [.. PowerCardMatch.Select(score => $"{score}"), PowerCardOpponent.Value.Code];
    [Wire("TutorialPowerCard_LocalCardId", Bare = true)] public required Ref<Card> PowerCard { get; init; }
    [Wire("FTUEPowerCardCooldown")] public TimeSpan PowerCardWait { get; init; } = TimeSpan.FromSeconds(8);
    [Wire("TutorialFirstOpponent_BallId", Bare = true)] public required Ref<Ball> FirstBall { get; init; }

    /// <summary>The player's ball in the card lesson. Null means the ball that the player has chosen.</summary>
    [Wire("TutorialPowerCard_BallId", Bare = true)] public Ref<Ball>? PowerCardBall { get; init; }
    [Wire("SlingshotAimGuideConfig")] public required Ref<AimGuide> SlingshotAim { get; init; }
    [Wire("FirstOpponentAimGuideConfig")] public required Ref<AimGuide> FirstOpponentAim { get; init; }
    [Wire("SecondOpponentAimGuideConfig"), Wire("PowerCardAimGuideConfig")] public required Ref<AimGuide> LaterAim { get; init; }
    [Wire("minSpawnY_Tutorial"), Range(-2.6, 2.9)] public double TutorialLowest { get; init; } = -0.22;
    [Wire("maxSpawnY_Tutorial"), Range(-2.6, 2.9)] public double TutorialHighest { get; init; } = 2.44;
    [Wire("hoopScale_Tutorial"), Range(0.5, 2)] public double TutorialHoop { get; init; } = 1.1;

    /// <summary>The length of the aiming path in the throwing lesson, as a multiple of the ball's time to its highest point.</summary>
    [Wire("TutorialSlingshot_ArcLength"), Range(0.5, 3)] public double ThrowingLessonPath { get; init; } = 1.9;

    // The length of the aiming path in the first match and in the card lesson, as a multiple of the ball's time to its highest point. Null
    // means the same length as in other matches.
    [Wire("Tutorial1stOpponent_ArcLength"), Range(0.5, 3)] public double? FirstOpponentPath { get; init; }
    [Wire("TutorialPowerCard_ArcLength"), Range(0.5, 3)] public double? PowerCardPath { get; init; }

    /// <summary>The boxes that new players get during the lessons.</summary>
    [Wire("FTUEBoxIds", Bare = true), Length(2, 2)] public required IReadOnlyList<Ref<Box>> LessonBoxes { get; init; }
    [Wire("FTUEBox{0}"), Length(2, 2)] public required IReadOnlyList<FirstBox> LessonBoxContents { get; init; }

    /// <summary>The one-time reward for linking the game to a social account.</summary>
    [Wire("SocialLoginReward")] public FirstBox? LinkReward { get; init; }

    /// <summary>The number of the test variant of the lessons. Analytics events contain it, so that the variants can be compared.</summary>
    [Wire("FtueABTestID")] public int LessonTest { get; init; }

    /// <summary>The number of matches after the lessons in which analytics also record the visited screens.</summary>
    [Wire("postFTUEGamesCount"), Range(0, 1000)] public int FollowedMatches { get; init; } = 20;

    [Wire("EnableQuest")] public bool Quests { get; init; } = true;
    [Wire("ChallengeUnlockCondition")] public Ref<Court>? ChallengesFrom { get; init; }
    [Wire("WinStreakStatus")] public WINSTREAK_STATUS WinStreak { get; init; } = WINSTREAK_STATUS.REVIVE;
    [Wire("VsFriends")] public bool Friends { get; init; } = true;
    [Wire("showReplays")] public bool Replays { get; init; } = true;
    [Wire("fbGiftReward")] public int GiftCoins { get; init; } = 50;

    /// <summary>The coins that each of two players gets when they become friends.</summary>
    [Wire("FbFriendJoinCost"), Range(0, 100000)] public int FriendCoins { get; init; }

    /// <summary>Whether bots have names and pictures. Otherwise they have numbers and are marked as bots.</summary>
    [Wire("botChanges")] public bool BotsHaveFaces { get; init; } = true;

    /// <summary>Whether the aiming path has its full length at once, instead of growing.</summary>
    [Wire("immediateDrawArc")] public bool PathAtOnce { get; init; }

    /// <summary>Whether the keys for testers work in matches. In debug builds, they always do.</summary>
    [Wire("enableCheat")] public bool Cheats { get; init; }

    /// <summary>How long the home screen shows an offer before the next one.</summary>
    [Wire("cycleOfferItemDelay")] public TimeSpan OfferTime { get; init; } = TimeSpan.FromSeconds(5);

    // Rewarded videos: what players can watch them for, what they pay, and how many a player can watch a day.
    [Wire("showVideoAds")] public bool Videos { get; init; } = true;
    [Wire("adCourtEntry")] public bool VideosForMatches { get; init; } = true;
    [Wire("adDailyCalendar")] public bool VideosForCalendar { get; init; } = true;
    [Wire("video-reward-coins")] public int VideoCoins { get; init; } = 100;
    [Wire("video-reward-box-time")] public TimeSpan VideoBoxTime { get; init; } = TimeSpan.FromMinutes(30);
    [Wire("maxAdsPerDay")] public int VideosPerDay { get; init; } = 8;
    [Wire("adCountResetTime"), Wire("videoAdResetDuration")] public TimeSpan VideoDay { get; init; } = TimeSpan.FromDays(1);

    // Videos without a reward, which play by themselves between two screens or after a match.
    [Wire("showAdOnScreenTransitions")] public bool VideosBetweenScreens { get; init; }
    [Wire("adOnGameOver")] public bool VideosAfterMatches { get; init; }

    // How many visits to a screen pass without such a video, drawn at random each time. The upper limit is excluded: 1-3 means 1 or 2.
    public Between VisitsPerVideo { get; init; } = new(1, 3);
    [Wire("showAdAfterScreenVisits")] public string VisitsText => $"{VisitsPerVideo.Low}-{VisitsPerVideo.High}";

    // After how many won matches the next video without a reward plays.
    [Wire("adOnGameWinCount"), Range(1, 100)] public int WinsPerVideo { get; init; } = 3;

    // The addresses that buttons in the settings open: a page of the game's own server, another page, or, for help, a mail address. A
    // button without an address isn't shown.
    [Wire("supportMail")] public string Support { get; init; } = "";
    [Wire("PrivacyPolicy")] public string Privacy { get; init; } = "";
    [Wire("TermsofService")] public string Terms { get; init; } = "";

    /// <summary>
    /// The link to the newest version of the game, for players whose version is too old for the server. Without a link, the game tells them
    /// to get the newest version from the same source as their own.
    /// </summary>
    [Wire("gameLink")] public Uri? NewestGame { get; init; }

    internal override void Check(Expect expect)
    {
        expect(TutorialLowest < TutorialHighest, "tutorialLowest", "must be below the highest");
        expect(LessonBoxes.Select(box => box.Value.Code).SequenceEqual(["o001", "o002"]),
            "lessonBoxes", "must be the boxes o001 and o002");
        expect(Cards.All(card => card.Item.Value is Card), "cards", "must contain only cards");
        var page = $"must be an https link or one of {string.Join(", ", OwnPages)}";
        expect(IsPage(Support) || MailAddress.TryCreate(Support, out _), "support", $"{page}, or a mail address");
        expect(IsPage(Privacy), "privacy", page);
        expect(IsPage(Terms), "terms", page);
    }

    static IEnumerable<string> OwnPages => ServerPages.Names.Select(static name => ServerPages.Path + name);

    static bool IsPage(string address) =>
        address is "" || OwnPages.Contains(address)
        || (Uri.TryCreate(address, UriKind.Absolute, out var link) && link.Scheme == Uri.UriSchemeHttps);
}

/// <summary>
/// The contents of a box from a new player's lessons, or of the reward for linking a social account. They are the same for everybody,
/// except that the reward's coins and gems are picked at random from their ranges.
/// </summary>
public sealed record FirstBox : Entry
{
    public required Between Coins { get; init; }
    public Between Gems { get; init; }
    public IReadOnlyList<ItemCount> Cards { get; init; } = [];
    public IReadOnlyList<ItemCount> Balls { get; init; } = [];
    public TimeSpan OpensIn { get; init; }

    public override string ToString() =>
        $"{Coins.Low}-{Coins.High}#{Gems.Low}-{Gems.High}#{Text(Cards)}#{Text(Balls)}#{(int)OpensIn.TotalSeconds}";

    internal override void Check(Expect expect)
    {
        expect(Cards.All(card => card.Item.Value is Card), "cards", "must contain only cards");
        expect(Balls.All(ball => ball.Item.Value is Ball), "balls", "must contain only balls");
    }

    static string Text(IReadOnlyList<ItemCount> items) => items.Count == 0 ? "0" : string.Join(',', items);
}
