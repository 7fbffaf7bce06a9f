namespace Rimvale.Game.Tests;

/// <summary>Signs in and out like a player, with the panels of a <see cref="ServedGame"/>.</summary>
static class AccountSheets
{
    public static SceneObject GetPopups(this ServedGame served) => RVPopupCanvas.Of(served.Game.Host).Object;

    public static void OpenAccount(this ServedGame served, Action<bool>? signedIn = null)
    {
        served.Root.facebookController.Init(signedIn ?? (static _ => { }), isForceLogin: true);
        served.Game.Host.RunFor(1);
    }

    /// <summary>
    /// Signs in. If there is no account with this name, agrees to create one. Waits until the sign-in panel closes or the game restarts.
    /// </summary>
    public static void SignIn(this ServedGame served, string name, string password = "a password", Action<bool>? signedIn = null)
    {
        served.OpenAccount(signedIn);
        var (popups, root) = (served.GetPopups(), served.Root);
        var fields = new List<TextField>();
        popups.CollectBelow(fields);
        (fields[0].Text, fields[1].Text) = (name, password);
        popups.Press("Sign in");
        served.Game.RunUntil(() => root.IsDestroyed || !popups.Texts().Contains("Sign in") || served.Game.ShownAlerts is not []);
        if (!root.IsDestroyed && served.Game.ShownAlerts is not [])
        {
            served.Answer("Yes");
            served.Game.RunUntil(() => root.IsDestroyed || !popups.Texts().Contains("Sign in"));
        }
        served.Game.Host.RunFor(1);
    }

    /// <summary>Waits until an alert has opened, and presses one of its buttons.</summary>
    public static void Answer(this ServedGame served, string answer)
    {
        served.Game.Host.RunFor(1);
        served.Root.popupController.Object.Press(answer);
        served.Game.Host.RunFor(1);
    }

    /// <summary>Chooses one of the two games in the panel that asks which to keep, and answers the confirmation.</summary>
    public static void Choose(this ServedGame served, int game, string answer = "Yes")
    {
        var choice = served.GetPopups().FindBelow<FBLoadAccountPanel>()!.Object;
        choice.Children.Where(static child => child.Name == "Game").ElementAt(game).Press("Keep");
        served.Answer(answer);
    }
}
