using System.Globalization;

namespace Rimvale.Shared;

/// <summary>The game's texts, in the language of the player's machine, or in English if the game doesn't have that language.</summary>
public sealed class LocalizationManager : Component
{
    readonly HashSet<string> _missing = [];
    Dictionary<string, string> _shipped = [];
    Dictionary<string, string> _texts = [];

    public string GetCurrentLanguage { get; private set; } = "None";

    public string GetCurrentLanguageName => LocalizationConst.GetName(GetCurrentLanguage);

    /// <summary>Raised when the texts have changed, so that those on the screen can be updated.</summary>
    public Signal<Action> Changed { get; } = new();

    /// <summary>Returns the game's only instance. The first call creates it.</summary>
    public static LocalizationManager Of(Host host) => host.GetOrAddSingleton<LocalizationManager>();

    /// <summary>Returns the text of a key. If there is none, reports that as an error and returns the key.</summary>
    public string GetText(string key)
    {
        if (_texts.TryGetValue(key, out var text)) return text;
        if (_missing.Add(key)) Host.Complain($"There is no text \"{key}\" in \"{GetCurrentLanguage}\".");
        return key;
    }

    /// <summary>Returns the text of a key, or null if there is none.</summary>
    public string? Find(string key) => _texts.GetValueOrDefault(key);

    /// <summary>
    /// Returns the text of a key, with the parameter in place of "{0}". If the parameter is an array, its elements replace "{0}", "{1}" and
    /// so on. Whole numbers get separators, such as "3,000". For a parameter of 1, the text of the key with "_one" at the end is used if it
    /// exists.
    /// </summary>
    public string GetTextWithOneParameter(string key, object parameter)
    {
        if (parameter is 1 or 1L or "1" && _texts.ContainsKey($"{key}_one")) key += "_one";
        var text = GetText(key);
        try
        {
            return string.Format(CultureInfo.CurrentCulture, text, [.. (parameter as object[] ?? [parameter]).Select(Write)]);
        }
        catch (FormatException)
        {
            Host.Complain($"Localization - Could not plug parameter for key: {key}");
            return text;
        }

        static object Write(object it) => it is int or long ? string.Create(CultureInfo.CurrentCulture, $"{it:N0}") : it;
    }

    /// <summary>Returns all variations of a text: those of the key with "_1", "_2" and so on at its end.</summary>
    public string[] GetAll(string key)
    {
        List<string> texts = [];
        while (_texts.TryGetValue($"{key}_{texts.Count + 1}", out var text)) texts.Add(text);
        return texts is [] ? [GetText($"{key}_1")] : [.. texts];
    }

    public void LoadLanguage(string language)
    {
        if (language == GetCurrentLanguage) return;
        var file = $"{LocalizationConst.LOCALIZATION_REFINED_FILES_PATH}/{language}.json";
        var data = Host.Files.Content.Read(file, static json => LanguageData.Read(json))
            ?? throw new FileNotFoundException($"The game has no \"{file}\".");
        GetCurrentLanguage = language;
        // Format numbers in the language of the texts around them, whatever the machine's locale is.
        CultureInfo.CurrentCulture = CultureInfo.GetCultureInfo(language);
        _shipped = data.ToTexts();
        Install(null);
    }

    /// <summary>
    /// Replaces the shipped texts with downloaded ones; null restores them. Keys that the download lacks keep their shipped text, because
    /// the game may be newer than the download.
    /// </summary>
    public void Install(LanguageData? newer)
    {
        _texts = new(_shipped);
        foreach (var (key, text) in newer?.ToTexts() ?? []) _texts[key] = text;
        _missing.Clear();
        Changed.Listeners?.Invoke();
    }

    protected override void OnCreated() => LoadLanguage(LocalizationConst.Choose(Host.Options.Language.Name));
}
