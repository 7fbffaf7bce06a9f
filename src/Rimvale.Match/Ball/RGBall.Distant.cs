namespace Rimvale.Match;

// A ball that copies an original in another game or in a recording. Unless its whole path was recorded, the copy flies by itself, and is
// corrected by the states that are received from the original. Only the thrower's game decides how many points the ball scores. If the two
// flights end differently, the copy then shows the original's ending.
public sealed partial class RGBall
{
    /// <summary>
    /// A received state of the original is used if its time differs from the copy's by less than this, in match seconds. In long frames,
    /// older states are used, too.
    /// </summary>
    const float StateTolerance = 0.01f;

    /// <summary>
    /// How far the copy may be behind the original when the original's result arrives, in match seconds. If the copy is further behind, its
    /// own flight is cut short.
    /// </summary>
    const float LongestLag = 0.5f;

    RGNetworkedBall? _realBall;
    BallPath? _realPath;
    BallPath _playBackPath = null!;
    BallThrowResult? _networkResult;
    float _playBackPhase;
    float _playBackStart;
    Vector2 _playBackGap;
    float _followedAt;
    bool _isPlayingBack;

    /// <summary>For a copy of a ball from another game or a recording: whether the original's result has arrived.</summary>
    public bool HasResult => _networkResult is not null;

    public BallThrowResult? GetAlreadyComputedResultIfExists() => _networkResult;

    /// <summary>Returns the current position and movement of the ball, to be sent or recorded.</summary>
    public RGNetworkedBall.BallFullSnapShot GetState() =>
        new(Object.WorldPosition, rigidBody.Velocity, rigidBody.Spin, Object.WorldRotation, GetBallTime());

    /// <summary>Receives a state of the original ball.</summary>
    public void Follow(RGNetworkedBall.BallFullSnapShot state) => (_realBall ??= new(GetBallTime)).Receive(state);

    /// <summary>Receives the result of the original ball. Does nothing if this ball isn't a copy, or already has a result.</summary>
    public void BallResultReceived(BallThrowResult result, BallPath? path)
    {
        if (!isNetworkControlled || _networkResult is not null) return;
        _networkResult = result;
        if (_recordedFlight is not null) return;
        _realPath = path;
        if (path is { snapShots: [.., var last] } && last.ts > GetBallTime() + LongestLag && isThrown && !ballPhysicallyResolved)
            ResolvePhysically(didGoIn: false);
        CheckBallPathPlay();
        TakeOverNetworkResult();
    }

    /// <summary>Ends a ball as a miss, because the thrower's game hasn't sent a result in time.</summary>
    public void EndWithoutResult()
    {
        _networkResult ??= new() { ballId = ballId, pointArea = baseScore };
        GiveUp();
    }

    /// <summary>Keeps the copy in step with the original. Called in each frame of the flight.</summary>
    void Repeat()
    {
        if (_recordedFlight is not null) FollowRecord();
        else if (_isPlayingBack) PlayBack();
        else if (_realBall is { receivedSnapShots: { Count: > 0 } states }) TakeState(states);
        _followedAt = GetBallTime();
    }

    void TakeState(List<RGNetworkedBall.BallFullSnapShot> states)
    {
        var now = GetBallTime();
        var newest = states.Count - 1;
        while (newest >= 0 && states[newest].ts - StateTolerance > now) newest--;
        if (newest < 0) return;
        var state = states[newest];
        states.RemoveRange(0, newest + 1);
        var since = now - state.ts;
        // If frames are long, the state's time may be between two of them. So accept any state since the last frame.
        if (since >= MathF.Max(StateTolerance, now - _followedAt) || ballPhysicallyResolved) return;
        var gravity = new Vector2(0, -RimvaleGameConstants.gravity) * rigidBody.GravityShare;
        var place = since <= 0 ? state.pos : RGNetworkedBall.TimeAppliedPosition(state.pos, state.vel, gravity, since, out _);
        // Ignore small differences: correcting them would only make the ball tremble.
        if (Vector2.Distance(place, Object.WorldPosition) < Radius) return;
        CourseCorrection(place, since <= 0 ? state.vel : state.vel + gravity * since, state.angularVel);
        Object.WorldRotation = state.rot + MathF.Max(0, since) * state.angularVel;
    }

    /// <summary>If the copy ended differently from the original, begins to show the original's ending.</summary>
    void CheckBallPathPlay()
    {
        if (_isPlayingBack || !ballPhysicallyResolved || _realPath is not { snapShots.Count: > 0 } path) return;
        _realPath = null;
        if (_networkResult!.didScore == _wasPhysicallySuccessfulShot) return;
        _isPlayingBack = true;
        // Begin at the point of the original's path that is nearest to the copy, so that the ball doesn't seem to be thrown twice.
        var start = path.FindNearest(Object.WorldPosition);
        (_playBackPath, _playBackPhase) = (path, _flownFor - start.ts);
        (_playBackStart, _playBackGap) = (start.ts, Object.WorldPosition - start.pos);
        rigidBody.IsKinematic = true;
    }

    void PlayBack()
    {
        var moments = _playBackPath.snapShots;
        var time = _flownFor - _playBackPhase;
        var next = 0;
        while (next < moments.Count && moments[next].ts < time) next++;
        if (next > 0 && next < moments.Count)
        {
            var (from, to) = (moments[next - 1], moments[next]);
            var part = (time - from.ts) / (to.ts - from.ts);
            var left = (moments[^1].ts - time) / (moments[^1].ts - _playBackStart);
            Object.WorldPosition = Vector2.Lerp(from.pos, to.pos, part) + left * _playBackGap;
            Object.WorldRotation = from.rot + part * MathF.IEEERemainder(to.rot - from.rot, 360);
        }
        if (next < moments.Count) return;
        _isPlayingBack = false;
        Object.WorldPosition = moments[^1].pos;
        rigidBody.IsKinematic = false;
        (rigidBody.Velocity, rigidBody.Spin) = (_playBackPath.finalVelocity, _playBackPath.finalAngularVelocity);
        // From now on the net slows the ball if it scored, as in the thrower's game.
        _wasPhysicallySuccessfulShot = _networkResult!.didScore;
        _timeSincePhysicalResolve = 0;
        TakeOverNetworkResult();
    }
}
