using System.IO.Compression;
using static Rimvale.Match.RGNetworkedBall;

namespace Rimvale.Match;

/// <summary>The recorded paths of a match's balls, by side and id. As text, they take a few hundred characters per ball.</summary>
public sealed class BallPathLog
{
    // The text stores each number as an integer. Each constant is the value that the integer 1 stands for.
    const float Place = 1 / 500f;
    const float Speed = 1 / 200f;
    const float Spin = 1 / 10f;
    const float Angle = 1 / 90f;
    const float Time = 1 / 1000f;

    readonly Dictionary<int, BallRecord> _own = [];
    readonly Dictionary<int, BallRecord> _opponents = [];

    public bool IsEmpty => _own.Count + _opponents.Count == 0;

    public void ShelveBall(bool isEnemy, int ballId, BallRecord record) => Of(isEnemy)[ballId] = record;

    public BallRecord? GetBallRecord(bool isEnemy, int ballId) => Of(isEnemy).GetValueOrDefault(ballId);

    /// <summary>Returns a copy of the paths so far. The copy stays unchanged while the last balls are still landing.</summary>
    public BallPathLog Copy()
    {
        var copy = new BallPathLog();
        foreach (var (id, record) in _own) copy._own[id] = record.Copy();
        foreach (var (id, record) in _opponents) copy._opponents[id] = record.Copy();
        return copy;
    }

    public string ToText()
    {
        using var bytes = new MemoryStream();
        using (var writer = new BinaryWriter(new DeflateStream(bytes, CompressionLevel.Optimal)))
        {
            Write(writer, _own);
            Write(writer, _opponents);
        }
        return Convert.ToBase64String(bytes.ToArray());
    }

    /// <exception cref="FormatException">The text isn't Base64.</exception>
    /// <exception cref="InvalidDataException">The data is damaged.</exception>
    /// <exception cref="EndOfStreamException">The end of the data is missing.</exception>
    public static BallPathLog FromText(string text)
    {
        var log = new BallPathLog();
        using var reader = new BinaryReader(new DeflateStream(new MemoryStream(Convert.FromBase64String(text)),
            CompressionMode.Decompress));
        Read(reader, log._own);
        Read(reader, log._opponents);
        return log;
    }

    static void Write(BinaryWriter writer, Dictionary<int, BallRecord> balls)
    {
        writer.Write(balls.Count);
        foreach (var (id, record) in balls)
        {
            writer.Write(id);
            writer.Write((ushort)record.snapShots.Count);
            foreach (var it in record.snapShots)
            {
                Put(it.ts, Time);
                Put(it.pos.X, Place);
                Put(it.pos.Y, Place);
                Put(it.vel.X, Speed);
                Put(it.vel.Y, Speed);
                Put(MathF.IEEERemainder(it.rot, 360), Angle);
                Put(it.angularVel, Spin);
            }
        }

        void Put(float value, float unit) => writer.Write((short)Math.Clamp(MathF.Round(value / unit), short.MinValue, short.MaxValue));
    }

    static void Read(BinaryReader reader, Dictionary<int, BallRecord> balls)
    {
        for (var left = reader.ReadInt32(); left > 0; left--)
        {
            var record = balls[reader.ReadInt32()] = new();
            for (var moments = reader.ReadUInt16(); moments > 0; moments--)
            {
                var time = Take(Time);
                var (place, speed) = (new Vector2(Take(Place), Take(Place)), new Vector2(Take(Speed), Take(Speed)));
                var angle = Take(Angle);
                record.snapShots.Add(new BallFullSnapShot(place, speed, Take(Spin), angle, time));
            }
        }

        float Take(float unit) => reader.ReadInt16() * unit;
    }

    Dictionary<int, BallRecord> Of(bool isEnemy) => isEnemy ? _opponents : _own;
}
