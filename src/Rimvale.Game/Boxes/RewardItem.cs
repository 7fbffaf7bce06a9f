using System.Globalization;

namespace Rimvale.Game;

/// <summary>
/// A reward with the size of a card, 300 × 400 points: a card with its copies, a ball, or a heap of coins, gems or tickets. It also shows
/// the amount.
/// </summary>
/// <param name="isTile">Whether the reward is drawn as a tile, to be shown beside others.</param>
/// <param name="isDoubled">Whether an amount of coins or gems is shown as two equal halves, such as "50 + 50".</param>
public sealed class RewardItem(MainGameHandler game, BoxRewardsInfo info, bool isTile, bool isDoubled = false) : Component, IUIParent
{
    const float FillSeconds = 0.5f;

    static readonly TextStyle AmountStyle = TextStyles.Heading with { Size = 68, OutlineWidth = 8, ShadowDrop = 6 };
    static readonly TextStyle NameStyle = TextStyles.Heading with { Size = 44, OutlineWidth = 5 };
    static readonly TextStyle PlateStyle = TextStyles.Heading with { Size = 42, OutlineWidth = 5 };

    Label? _amount;
    CardPicture? _card;
    int _copies;
    Area? _new;
    Area? _plate;
    Area? _bonusPlate;

    /// <summary>The rarity of the reward. Everything but cards and balls counts as epic.</summary>
    public CARD_BALL_TYPE Rarity => RarityOf(game, info);

    public static RewardItem Build(IUIParent on, MainGameHandler game, BoxRewardsInfo info, bool isTile, bool isDoubled = false) =>
        on.Part($"{info.rewardType}", CardPicture.Width, CardPicture.Height).Object.Add(new RewardItem(game, info, isTile, isDoubled));

    public static CARD_BALL_TYPE RarityOf(MainGameHandler game, BoxRewardsInfo info) => info.rewardType switch
    {
        SG_REWARD_TYPE.CARD => game.rgVDDataHolder.GetCardItemWithID(info.id)?.cardTypeEnum ?? CARD_BALL_TYPE.COMMON,
        SG_REWARD_TYPE.BALL => game.rgVDDataHolder.GetBallItemWithID(info.id)?.ballTypeEnum ?? CARD_BALL_TYPE.COMMON,
        _ => CARD_BALL_TYPE.EPIC,
    };

    /// <summary>Returns the images that only this reward needs, for loading them before it is shown.</summary>
    public static IEnumerable<Picture> PicturesOf(MainGameHandler game, BoxRewardsInfo info)
    {
        var art = game.commonCardResourceManager;
        return info.rewardType switch
        {
            SG_REWARD_TYPE.CARD => new[] { art.GetCardImage(info.id), art.GetCardBorderIcon(RarityOf(game, info)) }.OfType<Picture>(),
            SG_REWARD_TYPE.BALL => [art.GetBallIconImage(info.id)!],
            _ => [art.GetCoinOrGemIcon(info.rewardType)!],
        };
    }

    /// <summary>Lets the "new" badge and the number of copies pop up, and counts up the amount or the card's progress bar.</summary>
    public void Announce()
    {
        if (_plate is { } plate) Pop(plate, 0);
        if (_bonusPlate is { } bonus) Pop(bonus, 0.12f);
        if (_new is { } badge) Pop(badge, 0.08f);
        if (_amount is { } amount)
            Object.TweenNumber(0, 1, FillSeconds, part => amount.Text = Write((long)Math.Round(info.value * (double)part)))
                .Ease(Easing.OutCubic).InRealTime();
        if (_card is not { } card) return;
        var before = _copies - (int)info.value;
        Object.TweenNumber(0, 1, FillSeconds, part => card.ShowCopies(before + (int)MathF.Round(part * info.value)))
            .Ease(Easing.OutQuad).Delay(0.12f).InRealTime();

        void Pop(Area it, float delay)
        {
            it.Object.IsOn = true;
            it.Object.Scale = Vector2.Zero;
            it.Object.TweenScale(1, 0.25f).Ease(Easing.OutBack).Delay(delay).InRealTime();
        }
    }

    protected override void OnCreated()
    {
        switch (info.rewardType)
        {
            case SG_REWARD_TYPE.CARD when game.rgVDDataHolder.GetCardItemWithID(info.id) is { } card:
                AddCard(card);
                break;
            case SG_REWARD_TYPE.BALL:
                AddBall();
                break;
            case SG_REWARD_TYPE.CASH:
                AddHeap("icons/gem", "kit/tile-grape");
                break;
            case SG_REWARD_TYPE.TICKET:
                AddHeap("icons/ticket", "kit/tile-sky");
                break;
            default:
                AddHeap("icons/coin", "kit/tile-gold");
                break;
        }
        if (info.IsNew) _new = AddNew();
        // Tiles show the plates and the "new" badge at once. For other rewards, Announce shows them later.
        if (isTile) return;
        foreach (var part in (Area?[])[_plate, _bonusPlate, _new])
            if (part is not null)
                part.Object.IsOn = false;
    }

