using System.Numerics;
using Rimvale.Engine;

namespace Rimvale.Game;

/// <summary>A ball of one side: it waits on its spot, is thrown, and tells whether it went in.</summary>
public sealed partial class RGBall : Component
{
    public int ballId { get; set; }

    /// <summary>The zone that the ball was made in: 1, 2 or 3.</summary>
    public int baseScore { get; set; } = 1;

    public bool enemyBall { get; set; }
    public bool isThrown { get; private set; }

    /// <summary>Whether the ball repeats a throw that was made elsewhere.</summary>
    public bool isNetworkControlled { get; private set; }

    /// <summary>Whether the ball has told its outcome.</summary>
    public bool didSendBallConcludeMessage { get; private set; }

    public BasketPost? targetPost { get; private set; }

    /// <summary>Throws the ball. Without a spin it takes one of its own.</summary>
    public void ThrowBall(Vector2 velocity, List<MultiplayerCardData>? activeCards, float angularVelocity = -1000)
    {
    }

    public void CourseCorrection(Vector2 position, Vector2 velocity, float angularVelocity)
    {
    }

    public bool CanSlam() => false;

    public bool IsSlammable() => false;

    public bool SlamBall(Vector2 impulse) => false;

    public void SwitchToBounceFromFloorMode(bool isOn)
    {
    }

    public void BallResultReceived(BallThrowResult result, BallPath? path)
    {
    }

    /// <summary>Ends a thrown ball as a miss whose outcome is still open long after the round.</summary>
    public void GiveUp()
    {
    }

    public void InitRoomViewIdFromOpponent(int viewId)
    {
    }

    public void RemoveFromScene(bool isAnimated, float delay = 0)
    {
    }
}
