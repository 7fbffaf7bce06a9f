namespace Rimvale.Game;

/// <summary>
/// The base class of the panels about the player's account. By default, a player who closes the panel with the cross or the back key is
/// signed out, because they haven't answered the panel's question. Their saved game doesn't change.
/// </summary>
public abstract class AccountSheet : VaziRiza
{
    // The column of texts, at the right of the coloured stage for pictures. X is the column's middle, measured from the panel's middle.
    protected const float ColumnX = 240;
    protected const float ColumnWidth = 592;

    protected const float StageX = -337;

    static readonly TextStyle HeadingStyle = TextStyles.Heading with { Size = 52 };

    /// <summary>For less important text on the panel's light background.</summary>
    protected static readonly TextStyle QuietStyle = TextStyles.Text with { Fill = Palette.DeepGrape, Weight = FontWeight.SemiBold };

    /// <summary>Whether the sign-in has ended, or continues without this panel.</summary>
    bool _hasLeftSignIn;

    protected Area Sheet { get; private set; } = null!;

    public override void OnClose()
    {
        if (IsClosing) return;
        game.fbManager.Logout();
        Leave(goesOn: false);
        // End this sign-in now. The player may begin another one before the panel has disappeared.
        EndSignIn();
    }

    /// <summary>Closes the panel without signing the player out.</summary>
    /// <param name="goesOn">
    /// Whether the sign-in continues, for instance in a panel that is open already. If not, the callbacks of the sign-in are called.
    /// </param>
    protected void Leave(bool goesOn)
    {
        _hasLeftSignIn = goesOn;
        base.OnClose();
        OnLeaving();
    }

    /// <summary>Called when the panel begins to close.</summary>
    protected virtual void OnLeaving() { }

    /// <summary>
    /// Tells the player why nothing has changed, and offers to try again. The usual reason is that the server didn't respond.
    /// </summary>
    protected void AskToTryAgain(Action tryAgain, string why = RVConstants.Alert_No_internet) => game.AskToTryAgain(() =>
    {
        if (!IsClosing) tryAgain();
    }, asker: this, why: why);

    /// <summary>
    /// Builds the panel with its heading and one line of text, and with a coloured stage for pictures at its left. It has a cross only if
    /// the back key closes it, too.
    /// </summary>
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
        if (ClosesWithBack) Sheet.RoundButton("icons/cross", "danger", OnClose).At(572, 364).IsCloseButton = true;
    }

    protected Label AddLine(Wording words, float y, TextStyle style, float height = 40)
    {
        var line = Sheet.Words(words, style).Sized(ColumnWidth, height).At(ColumnX, y);
        line.Align = Align.Start;
        return line;
    }

    protected override void OnRvDestroy() => EndSignIn();

    void EndSignIn()
    {
        if (_hasLeftSignIn) return;
        _hasLeftSignIn = true;
        game.facebookController.End();
    }
}
