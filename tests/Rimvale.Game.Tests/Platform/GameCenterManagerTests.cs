namespace Rimvale.Game.Tests;

public sealed class GameCenterManagerTests : IDisposable
{
    readonly TestGame _game = new();
    readonly PlatformServices _services = new();
    readonly GameCenterManager _manager;
    readonly List<bool> _answers = [];

    public GameCenterManagerTests()
    {
        _game.Server.Answer = static _ => (200, StubServer.Done);
        _manager = new(_game.Root, _services);
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_player_who_has_signed_out_is_asked_to_sign_in_again()
    {
        for (var times = 1; times <= 2; times++)
        {
            _manager.AuthenticateUser(_answers.Add);
            Assert.Equal(times, _services.Asked);
            _services.Answer("Mila");
            _game.Host.RunFor(0.1f);
            Assert.Equal((times, "Mila"), (_answers.Count(static isIn => isIn), _game.Session.SocialName));
            _manager.SignoutUser();
            Assert.False(_manager.IsUserAuthenticated);
        }
    }

    [Theory]
    [InlineData("Mila", true)]
    [InlineData(null, false)]
    public void A_late_sign_in_still_counts_but_the_callback_is_called_only_once(string? name, bool isSignedIn)
    {
        _manager.AuthenticateUser(_answers.Add);
        _game.Host.RunFor(9);
        Assert.Empty(_answers);
        _game.Host.RunFor(2);
        Assert.Equal([false], _answers);

        _services.Answer(name);
        _game.Host.RunFor(0.1f);
        Assert.Equal([false], _answers);
        Assert.Equal((isSignedIn, name ?? ""), (_manager.IsUserAuthenticated, _game.Session.SocialName));
    }
}
