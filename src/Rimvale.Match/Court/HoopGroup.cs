namespace Rimvale.Match;

/// <summary>The rim and the net of a hoop. The object's origin is at the backboard, so that a hoop grows away from the board.</summary>
public sealed class HoopGroup : Component
{
    /// <summary>The X of the rim's middle, relative to this object.</summary>
    public const float RimMiddle = 0.7595f;

    // How the rim trembles after a hit, in degrees and game seconds.
    const float DegreesPerSpeed = 26;
    const float FastestHit = 9;
    const float Stiffness = 2600;
    const float Damping = 11;
    const float Calm = 0.01f;

    readonly List<SceneObject> _rimEffects = [];
    readonly List<(object By, Picture Back, Picture Front)> _looks = [];
    ArtLoad? _nextLook;
    float _bend;
    float _bendSpeed;

    /// <summary>The parent of the visible rim and net. It trembles, but the rim's colliders don't.</summary>
    public required SceneObject hoopsVisual { get; init; }

    public required HoopNet netCloth { get; init; }

    // The back and the front half of the rim.
    public required Sprite backSpriteRenderer { get; init; }
    public required Sprite foreSpriteRenderer { get; init; }

    /// <summary>Makes the rim tremble after a hit at this speed, from above or from below.</summary>
    public void Shake(float speed, bool isFromAbove) =>
        _bendSpeed += (isFromAbove ? -1 : 1) * DegreesPerSpeed * MathF.Min(speed, FastestHit);

    /// <summary>Gives the rim another look until <see cref="TakeOff"/>. If there are several looks, the newest one is shown.</summary>
    /// <param name="by">The owner of the look, which must also be passed to TakeOff.</param>
    /// <param name="back">The half of the rim behind a ball that drops through.</param>
    /// <param name="front">The half in front of that ball.</param>
    public void PutOn(object by, Picture back, Picture front)
    {
        if (_looks.Count == 0) _looks.Add((this, backSpriteRenderer.Picture!, foreSpriteRenderer.Picture!));
        _looks.Add((by, back, front));
        _nextLook = null;
        ShowLook();
    }

    public void TakeOff(object by)
    {
        if (_looks.RemoveAll(look => look.By == by) == 0) return;
        _nextLook = null;
        ShowLook();
    }

    /// <summary>Shows an effect at the rim, and hides the previous ones until it is removed.</summary>
    public void AddRimEffect(SceneObject effect)
    {
        foreach (var other in _rimEffects) other.IsOn = false;
        _rimEffects.Add(effect);
        if (foreSpriteRenderer.SortingLayer == RimvaleGameConstants.tutorialSortingLayer)
            GamePlayUtils.SetSortingLayer(effect, isTutorial: true);
    }

    public void RemoveRimEffect(SceneObject effect)
    {
        if (_rimEffects.Remove(effect) && _rimEffects.Count > 0) _rimEffects[^1].IsOn = true;
    }

    /// <summary>Moves the front of the rim in front of a tutorial's dark layer, so that a ball there still drops behind the rim.</summary>
    public void SwitchFrontRimToTutorialLayer()
    {
        GamePlayUtils.SetSortingLayer(foreSpriteRenderer.Object, isTutorial: true);
        foreach (var effect in _rimEffects) GamePlayUtils.SetSortingLayer(effect, isTutorial: true);
    }

    public static HoopGroup Build(SceneObject post, MatchSide side)
    {
        var it = post.Add("HoopGroup");
        // Balls are nearer to the camera than the post. The following parts are placed behind the balls or in front of them.
        var visual = it.Add("HoopsVisual");
        var stringsBehind = visual.Add("Net");
        stringsBehind.Position = new(RimMiddle, 0);
        var back = visual.Add("Back");
        back.Position = new(RimMiddle, 0);
        var front = visual.Add("Front");
        front.Position = back.Position;
        front.Depth = BasketPost.FrontDepth;

        var net = back.Add<HoopNet>();
        stringsBehind.Add(new HoopNet.Strings { Net = net, IsFront = false, Side = side });
        // Draw these strings behind the front of the rim, which hides their upper ends.
        var strings = front.Add("Net");
        strings.Depth = 0.01f;
        strings.Add(new HoopNet.Strings { Net = net, IsFront = true, Side = side });
        return it.Add(new HoopGroup
        {
            hoopsVisual = visual,
            netCloth = net,
            backSpriteRenderer = BasketPost.AddPicture(back, "rim-back", side),
            foreSpriteRenderer = BasketPost.AddPicture(front, "rim-front", side),
        });
    }

    /// <summary>
    /// Shows the newest look. The previous one stays until the new pictures are loaded, or there would be no rim for a moment.
    /// </summary>
    void ShowLook()
    {
        var (_, back, front) = _looks[^1];
        _nextLook ??= Host.Art.Load([back, front]);
        if (!_nextLook.IsDone) return;
        (backSpriteRenderer.Picture, foreSpriteRenderer.Picture) = (back, front);
        _nextLook = null;
    }

    protected override void OnFrame()
    {
        if (_nextLook is not null) ShowLook();
        if (_bend == 0 && _bendSpeed == 0) return;
        var steps = (int)MathF.Ceiling(Clock.Delta / 0.005f);
        for (var step = 0; step < steps; step++)
        {
            var seconds = Clock.Delta / steps;
            _bendSpeed += (-Stiffness * _bend - Damping * _bendSpeed) * seconds;
            _bend += _bendSpeed * seconds;
        }
        if (MathF.Abs(_bend) < Calm && MathF.Abs(_bendSpeed) < Calm * 50) _bend = _bendSpeed = 0;
        hoopsVisual.Rotation = _bend;
    }
}
