using Rimvale.Rules;

namespace Rimvale;

/// <summary>The sample player's friends, in the menu's tab for friends and on the screen where she chooses one to play against.</summary>
static class FriendsScreen
{
    /// <summary>
    /// The friends. Won and Lost are the player's results against a friend. Sent and Received are the hours since the player sent this
    /// friend a gift, and got one from them; 0 if there was none.
    /// </summary>
    static readonly (string Name, PlayerStatus Status, int Trophies, int Won, int Lost, int Sent, int Received)[] Friends =
    [
        ("Otto", PlayerStatus.Online, 1284, 5, 3, 0, 4), ("Ida", PlayerStatus.Online, 1410, 2, 4, 0, 0),
        ("Kofi", PlayerStatus.Playing, 1022, 7, 1, 6, 0),
        ("Nils", PlayerStatus.Offline, 880, 0, 0, 0, 9), ("Tuva", PlayerStatus.Offline, 861, 2, 1, 0, 0),
    ];

    public static void Open(Host host)
    {
        SignIn(host);
        HomeScreen.Open(host, MENU_SCREEN.TEAMS);
        var game = MainGameHandler.Find(host)!;
        Invite(game, Friends.Length);
        host.Scenes.Loaded.Add(_ => game.Run(OpenTab()));

        IEnumerator<Wait> OpenTab()
        {
            yield return Wait.Until(() => host.Find<SocialPanel>() is not null);
            host.Find<SocialPanel>()!.Open<SocialUIManager>();
        }
    }

    /// <param name="count">The number of friends. If it is above five, the same friends repeat.</param>
    public static void OpenStep(Host host, int count)
    {
        SignIn(host);
        PlayScreens.Open(host, (game, flow) =>
        {
            Invite(game, count);
            flow.OnClickVsFriends();
        });
    }

    static void SignIn(Host host) =>
        host.Files.Player.Write("GameDoc/LocalDB/Account.json", """{"token":"mila","id":"mila","name":"Mila"}""");

    static void Invite(MainGameHandler game, int count)
    {
        var now = game.serverTimer.ServerTimeStamp;
        game.FriendRecords.SetFriends([.. Enumerable.Range(0, count).Select(place =>
        {
            var friend = Friends[place % Friends.Length];
            var id = $"{friend.Name}{place / Friends.Length}";
            game.friendsList.UpdateStatus(id, friend.Status);
            return new VdFriendInfo(
                id, id, friend.Name, trophies: $"{friend.Trophies}", picture: BotDetails.PictureOf(friend.Name),
                won: friend.Won, lost: friend.Lost,
                giftSent: When(friend.Sent), giftReceived: When(friend.Received));
        })]);

        long When(int hours) => hours == 0 ? 0 : now - hours * 3600;
    }
}
