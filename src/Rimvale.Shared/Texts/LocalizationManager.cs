namespace Rimvale.Shared;

/// <summary>The game's texts in the player's language. There are none yet, and every text is its key.</summary>
public abstract class LocalizationManager
{
    /// <summary>The text of a key, or the key itself when it has none.</summary>
    public abstract string GetText(string key);
}
