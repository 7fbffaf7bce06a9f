namespace Rimvale.Game;

/// <summary>The panel that shows an alert.</summary>
/// <param name="alert">The alert to show.</param>
/// <param name="answered">Called with the answer when the panel starts to close.</param>
/// <param name="closed">Called when the panel has closed.</param>
sealed class PopupController(AlertContainer alert, Action<string> answered, Action closed) : VaziRiza
{
    // Sizes and positions, in points.
    const float Width = 640;
    const float TextWidth = Width - 64;
    const float TextTop = 84;
    const float ButtonRoom = 178;
    const float ButtonGap = 16;

    const int MaxLines = 4;

    /// <summary>
    /// The real seconds between the press of a button and the closing of the panel, so that the player sees which button it was.
    /// </summary>
    const float PressSeconds = 0.4f;

    string? _answer;
    IDisposable? _backKeyLock;

    public override string panelName => RVConstants.Alert;

    protected override bool SkipPanelName => true;

    /// <summary>The answer that the back key gives. Null if the player must choose a button.</summary>
    string? BackAnswer => alert.Buttons is [] ? RVConstants.Close : alert.BackAnswer;

    public override void OnClose()
    {
        if (BackAnswer is { } answer) Close(answer);
    }

    /// <summary>Closes the panel with an answer, unless it already has one.</summary>
    public void Close(string answer)
    {
        if (_answer is not null) return;
        _answer = answer;
        Leave();
    }

    protected override void OnCreated()
    {
        var room = FindRoom();
        var panel = this.Panel(alert.Title, Width, TextTop + room.Y + (alert.Buttons is [] ? 64 : ButtonRoom),
            alert.Buttons is [] ? OnClose : null);
        panel.Paragraph(alert.Description, room.X, room.Y).AtTop(TextTop);
        var shared = (TextWidth + ButtonGap) / Math.Max(1, alert.Buttons.Count) - ButtonGap;
        for (var i = 0; i < alert.Buttons.Count; i++)
        {
            var button = AddButton(panel, alert.Buttons[i]).Sized(TextWidth, 96);
            // A single button is only as wide as its text needs.
            var width = alert.Buttons.Count > 1 ? shared : Math.Clamp(button.Object.FindBelow<Label>()!.Measure().X + 80, 280, TextWidth);
            button.Sized(width, 96).AtBottom(40, (i - (alert.Buttons.Count - 1) / 2f) * (width + ButtonGap));
        }
        if (alert.AnalyticsId == RVConstants.Alert_No_internet) GoatOnMast.Build(this, panel);
        alert.Decorate?.Invoke(this, panel);
    }

    protected override void OnRVEnable()
    {
        if (BackAnswer is null) _backKeyLock = DisposeAtEnd(game.Holds.lockBackBtnAction.Take());
    }

    protected override void OnCloseButtonAction() => closed();

    protected override void OnRvDestroy() =>
        game.runTimeInfoHandler.connectionALertType = game.runTimeInfoHandler.EventdebugResponseStr = "";

    /// <summary>
    /// Returns the size of the text area: as narrow as possible without an additional line, so that all lines are about equally long.
    /// </summary>
    Vector2 FindRoom()
    {
        const float Step = 16;
        var text = this.Words(alert.Description);
        var most = MaxLines * text.Measure().Y;
        text.Wraps = true;
        var width = TextWidth;
        var height = HeightAt(width);
        // Stop before the width gets too small for the longest word, because the whole text would be shrunk to fit.
        while (width > 2 * Step && HeightAt(width - Step) <= height && text.FindFittingSize() >= text.Size) width -= Step;
        text.Object.DestroyNow();
        return height > most ? new(TextWidth, most) : new(width, height);

        float HeightAt(float width) => text.Sized(width, 0).Measure().Y;
    }

    Button AddButton(Area panel, AlertButton answer)
    {
        var button = answer.Id switch
        {
            RVConstants.Cancel or RVConstants.Close or RVConstants.Quit or RVConstants.No => panel.DangerButton(answer.Label, Press),
            RVConstants.Yes or RVConstants.Ok or RVConstants.Try_Again or RVConstants.RELOAD or RVConstants.UpgradeNow =>
                panel.ConfirmButton(answer.Label, Press),
            _ => panel.SecondaryButton(answer.Label, Press),
        };
        button.IsCostlyOrFinal = answer.Id == RVConstants.Quit;
        if (answer.Icon is not null && button.Object.FindBelow<Label>() is { } label)
            (label.IsRich, label.Pictures, label.Text) = (true, [Host.Art[answer.Icon]], $"<sprite=0> {Label.Escape(label.Text)}");
        return button;

        void Press()
        {
            if (_answer is not null) return;
            _answer = answer.Id;
            alert.Pressed?.Invoke(answer.Id);
            // From now on, no button reacts to touches.
            Object.Get<Area>().SubtreeIgnoresTouches = true;
            // The alert stays open for a moment. Meanwhile, the back key must not act on the panels below it.
            _backKeyLock ??= DisposeAtEnd(game.Holds.lockBackBtnAction.Take());
            Host.CurrentAction?.Await(this);
            Run(LeaveSoon());
        }

        // Uses real seconds, because the match may be paused.
        IEnumerator<Wait> LeaveSoon()
        {
            yield return Wait.RealSeconds(PressSeconds);
            Leave();
        }
    }

    void Leave()
    {
        Release(_backKeyLock);
        base.OnClose();
        answered(_answer!);
    }
}
