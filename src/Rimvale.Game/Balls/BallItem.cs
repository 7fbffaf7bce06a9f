using System.Globalization;

namespace Rimvale.Game;

/// <summary>A ball on a shelf or in a rack, with its name, the number of copies and its current offer.</summary>
public sealed class BallItem(MainGameHandler game, BallModel ball, Action<BallItem> clicked, Action<BallItem> held)
    : Component, IUIParent, IPointerHold
{
    /// <summary>The ball that every player has and that never runs out.</summary>
    public const string Classic = "o85";

    public const float BallSize = 156;

    const float StandBallSize = 172;
    const string Yarn = "o93";

    static readonly Color Veiled = Color.FromHex("#7D74AC");
    static readonly Color NoneLeft = Color.FromHex("#B9A4E8");
    static readonly TextStyle BoardStyle = TextStyles.SmallOnDark with { Weight = FontWeight.SemiBold, Fill = Palette.Paper };

    Area _ball = null!;
    Tint _light = null!;
    Label _name = null!;
    Label _count = null!;
    Area _get = null!;
    Area? _new;

    public BallModel ballInfo { get; private set; } = ball;

    /// <summary>Whether the ball has a stand in the colour of its rarity, as on the shelves. If not, it lies in a rack.</summary>
    public bool IsOnStand { get; init; }

    public bool IsOwned => ballInfo.BallID == Classic || game.gameSessionManager.GetBallCardCount(ballInfo.BallID) > 0;

    /// <summary>The ball without its name, count and offer.</summary>
    public SceneObject Ball => _ball.Object;

    /// <summary>Whether the ball is visible in its place. In the racks, the selected ball isn't, because it is shown elsewhere.</summary>
    public bool IsHere
    {
        get => _ball.Object.IsOn;
        set => _ball.Object.IsOn = value;
    }

    /// <summary>The ball's position, in points of the view.</summary>
    public Vector2 BallPlace => _ball.Object.WorldPosition;

    /// <summary>Returns all balls, except for seasonal ones that are out of season and that the player has never had.</summary>
    public static List<BallModel> FindAll(MainGameHandler game)
    {
        var now = game.serverTimer.ServerTimeStamp;
        return game.rgVDDataHolder.ballsManager.GetBallsList()
            .FindAll(ball => !BallOffer.IsOutOfSeason(ball, now) || game.gameSessionManager.IsBallUnlocked(ball.BallID));
    }

    public void OnPointerHold(Pointer pointer) => held(this);

    /// <summary>Updates everything that depends on the number of copies.</summary>
    public void Refresh()
    {
        var count = game.gameSessionManager.GetBallCardCount(ballInfo.BallID);
        _count.Text = ballInfo.BallID == Classic ? "∞" : IsOwned || IsOnStand ? $"×{count.ToString(CultureInfo.CurrentCulture)}" : "";
        _get.Object.IsOn = !IsOwned;
        if (IsOnStand) PlaceName();
        else _light.Color = IsOwned ? Color.White : Veiled;
    }

    /// <summary>Adds or removes the sticker for a ball that the player hasn't looked at yet.</summary>
    public void ShowNew(bool isNew)
    {
        if (isNew == _new is not null) return;
        _new?.Object.Destroy();
        _new = isNew ? Sticker.Build(this, "new_ball", "danger").At(-57, 101) : null;
    }

    /// <summary>Lets the ball roll in from the right to its place.</summary>
    public void RollIn(float delay)
    {
        const float Seconds = 0.4f;
        var (ball, place) = (_ball.Object, _ball.Object.Position);
        var body = ball.Children[0];
        var end = body.Rotation;
        (ball.Position, body.Rotation) = (place + new Vector2(900, 0), end - 600);
        ball.TweenPosition(place, Seconds).Ease(Easing.OutCubic).Delay(delay).InRealTime();
        body.TweenRotation(end, Seconds).Ease(Easing.OutCubic).Delay(delay).InRealTime();
    }

    protected override void OnCreated()
    {
        if (IsOnStand) AddToShelf();
        else AddToRack();
        Refresh();
        if (BallOffer.Of(ballInfo, game.serverTimer.ServerTimeStamp) is not null) Run(FollowOffer());
        Listen(game.gameSessionManager.OnCollectionChanged, Refresh);
    }

    void AddToRack()
    {
        var place = this.Part("Place", 196, 240).At(0, 0);
        place.MakeButton(() => clicked(this));
        _ball = this.Part("Ball", BallSize, BallSize).At(0, 28);
        _light = _ball.Object.Add(new Tint());
        BallPicture.Build(_ball, ballInfo.BallID, BallSize);

        var tag = this.Part("Name", 180, 44).At(0, -72);
        var plate = tag.Picture("kit/shelf-tag");
        plate.Color = ballInfo.ballTypeEnum == CARD_BALL_TYPE.DEFAULT
            ? Palette.Paper
            : Color.Mix(CommonCardResourceManager.GetcolorType(ballInfo.ballTypeEnum), Color.White, 0.35f);
        _name = tag.Text(ballInfo.Name, TextStyles.Text with { Size = 24, Weight = FontWeight.Bold });
        var width = Math.Min(_name.Measure().X + 32, 196);
        plate.Sized(width, 44);
        _name.Sized(width - 16, 40).At(0, 2);

        _count = this.Text("", TextStyles.Button).Sized(110, 48).At(36, -26);
        _count.Align = Align.End;
        _get = this.Part("Get", 96, 60).At(46, -24);
        _get.Picture("kit/square-secondary").Filling();
        _get.Words("get", TextStyles.Button with { Size = 26 }).Filling(12, 6, 12, 12);
    }

    void AddToShelf()
    {
        Object.Get<Area>().MakeButton(() => clicked(this));
        var stand = this.Picture("collection/ball-stand");
        stand.Object.Position = new(0, -73);
        stand.Color = ballInfo.BallID == Classic ? Palette.Paper : CommonCardResourceManager.GetcolorType(ballInfo.ballTypeEnum);
        Diamonds.Draw(this, ballInfo.ballTypeEnum, 14, 2).At(0, -60);
        _ball = this.Part("Ball", StandBallSize, StandBallSize).At(0, 39);
        BallPicture.Build(_ball, ballInfo.BallID, StandBallSize).Object.Rotation = 8;
        // A cat sleeps on the ball of yarn.
        if (ballInfo.BallID == Yarn) AddCat();
        _get = Sticker.Build(this, "get", "secondary").At(61, -3);
        _name = this.Text(ballInfo.Name, BoardStyle);
        // With thousands of copies, the count leaves little space for the name.
        _name.SmallestSize = 14;
        _count = this.Text("", BoardStyle with { Weight = FontWeight.Bold });
    }

    void AddCat()
    {
        var cat = this.Part("Cat").At(2, 111).Object;
        cat.Scale = new(1.45f);
        var body = cat.Get<Area>().Picture("courts/valley/cat");
        var head = cat.Get<Area>().Picture("courts/valley/cat-head");
        body.Object.Position = Vector2.Zero;
        // Both images are parts of one drawing, and their pivots are positions in it. The difference puts the head in its place.
        head.Object.Position = head.Picture!.Pivot - body.Picture!.Pivot;
        cat.TweenScale(new Vector2(1.45f, 1.5f), 1.8f).Ease(Easing.InOutQuad).BackAndForth().InRealTime();
    }

    /// <summary>Places the name and the number of copies side by side on the shelf.</summary>
    void PlaceName()
    {
        const float Gap = 8;
        _count.Style = _count.Style with { Fill = IsOwned ? Palette.Gold : NoneLeft };
        var count = _count.Measure().X;
        _name.Sized(0, 0);
        var name = Math.Min(_name.Measure().X, Object.Get<Area>().Width - count - Gap);
        var left = -(name + Gap + count) / 2;
        _name.Sized(name + 1, 32).At(left + name / 2, -104);
        _count.Sized(count + 1, 32).At(left + name + Gap + count / 2, -104);
    }

    /// <summary>Shows the time until the ball's sale or season ends, and updates it every second.</summary>
    IEnumerator<Wait> FollowOffer()
    {
        var (plate, time) = IsOnStand ? AddClock() : AddOffer();
        while (true)
        {
            var offer = BallOffer.Of(ballInfo, game.serverTimer.ServerTimeStamp)!.Value;
            plate.Object.IsOn = offer.IsRunning;
            var left = game.timerManager.DisplayTimer(offer.Seconds);
            time.Text = !IsOnStand ? left
                : ballInfo.iseventball ? new Wording("only_time", Parameter: left).In(LocalizationManager.Of(Host))
                : $"−{ballInfo.maxOfferValue}% {left}";
            if (IsOnStand && offer.IsRunning) plate.Width = time.Measure().X + 66;
            yield return Wait.RealSeconds(1);
        }
    }

    (Area Plate, Label Time) AddClock()
    {
        var plate = this.Part("Offer", 183, 52).At(0, 147);
        plate.Picture("kit/notice-badge-wide").Filling();
        plate.Picture("icons/clock", 34, 34).AtLeft(12, 2);
        var time = plate.Text("", BoardStyle with { Weight = FontWeight.Bold }).AtLeft(50, 2);
        time.Align = Align.Start;
        return (plate, time);
    }

    (Area Plate, Label Time) AddOffer()
    {
        var plate = this.Part("Offer", 180, 68).At(0, 112);
        plate.Picture("kit/tile-berry").Filling();
        plate.Words(
            ballInfo.iseventball ? "limited" : Wording.Plain($"−{ballInfo.maxOfferValue}%"),
            TextStyles.Button with { Size = 24 }).Filling(8, 4, 8, 32);
        return (plate, plate.Text("", TextStyles.SmallOnDark with { Fill = Palette.Paper }).Filling(8, 30, 8, 10));
    }
}
