using System.Globalization;

namespace Rimvale.Game;

/// <summary>The ball beside an open box. It shows how many rewards are left, and hops with each of them.</summary>
public sealed class CountingBall : Component, IUIParent
{
    const float Size = 200;
    const float Gravity = 3400;
    const float Hop = 900;

    Area _ball = null!;
    SceneObject _body = null!;
    SceneObject _shadow = null!;
    Label _number = null!;
    float _height;
    float _speed;
    float _spin;

    public static CountingBall Build(IUIParent on) => on.Part("Ball").Object.Add(new CountingBall());

    public void ShowCount(int left)
    {
        _speed = Hop;
        _spin = -260;
        _number.SetText($"{left.ToString(CultureInfo.CurrentCulture)}");
        _number.Object.IsOn = left > 0;
    }

    /// <summary>Hops away to the right.</summary>
    public void Leave()
    {
        _speed = Hop;
        _spin = -700;
        Object.TweenPosition(Object.Position + new Vector2(620, 0), 0.5f).Ease(Easing.InQuad).InRealTime().Then(Object.Destroy);
    }

    protected override void OnCreated()
    {
        _shadow = this.Picture("match/ball-shadow").Object;
        (_shadow.Position, _shadow.Scale) = (new(0, -20), new(1.4f));
        _ball = this.Part("Body", Size, Size);
        _body = BallPicture.Build(_ball, BallItem.Classic, Size).Object;
        _body.Rotation = -12;
        _number = _ball.Text("", TextStyles.Score with { OutlineWidth = 6 }).Sized(150, 120).At(-2, 0);
    }

    protected override void OnFrame()
    {
        var seconds = Math.Min(Clock.RealDelta, 1 / 30f);
        _speed -= Gravity * seconds;
        _height += _speed * seconds;
        if (_height <= 0) (_height, _speed) = (0, _speed < -260 ? -0.5f * _speed : 0);
        if (_height == 0 && _speed == 0) _spin = 0;
        _body.Rotation += _spin * seconds;
        _ball.Object.Position = new(0, 100 + _height);
        // Flatten the ball for a moment when it bounces off the floor.
        var flat = _height < 16 ? Math.Clamp(_speed / 6000, 0, 0.12f) : 0;
        _ball.Object.Scale = new(1 + flat, 1 - flat);
        _shadow.Scale = new(1.4f * (1 - Math.Min(0.5f, _height / 500)));
    }
}
