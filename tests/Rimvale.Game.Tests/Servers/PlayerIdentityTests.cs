using Rimvale.Rules;

namespace Rimvale.Game.Tests;

public sealed class PlayerIdentityTests : IDisposable
{
    readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("rimvale-identity-");

    public void Dispose() => _folder.Delete(recursive: true);

    [Fact]
    public void A_first_login_is_the_same_until_it_was_answered()
    {
        string nonce;
        using (var game = new TestGame(folder: _folder.FullName)) nonce = game.Root.playerIdentity.LoginNonce;
        using (var game = new TestGame(folder: _folder.FullName))
        {
            Assert.Equal((nonce, false), (game.Root.playerIdentity.LoginNonce, game.Root.playerIdentity.IsKnown));
            game.Root.playerIdentity.Learn("ann", "secret");
        }
        using (var game = new TestGame(folder: _folder.FullName))
        {
            Assert.True(game.Root.playerIdentity.IsKnown);
            Assert.NotEqual(nonce, game.Root.playerIdentity.LoginNonce);
        }
    }

    [Theory]
    [InlineData(WEB_REQUEST_TYPE.GET, "")]
    [InlineData(WEB_REQUEST_TYPE.POST, "match_id=m+%261")]
    [InlineData(WEB_REQUEST_TYPE.GRAPH_QUERY, """{"query":"{a}"}""")]
    public void Every_request_tells_the_own_servers_who_asks(WEB_REQUEST_TYPE type, string body)
    {
        using var game = new TestGame();
        game.Root.playerIdentity.Learn("ann", "secret");
        using var stranger = new StubServer();

        foreach (var server in (StubServer[])[game.Server, stranger])
            game.Ask<WebRequestInfo>(answer => game.Root.Run(game.Root.webRequestHandler.Request(
                type, $"{server.Address}/x.json?name=%C3%A9", "test", answer, form: [new("match_id", "m &1")], query: "{a}", nonce: "n1")));

        var proof = RequestProof.Make("secret", "ann", "n1", "/x.json?name=%C3%A9", System.Text.Encoding.UTF8.GetBytes(body));
        var question = Assert.Single(game.Server.Questions);
        Assert.Equal(body, question.Body);
        Assert.Contains($"asker: ann\r\nproof: {proof}", question.Headers);
        Assert.DoesNotContain("proof", Assert.Single(stranger.Questions).Headers);
    }
}
