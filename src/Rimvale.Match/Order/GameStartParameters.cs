namespace Rimvale.Match;

/// <summary>How analytics name a match.</summary>
public enum RimvaleMatchType { None, FriendMatch, Streak, FVF, OneVsOne, Challenge }

/// <summary>What the order for a match takes over from the rest of the game.</summary>
public interface IMatchParametersSource
{
    RG_VDDataHolder Configuration { get; }

    /// <summary>The ball that the player chose; empty for the one that everybody has.</summary>
    string SelectedBallId { get; }

    int GetBallUpgradedLevelNumberWithId(string ballId);

    IReadOnlyList<Color> ProfileColors { get; }
}

/// <summary>
/// The order for one match. Whoever starts a match makes one, fills it with the one initialiser for its kind, and adds what only they
/// know; every part of the match then reads it.
/// </summary>
/// <param name="source">The rest of the game; a match that runs by itself has none.</param>
public sealed class GameStartParameters(IMatchParametersSource? source = null)
{
    const float FriendMatchDuration = 90;
    const string TestingBall = "o84";

    public RGGameType gameType { get; set; }
    public bool isFriendGame { get; set; }

    /// <summary>The key of the configured special event.</summary>
    public string eventKey { get; set; } = "";

    public string FvFRoomName { get; set; } = "";

    /// <summary>Whether the match is decided by points, even where the configuration wants the tug-of-war bar.</summary>
    public bool forceUseScoreBoard { get; set; }

    public bool cardsDisabled { get; set; }

    /// <summary>Whether both sides get their next ball at once.</summary>
    public bool isRapidShooting { get; set; }

    /// <summary>The special event or the tournament.</summary>
    public RGStreak? streak { get; set; }

    /// <summary>The boxes on the way of a special event, as its milestones name them.</summary>
    public IReadOnlyList<Picture> PrizePictures { get; set; } = [];

    /// <summary>The steps that a special event was played to.</summary>
    public int streakAchieved { get; set; }

    public SinglePlayerRulesModel? singlePlayerRules { get; set; }
    public ChallengeMainConfigInfo? challengeMainConfigInfo { get; set; }
    public BotUser? botUser { get; set; }
    public RGGamePlayTutorial? gamePlayTutorial { get; set; }
    public GameStartExtraData extraData { get; } = new();
    public CourtSettings? courtSettings { get; set; }

    /// <summary>Match seconds. What really holds is <see cref="GetGameDuration"/>.</summary>
    public float gameDuration { get; set; }

    /// <summary>Whether a recorded match is shown again, and which one.</summary>
    public bool isReplay { get; set; }
    public MultiplayerMatchLog? replayLog { get; set; }

    public string localPlayerName { get; set; } = "";
    public string enemyPlayerName { get; set; } = "";
    public Color localPlayerColor { get; set; }
    public Color enemyPlayerColor { get; set; }

    /// <summary>The player's own face. Without one they are the ball.</summary>
    public Picture? LocalPicture { get; set; }

    /// <summary>The opponent's face, if it isn't Otto's.</summary>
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

    /// <summary>Whether two sides play for the higher score.</summary>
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

    /// <summary>The order to watch a recorded match.</summary>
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

    /// <summary>The order of a match that nobody ordered: a regular one, or a configured single-player event where there is one.</summary>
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

    /// <summary>Whether balls stay where the rules put them, whatever stands there.</summary>
    public bool ShouldUseStrictBallPositioning() => singlePlayerRules is { mode: 0 };

    /// <summary>The bot's score that the tutorial wants, or -1.</summary>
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

    /// <summary>How many match seconds are played; 0 or less for a match without a clock.</summary>
    public float GetGameDuration()
    {
        if (gamePlayTutorial?.duration is { } scripted and >= 0) return gameDuration = scripted;
        if (isReplay) return gameDuration;
        return gameType switch
        {
            RGGameType.Regular or RGGameType.FriendVsFriend => gameDuration,
            RGGameType.SinglePlayerEvent or RGGameType.CardTryOut => singlePlayerRules?.duration ?? 0,
            // An event's own duration serves all its kinds; most of them never get rules of their own.
            _ => streak?.duration ?? singlePlayerRules?.duration ?? 0,
        };
    }

    public Picture GetLocalPicture(Art art) => LocalPicture ?? art["portraits/ball"];

    public Picture GetEnemyPicture(Art art) => EnemyPicture ?? art["portraits/otto"];

    public string GetLocalBallId() => (localBallData ??= GetDefaultBallData())?.bID ?? VDConstants.DEFAULT_BALL;

    public string GetEnemyBallId() => (enemyBallData ??= GetDefaultBallData())?.bID ?? VDConstants.DEFAULT_BALL;

    public CourtSettings GetDeterminedCourtSettings() => courtSettings ??= CreateCourtSettings(Court.Default, null);

    /// <summary>Settles the court, once.</summary>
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

/// <summary>What analytics tell of a match beyond its course.</summary>
public sealed class GameStartExtraData
{
    /// <summary>The match's id. Players who meet in a room share it.</summary>
    public string matchId { get; set; } = $"{Guid.NewGuid()}";

    /// <summary>The milliseconds that it took to find an opponent.</summary>
    public long matchMakeTime { get; set; }
}
