using System.Buffers.Binary;
using System.Text;

namespace Rimvale.Engine;

/// <summary>A sound that can be played.</summary>
public class Clip
{
    readonly short[] _samples;

    /// <param name="samples">The samples, from -1 to 1. With two channels, left and right alternate.</param>
    /// <param name="rate">Samples a second in each channel.</param>
    /// <param name="channels">1 or 2.</param>
    public Clip(ReadOnlySpan<float> samples, int rate, int channels = 1)
    {
        ArgumentOutOfRangeException.ThrowIfZero(samples.Length);
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(rate);
        if (channels is not (1 or 2)) throw new ArgumentOutOfRangeException(nameof(channels));
        _samples = new short[samples.Length];
        Convert(samples, _samples);
        Rate = rate;
        Channels = channels;
    }

    /// <summary>Creates a stereo clip without samples, for a sound that is generated while it plays.</summary>
    private protected Clip(int rate) => (_samples, Rate, Channels) = ([], rate, 2);

    public int Rate { get; }

    public int Channels { get; }

    /// <summary>The samples as the audio device needs them, from -32767 to 32767.</summary>
    public ReadOnlySpan<short> Samples => _samples;

    /// <summary>The length of the sound. It is infinite for a <see cref="GeneratedClip"/>.</summary>
    public float Seconds => _samples.Length == 0 ? float.PositiveInfinity : (float)_samples.Length / Channels / Rate;

    /// <summary>Converts samples from -1 to 1 to the range that the audio device needs.</summary>
    internal static void Convert(ReadOnlySpan<float> from, Span<short> to)
    {
        for (var i = 0; i < from.Length; i++) to[i] = (short)MathF.Round(Math.Clamp(from[i], -1, 1) * short.MaxValue);
    }

    /// <summary>Reads a .wav file: <c>Clip.FromWav(host.Files.Content.ReadBytes("sounds/tap.wav"))</c>.</summary>
    public static Clip FromWav(ReadOnlySpan<byte> file)
    {
        if (file.Length < 12 || !IsNamed(file, "RIFF") || !IsNamed(file[8..], "WAVE")) throw new FormatException("This isn't a .wav file.");
        var format = ReadOnlySpan<byte>.Empty;
        for (var chunk = file[12..]; chunk.Length >= 8;)
        {
            var length = (int)Math.Min(BinaryPrimitives.ReadUInt32LittleEndian(chunk[4..]), (uint)chunk.Length - 8);
            var content = chunk.Slice(8, length);
            if (IsNamed(chunk, "fmt ")) format = content;
            if (IsNamed(chunk, "data") && format.Length >= 16) return FromWav(format, content);
            // Chunks of odd length are followed by a padding byte.
            chunk = chunk[Math.Min(8 + length + length % 2, chunk.Length)..];
        }
        throw new FormatException("This .wav file contains no sound.");

        static bool IsNamed(ReadOnlySpan<byte> chunk, string name) => Encoding.ASCII.GetString(chunk[..4]) == name;
    }

    static Clip FromWav(ReadOnlySpan<byte> format, ReadOnlySpan<byte> content)
    {
        const int Extensible = 0xFFFE;
        var kind = BinaryPrimitives.ReadUInt16LittleEndian(format);
        if (kind == Extensible && format.Length >= 26) kind = BinaryPrimitives.ReadUInt16LittleEndian(format[24..]);
        var bits = BinaryPrimitives.ReadUInt16LittleEndian(format[14..]);

        var samples = new float[content.Length / (bits / 8)];
        for (var i = 0; i < samples.Length; i++)
        {
            var sample = content[(i * bits / 8)..];
            samples[i] = (kind, bits) switch
            {
                (1, 8) => (sample[0] - 128) / 128f,
                (1, 16) => BinaryPrimitives.ReadInt16LittleEndian(sample) / 32768f,
                (1, 24) => (sample[0] << 8 | sample[1] << 16 | sample[2] << 24) / 2147483648f,
                (1, 32) => BinaryPrimitives.ReadInt32LittleEndian(sample) / 2147483648f,
                (3, 32) => BinaryPrimitives.ReadSingleLittleEndian(sample),
                _ => throw new FormatException($".wav files of format {kind} with {bits} bits aren't supported."),
            };
        }
        return new Clip(samples, BinaryPrimitives.ReadInt32LittleEndian(format[4..]), BinaryPrimitives.ReadUInt16LittleEndian(format[2..]));
    }
}
