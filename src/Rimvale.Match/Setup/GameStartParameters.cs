namespace Rimvale.Match;

/// <summary>The names of the kinds of matches in analytics.</summary>
public enum RimvaleMatchType { None, FriendMatch, Streak, FVF, OneVsOne, Challenge }

/// <summary>The data of the player and the configuration that <see cref="GameStartParameters"/> need.</summary>
public interface IMatchParametersSource
{
    RG_VDDataHolder Configuration { get; }

    /// <summary>The id of the ball that the player has selected; empty for the default ball.</summary>
    string SelectedBallId { get; }

    int GetBallUpgradedLevelNumberWithId(string ballId);

    IReadOnlyList<Color> ProfileColors { get; }
}

/// <summary>
/// The parameters of one match. To start a match, create an instance, call the Init method for that kind of match, and set the remaining
/// properties. All parts of the match read these parameters.
/// </summary>
/// <param name="source">The data from the rest of the game; null for a stand-alone match.</param>
public sealed class GameStartParameters(IMatchParametersSource? source = null)
{
    const float FriendMatchDuration = 90;
    const string TestingBall = "o84";

    public RGGameType gameType { get; set; }
    public bool isFriendGame { get; set; }

    /// <summary>The key of the configured special event.</summary>
    public string eventKey { get; set; } = "";

    public string FvFRoomName { get; set; } = "";

    /// <summary>Whether the match uses the scoreboard even if the configuration enables the tug-of-war bar.</summary>
    public bool forceUseScoreBoard { get; set; }

    public bool cardsDisabled { get; set; }

    /// <summary>Whether both sides get their next ball almost immediately after a throw.</summary>
    public bool isRapidShooting { get; set; }

    /// <summary>The special event or tournament to which the match belongs, if any.</summary>
    public RGStreak? streak { get; set; }

    /// <summary>The pictures of a special event's prizes, in the order of its milestones.</summary>
    public IReadOnlyList<Picture> PrizePictures { get; set; } = [];

    /// <summary>The number of steps that the player has finished in a match without an opponent. Set at its end.</summary>
    public int streakAchieved { get; set; }

    public SinglePlayerRulesModel? singlePlayerRules { get; set; }
    public ChallengeMainConfigInfo? challengeMainConfigInfo { get; set; }
    public BotUser? botUser { get; set; }
    public RGGamePlayTutorial? gamePlayTutorial { get; set; }
    public GameStartExtraData extraData { get; } = new();
    public CourtSettings? courtSettings { get; set; }

    /// <summary>The duration in match seconds. Some kinds of matches ignore it: use <see cref="GetGameDuration"/>.</summary>
    public float gameDuration { get; set; }

    /// <summary>Whether this is the replay of a recorded match.</summary>
    public bool isReplay { get; set; }
    /// <summary>The recorded match, if this is a replay.</summary>
    public MultiplayerMatchLog? replayLog { get; set; }

    public string localPlayerName { get; set; } = "";
    public string enemyPlayerName { get; set; } = "";
    public Color localPlayerColor { get; set; }
    public Color enemyPlayerColor { get; set; }

    /// <summary>The player's portrait. Without one, a ball is shown.</summary>
    public Picture? LocalPicture { get; set; }

    /// <summary>The opponent's portrait. Without one, Otto's is shown.</summary>
    public Picture? EnemyPicture { get; set; }

    public long localTrophies { get; set; }
    public long enemyTrophies { get; set; }
    public MultiplayerBallData? localBallData { get; set; }
    public MultiplayerBallData? enemyBallData { get; set; }
    public string localRoomName { get; set; } = "";
    public string enemyRoomName { get; set; } = "";
    public CourtModel? courtModel { get; set; }
    public List<MultiplayerCardData> localPlayerCardDatas { get; set; } = [];
    public List<MultiplayerCardData> enemyPlayerCardDatas { get; set; } = [];

    /// <summary>Whether the opponent is a friend, with whom the player has agreed on the match.</summary>
    public bool IsWithFriend => gameType == RGGameType.FriendVsFriend;

    /// <summary>Whether this is a match against an opponent, or a lesson.</summary>
    public bool isRegularGame => gameType is RGGameType.Regular or RGGameType.FriendVsFriend || IsEventMultiplayer();

    public GameStartParameters InitRegularGame(WagerGateWayInfo court)
    {
        gameDuration = court.gametimer;
        return Init(RGGameType.Regular, GetLocalSelectedBallData());
    }

    public GameStartParameters InitForSpecialEvent(RGGameType kind) => Init(kind, GetLocalSelectedBallData());

