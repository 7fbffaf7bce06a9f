namespace Rimvale.Game.Tests;

/// <summary>Two friends who are at home, and the challenges between them.</summary>
public sealed class DuelTests : IDisposable
{
    readonly LiveGames _games = new();
    readonly LiveGames.Player _ann;
    readonly LiveGames.Player _ben;

    public DuelTests()
    {
        (_ann, _ben) = (_games.Players[0], _games.Players[1]);
        _games.GoHome();
        var isDone = false;
        _ben.Root.teamAPIHandler.AddFriendToUser(IdOf(_ann), _ann.Root.playerIdentity.FriendCode, friend => isDone = friend is not null);
        _games.RunUntil(() => isDone);
        _ann.Root.fbManager.Login("Ann", "a password");
        _ben.Root.fbManager.Login("Ben", "a password");
        _games.RunUntil(() => _ann.Root.friendsList.IsFriendOnline(IdOf(_ben)) && _ben.Root.friendsList.IsFriendOnline(IdOf(_ann)));
    }

    public void Dispose() => _games.Dispose();

    [Fact]
    public void A_challenge_waits()
    {
        _ann.Root.playVsFriendsController.ChallengeFriend(IdOf(_ben), "Ben");
        _games.RunUntil(() => _ann.Host.Find<WagerGateWayPanel>() is not null);
        _games.RunFor(1);
        _ann.Host.Scenes.Open[^1].Root.Press("Challenge");
        _games.RunUntil(() => _ann.Root.playVsFriendsController.Pending is not null);
        _games.RunUntil(() => _ann.Host.Find<WagerGateWayPanel>() is null);
    }

    static string IdOf(LiveGames.Player player) => player.Root.gameSessionManager.UserID;
}
