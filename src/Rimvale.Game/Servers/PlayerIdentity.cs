using Rimvale.Rules;

namespace Rimvale.Game;

/// <summary>The player's identity at the servers. It signs the game's requests with the key to the open saved game.</summary>
public sealed class PlayerIdentity(MainGameHandler game)
{
    GameKey Key => Keys.Current;

    /// <summary>The keys to all saved games on this machine, among them the open one.</summary>
    public KeyRing Keys { get; } = new(
        new KeyStore(game.LocalFiles), game.ReadPlayersFile(game.LocalFiles, KeyRing.FileName, GameKeyFormat.Default.GameKey))
    {
        // All saved games share one downloaded copy of the configuration, but each records that copy's version and language separately.
        // After a switch, the record could describe an older copy, so delete the copy first.
        Switching = game.GameInfoFiles.Forget,
    };

    /// <summary>The player's id at the server; empty before the first login.</summary>
    public string Account => Key.Account;

    /// <summary>The permanent identity of the player's server; empty while it is unknown.</summary>
    public string Server => Key.Server;

    /// <summary>Whether the first login is complete. Otherwise the player must log in, even if the server already knows them.</summary>
    public bool IsKnown => Key is { Login: "", Secret: not "" };

    /// <summary>
    /// The nonce of the first login. Retries reuse it, so that they get the same account. Null while it can't be saved: if the response got
    /// lost, so would the account.
    /// </summary>
    public string? LoginNonce => Key.Login != "" || Keys.Keep(Key with { Login = Guid.NewGuid().ToString() }) ? Key.Login : null;

    /// <summary>The folder of the open saved game's files. Empty for the first saved game on a machine.</summary>
    public string Folder => Key.Folder;

    /// <summary>The code in the player's friend links. Whoever opens such a link becomes a friend.</summary>
    public string FriendCode => FriendLink.MakeCode(Key.Secret);

    /// <summary>
    /// Saves the account and the secret from the first login. Returns false if that fails: then the same login must be sent again.
    /// </summary>
    /// <param name="secret">The secret. Empty if the server has sent it before, because each secret is sent only once.</param>
    public bool Learn(string account, string secret) => Keys.Learn(account, secret);

    /// <summary>
    /// Returns the keys that were saved on this machine for other server addresses. The key to the saved game that was opened last comes
    /// first.
    /// </summary>
    public IEnumerable<GameKey> FindKeysOfOtherAddresses() =>
        from path in game.Servers.FoldersOfOtherAddresses
        let folder = Files.OpenToRead(path)
        from name in folder.List(LocalFiles.Root, "Identity*.json")
        let key = game.LocalFiles.ReadElsewhere(folder, name, GameKeyFormat.Default.GameKey)
        where key is { Account: not "" }
        orderby key.LastOpened descending
        // Take over only the key. The saved game gets a new folder for its files. Its old files stay where they are.
        select key with { Folder = $"Games/{key.Account}/" };

    /// <summary>Adds the player's account to a request, and the proof that the player has sent it.</summary>
    public void Sign(HttpRequestMessage message, string nonce, byte[] body)
    {
        if (Key.Secret == "") return;
        message.Headers.Add(RequestProof.AskerHeader, Key.Account);
        var proof = RequestProof.Make(Key.Secret, Key.Account, nonce, message.RequestUri!.PathAndQuery, body);
        message.Headers.Add(RequestProof.ProofHeader, proof);
    }

    /// <summary>Creates the encryption for a connection to the match rooms or the chat. It also proves who the player is.</summary>
    public PacketCipher CreateRoomCipher(byte[] salt) => new(Key.Secret, salt, isServer: false);
}
