namespace Rimvale.Game;

/// <summary>The tab for who has no team yet.</summary>
sealed class JoinRoomPanel : SocialTab
{
    // The middle of the room beside the rail and below the top bar.
    const float Axis = 88;

    static readonly (string Picture, float X, float Y, float Scale, float Turn)[] Badges =
        [("badges/fox-large", -300, 70, 1.5f, 8), ("badges/owl-large", 300, 70, 1.5f, -8), ("badges/goat-large", 0, 100, 2, 0)];

    public override Wording Name => "social_find";

    public override string Icon => "icons/shield";

    public override IEnumerable<string> Pictures => Badges.Select(static badge => badge.Picture);

    public override IEnumerator<Wait> Build()
    {
        foreach (var (picture, x, y, scale, turn) in Badges)
        {
            var badge = this.Picture(picture).At(Axis + x, y).Object;
            (badge.Scale, badge.Rotation) = (new(scale), turn);
        }
        this.Words("menu_teams_to_come", TextStyles.Heading).Sized(1400, 80).At(Axis, -300);
        yield break;
    }
}
