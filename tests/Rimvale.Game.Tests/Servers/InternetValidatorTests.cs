/*
 * Tests how the game decides whether it is online. A ping document is read on demand, before a
 * request when the connection is believed lost, and after enough time in the background.
 * IsInternetAvailable keeps the last belief between those checks.
 */
namespace Rimvale.Game.Tests;

public sealed class InternetValidatorTests : IDisposable
{
    readonly TestGame _game = new();

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData("1", true)]
    [InlineData("0", false)]
    [InlineData("<html itemtype='schema.org/WebPage'>", true)]
    public async Task The_ping_document_shows_whether_there_is_a_connection(string document, bool isOnline)
    {
        _game.Server.Ping = document;
        Assert.Equal(isOnline, await _game.Root.InternetValidator.ForceCheckInternetReachability());
    }

    [Fact]
    public void A_request_checks_the_connection_only_after_a_failure()
    {
        var connection = _game.Root.InternetValidator;
        _game.Server.Ping = "0";
        _game.Host.RunFor(1);
        // The ping document already says "0", but nothing has failed, so the game hasn't read it
        // and still believes in the connection.
        Assert.True(connection.IsInternetAvailable);

        connection.IsInternetAvailable = false;
        // The ping is read first and still says "0", so the answer is empty and no question
        // reaches the server.
        Assert.Equal("", _game.Ask<string>(_game.Root.serverGameState.DownloadGlobalLB));
        Assert.Empty(_game.Server.Questions);
        _game.Server.Ping = "1";
        _game.Ask<string>(_game.Root.serverGameState.DownloadGlobalLB);
        Assert.Single(_game.Server.Questions);
    }

    [Theory]
    [InlineData(2, true)]
    [InlineData(3, false)]
    public void The_connection_is_checked_again_after_three_seconds_in_the_background(int seconds, bool isStillBelieved)
    {
        _game.Server.Ping = "0";
        _game.StayAway(seconds);
        // After three seconds the check must run, so the test waits for its result. After two
        // there is nothing to wait for, and the belief must outlast another second.
        if (!isStillBelieved) _game.RunUntil(() => !_game.Root.InternetValidator.IsInternetAvailable);
        _game.Host.RunFor(1);
        Assert.Equal(isStillBelieved, _game.Root.InternetValidator.IsInternetAvailable);
    }
}
