namespace Rimvale.Match;

/// <summary>
/// Tells analytics how a match began and ended, and in a scripted one how each throw went. Replays and matches that run by themselves
/// tell nothing.
/// </summary>
public sealed class GamePlayAnalyticsManager : Component
{
    GameManager _gameManager = null!;
    GameStartParameters _order = null!;

    public int localPlayerShots { get; private set; }
    public int localPlayerShotsMade { get; private set; }

    public void Init(GameManager gameManager)
    {
        (_gameManager, _order) = (gameManager, gameManager.gameStartParameters);
        if (gameManager.IsReplay() || gameManager.metaGameAdapter.GetAnalytics() is not { } analytics) return;
        _order.extraData.Init(analytics.MatchId);
        Listen(gameManager.gameEventManager.OnBallThrown, BallThrown);
        Listen(gameManager.gameEventManager.OnBallResolved, ShotResolved);
        TriggerPelloraPlayStartEvent();
    }

    public void TriggerPelloraPlayEndEvent()
    {
        var adapter = _gameManager.metaGameAdapter;
        if (adapter.GetCurrentChallengeInfo() is not { } room) return;
        Tell(
            RVAnalytics.Event.PelloraPlayEnd,
            ("court", room.courtNameForAnalytics is "" ? room.Name : room.courtNameForAnalytics),
            ("player_ball", NameOfBall(_order.GetLocalBallId())),
            ("opponent_ball", NameOfBall(_order.GetEnemyBallId())),
            ("result", _gameManager.gsm.GetGameEndTypeForAnalytics()),
            ("total_shots", localPlayerShots),
            ("shots_made", localPlayerShotsMade));

        string NameOfBall(string id) => adapter.GetBallItem(id)?.ballNameForAnalytics ?? "";
    }

    void TriggerPelloraPlayStartEvent()
    {
        var adapter = _gameManager.metaGameAdapter;
        if (adapter.GetCurrentChallengeInfo() is null) return;
        Tell(
            RVAnalytics.Event.PelloraPlayStart,
            ("opponent_id", adapter.GetProfileId(localPlayer: false, forAnalytics: true)),
            ("is_bot", _gameManager.isBotGame),
            ("match_type", _order.GetPelloraMatchTypeForAnalytics()),
            ("matchmake_time", _order.extraData.matchMakeTime));
    }

    void BallThrown(RGBall ball)
    {
        if (!ball.enemyBall) localPlayerShots++;
    }

    void ShotResolved(RGBall ball, BallThrowResult result)
    {
        if (ball.enemyBall || result.intermediaryResult) return;
        if (result.didScore) localPlayerShotsMade++;
        if (_gameManager.tutorialDriver is not { } script) return;
        var lesson = script.tutorialType switch
        {
            TutorialType.SLINGSHOT => RVAnalytics.Event.SlingShot,
            TutorialType.FIRST_OPPONENT => RVAnalytics.Event.FirstOpponent,
            TutorialType.POWER_CARD => RVAnalytics.Event.PowerCardUse,
            _ => RVAnalytics.Event.None,
        };
        _gameManager.metaGameAdapter.GetAnalytics()?.Log.LogEvent(lesson, ("zone", ball.baseScore), ("made", result.didScore));
    }

    /// <summary>Sends an event with what all events of a match tell.</summary>
    void Tell(RVAnalytics.Event what, params IEnumerable<(string Key, object? Value)> data)
    {
        if (_gameManager.IsReplay() || _gameManager.metaGameAdapter.GetAnalytics() is not { } analytics) return;
        analytics.Log.LogEvent(
            what,
            [
                ("match_id", _order.extraData.matchId),
                ("user_id", analytics.UserId),
                .. data,
                ("game_number", analytics.GameNumber),
                ("cards", string.Join(',', _order.localPlayerCardDatas.Select(static card => card.cN))),
            ]);
    }
}
