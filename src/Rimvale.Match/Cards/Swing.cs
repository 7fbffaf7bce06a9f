namespace Rimvale.Match;

/// <summary>A value that swings when it is pushed, and comes to rest again, such as the angle of a hat or a handbag.</summary>
/// <param name="stiffness">The higher, the faster the value swings.</param>
/// <param name="damping">The higher, the sooner the value comes to rest.</param>
public sealed class Swing(float stiffness, float damping)
{
    const float LongestStep = 0.01f;

    float _speed;

    public float Value { get; private set; }

    public void Push(float speed) => _speed += speed;

    public float Advance(float seconds)
    {
        for (var left = MathF.Min(seconds, 0.1f); left > 0; left -= LongestStep)
        {
            var step = MathF.Min(left, LongestStep);
            _speed -= (stiffness * Value + damping * _speed) * step;
            Value += _speed * step;
        }
        return Value;
    }
}
