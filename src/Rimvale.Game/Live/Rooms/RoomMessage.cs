using System.Runtime.InteropServices;
using System.Text;

namespace Rimvale.Game;

/// <summary>The binary format of a message between two players: its text, and the path of a ball if there is one.</summary>
static class RoomMessage
{
    /// <summary>The number of floats for each moment of a path: its x, y, rotation and time.</summary>
    const int MomentSize = 4;
    /// <summary>The number of floats for the ball's movement at the end of a path: angular velocity, and velocity in x and y.</summary>
    const int EndSize = 3;

    public static byte[] Write(string text, RGBall.BallPath? path)
    {
        var words = Encoding.UTF8.GetBytes(text);
        float[] numbers = path is null
            ? []
            : [.. path.GetXs(), .. path.GetYs(), .. path.GetRots(), .. path.GetTss(), path.finalAngularVelocity,
                path.finalVelocity.X, path.finalVelocity.Y];
        return [.. BitConverter.GetBytes(words.Length), .. words, .. MemoryMarshal.AsBytes(numbers.AsSpan())];
    }

    /// <summary>Reads a message from the other player's game, or returns null if it is malformed.</summary>
    public static (string Text, RGBall.BallPath? Path)? Read(ReadOnlySpan<byte> content)
    {
        if (content.Length < sizeof(int)) return null;
        var length = BitConverter.ToInt32(content);
        content = content[sizeof(int)..];
        if (length <= 0 || length > content.Length || (content.Length - length) % sizeof(float) != 0) return null;
        var text = Encoding.UTF8.GetString(content[..length]);
        float[] numbers = [.. MemoryMarshal.Cast<byte, float>(content[length..])];
        if (numbers.Length == 0) return (text, null);
        var count = (numbers.Length - EndSize) / MomentSize;
        if (numbers.Length < EndSize || numbers.Length != count * MomentSize + EndSize || !Array.TrueForAll(numbers, float.IsFinite))
            return null;
        return (text, RGBall.BallPath.CreateFromRawFloats(
            numbers[..count], numbers[count..(2 * count)], numbers[(2 * count)..(3 * count)], numbers[(3 * count)..(4 * count)],
            numbers[^3], numbers[^2], numbers[^1]));
    }
}
