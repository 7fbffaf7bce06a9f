namespace Rimvale.Rules;

/// <summary>Changes what is sent of the player's profile, and leaves the rest.</summary>
/// <param name="facebook_id">The id at the social network that the game is linked to, or a blank. No profile links another one.</param>
/// <param name="social_name">In Base64, as the name of the machine.</param>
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
