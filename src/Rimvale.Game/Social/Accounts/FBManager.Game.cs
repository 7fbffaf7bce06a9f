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

    /// <summary>The same for an account that has another game, which it gives up in the same moment.</summary>
    /// <param name="replaced">The id that the servers gave that game's player. If the account has yet another one by now, nothing happens.</param>
    public void ReplaceGame(string replaced, Action<bool> answered)
    {
        var (session, id, name) = (game.gameSessionManager, userID, profileName);
        var link = new LinkGameRequest(session.UserID, id, Account.token, session.userLocalDB.isProfileNameModified ? "" : name, replaced);
        Run(Ask(link, (player, _) =>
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
        FindKeeper(isKept => Run(Ask(new RecoverGameRequest(token), (found, _) =>
        {
            if (token != Account.token) return;
            answered(
                found is null ? RVConstants.Alert_No_internet
                : game.PlayerIdentity.GoTo(found.username, found.secret, isKept) ? ""
                : UnwritableException.FindAlert(Host.Files.Player.Fault) ?? RVConstants.Alert_UnableToSave);
        })));
    }

    /// <summary>Asks whether an account keeps the present game. The one by whose id it goes may have given it up since.</summary>
    /// <param name="answered">Hears it. Without an answer none does, so that the player can come back to the game in any case.</param>
    public void FindKeeper(Action<bool> answered) => FindGame(
        game.gameSessionManager.UserID, found => answered(game.gameSessionManager.IsLinked && found?.vdUDID == game.PlayerIdentity.Account));
}
