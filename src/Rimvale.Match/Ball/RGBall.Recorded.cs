namespace Rimvale.Match;

// In matches between two sides, every flight is recorded. In a replay, the ball follows the record, and so touches the same things again.
public sealed partial class RGBall
{
    BallRecord? _record;
    BallRecord? _recordedFlight;
    float _flownFor;
    bool _wasToldOf;

    /// <summary>Whether the recorded result has arrived, and the ball is about to end with it.</summary>
    public bool IsEndingAsRecorded => _recordedFlight is not null && isThrown && HasResult && !didSendBallConcludeMessage;

    void BeginRecord()
    {
        if (_recordedFlight is not null || gameManager.matchLog is not { } log || !gameManager.gameStartParameters.isRegularGame) return;
        log.ballPaths.ShelveBall(enemyBall, ballId, _record = new());
        Note();
    }

    /// <summary>
    /// Records the state of a thrown ball, or sets it from the recording in a replay. Called after each physics step, until the ball has
    /// faded out.
    /// </summary>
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

    /// <summary>
    /// Ends a replayed ball as it was recorded, one frame after its result has arrived. In between, a card can still take the ball away.
    /// </summary>
    void FollowRecord()
    {
        if (!_wasToldOf)
        {
            _wasToldOf = HasResult;
            return;
        }
        ResolvePhysically(_networkResult!.didScore);
        Report(_networkResult.didScore);
        // Usually a ball flies on after its result, and can still cost points. But if its flight time has already run out, remove it now.
        if (_destroyTimer is null) RemoveFromScene(isAnimated: true);
    }
}
