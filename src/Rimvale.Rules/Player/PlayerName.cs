using System.Buffers;
using System.Globalization;

namespace Rimvale.Rules;

/// <summary>The rules for players' names.</summary>
public static class PlayerName
{
    public const int MaxLetters = 16;

    static readonly SearchValues<char> Letters = SearchValues.Create(
        [.. Enumerable.Range(' ', '~' - ' ' + 1).Select(static letter => (char)letter),
            .. "¡£§©«®µ»¿ÀÁÃÄÇÈÉÊÌÍÓÔÕÖÙÚÜßàáâãäåçèéêìíñóôõöùúüĞğİıœŞşƒ˙€∂∆∑∫"]);

    /// <summary>Whether a character is allowed in a name.</summary>
    public static bool Takes(char letter) => Letters.Contains(letter);

    /// <summary>Whether a name is too long. What looks like one character counts as one, as in the text field where it is typed.</summary>
    public static bool IsTooLong(string name) => new StringInfo(name).LengthInTextElements > MaxLetters;

    public static bool IsValid(string name) => !string.IsNullOrWhiteSpace(name) && !IsTooLong(name) && name.All(Takes);

    /// <summary>Returns the characters of a text that are allowed in a name, up to the maximum length.</summary>
    public static string Filter(string text) => string.Concat(text.Where(Takes).Take(MaxLetters));
}
