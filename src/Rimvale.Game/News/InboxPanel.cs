/*
 * Shows the player's team invitations in one scrolling column with a row that opens the news and,
 * while one is due, a row for the survey. OnCreated calls Build first, because it creates Sheet,
 * on which the column and the departing letters hang, and has AddFigure draw the letterbox.
 * ShowLetters then matches the rows to the mailbox, at the start and again at each change signal.
 * A MailItem answers its own letter through the mailbox and leaves the list when that succeeds.
 */
namespace Rimvale.Game;

/// <summary>The panel with the invitations that the player has received, and a button to the news.</summary>
public sealed class InboxPanel() : ReadingPanel(1160, 732)
{
    const float RowWidth = 592;
    const float RowHeight = 144;
    /// <summary>
    /// The column's middle, counted from the sheet's middle. With rows 592 wide it spans -56 to
    /// 536, which leaves 44 to the stage at -100 and 44 to the sheet's edge at 580.
    /// </summary>
    const float RowX = 240;

    static readonly TextStyle Title = TextStyles.Text with { Size = 30, Weight = FontWeight.Bold };

    /// <summary>
    /// The ids of letters that have had a row here. None is taken out, so repeated signals add no
    /// second row, even for a letter that has flown off but is still listed.
    /// </summary>
    readonly HashSet<string> _shown = [];
    Stack _column = null!;
    Stack _letters = null!;
    Area _none = null!;

    public override string panelName => "InboxPanel";

    protected override void OnCreated()
    {
        Build("mail");
        _column = Sheet.Scroll(RowWidth, 656, hasBar: false).At(RowX, 0).Column();
        _none = _column.Part("None", RowWidth, 280);
        _none.Paragraph("mail_none", 520, 120, Title);
        // Letters get a stack of their own, because ShowLetters takes each child for a letter and
        // its name for the letter's id. Other rows must stay outside it.
        _letters = _column.Part("Letters", RowWidth).Object.Add(new Stack { IsColumn = true, Gap = 16, FitsContent = true });

        var news = game.Managers!.newsManager;
        var newest = news.News is [var first, ..] ? news.InsertPlayerName(first.offerTitle) : "";
        var unread = AddRow("icons/news", "news", Wording.Plain(newest), "mail_read", () =>
        {
            Hide();
            game.OpenPanel(new RVNewsPanel());
        }).Badge(news.Unread).AtTopLeft(86, 10);
        Listen(news.OnChanged, () => unread.Count = news.Unread);
        if (game.survey.IsDue)
        {
            var survey = AddRow("icons/question", "survey", "survey_line", "mail_open", game.survey.DisplaySurveyPopup).Object;
            // Checks again instead of just hiding the row, because an answer moves on to the next
            // survey and keeps the counted days. With 5 days counted, a next survey that needs 3
            // is due at once.
            Listen(game.survey.OnAnswered, () => survey.IsOn = game.survey.IsDue);
        }
        Listen(game.Mailbox.OnChanged, ShowLetters);
        ShowLetters();
        // Ask the server for new invitations. It only reports them by itself while the player is connected to the chat.
        game.vdApiHandler.GetMail();
    }

    protected override void AddFigure()
    {
        Sheet.Picture("match/ball-shadow", 184, 28).At(StageX - 32, -230);
        var box = Sheet.Picture("mail/letterbox").Object;
        box.Position = new(StageX - 32, -230);
        var gull = Sheet.Picture("results/guest-gull").Object;
        (gull.Position, gull.Scale) = (new(StageX + 260, 420), new(1.1f));
        gull.Get<Area>().Picture("icons/mail", 72, 72).At(-76, 26).Object.Rotation = 14;
        gull.TweenPosition(new(StageX - 16, 190), 0.5f).Ease(Easing.OutBack).Delay(0.2f).InRealTime();
    }

    /// <summary>
    /// Adds the invitations that aren't shown yet, and removes those that no longer exist. Both can happen while the panel is open.
    /// </summary>
    void ShowLetters()
    {
        var letters = game.Mailbox.Letters;
        // The copy is needed because destroying a row changes the children being walked. Rows that
        // FlyOff has moved to the sheet are no longer among them and finish their flight.
        foreach (var row in _letters.Object.Children.Where(row => letters.All(mail => mail.id != row.Name)).ToList()) row.Destroy();
        foreach (var mail in letters)
            if (_shown.Add(mail.id))
                _letters.Part(mail.id, RowWidth, RowHeight).Object.Add(new MailItem(game, mail, Sheet));
        _none.Object.IsOn = letters.Count == 0;
        _letters.Object.IsOn = !_none.Object.IsOn;
        game.Mailbox.MarkSeen();
    }

    /// <summary>
    /// The row is returned so that the caller can add a badge or switch it off. Texts end at 136 +
    /// 230 = 366 and the button starts at 592 - 32 - 176 = 384, so there is little room to widen
    /// either.
    /// </summary>
    Area AddRow(string icon, Wording name, Wording line, Wording button, Action open)
    {
        var row = _column.Part("Row", RowWidth, RowHeight);
        row.Picture("kit/list-row").Filling();
        row.Picture(icon, 92, 92).AtLeft(30, 4).Object.Rotation = 4;
        var title = row.Words(name, Title).Sized(230, 40).AtLeft(136, 20);
        title.Align = Align.Start;
        var text = row.Words(line, Small).Sized(230, 34).AtLeft(136, -16);
        text.Align = Align.Start;
        row.SecondaryButton(button, open).Sized(176, 88).AtRight(32, 2);
        return row;
    }

    /// <summary>An invitation to a team.</summary>
    /// <param name="sky">The area across which the letter flies away.</param>
    sealed class MailItem(MainGameHandler game, EmailModel mail, Area sky) : Component, IUIParent
    {
        protected override void OnCreated()
        {
            this.Picture("mail/letter").Filling();
            this.Picture("mail/stamp").AtLeft(32, 3).Object.Rotation = 4;
            var team = this.Text(Mailbox.TeamOf(mail).Name, Title).Sized(236, 40).AtLeft(136, 20);
            var line = this.Words("mail_invites", Small).Sized(236, 34).AtLeft(136, -16);
            team.Align = line.Align = Align.Start;
            this.SquareButton("icons/check", "confirm", Accept).Sized(84, 88).AtRight(124, 2);
            this.SquareButton("icons/cross", "danger", Reject).Sized(84, 88).AtRight(32, 2);
        }

        void Accept() => game.Mailbox.Accept(mail, OnceWhileAlive<bool>(isIn =>
        {
            if (isIn) FlyOff(new(-900, 500), turn: 30);
        }));

        void Reject() => game.Mailbox.Decline(mail, OnceWhileAlive<bool>(isDeclined =>
        {
            if (isDeclined) FlyOff(new(60, -900), turn: -40);
        }));

        void FlyOff(Vector2 way, float turn)
        {
            Object.Get<Area>().SubtreeIgnoresTouches = true;
            // Takes the letter out of the stack and the scroll view, which would otherwise hold it
            // in its place. The target below is computed after this, so that it is relative to the
            // sheet.
            Object.SetParent(sky.Object);
            Object.TweenRotation(turn, 0.45f).Ease(Easing.InQuad).InRealTime();
            Object.TweenPosition(Object.Position + way, 0.45f).Ease(Easing.InQuad).InRealTime().Then(Object.Destroy);
        }
    }
}
