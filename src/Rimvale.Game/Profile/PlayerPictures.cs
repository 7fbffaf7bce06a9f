using System.Text.RegularExpressions;

namespace Rimvale.Game;

/// <summary>The profile pictures of players and bots. Pictures that don't ship with the game are downloaded from the server once.</summary>
sealed partial class PlayerPictures(MainGameHandler game)
{
    const string Folder = "MatchMakingBotIcons";
    const string Portraits = "portraits/";

    /// <summary>The maximum time that <see cref="FindSoon"/> waits for a download, in real seconds.</summary>
    const float Patience = 2;

    /// <summary>The maximum size of a downloaded picture, in bytes.</summary>
    const int Largest = 1 << 20;

    /// <summary>Returns the profile pictures that ship with the game, for screens that show many of them.</summary>
    public static IEnumerable<Picture> Shipped(MainGameHandler game) =>
        game.rgVDDataHolder.botProfiles.SelectMany(static bot => bot.Bot_Names).Distinct()
            .Select(static name => $"{Portraits}{Path.GetFileNameWithoutExtension(BotDetails.PictureOf(name))}").Where(game.Host.Art.Has)
            .Select(name => game.Host.Art[name]);

    /// <summary>
    /// Returns the profile picture that opponents see of the player. A player without a picture gets one of the shipped ones, always the
    /// same.
    /// </summary>
    public static Picture FindOwn(MainGameHandler game)
    {
        if (game.runTimeInfoHandler.profilePic is { } own) return own;
        Picture[] faces = [.. Shipped(game)];
        var number = game.PlayerIdentity.Account.Aggregate(17u, static (sum, letter) => sum * 31 + letter);
        return faces is [] ? game.Host.Art["portraits/ball"] : faces[number % faces.Length];
    }

    /// <summary>Returns the name by which other players' games can find a picture.</summary>
    public static string NameOf(Picture face) =>
        face.Name.StartsWith(Portraits, StringComparison.Ordinal) ? $"{face.Name[Portraits.Length..]}.svg" : face.Name;

    /// <summary>Finds a picture for a screen that can't wait long. If there is none in time, a ball is used instead.</summary>
    public IEnumerator<Wait> FindSoon(string name, Action<Picture> found)
    {
        var picture = game.Host.Art["portraits/ball"];
        var search = game.Run(Find(name, it => picture = it));
        var end = game.Host.Clock.RealNow + Patience;
        yield return Wait.Until(() => search.IsDone || game.Host.Clock.RealNow >= end);
        search.Stop();
        found(picture);
    }

    /// <param name="name">The name of the picture's file on the server.</param>
    /// <param name="found">Called with the picture, but not if there is none.</param>
    public IEnumerator<Wait> Find(string name, Action<Picture> found)
    {
        if (name is "") yield break;
        if (!PlainName().IsMatch(name))
        {
            Log.Warning($"\"{name}\" isn't a valid name for a picture.");
            yield break;
        }
        var art = game.Host.Art;
        var own = $"{Portraits}{Path.GetFileNameWithoutExtension(name)}";
        if (art.Has(own))
        {
            found(art[own]);
            yield break;
        }

        var file = $"{Folder}/{name}";
        var picture = Read(file) is { } kept ? art.FromBytes(kept, name) : null;
        // Earlier versions also saved responses that aren't pictures, such as the login page of a hotel's network.
        if (picture is null or { IsMissing: true })
        {
            WebRequestInfo reply = null!;
            yield return Wait.For(game.Run(game.webRequestHandler.Request(
                WEB_REQUEST_TYPE.GET, $"/profile-images/{name}", "downloadBotPicture", answer => reply = answer)));
            if (!reply.isSuccess || reply.callBackData.Length > Largest) yield break;
            picture = art.FromBytes(reply.callBackData, name);
            if (picture.IsMissing) yield break;
            game.LocalFiles.Write(file, reply.callBackData);
        }
        found(picture);
    }

    [GeneratedRegex(@"^[\w-]+\.(svg|png|jpg|webp)\z")]
    private static partial Regex PlainName();

    byte[]? Read(string file)
    {
        try
        {
            return game.LocalFiles.Read(file, static bytes => bytes.ToArray());
        }
        catch (IOException error)
        {
            Log.Warning($"A profile picture can't be read, and is downloaded again: {error.Message}");
            return null;
        }
    }
}
