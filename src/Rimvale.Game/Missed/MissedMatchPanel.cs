namespace Rimvale.Game;

/// <summary>
/// The panel that tells the player how a match ended while they were away, and which coins and trophies it cost or brought them.
/// </summary>
public sealed class MissedMatchPanel(MissedMatch match) : VaziRiza
{
    const float Width = 640;
    const float Face = 280;
    const float Lower = 100;

    static readonly TextStyle Amount = TextStyles.Heading with { Size = 48 };

    bool HasChanged => match.coins != 0 || match.trophies != 0;

    public override void OnClose()
    {
        if (!IsClosing) game.MissedMatches.MarkSeen(match.match_id);
        base.OnClose();
    }

    protected override void OnCreated()
    {
        // A match that doesn't count has another heading, because the player may not have missed it.
        var panel = this.Panel(match.end == MissedEnd.Void ? RVConstants.Alert : "missed", Width, match.end == MissedEnd.Void ? 360 : 440)
            .At(0, -Lower);
        var words = match.end switch { MissedEnd.Won => "missed_won", MissedEnd.Void => "missed_void", _ => "missed_lost" };
        panel.Paragraph(new(words, Parameter: match.opponent), Width - 96, 96).AtTop(72);
        if (match.end != MissedEnd.Void) AddChange(panel);
        panel.ConfirmButton("ok", OnClose).Sized(280, 96).AtBottom(40);
        AddFace(panel);
    }

    /// <summary>Adds the opponent's face, which looks over the panel's upper edge.</summary>
    void AddFace(Area panel)
    {
        var face = this.Part("Face", Face, Face).At(0, panel.Height / 2 - Lower + 112);
        face.Object.Order = 0;
        face.Picture("results/face-opponent").Object.Scale = new(Face / 128);
        var portrait = face.Portrait(Host.Art["portraits/ball"], 0.88f * Face, hasFrame: false);
        Run(new PlayerPictures(game).Find(match.face, picture => portrait.Picture = picture));
    }

    void AddChange(Area panel)
    {
        var row = panel.Part("Change", Width - 96, 88).AtTop(176);
        row.Picture("kit/list-row").Filling();
        if (!HasChanged)
        {
            row.Words("missed_nothing").Filling(16, 8, 16, 8);
            return;
        }
        (string Icon, long Amount)[] changes =
            [.. new[] { ("icons/coin", match.coins), ("icons/trophy", match.trophies) }.Where(static it => it.Item2 != 0)];
        foreach (var (place, (icon, amount)) in changes.Index())
        {
            var part = row.Part("Amount").At(256 * (place - (changes.Length - 1) / 2f), 0);
            var words = part.Text($"{(amount < 0 ? "−" : "+")}{ResultsStage.Write(Math.Abs(amount))}",
                Amount with { Fill = amount < 0 ? Palette.Berry : Palette.Gold });
            var width = MathF.Min(words.Measure().X, 168);
            part.Picture(icon, 64, 64).At(-(width + 8) / 2, 0);
            words.Sized(width + 2, 64).At(36, 0);
        }
    }
}
