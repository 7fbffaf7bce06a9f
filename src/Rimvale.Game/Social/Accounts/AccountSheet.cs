namespace Rimvale.Game;

/// <summary>The base of the sheets about the account. Whoever leaves a question open by the cross or the back key is signed out: their game stays as it is.</summary>
public abstract class AccountSheet : VaziRiza
{
    // The column beside the stage, from the sheet's middle.
    protected const float ColumnX = 240;
    protected const float ColumnWidth = 592;

    protected const float StageX = -337;

    static readonly TextStyle HeadingStyle = TextStyles.Heading with { Size = 52 };

    /// <summary>On paper, beside something larger.</summary>
    protected static readonly TextStyle QuietStyle = TextStyles.Text with { Fill = Palette.DeepGrape, Weight = FontWeight.SemiBold };

    bool _isGoingOn;

    protected Area Sheet { get; private set; } = null!;

    public override void OnClose()
    {
        if (IsClosing) return;
        game.fbManager.Logout();
        Leave(goesOn: false);
    }

    /// <summary>Closes the sheet, and the player stays signed in.</summary>
    /// <param name="goesOn">Whether what follows is open by now, so that nobody hears of an end yet.</param>
    protected void Leave(bool goesOn)
    {
        _isGoingOn = goesOn;
        base.OnClose();
        OnLeaving();
    }

    /// <summary>The sheet is on its way out.</summary>
    protected virtual void OnLeaving() { }

    /// <summary>Tells why nothing has changed, which is mostly that the server didn't answer.</summary>
    protected void AskToTryAgain(Action tryAgain, string why = RVConstants.Alert_No_internet) => game.AskToTryAgain(() =>
    {
        if (!IsClosing) tryAgain();
    }, asker: this, why: why);

    /// <summary>Lays out a sheet with a stage at its left.</summary>
    protected void BuildSheet(Color color, Wording heading, Wording line)
    {
        Sheet = this.Part("Sheet", 1168, 744);
        Sheet.TakesTouches = true;
        Sheet.Picture("kit/panel-shadow").Filling(0, 16, 0, -16);
        Sheet.Picture("kit/panel").Filling();
        Sheet.Picture("kit/panel-stage").At(StageX, 5).Color = color;
        Sheet.Picture("kit/panel-stage-rays").At(StageX, 5);
        AddLine(heading, 292, HeadingStyle, 72);
        AddLine(line, 232, QuietStyle);
        Sheet.RoundButton("icons/cross", "danger", OnClose).At(572, 364).IsCloseButton = true;
    }

    protected Label AddLine(Wording words, float y, TextStyle style, float height = 40)
    {
        var line = Sheet.Words(words, style).Sized(ColumnWidth, height).At(ColumnX, y);
        line.Align = Align.Start;
        return line;
    }

    protected override void OnRvDestroy()
    {
        if (!_isGoingOn) game.facebookController.End();
    }
}
