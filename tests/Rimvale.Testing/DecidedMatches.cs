namespace Rimvale.Testing;

/// <summary>A method that ends a match whose course doesn't matter.</summary>
public static class DecidedMatches
{
    /// <summary>Lets the player win at once, with hits and points that fit together.</summary>
    public static void Win(this GameManager match)
    {
        const int Hits = 5;
        const int PointsAHit = 4;
        for (var i = 0; i < Hits; i++) match.GetShotStatistics().ShotResult(zone: 3, made: true, clean: true);
        match.gsm.PlayerScored(match.gsm.LocalPlayerState, Hits * PointsAHit, animationTime: 0);
        match.gsm.HandleGameOverWithWinAfterTutorial();
    }
}
