namespace Rimvale.Game;

/// <summary>
/// The street in which each of the player's friends has a house, with a free plot at its end. It is part of the menu, and one of the steps
/// before a match. Both must call <see cref="Open"/> when they become visible.
/// </summary>
/// <param name="rail">How much of the window's left side is covered.</param>
public sealed class PlayerFriendsView(MainGameHandler game, float rail) : Component, IUIParent
{
    /// <summary>
    /// How many houses exist beyond each edge of the view. The arrow keys need the next house with a button: friends in a match may have
    /// none.
    /// </summary>
    const int Beyond = 2;

    /// <summary>How many empty houses are shown until the friends are loaded.</summary>
    const int Unknown = 6;

    // Points of the design sheet.
    const float StreetTop = 968;
    const float StreetHeight = 112;
    const float HousesTop = 984 - FriendVsFriendItem.Height;
    const float Margin = 34;

    /// <summary>The delay between two houses when they rise from the street, in real seconds.</summary>
    const float BetweenHouses = 0.05f;

    static readonly TextStyle SignStyle = TextStyles.TextOnDark with
    {
        Size = 26, Weight = FontWeight.SemiBold, Fill = Color.FromHex("#D9CCF7")
    };

    readonly List<FriendVsFriendItem> _houses = [];
    IReadOnlyList<VdFriendInfo>? _friends;
    ScrollView _scroll = null!;
    Area _street = null!;
    FreePlot _plot = null!;
    Label _sign = null!;
    Label _closed = null!;
    Button _collectAll = null!;
    Button _signIn = null!;
    Button _tryAgain = null!;
    Vector2 _window;
    float _begin;
    int _first = -1;
    int _seen;
    bool _isFailed;

    /// <summary>The pictures that must be loaded before the street can be shown.</summary>
    public static IEnumerable<string> Pictures =>
    [
        "friends/house-1", "friends/house-2", "friends/house-3", "friends/house-1-dark", "friends/house-2-dark",
        "friends/house-3-dark", "friends/plot", "friends/smoke", "friends/window", "friends/window-dark", "friends/window-veil",
        "collection/shelf", "kit/presence-online", "kit/presence-playing", "kit/presence-offline", "icons/gift", "icons/trophy",
        "icons/plus", "icons/copy", "portraits/plain", "portraits/ball",
    ];

    bool IsOpened => game.rgVDDataHolder.RGMasterValues.isVsFriendsEnabled;

    /// <summary>The number of houses in the street, visible or not.</summary>
    int Count => _friends?.Count ?? Unknown;

    /// <summary>Shows the beginning of the street, with the friends who aren't offline in front. Then reloads the friends.</summary>
    public void Open()
    {
        Arrange(isNew: true);
        _scroll.NormalizedPosition = new(0, 1);
        Place();
        foreach (var house in _houses) house.Rise(BetweenHouses * house.Place);
        _plot.Rise(BetweenHouses * Math.Min(Count, _houses.Count));
        if (IsOpened) Load();
        game.playVsFriendsController.MarkFriendsSeen();
    }

    protected override void OnCreated()
    {
        _street = this.Part("Street", View.Size.X, StreetHeight).AtTop(StreetTop);
        _street.Picture("collection/shelf").Filling();
        _scroll = this.SideScroll(View.Size.X - rail, FriendVsFriendItem.Height).AtTop(HousesTop, rail / 2);
        // Vertical drags turn the menu's pages, because the street only scrolls sideways.
        _scroll.OuterScrollView = Object.Parent!.FindAbove<ScrollView>();
        _scroll.Scrolled += Place;
        _plot = _scroll.Content.Part("Plot").Object.Add(new FreePlot(game));
        _closed = this.Words("coming_soon", TextStyles.Heading).Sized(900, 80).At(rail / 2, -140);
        AddSigns();
        Arrange(isNew: true);
        Listen(game.FriendRecords.OnChanged, () => Arrange(isNew: false));
        Listen(game.friendsList.OnChanged, _ => Refresh());
        Listen(game.playVsFriendsController.OnChallengesChanged, Refresh);
        Listen(game.fbManager.OnLoginChanged, Refresh);
    }

