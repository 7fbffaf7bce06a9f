namespace Rimvale.Game;

// The game that belongs to the account.
partial class FBManager
{
    /// <summary>Asks which game an account has.</summary>
    /// <param name="answered">Hears it, or nothing when the server can't tell.</param>
    public void FindGame(string id, Action<AccountGame?> answered) => Run(Ask(new AccountGameRequest(id), (found, _) => answered(found)));

    /// <summary>Links the player's game to the account, by whose id it goes from then on, and by whose name unless they chose one.</summary>
    /// <param name="answered">Hears whether it is. An account that has another game doesn't take this one.</param>
    public void LinkGame(Action<bool> answered) => ReplaceGame("", answered);

    /// <summary>
    /// The same for an account that has another game. The account gives that up in the same moment, and its key stays on this machine.
    /// </summary>
    /// <param name="replaced">The id that the servers gave that game's player. If the account has yet another one by now, nothing happens.</param>
    public void ReplaceGame(string replaced, Action<bool> answered)
    {
        var (session, id, name) = (game.gameSessionManager, userID, profileName);
        var link = new LinkGameRequest(session.UserID, id, Account.token, session.userLocalDB.isProfileNameModified ? "" : name, replaced);
        if (replaced is "" || replaced == game.PlayerIdentity.Account) Link();
        // Without its account, nobody else might have the key to the other game.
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

    /// <summary>Lets this machine play the account's game from the next start on.</summary>
    /// <param name="answered">
    /// Hears an empty text, or the one that tells the player why it won't. Until then nothing changes, nor does it when the player signs out meanwhile.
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

    /// <summary>Asks for the key to the game of the account at which the player is signed in.</summary>
    public void RecoverGame(Action<AccountKey?, WebRequestInfo> answered) =>
        Run(AskForReply(new RecoverGameRequest(Account.token), answered));
}
