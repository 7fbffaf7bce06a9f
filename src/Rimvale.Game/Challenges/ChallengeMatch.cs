namespace Rimvale.Game;

/// <summary>
/// A match of a challenge. Its points are saved with each hit, so that they count even if the game is closed during the match.
/// </summary>
sealed class ChallengeMatch(MainGameHandler game, RV_ChallegeDataManager challenges, ActiveChallengeData challenge) : ISoloMatch
{
    int _points;

    public void MovedOn(int steps, int points) => challenges.NotePoints(challenge, points);

    public void Ended(bool hasWon, int steps, int points)
    {
        _points = points;
        challenges.End(challenge, points);
    }

    public void ShowResults() => new ChallengeRewardsViewInfo(challenge, _points).Open(game);
}