    protected override void OnSwitchedOn()
    {
        Run(Follow());

        // Refresh every second, because the gift buttons show countdowns.
        IEnumerator<Wait> Follow()
        {
            while (true)
            {
                yield return Wait.RealSeconds(1);
                Refresh();
            }
        }
    }

    protected override void OnLateFrame()
    {
        if (Host.View.Window != _window) Fit();
    }

    void AddSigns()
    {
        var signs = this.Part("Signs", View.Size.X - rail, StreetHeight).AtTop(StreetTop, rail / 2);
        var name = signs.Words("vs_friends", TextStyles.Button with { Size = 30 }).Sized(200, 48).AtLeft(Margin + 22, 4);
        name.Align = Align.Start;
        _sign = signs.Words("friends_who", SignStyle).Sized(900, 48).AtLeft(Margin + 38 + name.Measure().X, 4);
        _sign.Align = Align.Start;
        _collectAll = signs.Part("Collect").ConfirmButton("gift_collect_all", () => game.giftController.AcceptAll(_collectAll.Object))
            .WithIcon("icons/gift");
        _signIn = signs.Part("SignIn").MainButton("sign_in", () => game.facebookController.Init(static _ => { }, isForceLogin: false));
        _tryAgain = signs.Part("Again").SecondaryButton("try_again", Load);
        foreach (var button in new[] { _collectAll, _signIn, _tryAgain })
        {
            button.Object.Parent!.Get<Area>().Sized(320, 72).AtRight(56, 4);
            button.Sized(320, 72);
            button.Face!.FindBelow<Label>()!.Size = 28;
        }
    }

    /// <summary>Requests the friends, and arranges the street when they have arrived.</summary>
    void Load()
    {
        _isFailed = false;
        Refresh();
        game.FriendRecords.Load(OnceWhileAlive<bool>(isKnown =>
        {
            _isFailed = !isKnown;
            Arrange(isNew: true);
            if (_friends is { } friends && game.fbManager.IsLoggedIn)
                game.RVAnalytics.LogEvent(RVAnalytics.Event.PelloraSocialLink,
                    ("friends_count", friends.Count(static friend => friend.facebookId is not "")), ("media_type", 1));
        }));
    }

    /// <summary>Gives each friend a house.</summary>
    /// <param name="isNew">
    /// Whether to put the friends who aren't offline first, because the street has just been opened or loaded. Otherwise the order stays
    /// the same, so that the houses don't move while the player is looking.
    /// </param>
    void Arrange(bool isNew)
    {
        var before = _friends?.Select(static friend => friend.Id).ToList() ?? [];
        _friends = !IsOpened || game.FriendRecords.Friends is not { } friends ? null
            : isNew || before is [] ? [.. friends.OrderByDescending(IsThere)]
            : [.. friends.OrderBy(friend => before.IndexOf(friend.Id) is >= 0 and var place ? place : before.Count)];
        Fit();
    }

    bool IsThere(VdFriendInfo friend) => FriendVsFriendItem.GetStatus(game, friend) != PlayerStatus.Offline;

    /// <summary>Fits the street, its houses and the free plot to the window's width.</summary>
    void Fit()
    {
        _window = Host.View.Window;
        var width = Math.Max(_window.X, View.Size.X);
        // Make the street wider than the window, so that its ends aren't visible.
        _street.Sized(width + 96, StreetHeight);
        _scroll.Sized(width - rail, FriendVsFriendItem.Height);
        var all = (Count + (_friends is null ? 0 : 1)) * FriendVsFriendItem.Width;
        // In the steps before a match, centre the houses. A single free plot is centred in the menu, too. Otherwise the menu's houses begin
        // below the tabs.
        var first = Margin + (width - View.Size.X) / 2;
        _begin = rail is 0 || Count is 0 ? Math.Max(first, (width - rail - all) / 2) : first;
        _scroll.Content.Width = _begin + all + Margin;
        _plot.Object.IsOn = _friends is not null;
        _plot.AtLeft(_begin + Count * FriendVsFriendItem.Width);
        Place();
        Refresh();
    }

