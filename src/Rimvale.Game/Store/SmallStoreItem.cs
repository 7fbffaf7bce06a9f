using System.Globalization;

namespace Rimvale.Game;

/// <summary>
/// The tile for most items of the store. Its parts are placed from the lower edge upwards. A tile of double height has a larger picture.
/// </summary>
public sealed class SmallStoreItem(MainGameHandler game, StoreTile tile) : StoreItem(game, tile)
{
    public const float Width = 264;
    public const float Height = 352;

    // Heights above the tile's lower edge, in points.
    const float Foot = 176;
    const float HighFoot = 302;
    const float NameY = 150;
    const float LineY = 120;
    const float PlateY = 192;

    const float BarWidth = 132;

    /// <summary>Whether the screen recommends this item.</summary>
    public bool IsMain { get; init; }

    bool IsHigh => Area.Height > 1.5f * Height;

    bool IsDeal => Tile.Category == VDConstants.STORE_DAILY_CARDS_CATEGORY;

    protected override void BuildContent(Area on)
    {
        var (width, bottom) = (Area.Width, -Area.Height / 2);
        AddFace(on,
            Tile.IsSoldOut ? "kit/tile-mist"
            : IsFree ? "kit/tile-leaf"
            : IsHigh ? "kit/tile-grape"
            : IsMain ? "kit/tile-gold"
            : "kit/tile-dusk");
        var isBundle = Tile.Contents.Count > 0;
        if (IsHigh) AddGlow(Rays.Build(on, 84, 1.3f, 0.8f));
        else if ((IsFree || isBundle || IsMain) && !Tile.IsSoldOut) Rays.Build(on, 66, 0.8f, 0.55f);

        var foot = bottom + (IsHigh ? HighFoot : Foot);
        if (Tile.RewardType != SG_REWARD_TYPE.CARD)
            on.Picture("match/ball-shadow", Tile.RewardType == SG_REWARD_TYPE.BALL ? 128 : 192, 24).At(0, foot + 2).Alpha = 0.6f;
        AddThing(on, 0, foot, IsHigh ? 1.5f : IsMain ? 1.2f : isBundle ? 0.6f : 1, width - 24, Area.Height - (IsHigh ? HighFoot : Foot));
        AddAmount(on, foot);
        AddPlate(on, IsHigh ? foot - 12 : bottom + PlateY);

        if (IsMain)
        {
            on.Words(Heading, TextStyles.Button with { Size = 40 }).Sized(width - 56, 56).At(0, bottom + 144);
        }
        else
        {
            on.Words(Heading, Write(NameStyle)).Sized(width - 32, 40).At(0, bottom + NameY);
            AddLine(on, bottom + LineY);
        }
        if (Tile.IsSoldOut) on.Words("store_tomorrow", Write(NameStyle)).Sized(width - 32, 60).At(0, bottom + 60);
        else if (IsMain) AddButton(on, width - 32, 88, 20, "main", 44);
        else AddButton(on, width - 32, 80, 20, IsFree ? "confirm" : "secondary", 36);

        var top = Area.Height / 2;
        if (Tile.Banner is not "") AddStar(on, Tile.Banner, width / 2 - 40, top - 40, 0.7f);
        // The star with the bonus is on the right, so the recommendation moves to the left.
        var isLeft = isBundle || Tile.Banner is not "";
        AddPraise(on, Tile.Praise, isLeft ? -44 : width / 2 - 56, top - 8, isLeft ? 5 : -4);
        if (Tile.Category != VDConstants.BALLS_CATEORY || Tile.End == 0) return;
        if (Tile.Discount > 0)
            AddStar(on, $"−{Tile.Discount}%", IsHigh ? width / 2 - 52 : 44 - width / 2, IsHigh ? top - 176 : top - 40, 0.7f);
        AddTime(on, IsHigh ? 0 : width / 2 - 88, IsHigh ? top - 72 : top - 8);
    }

    Wording Heading => Tile.RewardType switch
    {
        SG_REWARD_TYPE.COINS => new Wording("box_coins", Parameter: Tile.Amount),
        SG_REWARD_TYPE.CASH => new Wording("box_gems", Parameter: Tile.Amount),
        _ => Wording.Plain(Tile.Name),
    };

    /// <summary>Makes a text style dark if the item is sold out, because its tile is light then.</summary>
    TextStyle Write(TextStyle style) => Tile.IsSoldOut ? style with { Fill = Palette.Ink } : style;

