namespace Rimvale.Game;

/// <summary>The one way to the player's account, from any screen: the sheet to sign in, and what follows from the game that the account has by then.</summary>
public sealed class FacebookController(MainGameHandler game) : Component
{
    /// <summary>Who wants to know how it ends.</summary>
    Action<bool>? _loginCallBack;

    /// <summary>Whether the player was asked to sign in without having wanted to. Once in a run is enough.</summary>
    bool _hasOffered;

    FBManager Network => game.fbManager;

    /// <summary>
    /// Lets the player sign in. Who is signed in already comes to their friends, or is signed out if somebody listens: it is what the button in the
    /// settings is for. Others ask <see cref="FBManager.IsLoggedIn"/> first.
    /// </summary>
    /// <param name="loginCallBack">Hears once whether the player is signed in. Without it they come to their friends then.</param>
    /// <param name="isForceLogin">Whether they can sign in even while friends are switched off.</param>
    public void Init(Action<bool>? loginCallBack, bool isForceLogin)
    {
        if (!Network.IsLoggedIn)
        {
            var isOpen = _loginCallBack is not null;
            _loginCallBack += loginCallBack ?? OnCreateFriendsPanel;
            if (!isOpen) game.OpenPanel(new FacebookLoginPanel(isForceLogin));
        }
        else if (loginCallBack is null)
        {
            OnCreateFriendsPanel(isSignedIn: true);
        }
        else
        {
            Network.Logout();
            loginCallBack(false);
        }
    }

    /// <summary>Lets a player who has come to where an account is good for something know of it.</summary>
    public void Offer()
    {
        if (_hasOffered || Network.IsLoggedIn) return;
        _hasOffered = true;
        Init(static _ => { }, isForceLogin: false);
    }

    /// <summary>Signs in, and opens the sheet with what follows.</summary>
    /// <param name="answered">Hears an empty text, or why nothing has changed.</param>
    internal void SignIn(string name, string password, Action<string> answered)
    {
        Network.Login(name, password);
        Network.FacebookLogincallBack = fault =>
        {
            if (fault is not "") answered(fault);
            else Settle(isSettled =>
            {
                if (!isSettled) Network.Logout();
                answered(isSettled ? "" : FBManager.NoAnswer);
            });
        };
    }

    /// <summary>The last of the sheets has gone.</summary>
    internal void End()
    {
        var callback = _loginCallBack;
        _loginCallBack = null;
        callback?.Invoke(Network.IsLoggedIn);
    }

    /// <summary>
    /// Goes on where the game ended in the middle of a choice, or where another machine has given the account another game since. Without an answer it is asked
    /// at the next start again.
    /// </summary>
    internal Wait GoOn()
    {
        if (!Network.IsLoggedIn || Network.userID == game.gameSessionManager.UserID) return Wait.NextFrame;
        var isOver = false;
        Settle(_ => isOver = true);
        return Wait.Until(() => isOver || !Network.IsLoggedIn);
    }

    /// <summary>Sees to it that the player's game and the account's are the same.</summary>
    /// <param name="answered">Hears whether the next sheet is open, unless the player has left meanwhile. If not, nothing has changed.</param>
    /// <param name="replaced">The player whose game the account is to give up, for whoever has decided that.</param>
    internal void Settle(Action<bool> answered, string replaced = "")
    {
        var account = Network.userID;
        Network.FindGame(account, found =>
        {
            if (Network.userID != account) return;
            if (found is null) answered(false);
            // It may have this game already, and only the answer was lost.
            else if (!found.isLogin || found.vdUDID == replaced || found.vdUDID == game.PlayerIdentity.Account) Network.ReplaceGame(found.vdUDID, Welcome);
            else Show(new FBLoadAccountPanel(found));
        });

        void Welcome(bool isLinked)
        {
            if (Network.userID != account) return;
            if (!isLinked) answered(false);
            else Network.GetProfilePic(account, picture =>
            {
                if (Network.userID != account) return;
                // The account may have brought it a moment ago.
                if (picture is not null) game.runTimeInfoHandler.profilePic = picture;
                Show(new FBSuccessPanel());
            }, IsSkipLoggedIn: false);
        }

        void Show(AccountSheet sheet)
        {
            game.OpenPanel(sheet);
            answered(true);
        }
    }

    /// <summary>Asks whether to begin a new game, or to go back to the one that this machine had before.</summary>
    internal void OnClickCreateAccount()
    {
        var identity = game.PlayerIdentity;
        var goesBack = identity.HasEarlierGame;
        game.CreateAlert(new(goesBack ? "account_old_game_confirmation" : RVConstants.CreateNewGameConfirmation, [RVConstants.No, RVConstants.Yes], answer =>
        {
            if (answer != RVConstants.Yes) return;
            var waiting = RVPopupCanvas.Of(Host).EnableLoadingSpinner();
            Network.FindKeeper(isKept =>
            {
                waiting.Dispose();
                Leave(isKept);
            });
        })
        { Title = goesBack ? "account_old_game" : RVConstants.Alert_Create_New_Game });

        void Leave(bool isKept)
        {
            if (goesBack ? identity.GoBack(isKept) : identity.GoToNewGame(isKept))
            {
                Network.Logout();
                game.ReloadGame();
            }
            else
            {
                game.CreateAlert(new(RVConstants.Alert_UnableToSave));
            }
        }
    }

    void OnCreateFriendsPanel(bool isSignedIn)
    {
        if (isSignedIn) PlayFlow.Of(Host).OnClickVsFriends();
    }
}
