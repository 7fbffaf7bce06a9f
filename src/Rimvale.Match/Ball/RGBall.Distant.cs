namespace Rimvale.Match;

// A ball that repeats a throw from elsewhere. It flies by itself and follows what it hears of the real one. Its thrower's side alone says what it
// brings, and where both saw different endings, it shows the thrower's.
public sealed partial class RGBall
{
    /// <summary>A state of the real ball counts for so many match seconds around its moment.</summary>
    const float StateTolerance = 0.01f;

    /// <summary>A copy that is further behind when the real ball is decided isn't waited for, in match seconds.</summary>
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

    /// <summary>Whether its thrower's side has told what it brings.</summary>
    public bool IsToldOf => _networkResult is not null;

    public BallThrowResult? GetAlreadyComputedResultIfExists() => _networkResult;

    /// <summary>How the real ball moves at this moment.</summary>
    public RGNetworkedBall.BallFullSnapShot GetState() =>
        new(Object.WorldPosition, rigidBody.Velocity, rigidBody.Spin, Object.WorldRotation, GetBallTime());

    /// <summary>Hears how the real ball moves.</summary>
    public void Follow(RGNetworkedBall.BallFullSnapShot state) => (_realBall ??= new(GetBallTime)).Receive(state);

    /// <summary>What the thrower's side says of a ball that is only repeated here.</summary>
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

    /// <summary>Ends a ball whose thrower's side has nothing more to say, and said nothing of it.</summary>
    public void EndUntold()
    {
        _networkResult ??= new() { ballId = ballId, pointArea = baseScore };
        GiveUp();
    }

    /// <summary>Follows the real ball. Called in each frame of the flight.</summary>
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
        // On a slow machine the state's moment may lie between two frames.
        if (since >= MathF.Max(StateTolerance, now - _followedAt) || ballPhysicallyResolved) return;
        var gravity = new Vector2(0, -RimvaleGameConstants.gravity) * rigidBody.GravityShare;
        var place = since <= 0 ? state.pos : RGNetworkedBall.TimeAppliedPosition(state.pos, state.vel, gravity, since, out _);
        // Most copies fly like their ball. Correcting them would only make them tremble.
        if (Vector2.Distance(place, Object.WorldPosition) < Radius) return;
        CourseCorrection(place, since <= 0 ? state.vel : state.vel + gravity * since, state.angularVel);
        Object.WorldRotation = state.rot + MathF.Max(0, since) * state.angularVel;
    }

    /// <summary>Shows how the real ball ended, if the copy ended differently.</summary>
    void CheckBallPathPlay()
    {
        if (_isPlayingBack || !ballPhysicallyResolved || _realPath is not { snapShots.Count: > 0 } path) return;
        _realPath = null;
        if (_networkResult!.didScore == _wasPhysicallySuccessfulShot) return;
        _isPlayingBack = true;
        // From where the copy is: nobody throws a ball twice.
        var start = path.FindNearest(Object.WorldPosition);
        (_playBackPath, _playBackPhase) = (path, GetBallTime() - start.ts);
        (_playBackStart, _playBackGap) = (start.ts, Object.WorldPosition - start.pos);
        rigidBody.IsKinematic = true;
    }

    void PlayBack()
    {
        var moments = _playBackPath.snapShots;
        var time = GetBallTime() - _playBackPhase;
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
        // From here on the net holds it, as it does there.
        _wasPhysicallySuccessfulShot = _networkResult!.didScore;
        _timeSincePhysicalResolve = 0;
        TakeOverNetworkResult();
    }
}
