namespace Rimvale.Match;

/// <summary>The guide that shows new players a path into the hoop, and how far their aim follows it.</summary>
public sealed class AimGuide : Component
{
    const float Gravity = RimvaleGameConstants.gravity;
    const int Points = 50;
    const float Width = 0.5f;

    /// <summary>
    /// The aim is compared with the guide's path at points that are this far apart, as a fraction of the distance to the hoop.
    /// </summary>
    const float Step = 0.05f;

    AimGuideConfig _aimGuideConfig = null!;
    RGGameEventManager _gameEventManager = null!;
    Vector2 _velocity;
    bool _isInGreenZone;
    bool _isShowing;

    public required Line aimGuideRenderer { get; init; }
    public required SceneObject crossObject { get; init; }
    public required SceneObject checkObject { get; init; }

    public static AimGuide Build(SceneObject scene)
    {
        var it = scene.Add("AimGuide");
        it.Depth = -1.2f;
        var path = it.Add("Path");
        // Draw the path behind the ball, and behind the front of the rim.
        path.Depth = 0.3f;
        var guide = it.Add(new AimGuide
        {
            aimGuideRenderer = path.Add(new Line { Color = Color.FromHex("#3DCB6C66") }),
            crossObject = AddMark("cross"),
            checkObject = AddMark("check"),
        });
        it.IsOn = false;
        return guide;

        SceneObject AddMark(string icon)
        {
            var mark = it.Add(icon);
            mark.Scale = new(0.5f);
            mark.Add(new Sprite { Picture = it.Host.Art[$"icons/{icon}"] });
            return mark;
        }
    }

    public void Init(AimGuideConfig aimGuideConfig, RGGameEventManager gameEventManager)
    {
        (_aimGuideConfig, _gameEventManager) = (aimGuideConfig, gameEventManager);
        Listen(_gameEventManager.OnBallChangeToTutorialLayer, SwitchLayer);
    }

    /// <summary>Shows the path of a throw, for the player to follow.</summary>
    public void ShowAimGuide(Vector2 start, Vector2 velocity)
    {
        if (!_aimGuideConfig.showAimGuide) return;
        Object.IsOn = _isShowing = true;
        ForgetAim();
        _velocity = velocity;

        // The path ends where it comes down to the rim.
        var up = velocity.Y / Gravity;
        var end = up + MathF.Sqrt(MathF.Max(0, up * up + 2 / Gravity * (start.Y - RimvaleGameConstants.baseBasketCircleHeight)));
        // Limit the width. A wider line would overlap itself at its sharpest bend, which is visible because the line is translucent.
        aimGuideRenderer.Width = MathF.Min(Width, 1.8f * velocity.X * velocity.X / Gravity);
        aimGuideRenderer.Points.Clear();
        for (var i = 0; i < Points; i++)
            aimGuideRenderer.Points.Add(start + TrajectoryHelper.PlaceAfter(end * i / (Points - 1), velocity));
    }

    public void EndAimGuide() => Object.IsOn = _isShowing = false;

    /// <summary>Hides the check mark and the cross until an aim is checked again.</summary>
    public void ForgetAim() => _isInGreenZone = crossObject.IsOn = checkObject.IsOn = false;

    public bool IsShowing() => _isShowing;

    public bool IsInGreenZone() => _isShowing && _isInGreenZone;

    /// <summary>
    /// Shows the player with a check mark or a cross how the current aim would end. An aim that follows the guide's path counts as a
    /// hit, because the ball is then thrown exactly along this path. Any other aim gets a mark only if its result is certain.
    /// </summary>
    /// <param name="ball">Where the ball is.</param>
    /// <param name="aim">The velocity with which the ball would be thrown now.</param>
    /// <param name="post">The post of the player's hoop.</param>
    /// <param name="endX">The horizontal distance that the shown path of the aim covers. The sign doesn't matter.</param>
    /// <returns>The game seconds of flight after which the aim leaves the guide's path, or -1 if the ball will go in.</returns>
    public float UpdateForCurrentUserAim(Vector2 ball, Vector2 aim, BasketPost post, float endX)
    {
        var shown = MathF.Abs(endX);
        var distance = MathF.Abs(post.GetHoopMiddlePosition().X - ball.X);
        var cross = PlaceAt(shown);
        var failTime = -1f;
        for (var way = Step * distance; way > 0 && way < distance; way += Step * distance)
        {
            if (_aimGuideConfig.movingFailedCross && way <= shown) cross = PlaceAt(way);
            if (MathF.Abs(HeightAt(aim, way) - HeightAt(_velocity, way)) <= _aimGuideConfig.checkMarkSensitivity) continue;
            failTime = MathF.Abs(way / aim.X);
            break;
        }
        _isInGreenZone = failTime < 0;
        var willGoIn = _isInGreenZone ? true : post.WillGoIn(ball, aim);
        checkObject.Position = PlaceAt(shown);
        crossObject.Position = cross;
        checkObject.IsOn = willGoIn == true && _aimGuideConfig.showFailCross;
        crossObject.IsOn = willGoIn == false && _aimGuideConfig.showFailCross;
        return willGoIn == true ? -1 : failTime;

        Vector2 PlaceAt(float way) => ball + new Vector2(-way, HeightAt(aim, way));
    }

    /// <summary>Returns the height of a ball above its start, at a horizontal distance from it.</summary>
    static float HeightAt(Vector2 velocity, float way)
    {
        var time = way / MathF.Abs(velocity.X);
        return velocity.Y * time - Gravity / 2 * time * time;
    }

    void SwitchLayer(bool isOn) => GamePlayUtils.SetSortingLayer(Object, isOn);
}
