namespace Rimvale.Shared;

static class Dice
{
    /// <summary>Returns a random number near a value. It differs from it by at most this fraction of the value.</summary>
    public static float Near(this Random random, float value, float spread = 0.05f) => value * (1 + (random.NextSingle() * 2 - 1) * spread);

    public static float Between(this Random random, float from, float to) => from + (to - from) * random.NextSingle();
}
