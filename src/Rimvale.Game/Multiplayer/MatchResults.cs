namespace Rimvale.Game;

/// <summary>Tells the server when a match begins and how it ended, and gives the player what they won.</summary>
public sealed class MatchResults(MainGameHandler game)
{
    /// <summary>Where analytics hear that coins and trophies come from.</summary>
    const string Source = "PvP Match Result";

    /// <summary>The wins from which on a loss is reported. The first two are those of the lessons.</summary>
    const int ReportedWins = 3;

    /// <summary>What the first matches are said to have lasted.</summary>
    const int FirstMatchesDuration = 90;

    GameSessionManager Session => game.gameSessionManager;

    /// <summary>From now on the match is lost if it doesn't come to its end, even when the game does.</summary>
    public void Begin(GameStartParameters order, bool isBotGame)
    {
        var (room, run) = (Session.challengeInfo!, game.runTimeInfoHandler);
        var ball = order.GetLocalBallId();
        run.boosterCardsUsedInGame = 0;
        run.gameplayUsedCards.Clear();
        if (run.isFreeEntry) Session.SpecialStats.has_unused_video = false;
        // The server takes this id over, so that the match has one before the answer comes.
        Keep(run.matchId);
        if (order.gameType == RGGameType.Tournament_Streak) game.tournament.CountMatch();
        game.serverGameState.UpdateGameState(
            new GameStartRequest(
                Codes.GetNumber(room.ID),
                room.roomCatagoriCode,
                run.isFreeEntry,
                MatchPreparation.Join(Session.SelectedCardsList),
                (int)order.gameType,
                isBotGame,
                PlayerVsPlayer.Find(game.Host)?.opponentID ?? order.botUser?.botDetails?.un ?? "",
                run.matchId,
                Codes.GetNumber(room.boxCycleID),
                ball == VDConstants.DEFAULT_BALL ? null : Codes.GetNumber(ball)),
            isAwaited: false);
        if (ball == VDConstants.DEFAULT_BALL || Session.GetBallsSessionInfo(ball) is not { } owned) return;
        owned.balls_count--;
        Session.onCollectionChanged.Tell?.Invoke();
    }

    /// <summary>Books a match, and tells the server.</summary>
    /// <returns>What the results show.</returns>
    public MatchEnd End(GameStartParameters order, bool hasWon, bool isForfeit, GameEndParameters figures, ShotStatistics shots)
    {
        var (room, run, stats) = (Session.challengeInfo!, game.runTimeInfoHandler, Session.UserProfile.stats);
        var match = new DecidedMatch(order.gameType, room, run.isFreeEntry, hasWon, run.boosterCardsUsedInGame);
        var (coins, trophies) = match.Book(game.rgVDDataHolder, stats, game.winStreak.Progress, Session.FindRoom(room.ID));
        var box = game.rewardBoxes.AddMatchBox(match);
        Session.UpdateHUDValues(0, 0, trophies, !hasWon, Source, room.NameForAnalytics);
        Session.UpdateHUDValues(coins, 0, 0, !hasWon, Source, room.NameForAnalytics);

        if (hasWon || stats.matches_won >= ReportedWins || order.gameType == RGGameType.Tournament_Streak) Report(order, hasWon, figures, shots, box);
        else GiveUp();
        var friendly = order.gameType == RGGameType.FriendVsFriend ? game.playVsFriendsController.Count(hasWon) : null;
        run.isFreeEntry = false;
        // Each win moves the player up in their league.
        if (Session.TutorialFinished(TutorialType.ALL)) game.leaderboardController.DownloadLeagueLeaderboard(isRead => game.league.checkToShowLB = isRead && game.leaderboardController.HasRisen);
        return Describe(order, hasWon, (coins, trophies), box, figures, shots) with { isForfeit = isForfeit, friendly = friendly };
    }

    /// <summary>Tells how the first match against an opponent ended. It is won, and was booked with its lesson.</summary>
    public MatchEnd EndLesson(GameStartParameters order, GameEndParameters figures, ShotStatistics shots)
    {
        game.tutorialManager!.UpdateTutorialLevelStatus(TutorialType.FIRST_OPPONENT);
        return Describe(order, hasWon: true, game.tutorialManager.LastWin, game.rewardBoxes.GetBox(1), figures, shots);
    }

