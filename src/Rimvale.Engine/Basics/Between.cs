namespace Rimvale.Engine;

/// <summary>A number that is drawn anew each time: <c>Speed = (2, 5)</c>. A plain number always comes out as itself.</summary>
public readonly record struct Between(float Least, float Most)
{
    public static implicit operator Between(float number) => new(number, number);

    public static implicit operator Between((float Least, float Most) numbers) => new(numbers.Least, numbers.Most);

    public float Draw(Random dice) => Least + (Most - Least) * dice.NextSingle();
}
