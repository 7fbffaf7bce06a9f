namespace Rimvale.Shared;

static class Dice
{
    /// <summary>A number near another one, at most this part of it away.</summary>
    public static float Near(this Random dice, float value, float spread = 0.05f) => value * (1 + (dice.NextSingle() * 2 - 1) * spread);

    public static float Between(this Random dice, float from, float to) => from + (to - from) * dice.NextSingle();
}
