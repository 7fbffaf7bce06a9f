/*
 * Builds a popup with one row each for the hoop, the help with aiming and the trophies of a court.
 * OnCreated takes the index and the trophies from the court itself, but looks up its model by
 * courtID for the hoop and the help. AddRow returns the row with its texts, so that OnCreated can
 * add the picture.
 */
namespace Rimvale.Game;

/// <summary>The rules of a court: the size of its hoop, the help with aiming, and the trophies that can be won there.</summary>
public sealed class CourtGameRulesPanel(WagerGateWayInfo court) : VaziRiza
{
    static readonly TextStyle Header = TextStyles.Text with { Size = 32, Weight = FontWeight.Bold };
    static readonly TextStyle Quiet = TextStyles.Text with { Fill = Color.FromHex("#55607F") };

    public override bool dismissPopupWithoutsideTouch => true;

    protected override void OnCreated()
    {
        var model = game.rgVDDataHolder.GetCourtModelWithID(court.courtID);
        // Without a model or a configuration for it, the text about the help gets 0 misses.
        var misses = game.rgVDDataHolder.GetAimGuideConfigModel(model?.aimGuideConfigID ?? "")?.numMissedForSlingShotInstructions ?? 0;
        var panel = this.Panel(new("courtrule_gamerules", Parameter: court.Index + 1), 848, 648, OnClose).At(0, 8);
        panel.Picture("icons/whistle", 176, 176).At(-388, 308).Object.Rotation = 14;
        panel.Words(new("courtrule_gamerules_desc", Parameter: court.Index + 1), Quiet).Sized(768, 40).At(0, 216);
        var hoop = AddRow(panel, 112, "courtrule_hoopsize", HoopSizeOf(model)).Part("Hoop").At(-302, 24);
        hoop.Object.Scale = new(0.56f);
        foreach (var part in (string[])["match/rim-back", "match/net", "match/rim-front"])
            hoop.Picture(part).Object.Position = Vector2.Zero;
        AddRow(panel, -40, "courtrule_aimassist", new("courtrule_aimassist_desc", Parameter: misses))
            .Picture("match/hand", 72, 92).At(-300, 0);
        AddRow(panel, -192, "courtrule_crowns", new("courtrule_crowns_desc", Parameter: court.maxTrophies))
            .Picture("icons/trophy").At(-300, 2);
    }

    /// <summary>
    /// The scale decides only if the size is "regular" or has no name: 1 gives the regular hoop,
    /// 1.2 the large one. Other names appear as they are. A court without a model has the regular
    /// hoop.
    /// </summary>
    static Wording HoopSizeOf(CourtModel? model) => model switch
    {
        { HoopSizeString: "narrow" } => "hoop_narrow",
        { HoopSizeString: "regular" or "" or null, HoopScale: <= 1 } or null => "hoop_regular",
        { HoopSizeString: "regular" or "" or null } => "hoop_large",
        { HoopSizeString: var size } => Wording.Plain(size),
    };

    static Area AddRow(Area panel, float y, Wording header, Wording description)
    {
        var row = panel.Part(header.Text, 768, 136).At(0, y);
        row.Picture("kit/list-row").Filling();
        // Both texts leave 168 free on the left. In a row 768 wide, a picture at x = -300 has its
        // centre 84 from the edge, in the middle of that space.
        var name = row.Words(header, Header).Filling(168, 30, 24, 62);
        var text = row.Words(description, Quiet).Filling(168, 70, 24, 22);
        name.Align = text.Align = Align.Start;
        return row;
    }
}