    public GameStartParameters InitForTournament()
    {
        streak = source?.Configuration.tournamentStreak;
        return Init(RGGameType.Tournament_Streak, GetLocalSelectedBallData());
    }

    public GameStartParameters InitForFriendVsFriend(string roomName)
    {
        FvFRoomName = roomName;
        gameDuration = FriendMatchDuration;
        return Init(RGGameType.FriendVsFriend, GetLocalSelectedBallData());
    }

    public GameStartParameters InitForSinglePlayer(SinglePlayerRulesModel rules)
    {
        var opponentsBall = enemyBallData;
        var ball = rules.ballOverride is { Length: > 0 } forced ? GetBallData(forced, rules.ballOverrideLevel) : localBallData;
        Init(RGGameType.SinglePlayerEvent, ball);
        enemyBallData = opponentsBall;
        singlePlayerRules = rules;
        courtModel = rules.courtId is { } court ? source?.Configuration.GetCourtModelWithID(court) : null;
        gameDuration = rules.duration;
        return this;
    }

    public GameStartParameters InitForTutorial(RGGamePlayTutorial tutorial)
    {
        gameType = RGGameType.Regular;
        gamePlayTutorial = tutorial;
        localBallData = GetBallData(tutorial.localBallId, 1);
        enemyBallData = GetBallData(tutorial.enemyBallId, 1);
        if (source is { ProfileColors: [var first, var second, var third, ..] })
        {
            switch (tutorial.tutorialType)
            {
                case TutorialType.FIRST_OPPONENT: (localPlayerColor, enemyPlayerColor) = (first, second); break;
                case TutorialType.POWER_CARD: (localPlayerColor, enemyPlayerColor) = (first, third); break;
            }
        }
        return this;
    }

    /// <summary>Sets up the replay of a recorded match.</summary>
    public GameStartParameters InitForReplay(MultiplayerMatchLog log)
    {
        var general = log.data.generalData;
        Init(general.gameType, general.localBallData);
        enemyBallData = general.enemyBallData ?? enemyBallData;
        (isReplay, replayLog) = (true, log);
        gameDuration = general.gameDuration > 0 ? general.gameDuration : FriendMatchDuration;
        forceUseScoreBoard = general.forceUseScoreBoard;
        (courtSettings, courtModel) = (general.courtSettings, general.courtSettings?.courtModel);
        (localPlayerCardDatas, enemyPlayerCardDatas) = (general.localPlayerCardDatas, general.enemyPlayerCardDatas);
        (localPlayerName, enemyPlayerName) = (general.localPlayerName, general.enemyPlayerName);
        (localPlayerColor, enemyPlayerColor) = (general.localPlayerColor, general.enemyPlayerColor);
        return this;
    }

    /// <summary>Sets up a match for testing: the first configured challenge, or a regular match if there is none.</summary>
    public GameStartParameters InitForTesting()
    {
        gameType = RGGameType.Regular;
        gameDuration = FriendMatchDuration;
        localBallData = new() { bID = TestingBall, bL = 1, bPD = new() };
        enemyBallData = new() { bID = TestingBall, bL = 1, bPD = new() };
        if (source?.Configuration.singlePlayerRulesModels is [var rules, ..])
        {
            gameType = RGGameType.SinglePlayerEvent;
            singlePlayerRules = rules;
            if (rules.ballOverride is { Length: > 0 } forced) localBallData = GetBallData(forced, rules.ballOverrideLevel);
        }
        return this;
    }

    public void SetLocalPlayerBallData(MultiplayerBallData ball, string roomName, CourtModel court) =>
        (localBallData, localRoomName, courtModel) = (ball, roomName, court);

    public void SetEnemyPlayerBallData(MultiplayerBallData ball, string roomName) => (enemyBallData, enemyRoomName) = (ball, roomName);

    public void SetCourtSettings(CourtSettings settings) => courtSettings = settings;

    public bool IsEventMultiplayer() =>
        gameType is RGGameType.SpecialEvent_PVP_Streak or RGGameType.Tournament_Streak or RGGameType.FriendVsFriend;

    public bool IsSinglePlayerGame() => gamePlayTutorial?.singlePlayerGame ?? singlePlayerRules is not null;

    public bool ShouldInitiallyHideEnemyBasket() =>
        gamePlayTutorial is { } tutorial
            ? tutorial.shouldInitiallyHideEnemyBasket || tutorial.singlePlayerGame
            : singlePlayerRules is not null;

    /// <summary>Returns whether the next ball keeps its spot even if a card then puts something in its way.</summary>
    public bool ShouldUseStrictBallPositioning() => singlePlayerRules is { mode: 0 };

