namespace Rimvale.Game;

/// <summary>An alert as the player sees it.</summary>
/// <param name="alert">What it says.</param>
/// <param name="answered">Called with the answer when the alert begins to leave.</param>
/// <param name="closed">Called when it has gone.</param>
sealed class PopupController(AlertContainer alert, Action<string> answered, Action closed) : VaziRiza
{
    // Points.
    const float Width = 640;
    const float TextWidth = Width - 64;
    const float TextTop = 84;
    const float ButtonRoom = 178;
    const float ButtonGap = 16;
    const int MostLines = 4;

    /// <summary>The real seconds in which the player sees which button they pressed.</summary>
    const float PressSeconds = 0.4f;

    string? _answer;
    IDisposable? _backKeyLock;

    public override string panelName => RVConstants.Alert;

    protected override bool SkipPanelName => true;

    /// <summary>What the back key answers; nothing when the player must choose.</summary>
    string? BackAnswer =>
        alert.Buttons is [] ? RVConstants.Close
        : Has(RVConstants.Cancel) ? RVConstants.Cancel
        : Has(RVConstants.No) ? RVConstants.No
        : null;

    public override void OnClose()
    {
        if (BackAnswer is { } answer) Close(answer);
    }

    /// <summary>Takes the alert away with this answer, unless there is one already.</summary>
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
            // One that stands alone is as wide as its word needs.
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

    /// <summary>Finds the room in which the text has as few lines as it can, and these are about equally long.</summary>
    Vector2 FindRoom()
    {
        const float Step = 16;
        var text = this.Words(alert.Description);
        var most = MostLines * text.Measure().Y;
        text.Wraps = true;
        var width = TextWidth;
        var height = HeightAt(width);
        // Letters that shrink have no more room to give.
        while (width > 2 * Step && HeightAt(width - Step) <= height && text.FindFittingSize() >= text.Size) width -= Step;
        text.Object.DestroyNow();
        return height > most ? new(TextWidth, most) : new(width, height);

        float HeightAt(float width) => text.Sized(width, 0).Measure().Y;
    }

    bool Has(string button) => alert.Buttons.Any(it => it.Id == button);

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
            // All buttons stop answering at once.
            Object.Get<Area>().IgnoresTouches = true;
            // The back key isn't meant for what lies below either, as long as the alert is open.
            _backKeyLock ??= DisposeAtEnd(game.Holds.lockBackBtnAction.Take());
            Host.CurrentAction?.Await(this);
            Run(LeaveSoon());
        }

        // Also while the match stands still.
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
