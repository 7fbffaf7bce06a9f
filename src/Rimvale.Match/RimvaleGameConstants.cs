namespace Rimvale.Match;

/// <summary>Settings of the match: lengths are in world units and times in match seconds, unless stated otherwise.</summary>
public static class RimvaleGameConstants
{
    public const float tieDuration = 15;

    /// <summary>In world units per game second squared.</summary>
    public const float gravity = 15;

    public const float baseVelocityMult = 0.03f;
    public const float baseBasketCircleHeight = 1.75f;
    public const float ballBounciness = 0;
    public const float defaultBackBoardBounciness = 0.5f;
    public const float defaultRimBounciness = 0.5f;
    public const float bounceTargetOffsetFromGround = 0.28f;
    public const float rightBasketDeltaZ = 2;
    public const float ballScaleInTime = 0.5f;

    /// <summary>The assumed duration of a frame, used to detect when the match has caught up with the opponent's clock.</summary>
    public const float baseFrameTime = 0.01667f;

    /// <summary>
    /// If the opponent's clock is ahead by less than this, the match jumps to it. To close a larger gap, the match runs faster.
    /// </summary>
    public const float immediateTimeSyncUpperLimit = 0.1f;

    public const int visibleCardSlotsPerSide = 3;
    public const int vampireScore = 1;
    public const float earthquakeMagnitude = 0.5f;

    public const int UIInputLayer = 8;
    public const int enemyPlayerLayer = 9;
    public const int localPlayerLayer = 13;
    public const int LocalBallLayer = 14;
    public const int EnemyBallLayer = 15;

    public const string defaultSortingLayer = HostOptions.DefaultSortingLayer;
    public const string tutorialSortingLayer = GameHost.TutorialLayer;
    public const int backgroundSortingOrder = -1;

    /// <summary>The court of a stand-alone match, which runs without the rest of the game.</summary>
    public const Court TEST_COURT = Court.Generic;

    // The cards of a stand-alone match.
    public const string dummyCardId = "xxx100227";
    public const string dummyCardId2 = "xxx100228";
    public const string dummyCardId3 = "xxx100229";
    public const string dummyCardId4 = "xxx100230";
    public const string dummyCardId5 = "xxx100231";
    public const string dummyCardId6 = "xxx100232";

    public static Vector2 defaultBallScale => new(0.8f);
}