    void AddCard(CardModel card)
    {
        var session = game.gameSessionManager;
        var place = this.Part("Card");
        Show();
        AddPlates();
        // A press on a tile opens the card's details, where the player can upgrade it.
        if (isTile) Listen(session.OnCollectionChanged, Show);

        void Show()
        {
            _card?.Object.Destroy();
            _copies = session.GetCardCount(card.CardID);
            var needed = card.GetNextUpgrade(session.GetCardLevel(card.CardID))?.cardCount ?? 0;
            _card = CardPicture.Build(place, game, card)
                .WithLevel(session.GetCardLevel(card.CardID))
                .WithCopies(isTile ? _copies : _copies - (int)info.value, needed);
        }
    }

    void AddBall()
    {
        var ball = game.rgVDDataHolder.GetBallItemWithID(info.id);
        if (isTile) AddTile(Rarity switch
        {
            CARD_BALL_TYPE.UNCOMMON => "kit/tile-leaf",
            CARD_BALL_TYPE.RARE => "kit/tile-sky",
            CARD_BALL_TYPE.EPIC => "kit/tile-grape",
            CARD_BALL_TYPE.LEGENDRAY => "kit/tile-gold",
            _ => "kit/tile-mist",
        });
        this.Picture("match/ball-shadow", 224, 36).At(0, -62);
        BallPicture.Build(this.Part("Ball", 230, 230).At(0, 48), info.id, isTile ? 224 : 250).Object.Rotation = 10;
        this.Text(ball?.Name ?? "", NameStyle).Sized(isTile ? 264 : 400, 60).At(0, -106);
        var count = CommonCardResourceManager.GetDiamonds(Rarity);
        var light = isTile ? Palette.Paper : Color.Mix(CommonCardResourceManager.GetcolorType(Rarity), Color.White, 0.4f);
        for (var i = 0; i < count; i++) this.Picture("collection/diamond", 22, 22).At(24 * (i - (count - 1) / 2f), -150).Color = light;
        AddPlates();
    }

    void AddHeap(string picture, string tile)
    {
        if (isTile)
        {
            AddTile(tile);
            this.Picture("match/ball-shadow", 218, 38).At(0, -58);
        }
        ReadOnlySpan<(float X, float Y, float Size)> coins = isTile
            ? [(-55, -15, 122), (55, -15, 122), (0, 46, 166)]
            : [(-118, 2, 130), (118, 2, 130), (-62, 62, 150), (62, 62, 150), (0, 22, 206)];
        foreach (var (x, y, size) in coins) this.Picture(picture, size, size).At(x, y);
        var half = Write(Math.Max(1, info.value / 2));
        _amount = this.Text(isDoubled ? $"{half} + {half}" : Write(isTile ? info.value : 0),
            isTile ? AmountStyle : AmountStyle with { Size = 84 })
            .Sized(isTile ? 268 : 460, 110).At(0, isTile ? -128 : -130);
    }

    static string Write(long amount) => amount.ToString("N0", CultureInfo.CurrentCulture);

    void AddTile(string picture)
    {
        this.Picture("kit/shadow", 300, 400).At(0, -14).Alpha = 0.35f;
        this.Picture(picture).Filling();
    }

    /// <summary>
    /// Adds a plate with the number of copies. Except on tiles, the copies that the player's league has added get a second plate.
    /// </summary>
    void AddPlates()
    {
        var own = info.value - info.Bonus;
        if (isTile)
        {
            _plate = AddPlate($"+{info.value}", 0, -212, 4, "kit/square-confirm");
            return;
        }
        _plate = AddPlate($"+{own}", -155, -176, 6, "kit/square-confirm");
        if (info.Bonus <= 0) return;
        _bonusPlate = AddPlate($"+{info.Bonus}", 150, -182, -5, "kit/square-secondary");
        if (game.commonCardResourceManager.GetLeagueIconSprite(game.league.currentLeagueId) is { } league)
            _bonusPlate.Picture(league).Sized(62, 62).AtLeft(-34, 4);
    }

    Area AddPlate(string text, float x, float y, float turn, string picture)
    {
        var plate = this.Part("Plate", 108, 74).At(x, y);
        plate.Object.Rotation = turn;
        plate.Picture("kit/shadow").Filling(0, 8, 0, -8);
        plate.Picture(picture).Filling();
        var label = plate.Text(text, PlateStyle).At(0, 5);
        plate.Width = Math.Max(108, label.Measure().X + 52);
        return plate;
    }

    Area AddNew()
    {
        var isBall = info.rewardType == SG_REWARD_TYPE.BALL;
        if (isTile)
        {
            var tag = this.Part("New", 144, 72).At(128, 84);
            tag.Object.Rotation = -7;
            tag.Picture("kit/shadow").Filling(0, 8, 0, -8);
            tag.Picture("kit/tile-berry").Filling();
            tag.Words(isBall ? "new_ball" : "new", NameStyle with { Size = 36 }).Filling(12, 6, 12, 14);
            return tag;
        }
        var star = this.Part("New", 124, 124).At(167, 75);
        star.Object.Rotation = -8;
        star.Picture("home/price-cut").Filling();
        star.Words(isBall ? "new_ball_loud" : "new_loud", NameStyle with { Size = 32 }).Sized(104, 50).At(0, 0);
        return star;
    }
}
