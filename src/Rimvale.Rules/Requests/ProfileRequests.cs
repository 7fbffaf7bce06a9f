namespace Rimvale.Rules;

/// <summary>A request to change the player's profile. Null values change nothing.</summary>
/// <param name="facebook_id">The id of the social account that the game is already linked to, or a space. This request can't link another
/// one.</param>
/// <param name="social_name">The name from the social account, in Base64.</param>
/// <param name="device_name">The name of the player's machine, in Base64.</param>
/// <param name="time_zone">The IANA name of the player's time zone.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.UPDATE_USERPROFILE, "updateUserProfile")]
public sealed record UpdateProfileRequest(
    string? name = null,
    string? facebook_id = null,
    string? social_name = null,
    string? device_name = null,
    string? deviceModel = null,
    string? deviceToken = null,
    string? appVersion = null,
    string? osVersion = null,
    bool? music = null,
    bool? sounds = null,
    bool? push_notification = null,
    int? profilePicColour = null,
    [Since("1.1")] string? time_zone = null) : UpdateRequest;
