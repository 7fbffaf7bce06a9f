using System.Globalization;

namespace Rimvale.Shared;

/// <summary>The game's texts in the player's language, which is the machine's.</summary>
public sealed class LocalizationManager : Component
{
    readonly HashSet<string> _missing = [];
    Dictionary<string, string> _shipped = [];
    Dictionary<string, string> _texts = [];

    public string GetCurrentLanguage { get; private set; } = "None";

    public string GetCurrentLanguageName => LocalizationConst.GetName(GetCurrentLanguage);

    /// <summary>Tells that texts have changed which are on the screen.</summary>
    public Signal<Action> Changed { get; } = new();

    /// <summary>The one of this game.</summary>
    public static LocalizationManager Of(Host host) => host.GetOrAddSingleton<LocalizationManager>();

    /// <summary>The text of a key. Where there is none, the key itself is shown, and the log tells.</summary>
    public string GetText(string key)
    {
        if (_texts.TryGetValue(key, out var text)) return text;
        if (_missing.Add(key)) Host.Complain($"There is no text \"{key}\" in \"{GetCurrentLanguage}\".");
        return key;
    }

    /// <summary>The text of a key that there needn't be.</summary>
    public string? Find(string key) => _texts.GetValueOrDefault(key);

    /// <summary>
    /// The text of a key with something in the place of its "{0}", or with an array in those of "{0}", "{1}" and so on. Numbers are written as amounts.
    /// Of one thing there may be a text of its own, under the key with "_one".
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

    /// <summary>All ways to say the same: the texts of the key with "_1", "_2" and so on.</summary>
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
        // Amounts are written as the texts around them are, whatever the machine does.
        CultureInfo.CurrentCulture = CultureInfo.GetCultureInfo(language);
        _shipped = data.ToTexts();
        Install(null);
    }

    /// <summary>
    /// Takes newer texts in place of those that ship with the game, or gives these back. What a newer file doesn't say is said as before: it may
    /// be older than some of the game.
    /// </summary>
    public void Install(LanguageData? newer)
    {
        _texts = new(_shipped);
        foreach (var (key, text) in newer?.ToTexts() ?? []) _texts[key] = text;
        _missing.Clear();
        Changed.Tell?.Invoke();
    }

    protected override void OnCreated() => LoadLanguage(LocalizationConst.Choose(Host.Options.Language.Name));
}
