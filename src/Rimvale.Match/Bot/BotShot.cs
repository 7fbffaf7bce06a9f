namespace Rimvale.Match;

/// <summary>
/// The way of one throw of the bot: onto its hoop, straight or off the board, or believably beside it. The bot's hoop stands on the
/// right.
/// </summary>
/// <param name="random">The dice.</param>
/// <param name="post">Its hoop.</param>
/// <param name="effects">What cards do to its side.</param>
public readonly ref struct BotShot(Random random, BasketPost post, List<CardFx> effects)
{
    const float BankShotChance = 0.35f;
    const float DeepMissChance = 0.3f;
    const float FarFromHoop = 5;

    /// <summary>The velocity that takes a ball there, past what the player's cards have put in its way.</summary>
    public Vector2 Aim(Vector2 ball, ShotGuidance guidance)
    {
        var (gravity, wind, advice) = (RimvaleGameConstants.gravity, 0f, new ShotAdvice());
        foreach (var effect in effects)
        {
            // It only guesses how heavy the ball is.
            if (effect.ExtraGravity is not 0 and var weight) gravity += weight * RimvaleGameConstants.gravity * (0.95f + 0.07f * Chance());
            wind -= effect.Wind;
            effect.Advise(ref advice);
        }
        if (effects.Exists(static effect => effect.FloorThrow(1) is not null))
        {
            // Whoever shall miss throws too hard.
            var strength = guidance.shouldMakeShot ? 1 : 1.15f + 0.1f * Chance();
            var hoop = advice.MustBankShot ? post.GetMirroredHoopPosition() : post.GetHoopMiddlePosition();
            return strength * GameManager.CalculateBounceVelocity(1 + Chance() + advice.ExtraHeight, ball, hoop, gravity, wind);
        }

        var (straight, bank) = (guidance.mustStraightShot, guidance.mustBankShot);
        var extraHeight = 0f;
        var target = post.GetHoopMiddlePosition();
        if (guidance.shouldMakeShot)
        {
            // What hangs there leaves no room for more.
            if (advice is { ExtraHeight: > 0, IsLow: false }) extraHeight = advice.ExtraHeight + Chance();
            if (advice.MustBankShot) (straight, bank) = (false, true);
            if (advice.Via is { } via) (straight, target) = (true, via);
        }
        bank = !straight && (bank || Chance() < BankShotChance);

        var arc = guidance.shouldMakeShot
            ? Hit(ref target, bank)
            : Miss(ref target, ball, bank, isDeep: !straight && Chance() < DeepMissChance);
        // Flat, but still from above.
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

    /// <summary>Chooses the point to aim at, and how far above the higher end the ball shall rise.</summary>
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
            // Too long, over the hoop and the board.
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

    /// <summary>From -1 to 1.</summary>
    float Swing() => 2 * random.NextSingle() - 1;
}
