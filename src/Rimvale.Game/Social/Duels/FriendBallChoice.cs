namespace Rimvale.Game;

/// <summary>
/// The choice of a ball before a match with a friend, who chooses theirs at the same time. The cards come from the player's deck.
/// </summary>
public sealed class FriendBallChoice(FriendDuel duel) : CardBallSelectionHandler(duel.Court)
{
    const float Ring = 204;
    const float Face = 142;

    static readonly TextStyle State = TextStyles.TextOnDark with { Size = 28, Weight = FontWeight.SemiBold };
    static readonly TextStyle Number = TextStyles.Heading with { Size = 40, OutlineWidth = 0, ShadowDrop = 3, TabularDigits = true };

    static readonly string[] Art = ["home/friend-stage", "friends/notice-ring", "friends/notice-ring-full", "friends/notice-count",
        "portraits/ball", "icons/check", "kit/toast"];

    Area _friend = null!;
    Portrait _face = null!;
    Sprite _ring = null!;
    Label _seconds = null!;
    Area _state = null!;
    bool _isReady;

    public override string BackLabel => "cancel";

    protected override float FrameWidth => 720;

    protected override float Aside => 128;

    protected override bool CanTeach => false;

    protected override Hold Engagement => Challenges.Undisturbed;

    PlayVsFriendsController Challenges => game.playVsFriendsController;

    /// <summary>Loads the pictures that are visible as soon as the screen opens.</summary>
    public static IEnumerable<ArtLoad> LoadAll(MainGameHandler game) =>
        [LoadArt(game), game.Host.Art.Load(Art.Select(name => game.Host.Art[name]))];

    /// <summary>Asks the player first whether to cancel the match.</summary>
    public override void OnClose()
    {
        // The back key removes this screen from the back stack, but the screen stays open for now.
        RegisterAndroidBack();
        if (game.popupController.CurrentAlertInfo is null) Challenges.AskToCallOff();
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        AddPlate(196, -232).ShowName(duel.Name);
        Listen(Challenges.OnDuelChanged, ShowState);
        Listen(Challenges.OnDuelOff, Leave);
        ShowState();
    }

    protected internal override void Arrive()
    {
        base.Arrive();
        _friend.Object.Position = new(-320, 0);
        _friend.Object.TweenPosition(Vector2.Zero, 0.3f).Ease(Easing.OutBack).InRealTime();
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        var left = Math.Clamp((float)(duel.End - Clock.RealNow), 0, PlayVsFriendsController.SecondsToGetReady);
        _ring.Fill = left / PlayVsFriendsController.SecondsToGetReady;
        var seconds = $"{MathF.Ceiling(left)}";
        if (_seconds.Text != seconds) _seconds.Text = seconds;
    }

    protected override void AddBeside(Area window)
    {
        _friend = window.Part("Friend");
        _friend.Picture("home/friend-stage").Object.Position = new(-352, 212);
        var face = _friend.Part("Face").At(-230, 86);
        face.Picture("friends/notice-ring", Ring, Ring);
        _ring = face.Picture("friends/notice-ring-full", Ring, Ring);
        _ring.FillDirection = FillDirection.CounterClockwise;
        _face = face.Portrait(Host.Art["portraits/ball"], Face, hasFrame: false);
        // Mirror the face, so that the friend looks towards the ball.
        _face.Object.Scale = new(-1, 1);
        face.Picture("friends/notice-count").At(70, -74);
        _seconds = face.Text("", Number).Sized(70, 50).At(69, -73);
        _state = _friend.Part("State", 184, 64).At(-232, -96);
    }

    protected override bool OnReady() => Challenges.GetReady();

    void ShowState()
    {
        _face.Picture = new Faces(Host, duel.Face ?? Host.Art["portraits/ball"])[duel.IsFriendReady ? Mood.Cheer : Mood.Calm];
        if (_isReady && duel.IsFriendReady) return;
        _isReady = duel.IsFriendReady;
        foreach (var child in _state.Object.Children) child.Destroy();
        if (!_isReady)
        {
            _state.Picture(Host.Art["kit/toast"].With(Look.Silhouette(Palette.Night))).Filling().Alpha = 0.55f;
            _state.Words("friend_choosing", State).Filling(12, 8, 12, 8);
            return;
        }
        _state.Picture("kit/toast").Filling(-4, -4, -4, -4);
        _state.Picture("icons/check", 42, 42).AtLeft(18, 1);
        _state.Words("friend_ready", State with { Weight = FontWeight.Bold }).Filling(62, 8, 14, 8);
        _state.Object.TweenPosition(_state.Object.Position + new Vector2(0, 26), 0.15f).Ease(Easing.OutQuad).BackAndForth(2).InRealTime();
        SoundManager.Of(Host).playSound(SoundId.SOUND_ID_FEEDBACK_POSITIVE);
    }

    /// <summary>Closes the screen, and opens the one with the friends, so that the player can challenge somebody else.</summary>
    void Leave()
    {
        if (IsClosing) return;
        base.OnClose();
        Challenges.ShowFriends();
    }
}
