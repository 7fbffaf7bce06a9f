namespace Rimvale.Match;

/// <summary>The card that takes seconds off the match. A gull bites them out of the clock.</summary>
[CardKind(CARD_TYPE.KILL_THE_CLOCK)]
public sealed class KillTheClockFx : CardFx
{
    const float FlightTime = 1.4f;

    static readonly TextStyle Loss = TextStyles.Heading with { Size = 60, Fill = Palette.Gold, UpperCase = false };

    // The gull's path from the clock. It ends at this height, beyond the window's edge.
    static readonly Vector2[] Way = [DesignSheet.At(1010, 130), DesignSheet.At(1120, 330), DesignSheet.At(1420, 330)];
    static readonly float ExitHeight = DesignSheet.At(0, 60).Y;

    /// <summary>The middle of the clock.</summary>
    static readonly Vector2 Face = DesignSheet.At(960, 92);

    SceneObject _hud = null!;

    public override float Duration => 1.9f;

    public override bool ShowsTimer => false;

    protected override bool IsFar => false;

    protected override void Begin(CardContextData? context)
    {
        // Both players lose this time, so both see it, in front of the scores.
        _hud = Game.hudManager.Object.Add("TimeThief");
        _hud.Depth = -4;
        _hud.Add(new EdgeAnchor { Edge = 1 });
        Game.gsm.Shorten(Value);
        // If this ends the round, the player must see why before the result is announced.
        Game.gsm.MustWaitAnimationForGameEndPlayWillBeginWithDuration(FlightTime);
        Game.hudManager.ShowClockBitten();
        Play(EffectSounds.Crunch);
        Play(EffectSounds.Screech, 0.8f);

        var gap = Add("effects/clock-gap", Face);
        var left = Game.gsm.gs.gameDuration > 0 ? Math.Clamp(Game.gsm.GetTimeLeft() / Game.gsm.gs.gameDuration, 0, 1) : 0;
        gap.Rotation = -360 * left;
        gap.TweenScale(new Vector2(0, 1), FromMatchSeconds(0.3f)).Ease(Easing.InQuad).Delay(FromMatchSeconds(0.7f));

        var gull = Add("effects/thief", Way[0]);
        var slice = gull.Add("Slice");
        slice.Position = new Vector2(0, -14) * DesignSheet.UnitsPerPoint;
        slice.Rotation = -12;
        slice.Scale = new(1.25f);
        slice.Add(new Sprite { Picture = Host.Art["effects/clock-slice"], Pivot = new(0.5f, 0.5f) });
        gull.Scale = new(0.4f);
        gull.TweenScale(1.08f, FromMatchSeconds(0.25f)).Ease(Easing.OutBack);
        var exit = new Vector2(DistanceToEdge + 2.3f, ExitHeight);
        gull.TweenNumber(0, 1, FromMatchSeconds(FlightTime), part =>
        {
            gull.Position = Bow(part, exit);
            gull.Rotation = 7 * MathF.Sin(part * 26);
        }).Ease(Easing.InQuad);

        var text = _hud.Add("Seconds");
        text.Position = DesignSheet.At(1056, 300);
        text.Add(new Label { Text = $"−{Value:0} s", Style = Loss });
        text.Scale = Vector2.Zero;
        text.Sequence()
            .Add(text.TweenScale(1, FromMatchSeconds(0.25f)).Ease(Easing.OutBack))
            .Pause(FromMatchSeconds(0.8f))
            .Add(text.TweenScale(0, FromMatchSeconds(0.2f)).Ease(Easing.InBack));
    }

    /// <summary>Lets the gull finish its flight: the card ends at once if it has taken the rest of the round.</summary>
    protected override float End() => Duration;

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        _hud.IfAlive()?.Destroy();
    }

    static Vector2 Bow(float part, Vector2 exit)
    {
        var (a, b, c) = (Vector2.Lerp(Way[0], Way[1], part), Vector2.Lerp(Way[1], Way[2], part), Vector2.Lerp(Way[2], exit, part));
        return Vector2.Lerp(Vector2.Lerp(a, b, part), Vector2.Lerp(b, c, part), part);
    }

    SceneObject Add(string picture, Vector2 place)
    {
        var it = _hud.Add(picture);
        it.Position = place;
        it.Add(new Sprite { Picture = Host.Art[picture] });
        return it;
    }
}
