namespace Rimvale.Shared;

static class RandomExtensions
{
    /// <summary>Returns a random number that differs from a value by at most the given fraction of it.</summary>
    public static float Near(this Random random, float value, float spread = 0.05f) => value * (1 + (random.NextSingle() * 2 - 1) * spread);

    public static float Between(this Random random, float from, float to) => from + (to - from) * random.NextSingle();
}
