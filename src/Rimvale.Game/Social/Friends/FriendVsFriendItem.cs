using System.Globalization;

namespace Rimvale.Game;

/// <summary>
/// A house in the street of friends. It is lit unless its friend is offline. Its buttons are for challenges and gifts. It is dark and empty
/// until the friends are loaded.
/// </summary>
public sealed class FriendVsFriendItem(MainGameHandler game) : Component, IUIParent
{
    // The space that a house takes in the street.
    public const float Width = 278;
    public const float Height = 760;

    const int Kinds = 3;

    /// <summary>The height of the house's base, measured from the middle of the house's space.</summary>
    internal const float Foot = -Height / 2 + 8;

    /// <summary>The height of the window's middle above the base.</summary>
    const float WindowHeight = 448;

    // Real seconds.
    const float RiseSeconds = 0.35f;
    const float LightSeconds = 0.4f;
    const float SmokeSeconds = 5;

    static readonly Color Winning = Color.FromHex("#8DEBAA");
    static readonly Color Losing = Color.FromHex("#FFB3C4");
    static readonly Color Playing = Color.FromHex("#FFD9A8");
    static readonly Color Quiet = Color.FromHex("#B3A9E0");
    static readonly TextStyle Line = TextStyles.TextOnDark with { Size = 26, Weight = FontWeight.SemiBold };

    readonly List<SceneObject> _smoke = [];
    Area _house = null!;
    Sprite _dark = null!;
    Sprite _lit = null!;
    Tint _light = null!;
    Sprite _veil = null!;
    PlayerFace _face = null!;
    Sprite _presence = null!;
    Sprite _spinner = null!;
    Area _friend = null!;
    Label _name = null!;
    Label _trophies = null!;
    Label _tally = null!;
    Button _challenge = null!;
    Label _state = null!;
    Button _visit = null!;
    Button _gift = null!;
    Sprite _giftIcon = null!;
    VdFriendInfo? _shown;
    bool? _isLit;

    /// <summary>The friend who lives in the house; null until the friends are loaded.</summary>
    public VdFriendInfo? Friend { get; private set; }

    /// <summary>The house's position in the street, from 0.</summary>
    public int Place { get; private set; }

    /// <summary>Whether the house shows a spinner while it is empty. False if the friends couldn't be loaded.</summary>
    public bool IsWaiting { get; set; }

    /// <summary>Whether the button to challenge the friend is highlighted, as the quickest way to the next match.</summary>
    public bool IsFirst { get; set; }

    /// <summary>Returns a friend's status. It is unknown while the player isn't signed in, and counts as offline then.</summary>
    public static PlayerStatus GetStatus(MainGameHandler game, VdFriendInfo friend) =>
        game.fbManager.IsLoggedIn ? game.friendsList.GetStatus(friend.username) : PlayerStatus.Offline;

    /// <summary>Sets who lives in the house, and its position in the street, which decides how it looks.</summary>
    /// <param name="friend">Null until the friends are loaded.</param>
    public void Show(int place, VdFriendInfo? friend)
    {
        if (friend?.username != Friend?.username) _isLit = null;
        if (Friend is not null && friend?.Id != Friend.Id)
        {
            Host.Focus.Leave(Object);
            Host.Pointers.IgnoreQuickPresses(Object);
        }
        (Place, Friend) = (place, friend);
        var kind = place % Kinds + 1;
        (_dark.Picture, _lit.Picture) = (Host.Art[$"friends/house-{kind}-dark"], Host.Art[$"friends/house-{kind}"]);
        // The second kind of house has no chimney.
        foreach (var cloud in _smoke) cloud.IsOn = kind != 2;
        Refresh();
    }

    /// <summary>Returns the name of the picture for a status: a coloured dot.</summary>
    public static string PictureOf(PlayerStatus status) => status switch
    {
        PlayerStatus.Online => "kit/presence-online",
        PlayerStatus.Playing => "kit/presence-playing",
        _ => "kit/presence-offline",
    };

    /// <summary>Updates everything that can change: the house's light, the friend's status and the buttons.</summary>
    public void Refresh()
    {
        _friend.Object.IsOn = Friend is not null;
        _spinner.Object.IsOn = Friend is null && IsWaiting;
        var status = Friend is null ? PlayerStatus.Offline : GetStatus(game, Friend);
        SetLight(status != PlayerStatus.Offline);
        if (Friend is not { } friend) return;
        if (_shown != friend) Write(friend);
        _presence.Picture = Host.Art[PictureOf(status)];
        ShowDoor(friend, status);
        ShowGift(friend);
    }

