namespace Rimvale.Game;

/// <summary>
/// The panel where the player signs in with a name and password, or creates an account. It also leads to the other saved games on this
/// machine.
/// </summary>
/// <param name="isForceLogin">Whether the player can sign in even while matches with friends are disabled.</param>
public sealed class FacebookLoginPanel(bool isForceLogin = false) : AccountSheet
{
    static readonly TextStyle LabelStyle = QuietStyle with { Size = 24 };

    TextField _name = null!;
    TextField _password = null!;
    Button _signIn = null!;
    SceneObject _goat = null!;

    protected override void OnCreated()
    {
        BuildSheet(Palette.Sky, "account", game.Servers.IsOnThisMachine ? "account_about_here" : "account_about");
        AddLocker();
        // The button for other saved games needs a parent of its own: the texts of buttons with the same parent all get the same size.
        var others = game.PlayerIdentity.Keys.Others;
        Action openOther = others is [] ? game.facebookController.OnClickCreateAccount : () => game.OpenPanel(new GamesSheet(others));
        Sheet.Part("Games").SecondaryButton(others is [] ? "account_new_game" : "account_games", openOther)
            .Sized(ColumnWidth, 88).At(ColumnX, -272).Face!.FindBelow<Label>()!.Size = 30;
        if (!isForceLogin && !game.rgVDDataHolder.RGMasterValues.isVsFriendsEnabled)
        {
            Sheet.Paragraph("account_back_soon", ColumnWidth, 120, QuietStyle with { Size = 36 }).At(ColumnX, -60);
            return;
        }
        AddLine("account_name", 172, LabelStyle);
        AddLine("account_new_name", 172, LabelStyle).Align = Align.End;
        _name = Sheet.Field(ColumnWidth, Wording.Plain(""), PlayerName.MaxLetters, PlayerName.Takes).At(ColumnX, 112);
        AddLine("account_password", 44, LabelStyle);
        AddLine("account_short_password", 44, LabelStyle).Align = Align.End;
        _password = Sheet.Field(ColumnWidth - 92, Wording.Plain(""), SignInRules.LongestPassword, isSecret: true).At(ColumnX - 46, -16);
        Sheet.Part("Look").SquareButton("icons/eye", "secondary", () => _password.IsSecret = !_password.IsSecret)
            .Sized(80, 76).At(ColumnX + 256, -16);
        _signIn = Sheet.MainButton("sign_in", OnClickLogin).Sized(ColumnWidth, 120).At(ColumnX, -144);
        _signIn.Face!.FindBelow<Label>()!.Size = 48;
        _name.SetQuietly(PlayerName.Filter(GuessName()));
        _name.Ended += _ => OnTypingEnded(() => Host.Focus.Set(_password));
        _password.Ended += _ => OnTypingEnded(() => _signIn.Click());
    }

    protected override void OnStarted()
    {
        var home = _goat.Position;
        _goat.Position = home + new Vector2(-300, -240);
        _goat.Scale = Vector2.Zero;
        _goat.TweenScale(1.5f, 0.1f).Delay(0.3f).InRealTime();
        _goat.TweenPosition(home, 0.45f).Ease(Easing.OutBack).Delay(0.3f).InRealTime();
        if (_name is not null) Host.Focus.Set(_name.Text is "" ? _name : _password);
    }

    /// <summary>
    /// Returns the name of the account that the open saved game is linked to, or else the name that the player has chosen; empty without
    /// either.
    /// </summary>
    string GuessName()
    {
        var session = game.gameSessionManager;
        return session.IsLinked ? session.UserProfile.social_name : session.userLocalDB.isProfileNameModified ? session.ProfileName : "";
    }

    void AddLocker()
    {
        var shadow = Sheet.Picture("boxes/shadow");
        shadow.Object.Position = new(-370, -308);
        var locker = Sheet.Picture("boxes/locker-large").Object;
        (locker.Position, locker.Scale) = (new(-392, -306), new(0.94f));
        _goat = Sheet.Picture("home/goat").At(-360, 182).Object;
        _goat.Scale = new(1.5f);
    }

    /// <summary>Applies the key that ended the typing to the whole panel: Enter continues, and the back key goes back.</summary>
    void OnTypingEnded(Action goOn)
    {
        if (Host.Input.WasPressed(Key.Enter)) goOn();
        else if (Host.Input.WasPressed(Key.Back)) game.AndroidNativeHandle.OnBackButtonAction();
    }

    void OnClickLogin() => SignIn(mustExist: true);

    void SignIn(bool mustExist)
    {
        var (name, password) = (_name.Text.Trim(), _password.Text);
        if (SignInRules.FindFault(name, password) is { } fault)
        {
            Tell(fault);
            return;
        }
        var waiting = DisposeAtEnd(new ResponseWait(game, game.fbManager.Logout, _signIn));
        game.facebookController.SignIn(name, password, mustExist, OnceWhileAlive<string>(reason =>
        {
            Release(waiting);
            if (IsClosing) return;
            if (reason is "") Leave(goesOn: true);
            else if (reason == FBManager.NoAnswer) AskToTryAgain(() => SignIn(mustExist));
            else if (reason == SignInRules.NewName) AskForNewAccount(name);
            else Tell(reason);
        }));
    }

    /// <summary>Asks before an account is made: the player may only have mistyped the name.</summary>
    void AskForNewAccount(string name)
    {
        var session = game.gameSessionManager;
        // If the open saved game already belongs to another account, the new account gets a new saved game. Otherwise the new account gets
        // the open one, so the question names its player: on a shared computer, that may be somebody else.
        Wording question = session.UserProfile.facebook_id is ""
            ? new("account_make_new", Parameter: new object[] { name, session.ProfileName })
            : new("account_make_new_with_game", Parameter: name);
        game.CreateAlert(new(question, [RVConstants.No, RVConstants.Yes], OnceWhileAlive<string>(answer =>
        {
            if (IsClosing) return;
            if (answer == RVConstants.Yes) SignIn(mustExist: false);
            else Host.Focus.Set(_name);
        }))
        { Title = "account_new" });
    }

    void Tell(string fault)
    {
        var (field, words) = fault switch
        {
            SignInRules.BadName => (_name, "enter_valid_name"),
            SignInRules.BadPassword => (_password, "account_short_password"),
            SignInRules.TooManyTries => (_password, "account_too_many_tries"),
            _ => (_password, "account_wrong_password"),
        };
        field.Object.ShakePosition(new(14, 0), 0.35f).InRealTime();
        field.Object.Get<Area>().Tooltip(words);
        Host.Focus.Set(field);
    }
}
