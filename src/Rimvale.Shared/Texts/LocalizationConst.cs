namespace Rimvale.Shared;

/// <summary>The languages in which the game's texts are available.</summary>
public static class LocalizationConst
{
    public const string LOCALIZATION_REFINED_FILES_PATH = "DataFiles/Localization";

    public const string ENGLISH = "en";
    public const string SPANISH = "es";
    public const string PORTUGUESE = "pt-br";
    public const string Spanish_Latin_American = "es-mx";

    public static IReadOnlyList<string> Languages { get; } = [ENGLISH, SPANISH, Spanish_Latin_American, PORTUGUESE];

    /// <summary>Returns the name of a language in that language.</summary>
    public static string GetName(string language) => language switch
    {
        SPANISH or Spanish_Latin_American => "Español",
        PORTUGUESE => "PORTUGUÊS",
        _ => "ENGLISH",
    };

    /// <summary>
    /// Returns the available language that is closest to a machine's locale, such as "pt-br" for "pt-PT". English stands in for unknown
    /// ones.
    /// </summary>
    public static string Choose(string locale)
    {
        locale = locale.Replace('_', '-').ToLowerInvariant();
        if (locale.StartsWith(Spanish_Latin_American, StringComparison.Ordinal)) return Spanish_Latin_American;
        return locale.Split('-')[0] switch
        {
            "es" => SPANISH,
            "pt" => PORTUGUESE,
            _ => ENGLISH,
        };
    }
}
