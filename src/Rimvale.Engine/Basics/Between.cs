namespace Rimvale.Engine;

/// <summary>A number that is drawn anew each time: <c>Speed = (2, 5)</c>. A plain number always comes out as itself.</summary>
public readonly record struct RandomRange(float Least, float Most)
{
    public static implicit operator RandomRange(float number) => new(number, number);

    public static implicit operator RandomRange((float Least, float Most) numbers) => new(numbers.Least, numbers.Most);

    public float Sample(Random random) => Least + (Most - Least) * random.NextSingle();
}
