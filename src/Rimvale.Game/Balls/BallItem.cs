using System.Globalization;

namespace Rimvale.Game;

/// <summary>A ball on its place in the rack, with its name, the copies left and what makes it special for now.</summary>
public sealed class BallItem(MainGameHandler game, BallModel ball, Action<BallItem> clicked, Action<BallItem> held) : Component, IPlace, IPointerHold
{
    /// <summary>The ball that every player has, and never runs out of.</summary>
    public const string Classic = "o85";

    public const float BallSize = 156;

    static readonly Color Veiled = Color.FromHex("#7D74AC");

    Area _ball = null!;
    Tint _light = null!;
    Label _count = null!;
    Area _get = null!;
    Area _offer = null!;
    Label _offerTime = null!;

    public BallModel ballInfo { get; private set; } = ball;

    public bool IsOwned => ballInfo.BallID == Classic || game.gameSessionManager.GetBallCardCount(ballInfo.BallID) > 0;

    /// <summary>Whether the ball is in its place. The chosen one isn't.</summary>
    public bool IsHere
    {
        get => _ball.Object.IsOn;
        set => _ball.Object.IsOn = value;
    }

    /// <summary>Where the ball lies, in points of the view.</summary>
    public Vector2 BallPlace => _ball.Object.WorldPosition;

    public void OnPointerHold(Pointer pointer) => held(this);

    /// <summary>Looks anew at how many copies there are.</summary>
    public void Refresh()
    {
        ballInfo = game.rgVDDataHolder.ballsManager.GetBallItemInfo(ballInfo.BallID) ?? ballInfo;
        var count = game.gameSessionManager.GetBallCardCount(ballInfo.BallID);
        _count.Text = ballInfo.BallID == Classic ? "∞" : IsOwned ? $"×{count.ToString(CultureInfo.CurrentCulture)}" : "";
        _get.Object.IsOn = !IsOwned;
        _light.Color = IsOwned ? Color.White : Veiled;
    }

    protected override void OnCreated()
    {
        var place = this.Part("Place", 196, 240).At(0, 0);
        place.Pressable(() => clicked(this));
        _ball = this.Part("Ball", BallSize, BallSize).At(0, 28);
        _light = _ball.Object.Add(new Tint());
        BallPicture.Draw(_ball, ballInfo.BallID, BallSize);

        var tag = this.Part("Name", 180, 44).At(0, -72);
        var plate = tag.Picture("kit/shelf-tag");
        plate.Color = ballInfo.ballTypeEnum == CARD_BALL_TYPE.DEFAULT ? Palette.Paper : Color.Mix(CommonCardResourceManager.GetcolorType(ballInfo.ballTypeEnum), Color.White, 0.35f);
        var name = tag.Text(ballInfo.Name, TextStyles.Text with { Size = 24, Weight = FontWeight.Bold });
        var width = Math.Min(name.Measure().X + 32, 196);
        plate.Sized(width, 44);
        name.Sized(width - 16, 40).At(0, 2);

        _count = this.Text("", TextStyles.Button).Sized(110, 48).At(36, -26);
        _count.Align = Align.End;
        _get = this.Part("Get", 96, 60).At(46, -24);
        _get.Picture("kit/square-secondary").Filling();
        _get.Words("get", TextStyles.Button with { Size = 26 }).Filling(12, 6, 12, 12);
        AddOffer();
        Refresh();
        Listen(game.gameSessionManager.onCollectionChanged, Refresh);
    }

    void AddOffer()
    {
        _offer = this.Part("Offer", 180, 68).At(0, 112);
        _offer.Picture("kit/tile-berry").Filling();
        _offer.Words(
            ballInfo.iseventball ? "limited" : Wording.Plain($"−{ballInfo.maxOfferValue} %"),
            TextStyles.Button with { Size = 24 }).Filling(8, 4, 8, 32);
        _offerTime = _offer.Text("", TextStyles.SmallOnDark with { Fill = Palette.Paper }).Filling(8, 30, 8, 10);
        _offer.Object.IsOn = false;
        if (BallOffer.Of(ballInfo, game.serverTimer.ServerTimeStamp) is not null) Run(Follow());

        IEnumerator<Wait> Follow()
        {
            while (true)
            {
                var offer = BallOffer.Of(ballInfo, game.serverTimer.ServerTimeStamp)!.Value;
                _offer.Object.IsOn = offer.IsRunning;
                _offerTime.Text = TimerManager.DisplayTimer(offer.Seconds);
                yield return Wait.RealSeconds(1);
            }
        }
    }
}
