namespace Rimvale.Game;

/// <summary>The paper with details about the picture above it, such as a court. The paper slides out from behind the picture.</summary>
sealed class Paper : Component, IUIParent
{
    const float OutSeconds = 0.2f;
    const float InSeconds = 0.1f;

    Tween? _motion;
    float _y;

    /// <summary>How far the paper slides up to hide, in points.</summary>
    public required float Way { get; init; }

    public static Paper Build(IUIParent on, float width, float way)
    {
        var area = on.Part("Paper", width, 324).At(0, -182);
        area.TakesTouches = true;
        area.Picture("kit/panel-shadow").Filling(0, 16, 0, -16);
        area.Picture("kit/panel").Filling();
        return area.Object.Add(new Paper { Way = way });
    }

    /// <summary>Lets the paper slide out.</summary>
    public void Show(float delay = 0)
    {
        Object.Position = new(0, _y + Way);
        Move(Object.TweenPosition(new(0, _y), OutSeconds).Ease(Easing.OutBack).Delay(delay));
    }

    /// <summary>Hides the paper behind the picture, and then lets it slide out again with other texts.</summary>
    /// <param name="write">Changes the texts while the paper is hidden.</param>
    public void Turn(Action write) => Move(Object.TweenPosition(new(0, _y + Way), InSeconds).Ease(Easing.InQuad).Then(() =>
    {
        write();
        Show();
    }));

    protected override void OnCreated() => _y = Object.Position.Y;

    void Move(Tween motion)
    {
        _motion?.Stop();
        _motion = motion.InRealTime();
    }
}
