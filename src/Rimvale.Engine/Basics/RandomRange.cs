namespace Rimvale.Engine;

/// <summary>
/// A range from which a new random number is picked each time: <c>Speed = (2, 5)</c>. A single number can be used as a range too.
/// </summary>
public readonly record struct RandomRange(float Min, float Max)
{
    public static implicit operator RandomRange(float number) => new(number, number);

    public static implicit operator RandomRange((float Least, float Most) numbers) => new(numbers.Least, numbers.Most);

    public float Sample(Random random) => Min + (Max - Min) * random.NextSingle();
}
