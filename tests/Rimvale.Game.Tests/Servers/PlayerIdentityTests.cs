using Rimvale.Rules;

namespace Rimvale.Game.Tests;

public sealed class PlayerIdentityTests
{
    [Theory]
    [InlineData(WEB_REQUEST_TYPE.GET, "")]
    [InlineData(WEB_REQUEST_TYPE.POST, "match_id=m+%261")]
    [InlineData(WEB_REQUEST_TYPE.GRAPH_QUERY, """{"query":"{a}"}""")]
    public void Only_requests_to_the_games_own_servers_contain_a_proof_of_the_sender(WEB_REQUEST_TYPE type, string body)
    {
        using var game = new TestGame();
        game.Root.PlayerIdentity.Learn("ann", "secret");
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
