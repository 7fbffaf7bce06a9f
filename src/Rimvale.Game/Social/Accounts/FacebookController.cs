namespace Rimvale.Game;

/// <summary>The one way to the player's account, from any screen: the sheet to sign in, and what follows from the game that the account has by then.</summary>
public sealed class FacebookController(MainGameHandler game) : Component
{
    /// <summary>Who wants to know how it ends.</summary>
    Action<bool>? _loginCallBack;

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
            _loginCallBack += loginCallBack ?? OnCreateFriendsPanel;
            game.OpenPanel(new FacebookLoginPanel(isForceLogin));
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

    /// <summary>Sees to it that the player's game and the account's are the same.</summary>
    /// <param name="answered">Hears whether the server could tell, unless the player has left meanwhile.</param>
    void Settle(Action<bool> answered)
    {
        var account = Network.userID;
        Network.FindGame(found =>
        {
            if (Network.userID != account) return;
            if (found is null) answered(false);
            else if (!found.isLogin) Network.LinkGame(Welcome);
            else if (found.vdUDID == game.playerIdentity.Account) Welcome(isLinked: true);
            else answered(false);
        });

        void Welcome(bool isLinked)
        {
            if (Network.userID != account) return;
            if (isLinked) game.OpenPanel(new FBSuccessPanel());
            answered(isLinked);
        }
    }

    void OnCreateFriendsPanel(bool isSignedIn)
    {
        if (isSignedIn) PlayFlow.Of(Host).OnClickVsFriends();
    }
}