    /// <summary>Lets the house rise from the street. If the house is lit, its light turns on after that.</summary>
    public void Rise(float delay)
    {
        Rise(_house, delay);
        if (_isLit != true) return;
        _light.Object.StopTweens();
        _light.Alpha = 0;
        _light.TweenAlpha(1, LightSeconds).Delay(2 * delay + RiseSeconds).InRealTime();
    }

    /// <summary>Lets an object rise from the street.</summary>
    internal static void Rise(Area it, float delay)
    {
        it.Object.StopTweens();
        it.Object.Scale = new(1, 0);
        it.Object.TweenScale(Vector2.One, RiseSeconds).Ease(Easing.OutBack).Delay(delay).InRealTime();
    }

    protected override void OnCreated()
    {
        this.Sized(Width, Height);
        _house = this.Part("House").At(0, Foot);
        _dark = _house.Picture("friends/house-1-dark");
        Put(_house.Picture("friends/window-dark"), 0, WindowHeight);
        var light = _house.Part("Light");
        _light = light.Object.Add(new Tint { Alpha = 0 });
        for (var cloud = 0; cloud < 2; cloud++) AddSmoke(light, cloud / 2f);
        _lit = light.Picture("friends/house-1");
        Put(light.Picture("friends/window"), 0, WindowHeight);
        _spinner = _house.Spinner().At(0, WindowHeight);
        _friend = _house.Part("Friend");
        BuildFriend();
    }

    void BuildFriend()
    {
        _face = _friend.Part("Face").At(0, WindowHeight).Object.Add(new PlayerFace(game, 156));
        _veil = _friend.Picture("friends/window-veil").At(0, WindowHeight);
        _presence = _friend.Picture("kit/presence-offline").At(66, 384);
        _presence.Object.Scale = new(1.15f);
        _name = _friend.Text("", TextStyles.Button with { Size = 38, UpperCase = false }).Sized(232, 56).At(0, 318);
        var trophies = _friend.Row(4).Sized(232, 36).At(0, 275);
        trophies.Along = Align.Center;
        trophies.Picture("icons/trophy", 36, 36);
        _trophies = trophies.Text("", Line with { Weight = FontWeight.Bold });
        _tally = _friend.Words("friend_no_matches", Line).Sized(232, 36).At(0, 237);
        _challenge = _friend.Part("Door").SecondaryButton("friend_challenge", Challenge).Sized(208, 84).At(0, 158);
        _challenge.Face!.FindBelow<Label>()!.Filling(16, 14, 16, 14).Size = 28;
        _state = _friend.Words("friend_away", Line).Sized(232, 72).At(0, 158);
        var door = _friend.Part("Closed", 232, 84).At(0, 158);
        _visit = door.MakeButton(() => door.Tooltip("Alert_Friend_must_online_to_challenge"));
        _gift = _friend.Part("Gift").ConfirmButton("gift_send", UseGift).Sized(208, 84).At(0, 66);
        _giftIcon = _gift.Face!.Get<Area>().Picture("icons/gift", 54, 54);
        _gift.Face!.FindBelow<Label>()!.At(0, 0).Sized(0, 0);
    }

    static void Put(Sprite picture, float x, float y) => picture.Object.Position = new(x, y);

    void SetLight(bool isLit)
    {
        if (isLit == _isLit) return;
        var isSeen = _isLit is not null;
        _isLit = isLit;
        _light.Object.StopTweens();
        _veil.Object.StopTweens();
        if (isSeen)
        {
            _light.TweenAlpha(isLit ? 1 : 0, LightSeconds).InRealTime();
            _veil.TweenAlpha(isLit ? 0 : 1, LightSeconds).InRealTime();
            return;
        }
        (_light.Alpha, _veil.Alpha) = isLit ? (1, 0) : (0, 1);
    }

    void Write(VdFriendInfo friend)
    {
        _shown = friend;
        _face.Show(new User { un = friend.username, colour = friend.colour, profile_pic = friend.picture });
        _name.Text = friend.profileName;
        _trophies.Text = long.TryParse(friend.trophies, CultureInfo.InvariantCulture, out var trophies)
            ? trophies.ToString("N0", CultureInfo.CurrentCulture)
            : "0";
        _trophies.Sized(_trophies.Sized(0, 0).Measure().X + 2, 36);
        var (words, color) = friend switch
        {
            { won: 0, lost: 0 } => ("friend_no_matches", Quiet),
            { won: var won, lost: var lost } when won == lost => ("friend_even", Quiet),
            { won: var won, lost: var lost } when won > lost => ("friend_winning", Winning),
            _ => ("friend_losing", Losing),
        };
        _tally.Object.Get<TextLocalizer>().Wording = new(words, Parameter: new object[] { friend.won, friend.lost });
        _tally.Style = _tally.Style with { Fill = color };
    }

