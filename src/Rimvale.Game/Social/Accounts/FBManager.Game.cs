namespace Rimvale.Game;

// The link between the account and the player's game.
partial class FBManager
{
    /// <summary>Asks the server which game an account has.</summary>
    /// <param name="answered">Called with the response, or with null if the server can't tell.</param>
    public void FindGame(string id, Action<AccountGame?> answered) => Run(Ask(new AccountGameRequest(id), (found, _) => answered(found)));

    /// <summary>
    /// Links the player's game to the account. The player then has the account's id, and its name unless they chose one themselves.
    /// </summary>
    /// <param name="answered">Called with whether the game is linked. An account that has another game doesn't accept this one.</param>
    public void LinkGame(Action<bool> answered) => ReplaceGame("", answered);

    /// <summary>
    /// Links the player's game to an account that has another game. The account loses that one, so its key is saved on this machine first.
    /// </summary>
    /// <param name="replaced">
    /// The server's id for the player of the other game; empty if the account has none. If the account has a different game by now, nothing
    /// changes.
    /// </param>
    public void ReplaceGame(string replaced, Action<bool> answered)
    {
        var (session, id, name) = (game.gameSessionManager, userID, profileName);
        var link = new LinkGameRequest(session.UserID, id, Account.token, session.userLocalDB.isProfileNameModified ? "" : name, replaced);
        if (replaced is "" || replaced == game.PlayerIdentity.Account) Link();
        // Save the key to the other game first. Once the account has lost that game, this may be the only copy of the key.
        else FindGame(id, given => RecoverGame((key, _) =>
        {
            var isExpected = given is not null && key?.username == replaced;
            if (isExpected && game.PlayerIdentity.Keys.Remember(replaced, key!.secret, given!.name)) Link();
            else answered(false);
        }));

        void Link() => Run(Ask(link, (player, _) =>
        {
            if (player is not null)
            {
                session.TakeUserID(id);
                (session.UserProfile.facebook_id, session.UserProfile.social_name) = (id, name);
                session.SetProfileName(name, isFromFBSync: true);
                session.UpdateProfileNameAndPic();
            }
            answered(player is not null);
        }));
    }

    /// <summary>Makes this machine open the account's game from the next start on.</summary>
    /// <param name="answered">
    /// Called with an empty string, or with the alert that tells the player why it failed. Not called if the player signs out meanwhile:
    /// then nothing changes.
    /// </param>
    public void TakeGame(Action<string> answered)
    {
        var token = Account.token;
        RecoverGame((key, _) =>
        {
            if (token != Account.token) return;
            answered(
                key is null ? RVConstants.Alert_No_internet
                : game.PlayerIdentity.Keys.OpenAccountGame(key.username, key.secret) ? ""
                : UnwritableException.FindAlert(Host.Files.Player.Fault) ?? RVConstants.Alert_UnableToSave);
        });
    }

    /// <summary>Requests the secret key with which this machine can open the signed-in account's game.</summary>
    public void RecoverGame(Action<AccountKey?, WebRequestInfo> answered) =>
        Run(AskForReply(new RecoverGameRequest(Account.token), answered));
}