    MatchEnd Describe(
        GameStartParameters order, bool hasWon, (long Coins, long Trophies) gain, BoxesSessionInfo? box, GameEndParameters figures, ShotStatistics shots)
    {
        var room = Session.challengeInfo!;
        var left = order.gameType == RGGameType.FriendVsFriend ? order.enemyTrophies
            : Math.Max(0, order.enemyTrophies + (hasWon ? -room.rewards[0].loseTrophys : room.rewards[0].WinTrophys));
        if (order.botUser is not null) new MetOpponents(game.Host.Settings).Remember(order.enemyPlayerName, left);
        return new(hasWon, room, gain.Coins, gain.Trophies, box)
        {
            player = new(order.localPlayerName, order.GetLocalPicture(game.Host.Art), order.GetLocalBallId(), figures.localPlayerScore, Session.HudInfo.trophies),
            opponent = new(
                order.enemyPlayerName, order.GetEnemyPicture(game.Host.Art), order.GetEnemyBallId(), figures.enemyPlayerScore, left),
            tournament = order.gameType == RGGameType.Tournament_Streak ? (game.tournament.Name, game.tournament.Event.tournamentModel.tournamentLoosePoints) : null,
            thrown = shots.NumShots,
            made = shots.NumShotsMade,
        };
    }

    void Report(GameStartParameters order, bool hasWon, GameEndParameters figures, ShotStatistics shots, BoxesSessionInfo? box)
    {
        var (room, run, stats) = (Session.challengeInfo!, game.runTimeInfoHandler, Session.UserProfile.stats);
        var areFirst = Session.NumberOfMatchesPlayed <= RVConstants.FTUE_MATCHES_TO_BE_PLAYED;
        var result = new GameResultRequest(
            Session.matchIDFromGameStartAPI,
            hasWon ? GameResultRequest.Won : GameResultRequest.Lost,
            shots.oneShots,
            shots.twoShots,
            shots.threeShots,
            shots.oneShotsMade,
            shots.twoShotsMade,
            shots.threeShotsMade,
            areFirst ? FirstMatchesDuration : (int)figures.totalGameDuration,
            areFirst,
            Math.Max(0, figures.playerScore),
            run.boosterCardsUsedInGame,
            MatchPreparation.Join(Session.SelectedCardsList.Where(card => !run.gameplayUsedCards.Contains(card.CardID))),
            Codes.GetNumber(room.ID),
            room.roomCatagoriCode,
            Codes.GetNumber(room.boxCycleID));
        stats.Add(result);
        game.serverGameState.UpdateGameState(result, answer => Take(answer!, result.match_id, box), isAwaited: false);
    }

    /// <summary>Ends an early loss without its figures, so that they don't tell how strong the next opponents are.</summary>
    void GiveUp()
    {
        var match = Session.matchIDFromGameStartAPI;
        game.serverGameState.UpdateGameState(new PendingGameResultRequest(match), _ => Close(match), isAwaited: false);
    }

    void Take(MatchEnded answer, string match, BoxesSessionInfo? box)
    {
        if (box is not null) RewardBoxes.Fill(box, answer.rewardDetails);
        var stats = Session.SpecialStats;
        stats.avgBallPerSec = answer.avgBallPerSec;
        // The streak has gone on with the next match.
        if (!Close(match)) return;
        stats.main_win_streak_progress = answer.mainWinStreakProgress;
        stats.main_win_streak_start_time = answer.mainWinStreakStartTime;
        stats.is_cf_ws = answer.isCarryForwardWinStreak;
    }

    /// <summary>Notes that the server has ended a match. Answers whether it was the last one: the next may have begun by now.</summary>
    bool Close(string match)
    {
        if (Session.userLocalDB.gameLocalData.gameMatchId != match) return false;
        Keep("");
        return true;
    }

    /// <summary>Notes which match is open. The next start ends it if nobody else does.</summary>
    void Keep(string match)
    {
        Session.matchIDFromGameStartAPI = Session.userLocalDB.gameLocalData.gameMatchId = match;
        Session.SaveUserLocalDB();
    }
}
