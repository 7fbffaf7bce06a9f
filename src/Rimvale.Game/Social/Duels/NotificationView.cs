using Response = Rimvale.Game.NotificationData.NotificationRespose;

namespace Rimvale.Game;

/// <summary>
/// The banner that shows a <see cref="FriendNotice"/>. It slides down between the player's name and the gear, or up from below while a
/// panel has its title there.
/// </summary>
public sealed class NotificationView(MainGameHandler game, FriendNotice notice, bool isLow, Action<FriendNotice, Response> answer)
    : Component, IUIParent
{
    // Real seconds.
    const float Come = 0.3f;
    const float Go = 0.2f;

    /// <summary>After this time, the player has read the banner.</summary>
    const float Reading = 2;

    const float Height = 200;

    /// <summary>How much lower everything on the banner is when it comes from below.</summary>
    const float Drop = 954;

    /// <summary>Windows with this much space above the design sheet show the banner above the top bar, others in front of it.</summary>
    const float Clear = 130;

    static readonly TextStyle Name = TextStyles.Text with { Size = 36, Weight = FontWeight.Bold };
    static readonly TextStyle Small = TextStyles.Text with { Size = 28, Weight = FontWeight.SemiBold };

    Area _banner = null!;

    /// <summary>The parent of everything on the banner. <see cref="Fit"/> moves it while <see cref="_banner"/> slides.</summary>
    Area _edge = null!;

    Area _sheet = null!;

    /// <summary>The coloured field behind the friend's face.</summary>
    Area _stage = null!;

    Vector2 _window;

    /// <summary>The parent of everything on the banner except its background.</summary>
    Area _told = null!;

    Sprite _ring = null!;
    TextLocalizer _words = null!;
    double _start;
    bool _isRead;
    bool _isLeaving;

    public FriendNotice Notice => notice;

    public bool IsLow => isLow;

    public static NotificationView Open(MainGameHandler game, FriendNotice notice, bool isLow, Action<FriendNotice, Response> answer) =>
        game.Host.Scenes.Open[^1].Root.Screen("FriendNotice", CanvasOrder.Notices).Object.Add(
            new NotificationView(game, notice, isLow, answer));

    /// <summary>Slides the banner out of the window, and removes it.</summary>
    public void Leave()
    {
        if (_isLeaving) return;
        _isLeaving = true;
        _banner.SubtreeIgnoresTouches = true;
        _banner.Object.TweenPosition(Outside, Go).Ease(Easing.InQuad).InRealTime().Then(Object.Destroy);
    }

    /// <summary>The banner's position when it is out of view. Its background can extend to the edge of a higher window.</summary>
    Vector2 Outside => new(0, isLow ? -Height : Height + Host.View.Margin.Y);

    protected override void OnCreated()
    {
        _start = Clock.RealNow;
        _banner = this.Part("Banner", View.Size.X, View.Size.Y);
        _edge = _banner.Part("Edge", View.Size.X, View.Size.Y);
        _sheet = _edge.Part("Sheet");
        _sheet.TakesTouches = true;
        _sheet.Picture("kit/panel-shadow").Filling(0, 12, 0, -12);
        _sheet.Picture("kit/panel").Filling();
        _told = _edge.Part("Told", View.Size.X, View.Size.Y).At(0, isLow ? -Drop : 0);
        // Clip the coloured stage with this shape: its corners are as round as the panel's.
        _stage = _told.Part("Stage");
        _stage.Object.Add(new Sprite { Picture = Host.Art["kit/field"] });
        _stage.Object.Add(new Mask());
        _stage.Picture("friends/notice-stage").Color = Palette.Berry;
        _stage.Picture("friends/notice-rays");
        Fit();
        AddFace();
        var (text, yes) = notice.Words;
        var isChallenge = notice.Court is not null;
        var words = _told.Words(text, Name).Sized(510, 48).At(159, isChallenge ? 502 : 482);
        words.Align = Align.Start;
        _words = words.Object.Get<TextLocalizer>();
        if (notice.Court is { } court) AddCourt(court);
        Place(_told.SquareButton("icons/cross", "danger", () => answer(notice, Response.NegativeAction)), 96, 488).IsCloseButton = false;
        var verb = Place(isChallenge ? _told.MainButton(yes, Accept) : _told.SecondaryButton(yes, Accept), 240, 672);
        if (isChallenge) verb.Face!.FindBelow<Label>()!.Size = 44;
        _banner.Object.Position = Outside;
        _banner.Object.TweenPosition(Vector2.Zero, Come).Ease(Easing.OutBack).InRealTime();
        SoundManager.Of(Host).playSound(SoundId.SOUND_ID_REWARDS_BADGE);

        static Button Place(Button button, float width, float x) => button.Sized(width, 88).At(x, 486);
    }

    protected override void OnFrame()
    {
        if (_isLeaving) return;
        if (!_isRead && Clock.RealNow >= _start + Reading)
        {
            _isRead = true;
            notice.Seen();
        }
        var left = notice.End > 0
            ? (notice.End - game.serverTimer.ServerTimeStampInMilliSec) / (1000f * PlayVsFriendsController.ChallengeSeconds)
            : 1 - (float)(Clock.RealNow - _start) / FriendNotice.Seconds;
        _ring.Fill = Math.Clamp(left, 0, 1);
        if (left <= 0) answer(notice, Response.Dismissed);
    }

    protected override void OnLateFrame()
    {
        if (Host.View.Window != _window) Fit();
    }

    /// <summary>
    /// Moves the banner to the window's edge. If it would cover only a part of the top bar there, leaves it in front of the bar, and
    /// extends its background to the edge.
    /// </summary>
    void Fit()
    {
        _window = Host.View.Window;
        var margin = Host.View.Margin.Y;
        var shift = isLow || margin >= Clear ? margin : 0;
        _edge.At(0, isLow ? -shift : shift);
        var more = margin - shift;
        _sheet.Sized(1176, 180 + more).At(228, isLow ? -494 : 510 + more / 2);
        _stage.Sized(1164, 144 + more).At(228, isLow ? 472 : 508 + more / 2);
        foreach (var picture in _stage.Object.Children)
            (picture.Position, picture.Scale) = (new(-582, isLow ? 72 : 46 + more / 2), isLow ? new(1.1f) : new Vector2(1, 1 + more / 118));
    }

    void AddFace()
    {
        var face = _told.Part("Face", 118, 118).At(-250, 474);
        var portrait = face.Portrait(Host.Art["portraits/ball"], 101, hasFrame: false);
        game.playVsFriendsController.FindFace(notice.Friend, OnceWhileAlive<Picture?>(picture =>
        {
            if (picture is not null) portrait.Picture = picture;
        }));
        face.Picture("friends/notice-ring");
        _ring = face.Picture("friends/notice-ring-full");
        _ring.FillDirection = FillDirection.CounterClockwise;
    }

    void AddCourt(WagerGateWayInfo court)
    {
        var name = _told.Text(court.Name, Small);
        var width = MathF.Min(name.Measure().X, 320);
        name.Sized(width + 2, 40).At(-96 + width / 2, 458);
        _told.Picture("icons/coin", 42, 42).At(-96 + width + 33, 458);
        var fee = _told.Text(Utilities.GetCoinsAndCashWithUSFormat(court.Cost[0].Coins), Small).Sized(120, 40).At(-96 + width + 122, 458);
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
