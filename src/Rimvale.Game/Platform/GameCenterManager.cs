namespace Rimvale.Game;

/// <summary>
/// Signs the player in at the platform's game services, and out again. Whether they are signed in, only the services know.
/// </summary>
public sealed class GameCenterManager(MainGameHandler game, IGameServices services)
{
    /// <summary>The seconds after which whoever asked is told that it didn't work.</summary>
    const float TimeOut = 10;

    /// <summary>The player is signed in or out now. This may also come late, when the services took their time.</summary>
    public Signal<Action> OnUserChanged { get; } = new();

    public bool IsUserAuthenticated => services.Player is not null;

    /// <summary>The player's name at the platform; empty for who isn't signed in.</summary>
    public string UserName => services.Player?.Name ?? "";

    /// <param name="callBack">Told once whether the player is signed in.</param>
    public void AuthenticateUser(Action<bool> callBack)
    {
        if (IsUserAuthenticated)
        {
            Take();
            callBack(true);
            return;
        }
        Action<bool>? waiting = callBack;
        game.CallAfter(TimeOut, () => Answer(false));
        game.Run(SignIn());

        IEnumerator<Wait> SignIn()
        {
            var signingIn = services.SignIn();
            yield return Wait.For(signingIn);
            if (signingIn.Exception?.InnerException is { } error) Log.Warning($"The game services failed: {error.Message}");
            if (IsUserAuthenticated) Take();
            Answer(IsUserAuthenticated);
        }

        void Answer(bool isSignedIn)
        {
            if (waiting is not { } first) return;
            waiting = null;
            if (!isSignedIn) SetSocialName("");
            first(isSignedIn);
        }
    }

    public void SignoutUser()
    {
        services.SignOut();
        OnUserChanged.Tell?.Invoke();
    }

    void Take()
    {
        SetSocialName(UserName);
        OnUserChanged.Tell?.Invoke();
    }

    void SetSocialName(string name)
    {
        // Each change goes to the server.
        if (game.gameSessionManager.SocialName != name) game.gameSessionManager.SocialName = name;
    }
}
