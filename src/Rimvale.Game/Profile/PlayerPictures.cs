using System.Text.RegularExpressions;

namespace Rimvale.Game;

/// <summary>
/// The pictures that players have for a face, simulated ones too. Those that don't ship with the game come from the server, once.
/// </summary>
sealed partial class PlayerPictures(MainGameHandler game)
{
    const string Folder = "MatchMakingBotIcons";
    const string Portraits = "portraits/";

    /// <summary>Real seconds for a face that has to come from the server.</summary>
    const float Patience = 2;

    /// <summary>No face takes as many bytes.</summary>
    const int Largest = 1 << 20;

    /// <summary>The faces that ship with the game, for whoever shows many.</summary>
    public static IEnumerable<Picture> Shipped(MainGameHandler game) =>
        game.rgVDDataHolder.botProfiles.SelectMany(static bot => bot.Bot_Names).Distinct()
            .Select(static name => $"{Portraits}{Path.GetFileNameWithoutExtension(BotDetails.PictureOf(name))}").Where(game.Host.Art.Has)
            .Select(name => game.Host.Art[name]);

    /// <summary>The face that others see of the player in a match. Who has no picture is given one there, always the same.</summary>
    public static Picture FindOwn(MainGameHandler game)
    {
        if (game.runTimeInfoHandler.profilePic is { } own) return own;
        Picture[] faces = [.. Shipped(game)];
        var number = game.PlayerIdentity.Account.Aggregate(17u, static (sum, letter) => sum * 31 + letter);
        return faces is [] ? game.Host.Art["portraits/ball"] : faces[number % faces.Length];
    }

    /// <summary>The name by which other games find a face.</summary>
    public static string NameOf(Picture face) =>
        face.Name.StartsWith(Portraits, StringComparison.Ordinal) ? $"{face.Name[Portraits.Length..]}.svg" : face.Name;

    /// <summary>Finds a face for a screen that can't wait for long. Without one it is the ball.</summary>
    public IEnumerator<Wait> FindSoon(string name, Action<Picture> found)
    {
        var picture = game.Host.Art["portraits/ball"];
        var search = game.Run(Find(name, it => picture = it));
        var end = game.Host.Clock.RealNow + Patience;
        yield return Wait.Until(() => search.IsDone || game.Host.Clock.RealNow >= end);
        search.Stop();
        found(picture);
    }

    /// <param name="name">The name of its file on the server.</param>
    /// <param name="found">Gets the picture; it isn't called when there is none.</param>
    public IEnumerator<Wait> Find(string name, Action<Picture> found)
    {
        if (name is "") yield break;
        if (!PlainName().IsMatch(name))
        {
            Log.Warning($"\"{name}\" is no name of a picture.");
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
        // Earlier versions kept whatever came, such as the login page of a hotel.
        if (picture is null or { IsMissing: true })
        {
            WebRequestInfo reply = null!;
            yield return Wait.For(game.Run(game.webRequestHandler.Request(
                WEB_REQUEST_TYPE.GET, $"{game.Servers.RestHost}/profile-images/{name}", "downloadBotPicture", answer => reply = answer)));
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
            Log.Warning($"A picture can't be read, and is fetched anew: {error.Message}");
            return null;
        }
    }
}
