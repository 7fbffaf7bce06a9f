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

    /// <summary>The Y of the floor on which the dog and the attack cards run, on the design sheet.</summary>
    const float Floor = 914;

    int _left;
    int _chases;
    SceneObject _dog = null!;

    protected override void Build()
    {
        _left = (int)Value;
        _dog = Draw("effects/guard-dog", 2100, Floor + 4).Object;
        _dog.Scale = new(1.1f);
        _dog.Depth = -1.7f;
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
        _dog.TweenPosition(DesignSheet.At(1290, Floor + 4), FromMatchSeconds(0.6f)).Ease(Easing.OutQuad);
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
        // The dog follows the last attack out, or trots off at once if it chased none.
        _dog.TweenPosition(_dog.Position + new Vector2(14, 0), FromMatchSeconds(1)).Ease(Easing.InQuad)
            .Delay(FromMatchSeconds(_chases > 0 ? 0.8f : 0));
        return 1.8f;
    }

    void Chase(Card attack)
    {
        _left--;
        var delay = FromMatchSeconds(BetweenChases * _chases++);
        var thief = Object.Add("Chased");
        thief.Depth = -1.6f;
        thief.Position = DesignSheet.At(1010, Floor);
        thief.IsOn = false;
        After(delay + FromMatchSeconds(0.35f), () => RunOff(thief, attack));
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
        _dog.StopTweens();
        _dog.Position = thief.Position + new Vector2(3.3f, -0.05f);
        var from = thief.Position;
        thief.TweenNumber(0, 1, FromMatchSeconds(ChaseTime), part =>
        {
            var step = MathF.Abs(MathF.Sin(part * 34));
            thief.Position = from + new Vector2(-16 * part * part, 0.16f * step);
            thief.Rotation = 4 * MathF.Sin(part * 34);
            _dog.Position = from + new Vector2(3.3f - 1.2f * part - 15 * part * part, 0.2f * MathF.Abs(MathF.Sin(part * 20)));
            _dog.Rotation = 4 * MathF.Sin(part * 20);
        }).Delay(FromMatchSeconds(0.2f)).Then(thief.Destroy);
    }
}
