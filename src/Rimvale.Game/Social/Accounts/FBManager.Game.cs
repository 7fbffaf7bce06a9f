namespace Rimvale.Game;

// The link between the account and the player's saved game.
partial class FBManager
{
    /// <summary>Requests the public data of a saved game.</summary>
    /// <param name="id">The id of the account that the game is linked to, or of the game's player.</param>
    /// <param name="answered">Called with the response, or with null if the server can't tell.</param>
    public void FindGame(string id, Action<AccountGame?> answered) => Run(Ask(new AccountGameRequest(id), (found, _) => answered(found)));

    /// <summary>
    /// Links the player's saved game to the account. The player then has the account's id, and its name unless they chose one themselves.
    /// </summary>
    /// <param name="answered">
    /// Called with whether the saved game is linked. The server refuses if another saved game is linked to the account.
    /// </param>
    public void LinkGame(Action<bool> answered) => ReplaceGame("", answered);

    /// <summary>
    /// Links the player's saved game to the account. If the account has another game, it loses that game, so the key to it is saved on this
    /// machine first.
    /// </summary>
    /// <param name="replaced">
    /// The server's id for the player of the account's old game; empty if the account has no game. If a different game is linked to the
    /// account by now, nothing changes.
    /// </param>
    public void ReplaceGame(string replaced, Action<bool> answered)
    {
        var (session, id, name) = (game.gameSessionManager, userID, profileName);
        var link = new LinkGameRequest(session.UserID, id, Account.token, session.userLocalDB.isProfileNameModified ? "" : name, replaced);
        if (replaced is "" || replaced == game.PlayerIdentity.Account) Link();
        // Save the key to the account's old game first. Once the account has lost that game, this may be the only copy of the key.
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

    /// <summary>Makes the next start open the account's saved game on this machine.</summary>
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

    /// <summary>Requests the secret key with which this machine can open the signed-in account's saved game.</summary>
    public void RecoverGame(Action<AccountKey?, WebRequestInfo> answered) =>
        Run(AskForReply(new RecoverGameRequest(Account.token), answered));
}
