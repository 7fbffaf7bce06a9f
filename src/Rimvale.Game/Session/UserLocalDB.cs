using System.Text.Json;
using System.Text.Json.Serialization;

namespace Rimvale.Game;

/// <summary>
/// Who the player is on this machine: above all, by which ids the servers know them, and what the stored configuration was made for. It is
/// saved whole after changes and when the game ends. What features note, they keep in <see cref="LocalNotes{T}"/>.
/// </summary>
public sealed record UserLocalDB
{
    public const string FileName = "LocalDB/UserInfo.json";

    /// <summary>The id that the servers gave the player. A file without it is none of ours.</summary>
    [JsonRequired]
    public string vdID { get; set; } = "";

    /// <summary>The same for a player without a social account.</summary>
    public string guestID { get; set; } = "";

    /// <summary>The id that the player goes by: the social account's, or else the servers'.</summary>
    public string userID { get; set; } = "";

    // What the stored configuration was made for.
    public string gameVersion { get; set; } = "";
    public string gameInfoVersion { get; set; } = "";

    public string deviceName { get; set; } = "";

    /// <summary>The address for push messages that the server knows.</summary>
    public string deviceToken { get; set; } = "";
    public string bucketName { get; set; } = "";
    public string bucketCode { get; set; } = "";

    /// <summary>The player chose the name, so no social account may change it.</summary>
    public bool isProfileNameModified { get; set; }

    public bool isCleanShotTutorialShown { get; set; }
    public GameLocalData gameLocalData { get; set; } = new();
}

public sealed record GameLocalData
{
    /// <summary>The match whose result has not reached the server.</summary>
    public string gameMatchId { get; set; } = "";

    /// <summary>The language that the stored configuration was made for.</summary>
    public string currentLanguage { get; set; } = "en";

    /// <summary>What older games noted here for their features, which begin their own notes with it.</summary>
    [JsonExtensionData]
    public Dictionary<string, JsonElement>? movedOut { get; set; }
}

[JsonSourceGenerationOptions(RespectNullableAnnotations = true)]
[JsonSerializable(typeof(UserLocalDB))]
sealed partial class UserLocalFormat : JsonSerializerContext;
