namespace Rimvale.Game;

/// <summary>The letterbox: what came for the player, and the way to the news.</summary>
public sealed class InboxPanel() : ReadingPanel(1160, 732)
{
    const float RowWidth = 592;
    const float RowX = 240;

    static readonly TextStyle Title = TextStyles.Text with { Size = 30, Weight = FontWeight.Bold };

    public override string panelName => "InboxPanel";

    protected override void OnCreated()
    {
        Build("mail");
        Sheet.Paragraph("mail_none", 520, 120, Title).At(RowX, 120);
        var newest = game.managers!.newsManager is { News: [var news, ..] } manager ? manager.Address(news.offerTitle) : "";
        AddRow("icons/news", "news", Wording.Plain(newest), "mail_read", -170, () =>
        {
            Hide();
            game.OpenPanel(new RVNewsPanel());
        });
        if (game.survey.IsDue) AddRow("icons/question", "survey", "survey_line", "mail_open", -300, game.survey.DisplaySurveyPopup);
    }

    protected override void AddFigure()
    {
        var box = Sheet.Picture("mail/letterbox").Object;
        box.Position = new(StageX - 32, -230);
        var gull = Sheet.Picture("results/guest-gull").Object;
        (gull.Position, gull.Scale) = (new(StageX + 260, 420), new(1.1f));
        gull.TweenPosition(new(StageX - 16, 190), 0.5f).Ease(Easing.OutBack).Delay(0.2f).InRealTime();
    }

    void AddRow(string icon, Wording name, Wording line, Wording button, float y, Action open)
    {
        var row = Sheet.Part("Row", RowWidth, 112).At(RowX, y);
        row.Picture("kit/list-row").Filling();
        row.Picture(icon, 88, 88).AtLeft(26, 2).Object.Rotation = 4;
        var title = row.Words(name, Title).Sized(230, 40).AtLeft(132, 20);
        title.Align = Align.Start;
        var text = row.Words(line, Small).Sized(230, 34).AtLeft(132, -20);
        text.Align = Align.Start;
        row.SecondaryButton(button, open).Sized(176, 80).AtRight(24, 2);
    }
}
