/*
 * Changes the speed of the side's card timers by a factor from Begin until End, and sets a mouse
 * on the ring of each active card. UpdateWithDelta looks for rings without a mouse each time, so
 * cards played later get one too. _mice remembers which card has had its mouse.
 */
namespace Rimvale.Match;

/// <summary>The card that makes the timers of the opponent's cards run faster. Mice run on their rings.</summary>
[CardKind(CARD_TYPE.CARD_SPEED_UP)]
public sealed class CardSpeedUpFx : CardFx
{
    /// <summary>
    /// Entries stay after their mouse is destroyed, so a card gets only one mouse, and loops must
    /// check that it still exists.
    /// </summary>
    readonly List<(Card Card, SceneObject Mouse)> _mice = [];
    float _time;
    float _untilSqueak;

    protected override void Begin(CardContextData? context)
    {
        Side.State.AddCardTimerMult(Value);
        Play(EffectSounds.Whirr);
    }

    protected override float End()
    {
        // Has to take out the same factor that Begin put in, or the timers would keep a changed
        // speed.
        Side.State.RemoveCardTimerMult(Value);
        Play(EffectSounds.Squeak);
        foreach (var (_, mouse) in _mice)
            mouse.IfAlive()?.TweenPosition(mouse.Position + new Vector2(2, -1), FromMatchSeconds(0.4f))
                .Ease(Easing.InQuad).Then(mouse.Destroy);
        return 0.5f;
    }

    public override void UpdateWithDelta(float gameSeconds)
    {
        _time += gameSeconds;
        foreach (var card in Side.State.activeCards)
            if (card.Object.Get<CardLook>().Ring is { } ring && !HasMouse(card))
                LeapOn(card, ring);
        for (var i = 0; i < _mice.Count; i++)
        {
            if (_mice[i].Mouse.IsDestroyed) continue;
            // The index shifts the phase, so the mice don't rock in step.
            _mice[i].Mouse.Rotation = 7 * MathF.Sin(_time * 30 + i);
        }
        _untilSqueak -= gameSeconds;
        if (_untilSqueak > 0 || _mice.Count == 0) return;
        // Set, not added to: without mice the countdown runs far below 0, and adding would cause a
        // burst of squeaks.
        _untilSqueak = 2.2f;
        Play(EffectSounds.Squeak);
    }

    bool HasMouse(Card card)
    {
        foreach (var (other, _) in _mice)
            if (other == card)
                return true;
        return false;
    }

    void LeapOn(Card card, SceneObject ring)
    {
        var mouse = ring.Add("Mouse");
        mouse.Depth = -0.1f;
        // The ring and its card are scaled, so compensate for that.
        mouse.Scale = new(0.95f / (1.54f * 0.8f));
        mouse.Add(new Sprite { Picture = Host.Art["effects/mouse"] });
        // Starts up and to the left of the ring, then leaps to 26 points above its middle.
        mouse.Position = new(-1.5f, 1.5f);
        mouse.TweenPosition(new Vector2(0, 26) * DesignSheet.UnitsPerPoint, FromMatchSeconds(0.3f)).Ease(Easing.OutBack);
        _mice.Add((card, mouse));
        Play(EffectSounds.Squeak);
    }
}
