namespace Rimvale.Match;

/// <summary>The display of the points that a card has collected. When the card ends, they fly to the score.</summary>
sealed class CardScoreCounter : Component
{
    const float Unit = DesignSheet.UnitsPerPoint;

    static readonly TextStyle Points = TextStyles.Heading with { Size = 46, Fill = Palette.Gold };
    static readonly TextStyle Factor = TextStyles.Heading with { Size = 38 };

    Label _label = null!;
    Label _factorLabel = null!;
    RunningNumber _points = null!;
    int _factor = 1;

    public required Card Card { get; init; }

    /// <summary>Shows the card's current points and their factor.</summary>
    public void Show()
    {
        var (points, factor) = (Card.cardScore * Card.gameManager.rules.displayScoreMultiplier, Card.cardScoreMultiplier);
        if (points != _points.Value) _points.Set(points);
        if (factor == _factor) return;
        _factor = factor;
        ShowFactor();
    }

    /// <summary>Makes the points fly to a score.</summary>
    /// <param name="hud">The new parent of the points, because the card is removed.</param>
    /// <param name="to">The position of the score.</param>
    /// <param name="arrived">Called when the points have arrived.</param>
    public void End(SceneObject hud, Vector2 to, Action arrived)
    {
        Object.SetParent(hud);
        Object.Depth = -2;
        var flight = Object.Sequence();
        if (Card.cardScoreMultiplier > 1)
        {
            var all = Card.GetResolvedCardScore() * Card.gameManager.rules.displayScoreMultiplier;
            flight.Add(_factorLabel.Object.TweenScale(0, FromMatchSeconds(0.3f)).Ease(Easing.InBack))
                .Call(() => _points.Set(all))
                .Pause(FromMatchSeconds(0.25f));
        }
        flight.Add(Object.TweenWorldPosition(to, FromMatchSeconds(0.55f)).Ease(Easing.InBack))
            .With(Object.TweenScale(0.5f, FromMatchSeconds(0.55f)).Ease(Easing.InQuad))
            .Then(() =>
            {
                arrived();
                Object.Destroy();
            });
    }

    protected override void OnCreated()
    {
        Object.Depth = -0.4f;
        _label = Object.Add("Points").Add(new Label { Style = Points });
        _label.Object.Position = new Vector2(0, 8) * Unit;
        _points = new(_label);
        _points.Set(0, atOnce: true);
        _factorLabel = Object.Add("Factor").Add(new Label { Style = Factor });
        _factorLabel.Object.Position = new Vector2(-12, -38) * Unit;
        ShowFactor();
        Object.Scale = Vector2.Zero;
        Object.TweenScale(1, FromMatchSeconds(0.3f)).Ease(Easing.OutBack);
    }

    void ShowFactor()
    {
        _factorLabel.SetText(_factor <= 1 ? $"" : $"×{_factor}");
        _factorLabel.Object.PunchScale(new(0.4f), FromMatchSeconds(0.25f), swings: 1);
    }
}
