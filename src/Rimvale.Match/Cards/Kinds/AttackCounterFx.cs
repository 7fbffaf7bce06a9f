namespace Rimvale.Match;

/// <summary>
/// The card whose dog chases the opponent's attacks away: those that are already active, and then the next ones before they take effect.
/// </summary>
[CardKind(CARD_TYPE.ATTACK_COUNTER)]
public sealed class AttackCounterFx : CardFx
{
    // In match seconds.
    const float BetweenChases = 0.7f;
    const float ChaseTime = 1.6f;
    const float BeforeChase = 0.35f;
    const float HeadStart = 0.2f;

    /// <summary>The Y of the floor on which the dog and the attack cards run, on the design sheet.</summary>
    const float Floor = 914;

    /// <summary>How far the dog and the attack cards run beyond the window's edge, in world units.</summary>
    const float Beyond = 2.1f;

    const float DogScale = 1.1f;

    /// <summary>Where the dog waits for attacks.</summary>
    static readonly Vector2 Guard = DesignSheet.At(1290, Floor + 4);

    int _left;
    SceneObject _dog = null!;

    /// <summary>The attack card that the dog is chasing, or has chased last.</summary>
    SceneObject? _chased;

    /// <summary>The earliest game time at which the next chase can begin.</summary>
    double _nextChase;

    /// <summary>The game time at which the last chase ends.</summary>
    double _chaseEnd;

    /// <summary>A point beside the window, from which the dog comes and to which it returns.</summary>
    Vector2 Outside => Guard with { X = DistanceToEdge + Beyond };

    protected override void Build()
    {
        _left = (int)Value;
        _dog = Draw("effects/guard-dog", 0, 0).Object;
        (_dog.Position, _dog.Scale, _dog.Depth) = (Outside, new(DogScale), -1.7f);
    }

    /// <summary>Returns the opponent's active attacks, the newest first.</summary>
    public override CardContextData CreateContextData()
    {
        var context = CardContextData.NewCardContextData();
        context.attackCounteredCardData = [];
        var attacks = Card.Side.Other.State.activeCards;
        for (var i = attacks.Count - 1; i >= 0; i--)
            if (attacks[i].activated && attacks[i].IsAttackCard())
                context.attackCounteredCardData.Add(attacks[i].GetMultiplayerCardData());
        return context;
    }

    protected override void Begin(CardContextData? context)
    {
        Play(EffectSounds.Bark);
        Come();
        var attacks = Card.Side.Other.State;
        foreach (var record in context?.attackCounteredCardData ?? [])
            if (attacks.GetActiveCardWithId(record.uCID!) is { } attack)
                Counter(attack);
        // A remote player's card arrives late. Also counter the attacks that have begun here in the meantime, because the other game has
        // repelled them.
        foreach (var attack in attacks.activeCards)
            if (attack.IsAttackCard() && attack.WorksSince > Card.WorksSince)
                Counter(attack);

        void Counter(Card attack)
        {
            if (_left == 0 || !attack.activated) return;
            Chase(attack);
            attack.AttackCountered();
        }
    }

    public override bool Repels(Card attack)
    {
        if (_left == 0) return false;
        Chase(attack);
        return true;
    }

    protected override float End()
    {
        // The dog follows the last attack out. If it isn't chasing one, it turns round and trots off.
        var chaseLeft = (float)(_chaseEnd - Clock.Now) / RimvaleConstants.timeScaleCorrection;
        if (chaseLeft > 0) return chaseLeft;
        _dog.StopTweens();
        _dog.Scale = new(-DogScale, DogScale);
        _dog.TweenPosition(Outside, FromMatchSeconds(1)).Ease(Easing.InQuad);
        return 1;
    }

    /// <summary>Lets the dog run in and wait for attacks.</summary>
    void Come()
    {
        (_dog.Position, _dog.Rotation) = (Outside, 0);
        _dog.TweenPosition(Guard, FromMatchSeconds(0.6f)).Ease(Easing.OutQuad);
    }

    void Chase(Card attack)
    {
        _left--;
        var delay = MathF.Max(0, (float)(_nextChase - Clock.Now));
        _nextChase = Clock.Now + delay + FromMatchSeconds(BetweenChases);
        var thief = Object.Add("Chased");
        thief.Depth = -1.6f;
        thief.Position = DesignSheet.At(1010, Floor);
        thief.IsOn = false;
        _chaseEnd = Clock.Now + delay + FromMatchSeconds(BeforeChase + HeadStart + ChaseTime);
        After(delay + FromMatchSeconds(BeforeChase), () => RunOff(thief, attack));
        if (_left == 0) After(delay + FromMatchSeconds(0.9f), Card.ForceDispose);
    }

    /// <summary>Shows how the attack card grows legs and runs away, with the dog behind it.</summary>
    void RunOff(SceneObject thief, Card attack)
    {
        thief.IsOn = true;
        AddPart(thief, "effects/card-legs", 0, -46);
        var body = thief.Add("Body");
        body.Position = new Vector2(0, 98) * DesignSheet.UnitsPerPoint;
        body.Scale = new(0.8f);
        body.Rotation = 10;
        var face = body.Add(new CardFace { Card = attack });
        face.Rise(1, atOnce: true);
        AddPart(thief, "effects/card-eyes", 0, -126, depth: -0.2f);
        thief.Scale = new(0.3f);
        thief.TweenScale(1, FromMatchSeconds(0.25f)).Ease(Easing.OutBack);
        Play(EffectSounds.Patter);
        Play(EffectSounds.Bark, 0.8f);
        var from = thief.Position;
        var way = from.X + DistanceToEdge + 2 * Beyond;
        _chased = thief;
        _dog.StopTweens();
        _dog.TweenPosition(from + new Vector2(3.3f, 0), FromMatchSeconds(HeadStart));
        thief.TweenNumber(0, 1, FromMatchSeconds(ChaseTime), part =>
        {
            thief.Position = from + new Vector2(-way * part * part, 0.16f * MathF.Abs(MathF.Sin(part * 34)));
            thief.Rotation = 4 * MathF.Sin(part * 34);
            // The dog may already be after the next attack.
            if (_chased != thief) return;
            _dog.Position = from + new Vector2(3.3f - 1.2f * part - way * part * part, 0.2f * MathF.Abs(MathF.Sin(part * 20)));
            _dog.Rotation = 4 * MathF.Sin(part * 20);
        }).Delay(FromMatchSeconds(HeadStart)).Then(() =>
        {
            thief.Destroy();
            if (_chased == thief && IsFxActive) Come();
        });
    }
}
