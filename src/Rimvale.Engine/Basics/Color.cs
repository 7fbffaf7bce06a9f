/*
 * Keeps a colour as four bytes and derives new values from it by parsing, blending or multiplying.
 * Products treat 255 as 1 and round down, so multiplying by white changes nothing.
 */
using System.Globalization;

namespace Rimvale.Engine;

/// <summary>A colour with straight alpha.</summary>
public readonly record struct Color(byte R, byte G, byte B, byte A = 255)
{
    public static Color White => new(255, 255, 255);

    public static Color Black => new(0, 0, 0);

    /// <summary>
    /// The colour channels are those of white, so a Mix from white to this changes only alpha.
    /// </summary>
    public static Color Transparent => new(255, 255, 255, 0);

    /// <summary>Reads "#RRGGBB" and "#RRGGBBAA".</summary>
    public static Color FromHex(ReadOnlySpan<char> hex)
    {
        var digits = hex.TrimStart('#');
        if (digits.Length is not (6 or 8) || !uint.TryParse(digits, NumberStyles.HexNumber, CultureInfo.InvariantCulture, out var value))
            throw new FormatException($"\"{hex}\" isn't a colour.");
        // Six digits carry no alpha, so they move up one byte and 255 fills the lowest: FF8000
        // becomes FF8000FF.
        if (digits.Length == 6) value = value << 8 | 255;
        return new((byte)(value >> 24), (byte)(value >> 16), (byte)(value >> 8), (byte)value);
    }

    public static Color Mix(Color from, Color to, float part)
    {
        // Outside 0 to 1, a blended channel could leave the range of a byte.
        part = Math.Clamp(part, 0, 1);
        return new(Blend(from.R, to.R), Blend(from.G, to.G), Blend(from.B, to.B), Blend(from.A, to.A));

        byte Blend(byte a, byte b) => (byte)MathF.Round(a + (b - a) * part);
    }

    public Color WithAlpha(float alpha) => this with { A = (byte)MathF.Round(Math.Clamp(alpha, 0, 1) * 255) };

    /// <summary>Multiplies two colours channel by channel, as when a tint is applied to a tint.</summary>
    public static Color operator *(Color a, Color b) =>
        new((byte)(a.R * b.R / 255), (byte)(a.G * b.G / 255), (byte)(a.B * b.B / 255), (byte)(a.A * b.A / 255));

    public override string ToString() => $"#{R:X2}{G:X2}{B:X2}{A:X2}";
}
