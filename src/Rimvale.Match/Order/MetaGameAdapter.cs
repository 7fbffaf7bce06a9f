namespace Rimvale.Match;

/// <summary>
/// The match's only door to the rest of the game: what it needs comes from here, and what it has to tell goes here.
/// </summary>
public abstract class MetaGameAdapter
{
    /// <summary>Whether there is no rest of the game.</summary>
    public virtual bool IsStandAlone => false;

    /// <summary>A step of a scripted match is over.</summary>
    /// <returns>The one that follows, if any does.</returns>
    public virtual TutorialStep? TutorialStepCompleted(TutorialType tutorial, TutorialStep step,
        IReadOnlyList<TutorialStep> steps, bool isSuccess)
    {
        var next = isSuccess ? step.nextStepID : step.alternativeStepID;
        return steps.FirstOrDefault(other => other.id == next);
    }

    /// <summary>Opens the box with which the card lesson ends.</summary>
    /// <param name="closed">Called when the player has seen what was in it.</param>
    public virtual void OpenTutorialBox(Action closed) => closed();

    /// <summary>Whether nobody has told the player yet what a clean shot is. Who asks does it.</summary>
    public virtual bool TryBeginCleanShotLesson() => false;

    /// <summary>The coach said something.</summary>
    public virtual void UpdateFTUEMessageShownCount(string text)
    {
    }

    /// <summary>Who hears how the match goes, if anybody does.</summary>
    public virtual MatchAnalytics? GetAnalytics() => null;

    public abstract void GameSceneDidLoad(GameStartParameters order, bool isBotGame);

    /// <summary>Play begins.</summary>
    /// <param name="isRegularGame">Whether two sides play for the higher score.</param>
    /// <param name="isBotGame">Whether no other player plays along.</param>
    /// <param name="isReplay">Whether it was played before.</param>
    public abstract void GameDidBegin(bool isRegularGame, bool isBotGame, bool isReplay);

    /// <summary>A throw went in, in a match that one plays alone.</summary>
    /// <param name="steps">The parts that are done.</param>
    /// <param name="points">All points so far.</param>
    public virtual void SoloMatchMovedOn(int steps, int points)
    {
    }

    /// <summary>The match is decided. Its end hasn't been celebrated yet.</summary>
    /// <param name="isSuccessfulMatch">Whether it was played to its end. If not, somebody has left.</param>
    /// <param name="isGameOwn">Whether the player has won.</param>
    public abstract void GameDidEnd(bool isSuccessfulMatch, bool isGameOwn);

    /// <summary>The match with another player ends without a winner, because somebody left before it began or nobody could be reached.</summary>
    /// <param name="isForgotten">Whether both were there, but neither threw any more.</param>
    public virtual void GameWasCancelled(bool isForgotten)
    {
    }

    public abstract GameStartParameters GetGameStartParameters();

    /// <summary>The match with another player, if this is one.</summary>
    public abstract MultiplayerMatch? GetCurrentMatch();

    public abstract void IncrementPVPEventLoseCount();

    public abstract void IncrementPVPEventWinCount();

    public abstract CardModel? GetCardModelWithId(string cardId);

    public abstract BallModel? GetBallItem(string ballId);

    public abstract SpawnBoxesModel? GetSpawnBoxesModel(string? spawnWeightsId);

    public abstract MultiplayerCardData GetCardDataForLocalPlayerCard(string cardId, int uniqueCardId);

    public abstract void LocalCardConsumed(string canonicalCardId);

    public abstract List<CardModel> GetLocalPlayerSelectedCardModels();

    /// <summary>The room that the match is played in.</summary>
    public abstract WagerGateWayInfo? GetCurrentChallengeInfo();

    public abstract int GetTrajectoryDirection();

    public abstract AimConfig GetAimConfig();

    public abstract AimGuideConfig GetAimGuideConfig(string id);

    public abstract string GetAimGuideConfigIdWithFTUE(TutorialType tutorial);

    public abstract BotUser? GetBotUser();

    /// <summary>What the player has lately scored in a match second.</summary>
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

    public abstract void PlayerScoreAPoint(int scoreChange, int baseZone);

    public abstract void PlayerShotACardBreaker(string cardId);
}
