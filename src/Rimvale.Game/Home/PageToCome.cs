namespace Rimvale.Game;

/// <summary>A page that isn't ready yet: what will be there, and a line that says so.</summary>
sealed class PageToCome(string name, Wording line, params PageToCome.Thing[] things) : MenuPage
{
    // The middle of the room beside the rail and below the top bar.
    const float Axis = 88;

    const string Shine = "leagues/shine";

    public override string panelName => name;

    public override IEnumerable<string> Pictures => things.Select(static thing => thing.Picture);

    public static PageToCome Teams() => new(
        RVConstants.TeamPanel,
        "menu_teams_to_come",
        new(Shine, 0, 90),
        new("badges/fox-large", -300, 70, 1.5f, 8),
        new("badges/owl-large", 300, 70, 1.5f, -8),
        new("badges/goat-large", 0, 100, 2));

    public override IEnumerator<Wait> Build()
    {
        foreach (var thing in things)
        {
            var picture = this.Picture(thing.Picture).At(Axis + thing.X, thing.Y).Object;
            (picture.Scale, picture.Rotation) = (new(thing.Scale), thing.Turn);
            if (thing.Picture == Shine) picture.TweenRotation(-360, 90).Loop().InRealTime();
        }
        this.Words(line, TextStyles.Heading).Sized(1400, 80).At(Axis, -300);
        yield break;
    }

    /// <param name="X">Its middle, from the page's axis.</param>
    internal sealed record Thing(string Picture, float X, float Y, float Scale = 1, float Turn = 0);
}