    void ShowDoor(VdFriendInfo friend, PlayerStatus status)
    {
        var isChallenged = game.playVsFriendsController.Pending?.userId == friend.Id;
        var canPlay = isChallenged || status == PlayerStatus.Online;
        (_challenge.Object.IsOn, _state.Object.IsOn) = (canPlay, !canPlay);
        _visit.Object.IsOn = !canPlay && status != PlayerStatus.Playing;
        _challenge.IsMain = IsFirst;
        // A press on the grey button asks whether to call the challenge off.
        if (isChallenged) SetLook(_challenge, ButtonLook.Disabled, "friend_challenged");
        else SetLook(_challenge, IsFirst ? "main" : "secondary", "friend_challenge");
        if (canPlay) return;
        _state.Object.Get<TextLocalizer>().Wording = status == PlayerStatus.Playing ? "friend_in_match" : "friend_away";
        _state.Style = _state.Style with { Fill = status == PlayerStatus.Playing ? Playing : Quiet };
    }

    void ShowGift(VdFriendInfo friend)
    {
        var state = game.giftController.GetGiftStatus(friend);
        _gift.Object.IsOn = state is not null;
        _gift.IsEnabled = state != GiftState.CoolDownTimer;
        _giftIcon.Alpha = _gift.IsEnabled ? 1 : 0.6f;
        var label = _gift.Face!.FindBelow<Label>()!;
        // Write the units of a countdown in lower case.
        label.Style = label.Style with { UpperCase = state != GiftState.CoolDownTimer };
        var before = label.Text;
        SetLook(_gift, state == GiftState.Received ? "confirm" : "secondary", state switch
        {
            GiftState.Received => Wording.Plain($"{game.giftController.Coins}"),
            GiftState.CoolDownTimer => Wording.Plain(GetWait(game.giftController.GetWait(friend))),
            _ => "gift_send",
        });
        if (label.Text != before || label.Object.Get<Area>().Width == 0) PlaceGift(label);
    }

    /// <summary>Centres the gift icon and the text beside it on the button.</summary>
    void PlaceGift(Label label)
    {
        const float Parcel = 54;
        const float Gap = 8;
        const float Room = 170;
        var word = Math.Min(label.Sized(0, 0).Measure().X + 4, Room - Parcel - Gap);
        var all = Parcel + Gap + word;
        _giftIcon.At((Parcel - all) / 2, 2);
        label.Sized(word, 52).At((all - word) / 2, 0);
    }

    static void SetLook(Button button, string color, Wording words)
    {
        if (button.Look!.Color != color) button.Look = button.Look with { Color = color };
        var text = button.Face!.FindBelow<TextLocalizer>()!;
        if (text.Wording != words) text.Wording = words;
    }

    /// <summary>Returns the text of a countdown. It shows full hours, and minutes only in the last hour.</summary>
    string GetWait(long seconds)
    {
        var unit = seconds > 3600 ? 3600 : 60;
        return game.timerManager.DisplayTimer(Math.Max(1, (seconds + unit - 1) / unit) * unit);
    }

    void Challenge()
    {
        if (Friend is { } friend) game.playVsFriendsController.ChallengeFriend(friend.username, friend.profileName);
    }

    void UseGift()
    {
        if (Friend is not { } friend) return;
        if (game.giftController.GetGiftStatus(friend) == GiftState.Received) game.giftController.AcceptGift(friend, _gift.Object);
        else game.giftController.SendGift(friend);
    }

    /// <summary>Adds a cloud that rises from the chimney again and again.</summary>
    /// <param name="begin">The point at which the cloud begins, as a fraction of its path.</param>
    void AddSmoke(Area light, float begin)
    {
        var cloud = light.Picture("friends/smoke");
        _smoke.Add(cloud.Object);
        cloud.Object.TweenNumber(begin, begin + 1, SmokeSeconds, way =>
        {
            var part = way % 1;
            cloud.Alpha = MathF.Sin(MathF.PI * part);
            cloud.Object.Scale = new(0.6f + 0.6f * part);
            Put(cloud, 67 + 16 * part, 644 + 40 * part);
        }).Loop().InRealTime();
    }
}
