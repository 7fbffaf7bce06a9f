using System.Text.Json.Serialization;

namespace Rimvale.Game;

// The game that belongs to the account.
partial class FBManager
{
    /// <summary>Asks which game the account has.</summary>
    /// <param name="answered">Hears it, or nothing when the server can't tell.</param>
    public void FindGame(Action<AccountGame?> answered) => Run(Post(
        $"{game.URL_PREFIX}/users/check.json", "checkUser", reply => answered(reply.Read(AccountFormat.Default.AccountGame, "The account's game")),
        ("username", userID)));

    /// <summary>Links the player's game to the account, by whose id it goes from then on.</summary>
    /// <param name="answered">Hears whether it is. An account that has another game doesn't take this one.</param>
    public void LinkGame(Action<bool> answered)
    {
        var (session, id, name) = (game.gameSessionManager, userID, profileName);
        Run(Post($"{game.URL_PREFIX}/users/login.json", "linkGame", reply =>
        {
            if (reply.isSuccess)
            {
                (session.userLocalDB.userID, session.userLocalDB.guestID, session.UserProfile.facebook_id) = (id, "", id);
                session.SetProfileName(name, isFromFBSync: true);
                session.UpdateUserProfileInfo(UPDATE_PRIFILE_TYPE.PROFILE_NAME);
                session.SaveUserLocalDB();
                session.UpdateProfileNameAndPic();
            }
            answered(reply.isSuccess);
        }, ("username", session.UserID), ("facebookId", id), ("token", Account.token)));
    }
}

/// <summary>The game that an account has, as everybody may see it.</summary>
/// <param name="isLogin">Whether it has one.</param>
/// <param name="vdUDID">The id that the servers gave the game's player.</param>
public sealed record AccountGame(bool isLogin, string name = "", string vdUDID = "");

[JsonSourceGenerationOptions(RespectNullableAnnotations = true, RespectRequiredConstructorParameters = true)]
[JsonSerializable(typeof(AccountGame))]
sealed partial class AccountFormat : JsonSerializerContext;
