using Rimvale.Rules;

namespace Rimvale.Testing;

/// <summary>A search for throws that score from a given spot. It tries out throws of all kinds that a finger could make.</summary>
public static class ThrowSearch
{
    /// <summary>How often all throws are tried. Several times, because a moving obstacle isn't always in the way.</summary>
    const int Volleys = 8;

    /// <summary>The time between two volleys, in seconds.</summary>
    const float Pause = 0.7f;

    /// <summary>How high above the hoop the throws rise before they fall, in world units. Each height is tried.</summary>
    static readonly float[] Falls = [0.35f, 0.6f, 0.9f, 1.2f, 1.6f, 2, 2.5f, 3, 3.5f, 4, 4.5f, 5, 5.5f, 6, 7, 8];

    /// <summary>Starts a match on a court of the game. It lasts longer than any test needs.</summary>
    /// <param name="court">The court.</param>
    /// <param name="seed">The seed of all random numbers.</param>
    /// <param name="hasBalls">Whether balls appear by themselves.</param>
    public static SimulatedMatch Begin(CourtModel court, int seed = 1, bool hasBalls = false)
    {
        var match = new SimulatedMatch(seed, duration: 100_000, connect: (_, parameters) =>
        {
            parameters.SetCourtSettings(CourtSettings.CreateDefaultSettings((Court)court.courtType, court,
                ShippedCards.Configuration.RGMasterValues));
            return new Adapter(parameters);
        });
        match.Driver.ballHelper.overrideBallCycleFromOutside = !hasBalls;
        match.Begin();
        return match;
    }

    /// <summary>Returns a random spot where the next ball of a side could appear.</summary>
    public static Vector2 DrawSpot(this SimulatedMatch match, MatchSide side)
    {
        match.Driver.ballHelper.RescheduleBall(side, mustChangeSpot: true);
        var spot = side.Balls.Scheduled!.areaPos;
        side.Balls.Stop();
        return spot;
    }

    public static bool CanScoreFrom(this SimulatedMatch match, Vector2 spot, MatchSide side)
    {
        var hits = 0;
        using var listening = match.Driver.gameEventManager.OnBallResolved.Add((ball, result) =>
        {
            if (ball.Side == side && result is { didScore: true, intermediaryResult: false }) hits++;
        });
        var hasDetour = side.State.effects.Exists(static effect => effect.NeedsDetour);
        for (var volley = 0; volley < Volleys && hits == 0; volley++)
        {
            foreach (var velocity in FindThrows(match, spot, side))
            {
                match.State.ballState = BallState.Ready;
                var ball = match.Driver.ballHelper.ActualAddBall(1, side, spot);
                if (MustBounce(side)) ball.SwitchToBounceFromFloorMode(true);
                match.Driver.ballHelper.ThrowBall(ball, velocity);
                // A card requires that balls hit a crate first. After a hit, the crate lets the next balls pass for a moment, so wait until
                // it is solid again.
                if (hasDetour) match.RunFor(0.35f);
                if (hits > 0) break;
            }
            match.RunFor(Pause);
        }
        if (hits == 0) match.RunFor(2);
        foreach (var ball in side.Court.balls.ToArray()) ball.RemoveFromScene(isAnimated: false);
        return hits > 0;
    }

    static IEnumerable<Vector2> FindThrows(SimulatedMatch match, Vector2 spot, MatchSide side)
    {
        var (gravity, wind, advice) = (RimvaleGameConstants.gravity, 0f, new ShotAdvice());
        foreach (var effect in side.State.effects)
        {
            gravity += effect.ExtraGravity * RimvaleGameConstants.gravity;
            wind += side.Direction * effect.Wind;
            effect.Advise(ref advice);
        }
        foreach (var target in (Vector2[])[advice.Via ?? side.Hoop.GetHoopMiddlePosition(), side.Hoop.GetMirroredHoopPosition()])
            foreach (var fall in Falls)
                foreach (var aside in (float[])[-0.25f, 0, 0.25f])
                {
                    if (MustBounce(side))
                    {
                        yield return GameManager.CalculateBounceVelocity(fall, spot, target + new Vector2(aside, 0), gravity, wind);
                        continue;
                    }
                    var way = target + new Vector2(aside, 0) - spot;
                    var rise = MathF.Max(way.Y, 0) + fall;
                    var up = MathF.Sqrt(2 * gravity * rise);
                    var time = up / gravity + MathF.Sqrt(2 * (rise - way.Y) / gravity);
                    var velocity = new Vector2(way.X / time - wind / 2 * time, up);
                    if (velocity.Length() <= match.Driver.aimConfig.maxVelocityLimit) yield return velocity;
                }
    }

    static bool MustBounce(MatchSide side) => side.State.effects.Exists(static effect => effect.FloorThrow(1) is not null);

    /// <summary>
    /// An adapter with the court's own spots for balls. The match isn't a tug of war, because a large lead would end it.
    /// </summary>
    sealed class Adapter : DummyMetaGameAdapter
    {
        public Adapter(GameStartParameters parameters) : base(parameters) => parameters.forceUseScoreBoard = true;

        public override RGMasterValues GetMasterValues() => ShippedCards.Configuration.RGMasterValues;

        public override SpawnBoxesModel? GetSpawnBoxesModel(string? spawnWeightsId) =>
            ShippedCards.Configuration.GetSpawnBoxesModelWithId(spawnWeightsId ?? "");
    }
}
