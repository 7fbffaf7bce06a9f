using System.Globalization;

namespace Rimvale.Game;

/// <summary>The details of a ball: its properties, how many copies the player has, and what more copies cost.</summary>
/// <param name="select">Selects the ball. Null if balls can't be selected here, or this one is already selected.</param>
/// <param name="from">The object on the screen from which the ball flies into the panel, or null.</param>
public sealed class BallinfoPanel(BallModel ball, Action? select = null, SceneObject? from = null) : DetailsPanel(from)
{
    const float Size = 344;
    const float HopSeconds = 0.5f;

    static readonly TextStyle OnStage = TextStyles.TextOnDark with { Size = 26, Weight = FontWeight.SemiBold };

    Sprite _body = null!;
    Label _youHave = null!;
    Area? _offers;
    Button[] _prices = [];
    int _count;
    bool _hasArrived;

    /// <summary>The store's offer, if the panel was opened from the store.</summary>
    public StoreDeal? Deal { get; init; }

    public override string panelName => RVConstants.BallInfoPanel;

    // How much larger the ball is drawn here than in a rack.
    protected override float HeroScale => Size / BallItem.BallSize;

    GameSessionManager Session => game.gameSessionManager;

    bool IsEndless => ball.BallID == BallItem.Classic;

    bool IsOwned => IsEndless || Session.GetBallCardCount(ball.BallID) > 0;

    protected override void OnCreated()
    {
        var color = CommonCardResourceManager.GetcolorType(ball.ballTypeEnum);
        BuildSheet(color, -374, 74);
        AddTag($"rarity_{ball.ballTypeEnum.ToString().ToLowerInvariant()}_ball",
            CommonCardResourceManager.GetDarkColorTypeList(ball.ballTypeEnum));
        var breaker = CardDataUtils.GetBallPropertyData(ball).cardBreakerSeconds;
        if (breaker != BallPropertyData.UsualBreakerSeconds)
            AddTag(new("ball_breaker", Parameter: breaker.ToString(CultureInfo.CurrentCulture)), Palette.Berry);
        AddDescription(ball.Description);
        BallStats.Build(Sheet, isLarge: true).At(PaperX, 28).Show(ball);

        Sheet.Picture("match/ball-shadow").At(-374, -154).Object.Scale = new(3);
        var stand = Sheet.Picture("collection/ball-stand-large");
        stand.Object.Position = new(-374, -160);
        Diamonds.Draw(Sheet, ball.ballTypeEnum, 26, 6, CommonCardResourceManager.GetDarkColorTypeList(ball.ballTypeEnum)).At(-374, -136);
        Sheet.Text(ball.Name, TextStyles.Heading with { Size = 46 }).Sized(372, 64).At(-374, -236);
        _youHave = Sheet.Text("", OnStage).Sized(380, 40).At(-382, -290);

        _body = BallPicture.Build(Hero, ball.BallID, Size);
        _body.Object.Rotation = 12;
        var court = Session.GetWagerGateWayInfo(Codes.GetSecondPartOfCodeSeperatedByDash(ball.roomUnlock));
        AddAnimal(game.menuResourceManagement.GetAnimal(court), 6, Size / 2 - 8);

        _count = Session.GetBallCardCount(ball.BallID);
        ShowCount(_count);
        ShowOffers();
        Listen(Session.OnCollectionChanged, ShowBought);
        if (Deal is { } deal) Listen(deal.PurchaseUpdate, ShowOffers);
        else if (BallOffer.Of(ball, game.serverTimer.ServerTimeStamp) is not null) Run(FollowOffer());
    }

    protected override void OnArrived()
    {
        _hasArrived = true;
        Spin();
    }

    void Spin() => _body.Object.TweenRotation(_body.Object.Rotation - 360, 0.7f).Ease(Easing.OutCubic).InRealTime();

    void ShowCount(int count) =>
        _youHave.Text = IsEndless
            ? "∞"
            : new Wording("you_have", Parameter: count.ToString(CultureInfo.CurrentCulture)).In(LocalizationManager.Of(Host));

    /// <summary>Shows the buttons to buy more copies and to select the ball, or only the button for the store's deal.</summary>
    void ShowOffers()
    {
        _offers?.Object.Destroy();
        _offers = Sheet.Part("Offers", PaperWidth, 200).At(PaperX, -216);
        if (Deal is { } deal)
        {
            AddDealButton(_offers, deal).At(0, -32);
            return;
        }
        var offers = ball.PurchaseCostBallAvailable;
        var canChoose = select is not null && IsOwned;
        var places = offers.Count + (canChoose ? 1 : 0);
        if (places == 0) return;

        const float Gap = 16;
        var width = (PaperWidth - Gap * (places - 1)) / places;
        var x = -PaperWidth / 2 + width / 2;
        if (offers.Count > 0) AddHeading(_offers);
        _prices = new Button[offers.Count];
        for (var i = 0; i < offers.Count; i++, x += width + Gap)
            _prices[i] = AddOffer(_offers, i, width, x, isMain: i == offers.Count - 1 && !canChoose);
        if (canChoose) _offers.MainButton("select", Select).Sized(width, 136).At(x, -32);
    }

