namespace Rimvale.Game;

public sealed partial class RGBall
{
    /// <summary>The last stretch of a ball's flight.</summary>
    public sealed class BallPath;
}
