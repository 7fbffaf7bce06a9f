namespace Rimvale.Game;

/// <summary>A wide tile for the only offer in a panel, with the picture on the left, and the text and the button beside it.</summary>
public sealed class WideStoreItem(MainGameHandler game, StoreTile tile) : StoreItem(game, tile)
{
    public const float Width = 768;
    public const float Height = 312;

    const float Side = 184;
    const float TextX = 176;

    protected override void BuildContent(Area on)
    {
        AddFace(on, IsFree ? "kit/tile-leaf" : "kit/tile-gold");
        Rays.Build(on, 6, 2, 0.6f, x: -Side);
        on.Picture("match/ball-shadow", 272, 36).At(-Side, -88).Alpha = 0.5f;
        AddThing(on, -Side, -90, 1.43f, 0, 0);
        on.Words(new(Tile.RewardType == SG_REWARD_TYPE.CASH ? "box_gems" : "box_coins", Parameter: Tile.Amount), TextStyles.Heading)
            .Sized(380, 72).At(TextX - 4, 72);
        on.Words(Tile.NeedsVideo ? "store_watch" : Wording.Plain(Tile.Name), NameStyle).Sized(380, 40).At(TextX, 22);
        var button = AddButton(on, 304, 108, 32, "main", 48);
        button.Object.Position += new Vector2(TextX, 0);
    }
}
