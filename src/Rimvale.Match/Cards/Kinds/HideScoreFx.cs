namespace Rimvale.Match;

/// <summary>The card that hides both scores from the opponent, behind poker faces.</summary>
[CardKind(CARD_TYPE.HIDE_SCORE)]
public sealed class HideScoreFx : CardFx
{
    SceneObject _hud = null!;

    protected override bool targetSideIsOpponent => true;

    protected override void Build()
    {
        // The scores are part of the display and not of the court, so cover them there.
        _hud = Game.hudManager.Object.Add("PokerFace");
        _hud.Depth = -2;
        if (!Side.IsOwn) BuildTheirBoard();
        else if (Game.rules.useTugOfWar) DesignSheet.Add(_hud, "effects/curtain", 960, 197);
        _hud.IsOn = false;
        // Add the anchor last, when everything is in its place on the design sheet.
        _hud.Add(new EdgeAnchor { Edge = 1 });
    }

    protected override void Begin(CardContextData? context)
    {
        _hud.IsOn = true;
        _hud.Scale = new(1, 0);
        _hud.TweenScale(1, FromMatchSeconds(0.3f)).Ease(Easing.OutBack);
        Play(EffectSounds.Shuffle);
        if (!Side.IsOwn) return;
        Game.Own.Plate.IncrementWildImageMode();
        Game.Opponent.Plate.IncrementWildImageMode();
    }

    protected override float End()
    {
        _hud.TweenScale(new Vector2(1, 0), FromMatchSeconds(0.2f)).Ease(Easing.InBack).Then(_hud.Destroy);
        Play(EffectSounds.Ahem);
        if (!Side.IsOwn) return 0.3f;
        Game.Own.Plate.DecrementWildImageMode();
        Game.Opponent.Plate.DecrementWildImageMode();
        return 0.3f;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        _hud.IfAlive()?.Destroy();
    }

    /// <summary>Shows the player what the opponent sees: a small board without scores.</summary>
    void BuildTheirBoard()
    {
        const float Scale = 0.6f;
        var board = _hud.Add("Board");
        foreach (var (picture, x, y, face) in new[] { ("match/score-plate-opponent", 834, 81, 802),
            ("match/score-plate-own", 1086, 81, 1118) })
        {
            DesignSheet.Add(board, picture, x, y);
            DesignSheet.Add(board, "effects/poker-face", face, 78);
        }
        DesignSheet.Add(board, "match/clock-plate", 960, 92);
        board.Scale = new(Scale);
        // Beside the opponent's name, because cards are shown below it.
        board.Position = DesignSheet.At(440, 74) - DesignSheet.At(960, 81) * Scale;
    }
}
