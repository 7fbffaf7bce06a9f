using System.Text.Json;
using static Rimvale.Match.MultiPlayerMessageType;

namespace Rimvale.Game;

/// <summary>
/// The parser for messages from the other player's game. It validates them, because that game may have been tampered with.
/// </summary>
static class PeerMessages
{
    /// <summary>The maximum x and y of a valid position, in world units.</summary>
    const float Farthest = 60;
    /// <summary>The maximum speed of a ball, in world units per second.</summary>
    const float Fastest = 200;
    /// <summary>The maximum spin of a ball, in degrees per second.</summary>
    const float FastestSpin = 20_000;

    const int MaxPoints = 10_000;
    const long MaxTrophies = 1_000_000;
    const int LongestId = 36;
    const int MaxEntries = 64;

    /// <summary>
    /// Parses a message, or returns null if that fails. Its number must be counted even if the message isn't
    /// <see cref="IsSound(MultiPlayerMessage)">sound</see>, or all later ones would seem to follow a gap.
    /// </summary>
    public static MultiPlayerMessage? Read(string text, RGBall.BallPath? path)
    {
        try
        {
            var message = MultiPlayerMessage.ToMessage(text);
            message.ballPath = path;
            return message;
        }
        catch (Exception error) when (error is JsonException or InvalidOperationException or FormatException)
        {
            Log.Warning($"A message from the opponent's game can't be read: {error.Message}");
        }
        return null;
    }

    /// <summary>Whether a game that wasn't tampered with could have sent this message.</summary>
    public static bool IsSound(MultiPlayerMessage it) => AreFinite(it.ts, it.pT) && it.cTRN >= 0 && IsList(it.cData ?? []) && it.mT switch
    {
        ThrowBall => it.gBID > 0 && IsPlace(it.bP) && IsSpeed(it.bV, it.bAV),
        BallAppeared => it.gBID > 0 && it.a is >= 1 and <= 3 && IsPlace(it.bP),
        InAirBallPush => it.gBID > 0 && IsPlace(it.bP) && IsSpeed(it.bV, it.bAV) && IsSpeed(it.iABPI, 0),
        BallResolved or IntermediaryBallScoreEvent =>
            it.bR is { } result && IsSound(result) && it.ballPath?.snapShots.Count is null or <= MaxEntries,
        CardPlayed =>
            IsId(it.uCID) && (it.ccd is not { } context || (IsPlace(context.pos) && IsList(context.attackCounteredCardData ?? []))),
        CardDrawn => IsId(it.cCID) && it.sI is >= 0 and < RimvaleGameConstants.visibleCardSlotsPerSide,
        CardResolved => it.cR is { } results && ArePoints(results.deltaLocalScore, results.deltaEnemyScore),
        ReadyToBeginTieRound => it.tRNTB >= 0,
        // The game reports the opponent's account id to the server, so it must be valid.
        UserName => IsId(it.uID) && it.uT <= MaxTrophies,
        CardSelected or Ready or GameOver or TimeTick or RematchAsk or RematchAnswerYes or RematchAnswerNo
        or ThrowingEnded or TugOfWarLost => true,
        _ => false,
    };

    static bool IsSound(BallThrowResult result) =>
        ArePoints(result.deltaLocalScore, result.deltaEnemyScore, result.pointDrain, result.pointSubtract, result.firstScoreAnimScore,
            result.finalScoreAnimScore)
        && result.pointArea is >= 0 and <= 3
        && IsList(result.scoreAnimSteps) && IsList(result.localTargetCards) && IsList(result.enemyTargetCards)
        && IsList(result.localPlayerDisposableCardsEvaluated) && IsList(result.enemyPlayerDisposableCardsEvaluated);

    static bool IsList<T>(List<T>? list) => list is { Count: <= MaxEntries } && !list.Exists(static it => it is null);

    static bool IsId(string? id) => id is { Length: > 0 and <= LongestId };

    static bool IsPlace(Vector2 place) => AreFinite(place.X, place.Y) && MathF.Abs(place.X) <= Farthest && MathF.Abs(place.Y) <= Farthest;

    static bool IsSpeed(Vector2 speed, float spin) =>
        AreFinite(speed.X, speed.Y, spin) && speed.Length() <= Fastest && MathF.Abs(spin) <= FastestSpin;

    static bool ArePoints(params ReadOnlySpan<int> points)
    {
        foreach (var it in points)
            if (it is < -MaxPoints or > MaxPoints)
                return false;
        return true;
    }

    static bool AreFinite(params ReadOnlySpan<float> numbers)
    {
        foreach (var number in numbers)
            if (!float.IsFinite(number))
                return false;
        return true;
    }
}
