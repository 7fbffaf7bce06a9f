namespace Rimvale.Match;

/// <summary>
/// The match's access to the rest of the game. It provides all data that the match needs, and receives its events.
/// </summary>
public abstract class MetaGameAdapter
{
    /// <summary>Whether the match runs without the rest of the game.</summary>
    public virtual bool IsStandAlone => false;

    /// <summary>Called when a step of a scripted match has ended.</summary>
    /// <returns>The next step, or null.</returns>
    public virtual TutorialStep? TutorialStepCompleted(TutorialType tutorial, TutorialStep step,
        IReadOnlyList<TutorialStep> steps, bool isSuccess)
    {
        var next = isSuccess ? step.nextStepID : step.alternativeStepID;
        return steps.FirstOrDefault(other => other.id == next);
    }

    /// <summary>Opens the box that the player gets at the end of the card lesson.</summary>
    /// <param name="closed">Called when the player has seen what was in it.</param>
    public virtual void OpenTutorialBox(Action closed) => closed();

    /// <summary>
    /// Returns whether the player doesn't know yet what a clean shot is. The caller must then explain it: further calls return false.
    /// </summary>
    public virtual bool TryBeginCleanShotLesson() => false;

    /// <summary>
    /// Called when the coach has shown a text that doesn't belong to a step. The game counts how often each text was shown.
    /// </summary>
    public virtual void UpdateFTUEMessageShownCount(string text)
    {
    }

    /// <summary>Returns the receiver of the match's analytics, or null.</summary>
    public virtual MatchAnalytics? GetAnalytics() => null;

    public abstract void GameSceneDidLoad(GameStartParameters parameters, bool isBotGame);

    /// <summary>Called when play begins.</summary>
    /// <param name="isRegularGame">Whether this is a match against an opponent, or a lesson.</param>
    /// <param name="isBotGame">Whether there is an opponent who isn't another player.</param>
    /// <param name="isReplay">Whether this is the replay of a recorded match.</param>
    public abstract void GameDidBegin(bool isRegularGame, bool isBotGame, bool isReplay);

    /// <summary>Called when a throw has scored in a challenge or in an event that is played alone.</summary>
    /// <param name="steps">The number of finished steps.</param>
    /// <param name="points">All points so far.</param>
    public virtual void SoloMatchMovedOn(int steps, int points)
    {
    }

    /// <summary>Called as soon as the match is decided.</summary>
    /// <param name="isSuccessfulMatch">Whether the match was played to its end. If not, one side lost by forfeit.</param>
    /// <param name="isGameOwn">Whether the player has won.</param>
    public abstract void GameDidEnd(bool isSuccessfulMatch, bool isGameOwn);

    /// <summary>
    /// Called when a match with another player ends without a winner: a player left or wasn't ready before it began, both players were
    /// away, the server couldn't be reached, the two games disagreed about the result, or neither player threw any more.
    /// </summary>
    /// <param name="isForgotten">Whether the reason is that neither player threw any more.</param>
    public virtual void GameWasCancelled(bool isForgotten)
    {
    }

    public abstract GameStartParameters GetGameStartParameters();

    /// <summary>Returns the connection to the other player's game, or null if this isn't a match with another player.</summary>
    public abstract MultiplayerMatch? GetCurrentMatch();

    public abstract void IncrementPVPEventLoseCount();

    public abstract void IncrementPVPEventWinCount();

    public abstract CardModel? GetCardModelWithId(string cardId);

    public abstract BallModel? GetBallItem(string ballId);

    public abstract SpawnBoxesModel? GetSpawnBoxesModel(string? spawnWeightsId);

    public abstract MultiplayerCardData GetCardDataForLocalPlayerCard(string cardId, int uniqueCardId);

    public abstract void LocalCardConsumed(string canonicalCardId);

    public abstract List<CardModel> GetLocalPlayerSelectedCardModels();

    /// <summary>Returns the court whose fee and prizes apply to this match, or null.</summary>
    public abstract WagerGateWayInfo? GetCurrentChallengeInfo();

    public abstract int GetTrajectoryDirection();

    public abstract AimConfig GetAimConfig();

    public abstract AimGuideConfig GetAimGuideConfig(string id);

    public abstract string GetAimGuideConfigIdWithFTUE(TutorialType tutorial);

    public abstract BotUser? GetBotUser();

    /// <summary>Returns the player's recent average score per match second.</summary>
    public abstract float GetPlayerAverageScorePerSecond();

    public abstract RGMasterValues GetMasterValues();

    public abstract bool IsCheatEnabled();

    public abstract string GetProfileId(bool localPlayer, bool forAnalytics);

    public abstract void InitGameEndParameters();

    public abstract GameEndParameters GetGameEndParameters();

    public abstract bool IsSoundOn();

    public abstract bool IsMusicOn();

    public abstract HapticsManager GetHapticsManager();

    public abstract void IncrementBoosterCardUsedAchievement();
}
