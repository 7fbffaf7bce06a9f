namespace Rimvale.Shared;

/// <summary>
/// The text of a control. A string is converted to the key of a text in the player's language. Texts without a key, such as prices and
/// names, are shown as they are: <c>panel.ConfirmButton(Wording.Plain("250"), Buy)</c>.
/// </summary>
/// <param name="Text">The key, or the text itself.</param>
/// <param name="IsKey">Whether Text is a key.</param>
/// <param name="Parameter">
/// Replaces "{0}" in the text. The elements of an array replace "{0}", "{1}" and so on. For 1, the text of the key with "_one" at the end
/// is used if it exists.
/// </param>
public readonly record struct Wording(string Text, bool IsKey = true, object? Parameter = null)
{
    public static implicit operator Wording(string key) => new(key);

    public static Wording Plain(string words) => new(words, IsKey: false);

    public string In(LocalizationManager texts) =>
        !IsKey || Text is "" ? Text : Parameter is null ? texts.GetText(Text) : texts.GetTextWithOneParameter(Text, Parameter);
}