    /// <summary>Returns the score that the tutorial sets as the bot's target, or -1.</summary>
    public int GetOverridenTargetBotScore() => gamePlayTutorial?.approximateBotScore ?? -1;

    public List<string>? GetOverrideLocalCardIds() => gamePlayTutorial?.localCardIDs;

    public List<string>? GetOverrideEnemyCardIds() => gamePlayTutorial?.enemyCardIDs;

    public RimvaleMatchType GetPelloraMatchTypeForAnalytics() => gameType switch
    {
        RGGameType.Regular => isFriendGame ? RimvaleMatchType.FriendMatch : RimvaleMatchType.OneVsOne,
        RGGameType.Tournament_Streak => RimvaleMatchType.Streak,
        RGGameType.FriendVsFriend => RimvaleMatchType.FriendMatch,
        RGGameType.SinglePlayerEvent => RimvaleMatchType.Challenge,
        _ => RimvaleMatchType.None,
    };

    /// <summary>Returns the duration in match seconds; 0 or less for a match without a clock.</summary>
    public float GetGameDuration()
    {
        if (gamePlayTutorial?.duration is { } scripted and >= 0) return gameDuration = scripted;
        if (isReplay) return gameDuration;
        return gameType switch
        {
            RGGameType.Regular or RGGameType.FriendVsFriend => gameDuration,
            RGGameType.SinglePlayerEvent or RGGameType.CardTryOut => singlePlayerRules?.duration ?? 0,
            // Event matches use the event's duration, because most kinds of events have no rules of their own.
            _ => streak?.duration ?? singlePlayerRules?.duration ?? 0,
        };
    }

    public Picture GetLocalPicture(Art art) => LocalPicture ?? art["portraits/ball"];

    public Picture GetEnemyPicture(Art art) => EnemyPicture ?? art["portraits/otto"];

    public string GetLocalBallId() => (localBallData ??= GetDefaultBallData())?.bID ?? VDConstants.DEFAULT_BALL;

    public string GetEnemyBallId() => (enemyBallData ??= GetDefaultBallData())?.bID ?? VDConstants.DEFAULT_BALL;

    public CourtSettings GetDeterminedCourtSettings() => courtSettings ??= CreateCourtSettings(Court.Default, null);

    /// <summary>Returns the court of the match. If no court is set yet, chooses and stores one.</summary>
    public CourtSettings DetermineCourtType(bool isBotGame)
    {
        if (courtSettings is not null) return courtSettings;
        if (source is null) return courtSettings = CourtSettings.CreateDefaultSettings(RimvaleGameConstants.TEST_COURT);
        if (gamePlayTutorial?.courtSettings is { } scripted) return courtSettings = scripted;
        if (courtModel is null)
            throw new InvalidOperationException($"CourtModel is null in non-tutorial game. IsBotGame: {isBotGame}");
        return courtSettings = CreateCourtSettings((Court)courtModel.courtType, courtModel);
    }

    public MultiplayerBallData? GetBallData(string ballId, int level) =>
        source?.Configuration.GetBallItemWithID(ballId) is { } ball ? CardDataUtils.GetMultiplayerBallData(ball, level) : null;

    public MultiplayerBallData? GetDefaultBallData() => GetBallData(VDConstants.DEFAULT_BALL, 1);

    MultiplayerBallData? GetLocalSelectedBallData()
    {
        if (source is null) return null;
        var ball = source.SelectedBallId is { Length: > 0 } selected ? selected : VDConstants.DEFAULT_BALL;
        return GetBallData(ball, source.GetBallUpgradedLevelNumberWithId(ball));
    }

    GameStartParameters Init(RGGameType kind, MultiplayerBallData? ball)
    {
        gameType = kind;
        localBallData = ball ?? GetDefaultBallData();
        enemyBallData = GetDefaultBallData();
        return this;
    }

    CourtSettings CreateCourtSettings(Court court, CourtModel? model) =>
        source is null
            ? CourtSettings.CreateDefaultSettings(court)
            : CourtSettings.CreateDefaultSettings(court, model, source.Configuration.RGMasterValues);
}

/// <summary>Additional data about a match, for analytics and for requests to the server.</summary>
public sealed class GameStartExtraData
{
    /// <summary>The match's id. It is the same for both players in a room.</summary>
    public string matchId { get; set; } = $"{Guid.NewGuid()}";

    /// <summary>The milliseconds that it took to find an opponent.</summary>
    public long matchMakeTime { get; set; }
}
