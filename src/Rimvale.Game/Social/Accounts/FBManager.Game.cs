using System.Text.Json.Serialization;

namespace Rimvale.Game;

// The game that belongs to the account.
partial class FBManager
{
    /// <summary>Asks which game an account has.</summary>
    /// <param name="answered">Hears it, or nothing when the server can't tell.</param>
    public void FindGame(string id, Action<AccountGame?> answered) => Run(Post(
        $"{game.URL_PREFIX}/users/check.json", "checkUser", reply => answered(reply.Read(AccountFormat.Default.AccountGame, "The account's game")),
        ("username", id)));

    /// <summary>Links the player's game to the account, by whose id it goes from then on, and by whose name unless they chose one.</summary>
    /// <param name="answered">Hears whether it is. An account that has another game doesn't take this one.</param>
    public void LinkGame(Action<bool> answered) => ReplaceGame("", answered);

    /// <summary>The same for an account that has another game, which it gives up in the same moment.</summary>
    /// <param name="replaced">The id that the servers gave that game's player. If the account has yet another one by now, nothing happens.</param>
    public void ReplaceGame(string replaced, Action<bool> answered)
    {
        var (session, id, name) = (game.gameSessionManager, userID, profileName);
        Run(Post($"{game.URL_PREFIX}/users/login.json", "linkGame", reply =>
        {
            if (reply.isSuccess)
            {
                session.TakeUserID(id);
                (session.UserProfile.facebook_id, session.UserProfile.social_name) = (id, name);
                session.SetProfileName(name, isFromFBSync: true);
                session.UpdateProfileNameAndPic();
            }
            answered(reply.isSuccess);
        }, ("username", session.UserID), ("facebookId", id), ("token", Account.token),
            ("fbname", session.userLocalDB.isProfileNameModified ? "" : name), ("replaced", replaced)));
    }

    /// <summary>Lets this machine play the account's game from the next start on.</summary>
    /// <param name="answered">
    /// Hears an empty text, or the one that tells the player why it won't. Until then nothing changes, nor does it when the player signs out meanwhile.
    /// </param>
    public void TakeGame(Action<string> answered)
    {
        var token = Account.token;
        FindKeeper(isKept => Run(Post($"{game.URL_PREFIX}/users/recover.json", "recoverGame", reply =>
        {
            if (token != Account.token) return;
            var found = reply.Read(AccountFormat.Default.AccountKey, "The account's game");
            answered(
                found is null ? RVConstants.Alert_No_internet
                : game.playerIdentity.GoTo(found.username, found.secret, isKept) ? ""
                : UnwritableException.FindAlert(Host.Files.Player.Fault) ?? RVConstants.Alert_UnableToSave);
        }, ("token", token))));
    }

    /// <summary>Asks whether an account keeps the present game. The one by whose id it goes may have given it up since.</summary>
    /// <param name="answered">Hears it. Without an answer none does, so that the player can come back to the game in any case.</param>
    public void FindKeeper(Action<bool> answered) => FindGame(
        game.gameSessionManager.UserID, found => answered(game.gameSessionManager.IsLinked && found?.vdUDID == game.playerIdentity.Account));
}

/// <summary>The game that an account has, as everybody may see it.</summary>
/// <param name="isLogin">Whether it has one.</param>
/// <param name="vdUDID">The id that the servers gave the game's player.</param>
public sealed record AccountGame(bool isLogin, string name = "", string vdUDID = "", long trophies = 0, long coins = 0, long gems = 0);

/// <param name="username">The player whose game it is.</param>
/// <param name="secret">What proves that it is theirs.</param>
sealed record AccountKey(string username, string secret)
{
    /// <summary>Leaves the secret out, so that no log has it.</summary>
    public override string ToString() => username;
}

[JsonSourceGenerationOptions(RespectNullableAnnotations = true, RespectRequiredConstructorParameters = true)]
[JsonSerializable(typeof(AccountGame))]
[JsonSerializable(typeof(AccountKey))]
sealed partial class AccountFormat : JsonSerializerContext;
