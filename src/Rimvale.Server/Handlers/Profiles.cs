using System.Text;

namespace Rimvale.Server;

/// <summary>The players' profiles: their names, settings and devices.</summary>
static class Profiles
{
    /// <summary>The maximum length of a text in a profile, in characters. Every list of players contains much of their profiles.</summary>
    const int LongestText = 1000;

    /// <summary>Changes the values that the request contains, and leaves the others as they are.</summary>
    [GameStateQuery]
    static UpdateResult Update(RequestContext context, Player player, UpdateProfileRequest change)
    {
        // Players can keep an older name that wouldn't be allowed any more.
        if (change.name is { } name && name != player.profile.name && !PlayerName.IsValid(name))
            throw new RequestException($"A name must have 1 to {PlayerName.MaxLetters} characters that the game can show.");
        if (change.profilePicColour is < 0 or > 9) throw new RequestException($"There is no profile colour {change.profilePicColour}.");
        CheckLength([.. change.GetValues().Select(static value => value.Value).OfType<string>()]);
        Accounts.Link(context, player, change.facebook_id ?? "", token: "");

        var profile = player.profile;
        profile.name = change.name ?? profile.name;
        profile.social_name = Decode(change.social_name) ?? profile.social_name;
        profile.device_name = Decode(change.device_name) ?? profile.device_name;
        profile.device_model = change.deviceModel ?? profile.device_model;
        player.device_token = change.deviceToken ?? player.device_token;
        profile.app_version = change.appVersion ?? profile.app_version;
        profile.os_version = change.osVersion ?? profile.os_version;
        profile.time_zone = change.time_zone ?? profile.time_zone;
        profile.music = change.music ?? profile.music;
        profile.sounds = change.sounds ?? profile.sounds;
        profile.push_notification = change.push_notification ?? profile.push_notification;
        profile.profile_pic_colour = change.profilePicColour ?? profile.profile_pic_colour;
        return new();
    }

    /// <exception cref="RequestException">One of the texts is too long for a profile.</exception>
    public static void CheckLength(params ReadOnlySpan<string> texts)
    {
        foreach (var text in texts)
            if (text.Length > LongestText) throw new RequestException($"A text in a profile can have at most {LongestText} characters.");
    }

    static string? Decode(string? text)
    {
        if (text is null) return null;
        try
        {
            return Encoding.UTF8.GetString(Convert.FromBase64String(text)).Trim();
        }
        catch (FormatException)
        {
            throw new RequestException($"\"{text}\" isn't valid Base64.");
        }
    }
}
