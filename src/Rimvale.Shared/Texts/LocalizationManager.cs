namespace Rimvale.Shared;

/// <summary>The game's texts in the player's language. Until a language is opened, every text is its key.</summary>
public sealed class LocalizationManager : Component
{
    /// <summary>The texts of the language by their keys.</summary>
    public IReadOnlyDictionary<string, string> Texts { get; set; } = new Dictionary<string, string>();

    /// <summary>The one of this game.</summary>
    public static LocalizationManager Of(Host host) => host.Only<LocalizationManager>();

    /// <summary>The text of a key, or the key itself when it has none.</summary>
    public string GetText(string key) => Texts.GetValueOrDefault(key, key);
}
