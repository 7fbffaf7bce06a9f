namespace Rimvale.Match;

/// <summary>
/// The front of a card in a match. Its picture is dark until the card is ready. Meanwhile the bright part rises from below like water.
/// </summary>
sealed class CardFace : Component
{
    public const float Width = 100;
    public const float Height = 140;

    const float Unit = DesignSheet.UnitsPerPoint;

    /// <summary>How far the frame extends beyond the picture, in points.</summary>
    const float FrameEdge = 16;

    /// <summary>How fast the bright part rises, in card heights per match second.</summary>
    const float RiseSpeed = 1.2f;

    static readonly Color Shade = Palette.Night.WithAlpha(0.8f);

    Box _shade = null!;
    SceneObject _surface = null!;
    Sprite _frame = null!;
    float _shown;
    float _progress;

    public required Card Card { get; init; }

    /// <summary>Lets the bright part of the picture rise to a fraction of the card's height.</summary>
    public void Rise(float to, bool atOnce = false)
    {
        _progress = to;
        if (atOnce) Show(to);
    }

    protected override void OnCreated()
    {
        var window = Object.Add("Window");
        window.Add(new Box { Size = new Vector2(Width, Height) * Unit, Color = Palette.Night });
        window.Add(new Mask { ShowsShape = true });
        var picture = window.Add("Picture");
        picture.Scale = new(0.6f);
        picture.Add(new Sprite { Picture = Host.Art[$"cards/{CommonCardResourceManager.NameOf(Card.cardType)}"] });
        _shade = window.Add("Shade").Add(new Box { Color = Shade });
        // A line at the top of the bright part, like the surface of water.
        _surface = window.Add("Surface");
        _surface.Add(new Box { Size = new Vector2(Width, 6) * Unit, Color = Palette.Paper });
        var depth = _surface.Add("Depth");
        depth.Position = new Vector2(0, -10) * Unit;
        depth.Add(new Box { Size = new Vector2(Width, 14) * Unit, Color = Palette.Paper.WithAlpha(0.28f) });

        Object.Add("Locked").Add(new Sprite { Picture = Host.Art["match/card-locked"] });
        var rarity = CommonCardResourceManager.NameOf(Codes.GetCardBallType(Card.cardData.rT));
        _frame = Object.Add("Frame").Add(new Sprite { Picture = Host.Art[$"match/card-{rarity}"], FillDirection = FillDirection.Up });
        Object.Add("Mark").Add(new Sprite { Picture = Host.Art[$"match/mark-{Card.cardBehaviour.ToString().ToLowerInvariant()}"] });
        Show(0);
    }

    protected override void OnFrame()
    {
        if (_shown == _progress) return;
        var step = RiseSpeed * Clock.Delta / RimvaleConstants.timeScaleCorrection;
        Show(_shown + Math.Clamp(_progress - _shown, -step, step));
    }

    void Show(float progress)
    {
        _shown = progress;
        _shade.Size = new Vector2(Width, Height * (1 - progress)) * Unit;
        _shade.Object.Position = new Vector2(0, Height / 2 * progress) * Unit;
        _surface.IsOn = progress is > 0 and < 1;
        _surface.Position = new Vector2(0, Height * (progress - 0.5f)) * Unit;
        _frame.Fill = progress >= 1 ? 1 : progress <= 0 ? 0 : (FrameEdge + Height * progress) / (Height + 2 * FrameEdge);
    }
}
