/*
 * Draws a tile of full shelf height in one of two layouts. BuildContent first adds the face, rays
 * and glow, then calls DrawBundle if the tile has contents, or DrawHeap if not. The button comes
 * last and is shared by both layouts.
 */
using System.Globalization;

namespace Rimvale.Game;

/// <summary>A tile as high as a whole shelf. It shows a bundle with its contents, or the largest pack of coins or gems.</summary>
public sealed class LargeStoreItem(MainGameHandler game, StoreTile tile) : StoreItem(game, tile)
{
    public const float Width = 432;
    public const float Height = 784;

    /// <summary>
    /// Positions count upwards from the tile's centre, so Middle - n lies n below the upper edge:
    /// Middle - 82 is 392 - 82 = 310.
    /// </summary>
    const float Middle = Height / 2;

    static readonly TextStyle TitleStyle = TextStyles.Heading;

    protected override void BuildContent(Area on)
    {
        AddFace(on, Tile.RewardType == SG_REWARD_TYPE.CASH ? "kit/tile-grape" : "kit/tile-gold");
        var light = Rays.Build(on, 22, 1.7f, Tile.Contents.Count > 0 ? 0.55f : 0.8f);
        var glow = light.Picture("boxes/glow");
        (glow.Object.Position, glow.Object.Scale) = (new(0, 18), new(2));
        if (Tile.Contents.Count > 0) DrawBundle(on, light);
        else DrawHeap(on);
        AddButton(on, Width - 32, 116, 24, "main", 56);
    }

    void DrawBundle(Area on, Area light)
    {
        var floor = light.Part("Floor", Width, 276).AtBottom();
        floor.Object.Add(new Box { Color = Palette.Ink.WithAlpha(0.3f) });
        on.Paragraph(Wording.Plain(Tile.Name), Width - 40, 136, TitleStyle).At(-4, Middle - 82);
        if (Tile.End > 0) TimeLeft.Build(on, Game, Tile.End, "store_time_left", NameStyle).At(0, Middle - 170);
        on.Picture("match/ball-shadow", 320, 42).At(0, Middle - 488).Alpha = 0.5f;
        AddThing(on, 0, Middle - 490, 1, Width - 20, 476);
        Sparkles.Build(on, (-152, -10, 0.9f), (172, 32, 0.7f), (66, 166, 0.8f));
        AddPraise(on, Tile.Praise, 0, Middle - 216, 4);
        // BuildContent calls this only if there are contents, so the count is never zero here.
        // Three contents get 402 / 3 = 134 each.
        var step = (Width - 30) / Tile.Contents.Count;
        for (var i = 0; i < Tile.Contents.Count; i++)
        {
            // Centres the row: three contents are at -134, 0 and 134. The float divisor matters
            // for even counts: two are at -100.5 and 100.5, but whole-number division would give 0
            // and 201.
            var (thing, x) = (Tile.Contents[i], step * (i - (Tile.Contents.Count - 1) / 2f));
            StorePicture.DrawSmall(on.Part("Content").At(x, Middle - 564), Game, thing);
            var amount = thing.value.ToString("N0", CultureInfo.CurrentCulture);
            on.Text(thing.rewardType is SG_REWARD_TYPE.COINS or SG_REWARD_TYPE.CASH ? amount : $"×{amount}",
                TextStyles.Button with { Size = 28, OutlineWidth = 5 })
                .Sized(step - 4, 40).At(x, Middle - 616);
        }
    }

    void DrawHeap(Area on)
    {
        on.Paragraph(new(Tile.RewardType == SG_REWARD_TYPE.CASH ? "box_gems" : "box_coins", Parameter: Tile.Amount), Width - 60, 160,
            TitleStyle with { Size = 68 })
            .At(-4, Middle - 100);
        on.Picture("match/ball-shadow", 352, 46).At(0, Middle - 540).Alpha = 0.5f;
        AddThing(on, 4, Middle - 544, 1.58f, 0, 0);
        on.Text(Tile.Name, NameStyle with { Fill = Palette.Ink }).Sized(Width - 60, 40).At(0, Middle - 602);
        // The star is right of the centre and the praise left of it, so a tile can show both.
        if (Tile.Banner is not "") AddStar(on, Tile.Banner, 132, Middle - 248, 1);
        AddPraise(on, Tile.Praise, -118, Middle - 232, 6);
    }
}