    static void AddGlow(Area on)
    {
        var glow = on.Picture("boxes/glow");
        (glow.Object.Position, glow.Object.Scale) = (new(0, 74), new(1.5f));
        Sparkles.Build(on, (-88, 194, 0.7f), (92, 160, 0.9f), (-80, -60, 0.5f));
    }

    /// <summary>Adds the second line of text, such as the remaining time, how often a deal can still be bought, or the court.</summary>
    void AddLine(Area on, float y)
    {
        if (Tile.Contents.Count > 0)
        {
            if (Tile.End > 0) TimeLeft.Build(on, Game, Tile.End, "store_time_left", LineStyle, hasClock: false).At(0, y);
            return;
        }
        var (words, style) = this switch
        {
            { Tile.NeedsVideo: true } => ("store_watch", LineStyle),
            { IsDeal: true, IsFree: true } => ("store_gift", LineStyle),
            { IsDeal: true } => (new Wording("store_left", Parameter: Tile.Left), IsHigh ? LineStyle : FaintLineStyle),
            { Tile.RewardType: SG_REWARD_TYPE.BOX } =>
                (new Wording("court_number", Parameter: Game.gameSessionManager.MaxUnlockedCourt!.Index + 1), FaintLineStyle),
            { Tile.RewardType: SG_REWARD_TYPE.BALL } => LineOfBall(),
            _ => (Wording.Plain(Tile.Name), FaintLineStyle),
        };
        on.Words(words, Write(style)).Sized(Area.Width - 32, 32).At(0, y);
    }

    (Wording, TextStyle) LineOfBall()
    {
        var rarity = Game.rgVDDataHolder.GetBallItemWithID(Tile.ItemId)?.ballTypeEnum ?? CARD_BALL_TYPE.COMMON;
        var color = IsHigh ? Palette.Paper : Color.Mix(CommonCardResourceManager.GetcolorType(rarity), Color.White, 0.45f);
        return ($"rarity_{rarity.ToString().ToLowerInvariant()}_ball", LineStyle with { Fill = color });
    }

    /// <summary>Adds the number of copies of a card or ball, if there are several.</summary>
    void AddAmount(Area on, float foot)
    {
        if (Tile.Amount <= 1 || Tile.RewardType is not (SG_REWARD_TYPE.CARD or SG_REWARD_TYPE.BALL)) return;
        on.Text($"×{Tile.Amount.ToString(CultureInfo.CurrentCulture)}", TextStyles.Button with { Size = 44 })
            .Sized(90, 60).At(78, foot + 126);
    }

    /// <summary>If the item is a deal for a card or ball, adds a plate that shows how many copies the player has already.</summary>
    void AddPlate(Area on, float y)
    {
        if (!IsDeal || Tile.RewardType is not (SG_REWARD_TYPE.CARD or SG_REWARD_TYPE.BALL)) return;
        var plate = on.Part("Plate", 148, 34).At(0, y);
        plate.Picture("kit/pill").Filling().Color = Palette.Ink;
        if (Tile.IsNew || Tile.IsMax)
        {
            plate.Words(Tile.IsMax ? "max_level" : Tile.RewardType == SG_REWARD_TYPE.BALL ? "new_ball" : "new", LineStyle)
                .Filling(10, 2, 10, 2);
        }
        else if (Tile.RewardType == SG_REWARD_TYPE.BALL)
        {
            var words = plate.Words(new("you_have", Parameter: Tile.Owned), LineStyle);
            plate.Width = Math.Clamp(words.Measure().X + 32, plate.Width, Area.Width - 24);
            words.Filling(6, 2, 6, 2);
        }
        else
        {
            var isEnough = Tile.Owned >= Tile.Needed;
            // The bar has a minimum width, because its ends are round.
            var fill = Tile.Owned == 0 ? 0 : Math.Max(36, BarWidth * Math.Min(1, (float)Tile.Owned / Tile.Needed));
            if (fill > 0) plate.Picture(isEnough ? "cards/copies-fill-ready" : "cards/copies-fill", fill, 26).AtLeft(8);
            plate.Text($"{Tile.Owned}/{Tile.Needed}", TextStyles.Button with { Size = 22, OutlineWidth = 4, ShadowDrop = 2 })
                .Filling(10, 2, 10, 2);
        }
    }

    /// <summary>Adds the time until a ball's sale ends, or until a seasonal ball leaves the store.</summary>
    void AddTime(Area on, float x, float y)
    {
        var badge = AddBadge(on, x, y, 0);
        TimeLeft.Build(badge, Game, Tile.End, Tile.Discount > 0 ? "" : "only_time", LineStyle with { Weight = FontWeight.Bold })
            .At(0, 2)
            .Widen(badge, 36);
    }
}
