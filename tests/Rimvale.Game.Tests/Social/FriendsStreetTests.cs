namespace Rimvale.Game.Tests;

/// <summary>The friends screen, a street with a house for each friend, as a signed-in player sees it.</summary>
public sealed class FriendsStreetTests : IDisposable
{
    readonly TestGame _game = new();

    public FriendsStreetTests()
    {
        _game.Root.InstallConfiguration(ShippedCards.Configuration);
        _game.Server.Answer = static question =>
            (200, question.Path.Contains("signIn") ? """{"status":"success","token":"t","id":"mila","first_name":"Mila"}""" : "{}");
        _game.Root.fbManager.Login("Mila", "a password");
        _game.RunUntil(() => _game.Root.fbManager.IsLoggedIn);
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Friends_who_are_online_come_first_and_are_reordered_only_when_the_friends_screen_opens()
    {
        Know(new("otto", "otto", "Otto"), new("ida", "ida", "<b>Ida</b>", won: 1, lost: 2), new("kofi", "", "Kofi", won: 2, lost: 2));
        Set("ida", PlayerStatus.Online);
        var street = Open();
        Assert.Equal(["<b>Ida</b>: Losing 1–2, Challenge, Send", "Otto: No matches yet, Not at home, Send", "Kofi: Even 2–2, Not at home"],
            Look(street));

        Set("kofi", PlayerStatus.Playing);
        Set("ida", PlayerStatus.Offline);
        Assert.Equal(["<b>Ida</b>: Losing 1–2, Not at home, Send", "Otto: No matches yet, Not at home, Send", "Kofi: Even 2–2, In a match"],
            Look(street));
        street.Open();
        Assert.StartsWith("Kofi", Look(street)[0]);
    }

    [Fact]
    public void The_keyboard_focus_stays_with_a_friend_whose_house_moves()
    {
        Know(new("otto", "otto", "Otto"), new("ida", "ida", "Ida"));
        Set("otto", PlayerStatus.Online);
        Set("ida", PlayerStatus.Online);
        var street = Open();
        _game.Host.Focus.Show(HousesOf(street)[1].Object.FindBelow<Button>()!);
        Set("otto", PlayerStatus.Offline);
        street.Open();
        Assert.Equal(["Ida", "Otto"], Look(street).Select(static house => house.Split(':')[0]));
        Assert.Equal("Ida", _game.Host.Focus.Current?.Object.FindAbove<FriendVsFriendItem>()?.Friend?.profileName);
    }

    [Fact]
    public void Only_the_houses_in_and_near_the_view_are_built()
    {
        Know([.. Enumerable.Range(0, 200).Select(static place => new VdFriendInfo($"{place}", $"{place}", $"Friend {place}"))]);
        var street = Open();
        Assert.InRange(Look(street).Count, 7, 12);
        street.Object.FindBelow<ScrollView>()!.NormalizedPosition = new(1, 1);
        _game.Host.RunFor(0.1f);
        Assert.StartsWith("Friend 199:", Look(street)[^1]);
        Assert.Contains("Room for one more", street.Object.Texts());
        // The player has only one friend left.
        Know(new VdFriendInfo("0", "0", "Friend 0"));
        Assert.Single(Look(street));
    }

    [Theory]
    [InlineData(true, 0, "Room for one more")]
    [InlineData(true, null, "Nobody can tell who is at home.")]
    [InlineData(false, 1, "Coming soon")]
    public void The_friends_screen_says_why_it_is_empty(bool isOpened, int? friends, string text)
    {
        // Install a changed copy, because all tests share the shipped configuration.
        _game.Root.InstallConfiguration(new()
        {
            RGMasterValues = _game.Root.rgVDDataHolder.RGMasterValues with { isVsFriendsEnabled = isOpened }
        });
        if (friends is { } count) Know([.. Enumerable.Range(0, count).Select(static place => new VdFriendInfo($"{place}"))]);
        var street = Open();
        _game.RunUntil(() => street.Object.Texts().Contains(text));
        Assert.Empty(Look(street));
    }

    PlayerFriendsView Open()
    {
        var street = _game.Host.Scenes.Persistent.Root.Screen("Street").Object.Add(new PlayerFriendsView(_game.Root, rail: 0));
        street.Open();
        _game.Host.RunFor(0.1f);
        return street;
    }

    void Know(params IReadOnlyList<VdFriendInfo> friends)
    {
        _game.Root.FriendRecords.SetFriends(friends);
        _game.Host.RunFor(0.1f);
    }

    void Set(string friend, PlayerStatus status) => _game.Root.friendsList.UpdateStatus(friend, status);

    /// <summary>Returns the texts on the house of each friend, from left to right.</summary>
    static List<string> Look(PlayerFriendsView street)
    {
        return
        [
            .. HousesOf(street).Select(static house => house.Object.Texts())
                .Select(static texts => $"{texts[0]}: {string.Join(", ", texts.Skip(2))}"),
        ];
    }

    static List<FriendVsFriendItem> HousesOf(PlayerFriendsView street)
    {
        var houses = new List<FriendVsFriendItem>();
        street.Object.CollectBelow(houses);
        houses.RemoveAll(static house => house is not { IsActiveInHierarchy: true, Friend: not null });
        return [.. houses.OrderBy(static house => house.Place)];
    }
}
