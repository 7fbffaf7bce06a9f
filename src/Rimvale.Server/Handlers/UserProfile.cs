/*
 * Answers three game queries about a player's profile: a partial update, a reset and the view for
 * others. The update takes a null parameter as not sent. It checks the name, colour and text
 * lengths, then links the account, then overwrites the fields that came with a value, decoding two
 * of them from Base64. The view puts a few statistics and balances as JSON text inside an outer
 * object.
 */
using System.Text;

namespace Rimvale.Server;

/// <summary>What players tell of themselves and their machine, and how others see them.</summary>
static class UserProfile
{
    /// <summary>Others load much of a profile with every list of players.</summary>
    const int LongestText = 1000;

    /// <summary>Changes what is sent, and leaves the rest.</summary>
    [GameStateQuery("updateUserProfile")]
    static UpdateResult Update(
        World world,
        Player player,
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
        int? profilePicColour = null)
    {
        if (name is not null && string.IsNullOrWhiteSpace(name)) throw new RequestException("A name needs at least one letter.");
        // Null doesn't match the pattern, so a colour that wasn't sent passes, as do 0 to 9.
        if (profilePicColour is < 0 or > 9) throw new RequestException($"There is no profile colour {profilePicColour}.");
        // Lengths are measured as sent, before decoding, so 1000 characters of Base64 hold at most
        // 750 bytes. A null text compares as false and passes.
        if (((string?[])[name, facebook_id, social_name, device_name, deviceModel, deviceToken, appVersion, osVersion]).Any(static text => text?.Length > LongestText))
            throw new RequestException($"No text of a profile has more than {LongestText} characters.");
        Accounts.Link(world.Players, player, facebook_id ?? "");

        var profile = player.profile;
        // Only null keeps the old value. False, 0 and, except for the name, an empty text are
        // stored like other values.
        profile.name = name ?? profile.name;
        profile.social_name = Decode(social_name) ?? profile.social_name;
        profile.device_name = Decode(device_name) ?? profile.device_name;
        profile.device_model = deviceModel ?? profile.device_model;
        player.device_token = deviceToken ?? player.device_token;
        profile.app_version = appVersion ?? profile.app_version;
        profile.os_version = osVersion ?? profile.os_version;
        profile.music = music ?? profile.music;
        profile.sounds = sounds ?? profile.sounds;
        profile.push_notification = push_notification ?? profile.push_notification;
        profile.profile_pic_colour = profilePicColour ?? profile.profile_pic_colour;
        return new();
    }

    /// <summary>Lets the player begin anew with today's configuration, because what they had no longer fits it.</summary>
    [GameStateQuery("resetUserProfile")]
    static UpdateResult Reset(World world, Player player)
    {
        player.BeginAnew(world.Game, world.Now);
        return new();
    }

    /// <summary>The player as others see them, as JSON in a text.</summary>
    [GameStateQuery("getMemberProfile")]
    static object GetMemberProfile(Player player) => new
    {
        memberProfile = Answer.JsonText(new
        {
            player.profile.name,
            player.profile.stats.matches_won,
            player.profile.stats.matches_lost,
            player.specialStats.streak_win_count,
            player.profile.scores.trophies,
            player.profile.scores.coins,
            gems = player.profile.scores.cash,
        }),
    };

    /// <summary>
    /// Null stays null, so that the caller's ?? keeps the old value. For example, "QW5uIA=="
    /// becomes "Ann ", then "Ann" after trimming. Bytes that aren't valid UTF-8 become replacement
    /// characters instead of an error.
    /// </summary>
    static string? Decode(string? text)
    {
        if (text is null) return null;
        try
        {
            return Encoding.UTF8.GetString(Convert.FromBase64String(text)).Trim();
        }
        catch (FormatException)
        {
            throw new RequestException($"\"{text}\" is no Base64.");
        }
    }
}
