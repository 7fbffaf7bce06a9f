namespace Rimvale.Match;

// Every flight is written down, and a replay shows it again: the ball goes the same way, and touches what it touched.
public sealed partial class RGBall
{
    BallRecord? _record;
    BallRecord? _recordedFlight;
    float _flownFor;
    bool _wasToldOf;

    /// <summary>Whether its recorded end was told, and is seen in a moment.</summary>
    public bool IsEndingAsRecorded => _recordedFlight is not null && isThrown && IsToldOf && !didSendBallConcludeMessage;

    void BeginRecord()
    {
        if (_recordedFlight is not null || gameManager.matchLog is not { } log || !gameManager.gameStartParameters.isRegularGame) return;
        log.ballPaths.ShelveBall(enemyBall, ballId, _record = new());
        Note();
    }

    /// <summary>Called after each step of the physics, until the ball is gone.</summary>
    void KeepRecord(float matchSeconds)
    {
        _flownFor += matchSeconds;
        if (_recordedFlight?.At(_flownFor) is { } state)
        {
            CourseCorrection(state.pos, state.vel, state.angularVel);
            Object.WorldRotation = state.rot;
        }
        Note();
    }

    void Note() => _record?.Add(GetState() with { ts = _flownFor });

    /// <summary>Ends a recorded ball as it ended, a frame after that was told: a card may want to have it.</summary>
    void FollowRecord()
    {
        if (!_wasToldOf)
        {
            _wasToldOf = IsToldOf;
            return;
        }
        ResolvePhysically(_networkResult!.didScore);
        Report(_networkResult.didScore);
        // Usually it still has some way to go, and may bring points there.
        if (_destroyTimer is null) RemoveFromScene(isAnimated: true);
    }
}
