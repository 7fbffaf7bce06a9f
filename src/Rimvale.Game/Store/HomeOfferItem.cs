/*
 * Draws a store tile in the home page's size and adapts it to what the tile holds. BuildContent
 * takes the wording and the picture's scale from whether the tile has contents, and Buy replaces
 * the base purchase with a rewarded video if the tile needs one.
 */
namespace Rimvale.Game;

/// <summary>An offer of the store on the home page: a bundle, or coins for watching a video.</summary>
sealed class HomeOfferItem(MainGameHandler game, StoreTile tile) : StoreItem(game, tile)
{
    public const float Width = 336;
    public const float Height = 384;

    static readonly TextStyle SmallStyle = LineStyle with { Size = 24 };

    protected override void BuildContent(Area on)
    {
        var isBundle = Tile.Contents.Count > 0;
        AddFace(on, "kit/tile-leaf");
        Rays.Build(on, 12, 1, 0.55f);
        on.Words(isBundle ? Wording.Plain(Tile.Name) : new Wording("box_coins", Parameter: Tile.Amount),
            TextStyles.Button with { Size = 34 }).Sized(Width - 48, 48).At(-2, 152);
        // Both lines use the same place, so a tile with an end time shows only its countdown, even
        // if it needs a video.
        if (Tile.End > 0) TimeLeft.Build(on, Game, Tile.End, "store_time_left", SmallStyle).At(0, 112);
        else if (Tile.NeedsVideo) on.Words("store_watch", SmallStyle).Sized(Width - 32, 36).At(0, 112);
        on.Picture("match/ball-shadow", 248, 40).At(0, -82).Alpha = 0.5f;
        AddThing(on, 0, -84, isBundle ? 0.62f : 1.2f, Width - 16, 264);
        AddPraise(on, Tile.Praise, 0, 72, 4);
        AddButton(on, 240, 80, 20, IsFree ? "confirm" : "secondary", 40);
    }

    protected override void Buy()
    {
        if (Tile.NeedsVideo) Game.adManager.ShowRewardVideo(AdPlacement.MainMenu, static _ => { });
        else base.Buy();
    }
}
