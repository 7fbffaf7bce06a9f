namespace Rimvale.Shared;

/// <summary>
/// What a control says. A string is the key of a text, which is shown in the player's language; what has no key, such as a price or a name,
/// is shown as it stands: <c>panel.ConfirmButton(Wording.Plain("250"), Buy)</c>.
/// </summary>
/// <param name="Text">The key, or the words.</param>
/// <param name="IsKey">Which of them it is.</param>
/// <param name="Parameter">Takes the place of the text's "{0}"; an array fills "{0}", "{1}" and so on. For 1 there may be another text, under the key with "_one".</param>
public readonly record struct Wording(string Text, bool IsKey = true, object? Parameter = null)
{
    public static implicit operator Wording(string key) => new(key);

    public static Wording Plain(string words) => new(words, IsKey: false);

    public string In(LocalizationManager texts) =>
        !IsKey || Text is "" ? Text : Parameter is null ? texts.GetText(Text) : texts.GetTextWithOneParameter(Text, Parameter);
}
