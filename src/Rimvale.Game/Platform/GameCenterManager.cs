namespace Rimvale.Game;

/// <summary>The player's sign-in to the platform's game services. Only the services know whether the player is signed in.</summary>
public sealed class GameCenterManager(MainGameHandler game, IGameServices services)
{
    /// <summary>The time after which a sign-in is reported as failed, in seconds.</summary>
    const float TimeOut = 10;

    /// <summary>Raised when the player has signed in or out, even if the sign-in has already been reported as failed.</summary>
    public Signal<Action> OnUserChanged { get; } = new();

    public bool IsUserAuthenticated => services.Player is not null;

    /// <summary>The player's name on the platform, or "" if they aren't signed in.</summary>
    public string UserName => services.Player?.Name ?? "";

    /// <param name="callBack">Called once, with whether the player is signed in.</param>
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
        OnUserChanged.Listeners?.Invoke();
    }

    void Take()
    {
        SetSocialName(UserName);
        OnUserChanged.Listeners?.Invoke();
    }

    void SetSocialName(string name)
    {
        // Set the name only if it differs, because each change is sent to the server.
        if (game.gameSessionManager.SocialName != name) game.gameSessionManager.SocialName = name;
    }
}
