/*
 * Shows the state of game.fbManager and keeps no copy of it. Show rebuilds the whole face at the
 * start and after each OnLoginChanged, so the button handlers needn't update anything themselves.
 * Both signing in and signing out go through facebookController.Init, the latter after a question.
 */
namespace Rimvale.Game;

/// <summary>
/// The tile in the settings that shows whether the player is signed in to their account. Its button signs them in or out.
/// </summary>
public sealed class AccountTile(MainGameHandler game) : Component, IUIParent
{
    const float Width = 896;
    const float Height = 168;

    static readonly TextStyle NameStyle = TextStyles.TextOnDark with { Weight = FontWeight.SemiBold };
    static readonly TextStyle LineStyle = NameStyle with { Size = 22 };

    Area? _face;

    protected override void OnCreated()
    {
        this.Sized(Width, Height);
        this.Picture("kit/shadow").Filling(0, 8, 0, -8).Alpha = 0.4f;
        Listen(game.fbManager.OnLoginChanged, Show);
        Show();
    }

    void Show()
    {
        // Everything that depends on the sign-in is below _face and goes with it. The shadow
        // belongs to the tile itself and stays. The first time, there is no face yet.
        _face?.Object.Destroy();
        _face = this.Part("Face").Filling();
        var isSignedIn = game.fbManager.IsLoggedIn;
        _face.Picture(isSignedIn ? "kit/tile-leaf" : "kit/tile-grape").Filling();
        Rays.Build(_face, 0, 1.6f, 0.6f, x: -352);
        var shield = _face.Picture("icons/shield", 136, 136).AtLeft(28, 6);
        if (isSignedIn) shield.Object.PunchScale(new(0.1f), 0.4f, 2).InRealTime();
        AddLine((isSignedIn, game.Servers.IsOnThisMachine) switch
        {
            (true, true) => "account_signed_in",
            (true, false) => "account_safe",
            (false, true) => "account",
            (false, false) => "settings_keep_safe",
        }, NameStyle, 26);
        // The name is the player's own text, whereas the other strings are keys of texts.
        AddLine(isSignedIn ? Wording.Plain(game.fbManager.profileName) : "settings_link_about", LineStyle, -14);
        var button = isSignedIn ? _face.SecondaryButton("sign_out", AskToSignOut) : _face.MainButton("settings_link", SignIn);
        button.Sized(256, 108).AtRight(24, 2);
    }

    void AddLine(Wording words, TextStyle style, float y) => _face!.Words(words, style).Sized(400, 40).AtLeft(184, y).Align = Align.Start;

    void SignIn() => game.facebookController.Init(static _ => { }, isForceLogin: true);

    void AskToSignOut()
    {
        var question = game.PlayerIdentity.Keys.Current.IsVisit ? "account_end_visit" : RVConstants.Alert_FbLogoutConfirmation;
        game.CreateAlert(new(question, [RVConstants.No, RVConstants.Yes], answer =>
        {
            // The sign-in may have ended while the question was open, for instance because the
            // server rejected it. Init would then begin a new sign-in, as it does in SignIn.
            if (answer == RVConstants.Yes && game.fbManager.IsLoggedIn) game.facebookController.Init(static _ => { }, isForceLogin: true);
        })
        {
            Title = "sign_out",
            Pressed = answer =>
            {
                // Saves the decision at once, in case the program ends before the sign-out is
                // done. IsLoggedIn remains true after this, so the check in the answer still
                // passes.
                if (answer == RVConstants.Yes && game.fbManager.IsLoggedIn) game.fbManager.SaveLogout();
            },
        });
    }
}
