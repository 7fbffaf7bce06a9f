using System.Buffers;
using System.Globalization;

namespace Rimvale.Rules;

/// <summary>What players may call themselves.</summary>
public static class PlayerName
{
    public const int MostLetters = 16;

    static readonly SearchValues<char> Letters = SearchValues.Create(
        [.. Enumerable.Range(' ', '~' - ' ' + 1).Select(static letter => (char)letter),
            .. "¡£§©«®µ»¿ÀÁÃÄÇÈÉÊÌÍÓÔÕÖÙÚÜßàáâãäåçèéêìíñóôõöùúüĞğİıœŞşƒ˙€∂∆∑∫"]);

    /// <summary>Whether a letter may stand in a name.</summary>
    public static bool Takes(char letter) => Letters.Contains(letter);

    /// <summary>Whether a name has too many letters. What looks like one letter is one, as in the field that it is typed into.</summary>
    public static bool IsTooLong(string name) => new StringInfo(name).LengthInTextElements > MostLetters;

    /// <summary>Whether a player can be called so.</summary>
    public static bool IsValid(string name) => !string.IsNullOrWhiteSpace(name) && !IsTooLong(name) && name.All(Takes);

    /// <summary>What of a text may stand in a name.</summary>
    public static string Filter(string text) => string.Concat(text.Where(Takes).Take(MostLetters));
}
