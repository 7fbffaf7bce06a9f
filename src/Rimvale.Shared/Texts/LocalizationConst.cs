namespace Rimvale.Shared;

/// <summary>The languages that the game has its texts in.</summary>
public static class LocalizationConst
{
    public const string LOCALIZATION_REFINED_FILES_PATH = "DataFiles/Localization";

    public const string ENGLISH = "en";
    public const string SPANISH = "es";
    public const string PORTUGUESE = "pt-br";
    public const string Spanish_Latin_American = "es-mx";

    public static IReadOnlyList<string> Languages { get; } = [ENGLISH, SPANISH, Spanish_Latin_American, PORTUGUESE];

    /// <summary>The name by which a language's speakers know it.</summary>
    public static string GetName(string language) => language switch
    {
        SPANISH or Spanish_Latin_American => "Español",
        PORTUGUESE => "PORTUGUÊS",
        _ => "ENGLISH",
    };

    /// <summary>The language for a machine's locale, such as "pt-PT": the nearest one there is.</summary>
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