    void AddHeading(Area on)
    {
        if (BallOffer.IsOnSale(ball, game.serverTimer.ServerTimeStamp))
        {
            var time = TimeLeft.Build(on, game, ball.endTime, "only_time", LineStyle);
            (time.Object.Get<Area>().Pivot, time.Object.Position) = (new(0, 0.5f), new(-PaperWidth / 2, 76));
        }
        else
        {
            on.Words("get_more", LineStyle).Sized(PaperWidth, 40).At(0, 76).Align = Align.Start;
        }
    }

    Button AddOffer(Area on, int place, float width, float x, bool isMain)
    {
        var offer = ball.PurchaseCostBallAvailable[place];
        var isOnSale = BallOffer.IsOnSale(ball, game.serverTimer.ServerTimeStamp);
        var cost = offer.GetOfferCost(isOnSale);
        var button = AddPriceButton(on, Wording.Plain($"×{offer.Count}"), offer.costType, cost, () => Buy(place, cost))
            .Sized(width, 136).At(x, -32);
        if (!isMain) button.Look = button.Look! with { Color = "secondary" };
        var face = button.Face!.Get<Area>();
        var label = face.Object.FindBelow<Label>()!;
        var text = label.Measure().X;
        label.Filling(62, 18, 0, 56);
        BallPicture.Build(face.Part("Ball", 54, 54).At(-text / 2 - 4, 25), ball.BallID, 54);
        if (cost == offer.cost) return button;
        var star = on.Part("Sale", 92, 92).At(x + width / 2 - 22, 34);
        star.Object.Rotation = 8;
        star.Picture("home/price-cut").Filling();
        star.Text($"−{offer.offerPrecentage}%", TextStyles.Button with { Size = 24, OutlineWidth = 5, ShadowDrop = 2 })
            .Sized(80, 36).At(0, 0);
        return button;
    }

    void Buy(int place, int price)
    {
        var offer = ball.PurchaseCostBallAvailable[place];
        if (BallPurchases.CanPayOrOpenStore(game, ball, offer)) BallPurchases.PurchaseBallCount(game, ball, offer, price, static _ => { });
    }

    /// <summary>Shows new copies when they arrive. The player may have stopped waiting for them by then.</summary>
    void ShowBought()
    {
        var (from, to) = (_count, Session.GetBallCardCount(ball.BallID));
        if (from == to) return;
        _count = to;
        // The store plays this sound for its deals.
        if (Deal is null) SoundManager.Of(Host).playSound(SoundId.SOUND_ID_REWARDS_COINS);
        Object.TweenNumber(from, to, HopSeconds, count => ShowCount((int)MathF.Round(count))).InRealTime();
        _youHave.Object.Scale = new(1.3f);
        _youHave.Object.TweenScale(1, 0.3f).Ease(Easing.OutBack).InRealTime();
        // While the ball is still flying into the panel, it can't hop.
        if (_hasArrived)
        {
            Spin();
            Hero.Object.PunchPosition(new(0, 40), HopSeconds, swings: 2).InRealTime();
        }
        if (Deal is null) Host.CurrentAction?.Await(Run(ShowNewPrices()));
    }

    /// <summary>Shows the prices after a purchase. Until then, blocks touches, so that a quick second tap doesn't buy again.</summary>
    IEnumerator<Wait> ShowNewPrices()
    {
        using var touches = game.Holds.TouchLock.Take();
        yield return Wait.RealSeconds(HopSeconds);
        var focused = Array.FindIndex(_prices, price => price == Host.Focus.Current);
        ShowOffers();
        if (focused >= 0) Host.Focus.Show(_prices[focused]);
    }

    /// <summary>
    /// Updates the prices when the ball's sale or season begins or ends. Closes the panel if the season ends and the player has never had
    /// the ball. Others can still buy copies, also if they have used up theirs.
    /// </summary>
    IEnumerator<Wait> FollowOffer()
    {
        var wasOnSale = BallOffer.IsOnSale(ball, game.serverTimer.ServerTimeStamp);
        while (true)
        {
            yield return Wait.RealSeconds(1);
            var now = game.serverTimer.ServerTimeStamp;
            if (BallOffer.IsOutOfSeason(ball, now) && !Session.IsBallUnlocked(ball.BallID))
            {
                OnClose();
                yield break;
            }
            // Replace the buttons only for new prices, and never while the player presses one.
            if (BallOffer.IsOnSale(ball, now) == wasOnSale || game.Holds.TouchLock.IsTaken || Host.Input.Fingers.Count > 0) continue;
            wasOnSale = !wasOnSale;
            ShowOffers();
        }
    }

    void Select()
    {
        select!();
        OnClose();
    }
}
