namespace Rimvale.Match;

/// <summary>A throw of the bot: into its hoop, directly or off the board, or believably past it. The bot's hoop is on the right.</summary>
/// <param name="random">The random number generator.</param>
/// <param name="post">The bot's hoop.</param>
/// <param name="effects">The cards that act on the bot's side.</param>
public readonly ref struct BotShot(Random random, BasketPost post, List<CardFx> effects)
{
    const float BankShotChance = 0.35f;
    const float DeepMissChance = 0.3f;
    const float FarFromHoop = 5;

    /// <summary>Returns the velocity for a throw, so that the ball gets past the obstacles of the player's cards.</summary>
    public Vector2 Aim(Vector2 ball, ShotGuidance guidance)
    {
        var (gravity, wind, advice) = (RimvaleGameConstants.gravity, 0f, new ShotAdvice());
        foreach (var effect in effects)
        {
            // The bot only estimates how heavy the ball is.
            if (effect.ExtraGravity is not 0 and var weight) gravity += weight * RimvaleGameConstants.gravity * (0.95f + 0.07f * Chance());
            wind -= effect.Wind;
            effect.Advise(ref advice);
        }
        if (effects.Exists(static effect => effect.FloorThrow(1) is not null))
        {
            // To miss, the bot throws too hard.
            var strength = guidance.shouldMakeShot ? 1 : 1.15f + 0.1f * Chance();
            var hoop = advice.MustBankShot ? post.GetMirroredHoopPosition() : post.GetHoopMiddlePosition();
            return strength * GameManager.CalculateBounceVelocity(1 + Chance() + advice.ExtraHeight, ball, hoop, gravity, wind);
        }

        var (straight, bank) = (guidance.mustStraightShot, guidance.mustBankShot);
        var extraHeight = 0f;
        var target = post.GetHoopMiddlePosition();
        if (guidance.shouldMakeShot)
        {
            // If the ball must stay low, there is no space for a higher throw.
            if (advice is { ExtraHeight: > 0, IsLow: false }) extraHeight = advice.ExtraHeight + Chance();
            if (advice.MustBankShot) (straight, bank) = (false, true);
            if (advice.Via is { } via) (straight, target) = (true, via);
        }
        bank = !straight && (bank || Chance() < BankShotChance);

        var arc = guidance.shouldMakeShot
            ? Hit(ref target, bank)
            : Miss(ref target, ball, bank, isDeep: !straight && Chance() < DeepMissChance);
        // Throw flat, but let the ball still come down into the hoop.
        if (advice.IsLow && guidance.shouldMakeShot)
        {
            arc = 0.9f + 0.3f * Chance();
            target.Y -= 0.2f;
        }
        var way = target - ball;
        var height = extraHeight + arc + MathF.Max(way.Y, 0);
        var up = MathF.Sqrt(2 * gravity * height);
        var time = up / gravity + MathF.Sqrt(2 * (height - way.Y) / gravity);
        return new((way.X - 0.5f * wind * time * time) / time, up);
    }

    /// <summary>Sets the point to aim at, and returns how far the ball should rise above the higher end of its path.</summary>
    float Hit(ref Vector2 target, bool bank)
    {
        if (bank)
        {
            target = post.GetMirroredHoopPosition();
            return 1.5f + 0.5f * Swing();
        }
        target.Y += 0.3f;
        return 2.5f + 0.75f * Swing();
    }

    float Miss(ref Vector2 target, Vector2 ball, bool bank, bool isDeep)
    {
        var distance = MathF.Abs(target.X - ball.X);
        if (bank && (distance >= 4 || Chance() >= 0.85f))
        {
            // Throw too far, over the hoop and the board.
            target.X += 2;
            if (distance < FarFromHoop)
            {
                target.X += 2;
                return 2 + 0.5f * Swing();
            }
            target += new Vector2(1.5f, 0.25f);
            return 1.5f + 0.5f * Swing();
        }
        if (distance >= FarFromHoop && isDeep)
        {
            target = post.GetHoopGroupPosition() + new Vector2(0.05f, 0);
            return 2.5f + 0.5f * Swing();
        }
        target = post.GetHoopGroupEdgePointPosition();
        return 2 + 0.5f * Swing();
    }

    float Chance() => random.NextSingle();

    /// <summary>Returns a random number from -1 to 1.</summary>
    float Swing() => 2 * random.NextSingle() - 1;
}
