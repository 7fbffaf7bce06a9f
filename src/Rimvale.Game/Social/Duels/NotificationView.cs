using Response = Rimvale.Game.NotificationData.NotificationRespose;

namespace Rimvale.Game;

/// <summary>The banner that comes down between the player's name and the gear, and tells what a friend wants.</summary>
public sealed class NotificationView(MainGameHandler game, FriendNotice notice, Action<FriendNotice, Response> answer) : Component, IPlace
{
    // Real seconds.
    const float Come = 0.3f;
    const float Go = 0.2f;

    const float Height = 200;

    static readonly TextStyle Name = TextStyles.Text with { Size = 36, Weight = FontWeight.Bold };
    static readonly TextStyle Small = TextStyles.Text with { Size = 28, Weight = FontWeight.SemiBold };

    Area _banner = null!;
    Sprite _ring = null!;
    TextLocalizer _words = null!;
    double _start;
    bool _isLeaving;

    public FriendNotice Notice => notice;

    public static NotificationView Open(MainGameHandler game, FriendNotice notice, Action<FriendNotice, Response> answer) =>
        game.Host.Scenes.Open[^1].Root.Screen("FriendNotice", CanvasOrder.Notices).Object.Add(new NotificationView(game, notice, answer));

    /// <summary>Goes back up.</summary>
    public void Leave()
    {
        if (_isLeaving) return;
        _isLeaving = true;
        _banner.IsDeaf = true;
        _banner.Object.TweenPosition(new(0, Above), Go).Ease(Easing.InQuad).InRealTime().Then(Object.Destroy);
    }

    /// <summary>How far up nothing of it is seen. High windows show more above the menu's bar.</summary>
    float Above => Height + Extra;

    float Extra => Math.Max(0, (Host.View.Window.Y - View.Size.Y) / 2);

    protected override void OnCreated()
    {
        _start = Clock.RealNow;
        _banner = this.Part("Banner", View.Size.X, View.Size.Y);
        var sheet = _banner.Part("Sheet", 1176, 180 + Extra).At(228, 510 + Extra / 2);
        sheet.TakesTouches = true;
        sheet.Picture("kit/panel-shadow").Filling(0, 12, 0, -12);
        sheet.Picture("kit/panel").Filling();
        // Its corner is as round as the sheet's.
        var stage = _banner.Part("Stage", 1164, 144).At(228, 508);
        stage.Object.Add(new Sprite { Picture = Host.Art["kit/field"] });
        stage.Object.Add(new Mask());
        stage.Picture("friends/notice-stage").Color = Palette.Berry;
        stage.Picture("friends/notice-rays");
        foreach (var picture in stage.Object.Children) picture.Position = new(-582, 46);
        AddFace();
        var (text, yes) = notice.Words;
        var isChallenge = notice.Court is not null;
        var words = _banner.Words(new(text, Parameter: notice.Name), Name).Sized(510, 48).At(159, isChallenge ? 502 : 482);
        words.Align = Align.Start;
        _words = words.Object.Get<TextLocalizer>();
        if (notice.Court is { } court) AddCourt(court);
        Place(_banner.SquareButton("icons/cross", "danger", () => answer(notice, Response.NegativeAction)), 96, 488).IsWayOut = false;
        var verb = Place(isChallenge ? _banner.MainButton(yes, Accept) : _banner.SecondaryButton(yes, Accept), 240, 672);
        if (isChallenge) verb.Face!.FindBelow<Label>()!.Size = 44;
        _banner.Object.Position = new(0, Above);
        _banner.Object.TweenPosition(Vector2.Zero, Come).Ease(Easing.OutBack).InRealTime();
        SoundManager.Of(Host).playSound(SoundId.SOUND_ID_REWARDS_BADGE);

        static Button Place(Button button, float width, float x) => button.Sized(width, 88).At(x, 486);
    }

    protected override void OnFrame()
    {
        if (_isLeaving) return;
        var left = notice.End > 0
            ? (notice.End - game.serverTimer.ServerTimeStampInMilliSec) / (1000f * PlayVsFriendsController.ChallengeSeconds)
            : 1 - (float)(Clock.RealNow - _start) / FriendNotice.Seconds;
        _ring.Fill = Math.Clamp(left, 0, 1);
        if (left <= 0) answer(notice, Response.Dismissed);
    }

    void AddFace()
    {
        var face = _banner.Part("Face", 118, 118).At(-250, 474);
        var portrait = face.Portrait(Host.Art["portraits/ball"], 101, hasFrame: false);
        game.playVsFriendsController.FindFace(notice.Friend, Answer<Picture?>(picture =>
        {
            if (picture is not null) portrait.Picture = picture;
        }));
        face.Picture("friends/notice-ring");
        _ring = face.Picture("friends/notice-ring-full");
        _ring.FillDirection = FillDirection.CounterClockwise;
    }

    void AddCourt(WagerGateWayInfo court)
    {
        var name = _banner.Text(court.Name, Small);
        var width = MathF.Min(name.Measure().X, 320);
        name.Sized(width + 2, 40).At(-96 + width / 2, 458);
        _banner.Picture("icons/coin", 42, 42).At(-96 + width + 33, 458);
        var fee = _banner.Text(Utilities.GetCoinsAndCashWithUSFormat(court.Cost[0].Coins), Small).Sized(120, 40).At(-96 + width + 122, 458);
        fee.Align = Align.Start;
    }

    void Accept()
    {
        if (notice.FindHindrance() is { } hindrance)
        {
            SoundManager.Of(Host).playSound(SoundId.SOUND_ID_FEEDBACK_NAGATIVE);
            _words.Wording = hindrance;
            _words.Object.ShakePosition(new(10, 0), 0.3f).InRealTime();
        }
        else
        {
            answer(notice, Response.PositiveAction);
        }
    }
}