    /// <summary>Moves the houses to where the player has scrolled. There are only a few more objects than can be visible at once.</summary>
    void Place()
    {
        var seen = Math.Min(Count, (int)(_scroll.Area.Width / FriendVsFriendItem.Width) + 2 + 2 * Beyond);
        while (_houses.Count < seen) _houses.Add(_scroll.Content.Part("House").Object.Add(new FriendVsFriendItem(game)));
        var passed = _scroll.NormalizedPosition.X * Math.Max(0, _scroll.Content.Width - _scroll.Area.Width) - _begin;
        var first = Math.Clamp((int)(passed / FriendVsFriendItem.Width) - Beyond, 0, Count - seen);
        KeepFriends();
        for (var i = 0; i < _houses.Count; i++)
        {
            var place = PlaceOf(i);
            _houses[i].Object.IsOn = place < first + seen;
            if (place >= first + seen) continue;
            _houses[i].AtLeft(_begin + place * FriendVsFriendItem.Width);
            _houses[i].Show(place, _friends?[place]);
        }
        if (first == _first && seen == _seen) return;
        (_first, _seen) = (first, seen);
        // The keyboard moves through the objects in this order: from house to house, and then to the free plot.
        for (var i = 0; i < seen; i++) _houses[(first + i) % _houses.Count].Object.Order = i;
        _plot.Object.Order = _scroll.Content.Object.Children.Count;

        // Object i shows the visible position that leaves the remainder i when divided by the number of objects. So scrolling only moves
        // objects that have left the view.
        int PlaceOf(int i) => first + (i - first % _houses.Count + _houses.Count) % _houses.Count;

        // If the friends have a new order, lets their objects move with them. So the keyboard focus stays with the same friend.
        void KeepFriends()
        {
            for (var i = 0; i < _houses.Count; i++)
            {
                if (PlaceOf(i) >= first + seen || _friends?[PlaceOf(i)].Id is not { } id || _houses[i].Friend?.Id == id) continue;
                var other = _houses.FindIndex(house => house.Friend?.Id == id);
                if (other < 0) continue;
                (_houses[i], _houses[other]) = (_houses[other], _houses[i]);
                _first = -1;
            }
        }
    }

    /// <summary>Updates everything that can change: texts, buttons and houses.</summary>
    void Refresh()
    {
        var isSignedIn = game.fbManager.IsLoggedIn;
        var canTryAgain = IsOpened && _isFailed && _friends is null;
        _signIn.Object.IsOn = IsOpened && !isSignedIn && !canTryAgain;
        _tryAgain.Object.IsOn = canTryAgain;
        _collectAll.Object.IsOn = IsOpened && isSignedIn && !canTryAgain;
        _collectAll.IsEnabled = game.giftController.Waiting > 0;
        _closed.Object.IsOn = !IsOpened;
        _sign.Object.IsOn = IsOpened;
        _sign.Object.Get<TextLocalizer>().Wording = canTryAgain ? "friends_unknown"
            : !isSignedIn ? "friends_sign_in"
            : _friends is [] ? "friends_none"
            : _friends?.Any(IsThere) == false ? "friends_away" : "friends_who";
        // While a banner is open, its own button leads to the next match, so no house is highlighted.
        var free = game.playVsFriendsController.Pending is null && Host.Find<NotificationView>() is null
            ? _friends?.FirstOrDefault(friend => FriendVsFriendItem.GetStatus(game, friend) == PlayerStatus.Online)
            : null;
        foreach (var house in _houses)
        {
            house.IsFirst = free is not null && house.Friend?.username == free.username;
            house.IsWaiting = IsOpened && !_isFailed;
            house.Refresh();
        }
    }
}
