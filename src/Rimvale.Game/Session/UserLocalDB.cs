using System.Text.Json;
using System.Text.Json.Serialization;

namespace Rimvale.Game;

/// <summary>
/// The player's ids and settings on this machine, and the version and language of the saved configuration. It is saved after changes and
/// when the game ends. Features save their own data in <see cref="LocalNotes{T}"/>.
/// </summary>
public sealed record UserLocalDB
{
    public const string FileName = "LocalDB/UserInfo.json";

    /// <summary>The id that the server gave the player. A file without it counts as damaged.</summary>
    [JsonRequired]
    public string vdID { get; set; } = "";

    /// <summary>The same as vdID if the player has no social account. Empty otherwise.</summary>
    public string guestID { get; set; } = "";

    /// <summary>The player's current id: the social account's, or else vdID.</summary>
    public string userID { get; set; } = "";

    // The versions of the game and of the configuration at the last download of the configuration.
    public string gameVersion { get; set; } = "";
    public string gameInfoVersion { get; set; } = "";

    public string deviceName { get; set; } = "";

    /// <summary>The token for push messages that the server has accepted. Empty if there is none.</summary>
    public string deviceToken { get; set; } = "";
    public string bucketName { get; set; } = "";
    public string bucketCode { get; set; } = "";

    /// <summary>Whether the player chose their name. Then no social account may change it.</summary>
    public bool isProfileNameModified { get; set; }

    public bool isCleanShotTutorialShown { get; set; }
    public GameLocalData gameLocalData { get; set; } = new();
}

public sealed record GameLocalData
{
    /// <summary>The id of a match whose result the server hasn't confirmed yet. Empty if there is none.</summary>
    public string gameMatchId { get; set; } = "";

    /// <summary>The language of the saved configuration.</summary>
    public string currentLanguage { get; set; } = "en";

    /// <summary>Data that earlier versions saved here for other features. <see cref="LocalNotes{T}"/> takes them over.</summary>
    [JsonExtensionData]
    public Dictionary<string, JsonElement>? movedOut { get; set; }
}

[JsonSourceGenerationOptions(RespectNullableAnnotations = true)]
[JsonSerializable(typeof(UserLocalDB))]
sealed partial class UserLocalFormat : JsonSerializerContext;
