namespace Rimvale.Game;

/// <summary>The popup in which the player chooses a name. A shirt shows how the name looks.</summary>
public sealed class UserNameChangeController : VaziRiza
{
    TextField nameInputField = null!;
    Area _shirt = null!;
    Label _name = null!;
    Button _save = null!;

    public override bool dismissPopupWithoutsideTouch => true;

    protected override void OnCreated()
    {
        var panel = this.Panel("profile_name", 1036, 440, OnClose).At(0, -30);
        panel.Object.Find("Ribbon")!.Get<Area>().AtTop(-36, 182);
        AddShirt(panel);
        nameInputField = panel.Field(544, "profile_name", PlayerName.MaxLetters, PlayerName.Takes).Sized(544, 96).At(182, 66);
        nameInputField.Label.Size = 40;
        nameInputField.SetQuietly(PlayerName.Filter(game.gameSessionManager.ProfileName));
        nameInputField.Changed += OnNameChanged;
        nameInputField.Ended += OnTypingEnded;
        _save = panel.MainButton("save", OnConfirmButtonClick).Sized(544, 116).At(182, -104);
        _save.Face!.FindBelow<Label>()!.Size = 52;
        ShowName();
    }

    protected override void OnStarted()
    {
        Host.Focus.Set(nameInputField);
        // Select the old name, so that typing replaces it.
        nameInputField.SelectAll();
    }

    void GoOnTyping()
    {
        if (IsDestroyed) return;
        Host.Focus.Set(nameInputField);
        var end = nameInputField.Text.Length;
        nameInputField.Select(end, end);
    }

    void Tell(Wording words)
    {
        nameInputField.Object.Get<Area>().Tooltip(words);
        GoOnTyping();
    }

    void AddShirt(Area panel)
    {
        _shirt = panel.Part("Shirt");
        (_shirt.Object.Position, _shirt.Object.Rotation, _shirt.Object.Scale) = (new(-302, 54), 5, new(1.04f));
        _shirt.Picture("profile/shirt").Object.Position = Vector2.Zero;
        var style = TextStyles.TextOnDark with { Size = 60, Weight = FontWeight.Bold, UpperCase = true };
        _name = _shirt.Text("", style).Sized(196, 76).At(0, 73);
        _shirt.Text("7", style with { Size = 180 }).At(0, -47);
    }

    void OnNameChanged(string name)
    {
        ShowName();
        _shirt.Object.StopTweens();
        _shirt.Object.Rotation = 5;
        _shirt.Object.PunchRotation(2.5f, 0.3f, 2).InRealTime();
    }

    /// <summary>
    /// Lets the keys that end the typing act on the whole popup: Enter saves the name, and the back key closes the popup.
    /// </summary>
    void OnTypingEnded(string name)
    {
        if (Host.Input.WasPressed(Key.Enter)) _save.Click();
        else if (Host.Input.WasPressed(Key.Back)) game.AndroidNativeHandle.OnBackButtonAction();
    }

    void ShowName() => _name.Text = nameInputField.Text;

    void OnConfirmButtonClick()
    {
        var name = nameInputField.Text.Trim(' ');
        if (name is "") Tell("enter_valid_name");
        else if (IsKept(name)) OnClose();
        else UpdateNameToVD(name);
    }

    /// <summary>
    /// Whether the player has kept their old name. If the old name is longer than today's limit, the field shows it shortened. That doesn't
    /// count as a change.
    /// </summary>
    bool IsKept(string name)
    {
        var old = game.gameSessionManager.ProfileName;
        return name == old || PlayerName.IsTooLong(old) && name == PlayerName.Filter(old).Trim(' ');
    }

    void UpdateNameToVD(string name) => game.gameSessionManager.UpdateNewUserName(
        name,
        OnceWhileAlive<bool>(isTaken =>
        {
            if (isTaken) OnClose();
            else Tell("failed_to_update");
        }),
        left: GoOnTyping);
}
