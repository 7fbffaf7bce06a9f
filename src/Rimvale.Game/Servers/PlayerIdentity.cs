using System.Text.Json.Serialization;
using Rimvale.Rules;

namespace Rimvale.Game;

/// <summary>
/// Who the player is to the servers: the account, and the secret that proves it is theirs. It comes only once, with the first login, so it
/// has a file of its own. Until then the file holds that login's nonce: with it the login may be sent again, and gives the same account.
/// </summary>
public sealed class PlayerIdentity(MainGameHandler game)
{
    public const string FileName = "Identity.json";

    PlayerSecret _known = game.ReadPlayersFile(game.LocalFiles, FileName, IdentityFormat.Default.PlayerSecret) ?? new("", "", "");

    /// <summary>The account; empty before the first login.</summary>
    public string Account => _known.Account;

    /// <summary>Whether the player has logged in. If not they must, whatever else is known of them.</summary>
    public bool IsKnown => _known is { Login: "", Secret: not "" };

    /// <summary>
    /// The nonce to send the first login with, however often. There is none while it can't be saved: the account would be lost with its answer.
    /// </summary>
    public string? LoginNonce => _known.Login != "" || Keep(_known with { Login = Guid.NewGuid().ToString() }) ? _known.Login : null;

    /// <summary>Keeps what the first login gave. While that can't be saved, the login stays the one to send.</summary>
    public bool Learn(string account, string secret)
    {
        // The server tells it only once.
        if (secret == "" && _known.Account == account) return Keep(_known with { Login = "" });
        // Another account's secret comes from nowhere else, should its server be back.
        return (_known.Secret == "" || _known.Account == account || Write(FileOf(_known.Account), _known))
            && Keep(_known with { Login = "", Account = account, Secret = secret });
    }

    /// <summary>Where the files of this game are. The first one on a machine has no folder of its own.</summary>
    public string Folder => _known.Folder;

    /// <summary>Whether the player has left a game on this machine that no account keeps.</summary>
    public bool HasEarlierGame => _known.Earlier != "" && game.LocalFiles.Has(FileOf(_known.Earlier));

    /// <summary>Lets this machine play the game of an account from the next start on.</summary>
    /// <param name="secret">What proves that it is the player's.</param>
    /// <param name="isKept">Whether an account keeps the present game. If not, the player can come back to it.</param>
    /// <returns>Whether it is on file. Nothing changes in this run, in which the present game still has things to say.</returns>
    public bool GoTo(string account, string secret, bool isKept) =>
        GoTo((account == Account ? _known : Find(account) ?? NewGame) with { Login = "", Account = account, Secret = secret }, isKept);

    /// <summary>The same for a game that begins then.</summary>
    public bool GoToNewGame(bool isKept) => GoTo(NewGame, isKept);

    /// <summary>The same for the game that the player has left here.</summary>
    public bool GoBack(bool isKept) => Find(_known.Earlier) is { } earlier && GoTo(earlier, isKept);

    /// <summary>What the player's links carry, so that whoever opens one becomes a friend.</summary>
    public string FriendCode => FriendLink.MakeCode(_known.Secret);

    /// <summary>Adds to a request who asks, and the proof.</summary>
    public void Sign(HttpRequestMessage message, string nonce, byte[] body)
    {
        if (_known.Secret == "") return;
        message.Headers.Add(RequestProof.AskerHeader, _known.Account);
        message.Headers.Add(RequestProof.ProofHeader, RequestProof.Make(_known.Secret, _known.Account, nonce, message.RequestUri!.PathAndQuery, body));
    }

    /// <summary>Makes the seal of a line to the rooms, which proves who plays.</summary>
    public RoomSeal SealRooms(byte[] salt) => new(_known.Secret, salt, isServer: false);

    static PlayerSecret NewGame => new("", "", "", $"Games/{Guid.NewGuid():N}/");

    static string FileOf(string account) => $"Identity of {account}.json";

    PlayerSecret? Find(string account)
    {
        try
        {
            return game.LocalFiles.Read(FileOf(account), IdentityFormat.Default.PlayerSecret);
        }
        catch (IOException error)
        {
            Log.Error($"The player's other game can't be read: {error.Message}");
            return null;
        }
    }

    bool GoTo(PlayerSecret next, bool isKept)
    {
        var left = isKept ? _known.Earlier : _known.Account;
        if (left == "" || left == next.Account) left = next.Earlier;
        // It may have been made for another language than the other game knows.
        game.GameInfoFiles.Forget();
        if (Write(FileOf(_known.Account), _known) && Write(FileName, next with { Earlier = left })) return true;
        // What the disk doesn't take is written later, and by then the player has heard that nothing changes.
        Write(FileName, _known);
        return false;
    }

    bool Keep(PlayerSecret secret)
    {
        if (!Write(FileName, secret)) return false;
        _known = secret;
        return true;
    }

    bool Write(string name, PlayerSecret secret) => game.LocalFiles.Write(name, secret, IdentityFormat.Default.PlayerSecret);
}

/// <param name="Login">The nonce of a first login that wasn't answered yet.</param>
/// <param name="Folder">Where the game's files are.</param>
/// <param name="Earlier">The account of the game to which the player can go back.</param>
sealed record PlayerSecret(string Login, string Account, string Secret, string Folder = "", string Earlier = "")
{
    /// <summary>Leaves the secret out, so that no log has it.</summary>
    public override string ToString() => Account;
}

[JsonSourceGenerationOptions(RespectNullableAnnotations = true, RespectRequiredConstructorParameters = true)]
[JsonSerializable(typeof(PlayerSecret))]
sealed partial class IdentityFormat : JsonSerializerContext;
