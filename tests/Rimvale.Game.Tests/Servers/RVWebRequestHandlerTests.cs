using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using static Rimvale.Game.WebRequestInfo.ERROR_TYPE;

namespace Rimvale.Game.Tests;

public sealed class RVWebRequestHandlerTests : IDisposable
{
    readonly TestGame _game = new();

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(WEB_REQUEST_TYPE.GET, 200, "text", None)]
    [InlineData(WEB_REQUEST_TYPE.GET, 200, "", NoInternet)]
    [InlineData(WEB_REQUEST_TYPE.POST, 200, "", None)]
    [InlineData(WEB_REQUEST_TYPE.GET, 504, "text", HttpError)]
    [InlineData(WEB_REQUEST_TYPE.GRAPH_QUERY, 504, "", ServerDown)]
    [InlineData(WEB_REQUEST_TYPE.GRAPH_QUERY, 400, "{}", HttpError)]
    [InlineData(WEB_REQUEST_TYPE.GRAPH_QUERY, 200, """{"data":{"a":{}}}""", None)]
    [InlineData(WEB_REQUEST_TYPE.GRAPH_QUERY, 200, """{"data":{"a":{}},"errors":[]}""", NoData)]
    [InlineData(WEB_REQUEST_TYPE.GRAPH_QUERY, 200, """{"data":null}""", NoData)]
    [InlineData(WEB_REQUEST_TYPE.GRAPH_QUERY, 200, "not JSON", NoData)]
    [InlineData(WEB_REQUEST_TYPE.GRAPH_QUERY, 0, "breaks off", NoInternet)]
    public void A_response_is_returned_either_as_data_or_as_a_kind_of_error(
        WEB_REQUEST_TYPE type, int status, string body, WebRequestInfo.ERROR_TYPE kind)
    {
        _game.Server.Answer = _ => status == 0 ? null : (status, body);
        var answer = Ask(type);
        Assert.Equal(kind, answer.errorType);
        Assert.Equal(kind == None ? body : "", Encoding.UTF8.GetString(answer.callBackData));
        Assert.Equal(kind == None ? 0 : 1, _game.Events.Count(report => report.Contains($"errorType={kind}")));
    }

    [Fact]
    public void After_a_request_did_not_reach_the_server_the_next_one_is_not_sent()
    {
        using var port = _game.Server.End();
        Assert.Equal((NoInternet, true),
            (Ask(WEB_REQUEST_TYPE.GET) is var first ? first.errorType : None, first.isInterNetConnectionAvailable));

        var second = Ask(WEB_REQUEST_TYPE.GET);
        Assert.Equal((NoInternet, false), (second.errorType, second.isInterNetConnectionAvailable));
    }

    [Theory]
    [InlineData("no address", "player")]
    [InlineData("http://[::/", "player")]
    [InlineData(null, "two\nlines")]
    public void The_callback_is_called_even_if_the_request_cannot_be_sent(string? url, string userName)
    {
        var answer = _game.Ask<WebRequestInfo>(answer => _game.Root.Run(_game.Root.webRequestHandler.Request(
            WEB_REQUEST_TYPE.GRAPH_QUERY, url ?? _game.Server.Address, "test", answer, userName: userName)));
        Assert.Equal(NoInternet, answer.errorType);
    }

    [Fact]
    public void The_callback_is_not_called_after_the_object_that_sent_the_request_was_destroyed()
    {
        var asking = _game.Host.Scenes.Persistent.Root.Add("Screen");
        var isAnswered = false;
        _game.Host.Routines.Start(asking, _game.Root.webRequestHandler.Request(
            WEB_REQUEST_TYPE.GET, _game.Server.Address, "test", _ => isAnswered = true));
        // Destroy it at once, because the response may arrive before the next frame ends.
        asking.DestroyNow();
        Ask(WEB_REQUEST_TYPE.GET);
        Assert.False(isAnswered);
    }

    [Fact]
    [SuppressMessage("Security", "CA5351", Justification = "The server checks signatures of this kind.")]
    public void Queries_about_the_players_state_are_signed()
    {
        _game.Root.gameSessionManager.userLocalDB.vdID = "player";
        var start = _game.Root.serverTimer.ServerTimeStamp;
        Ask(WEB_REQUEST_TYPE.GRAPH_QUERY);
        Ask(WEB_REQUEST_TYPE.GRAPH_QUERY);
        var nonces = _game.Server.Questions.ConvertAll(question =>
        {
            var headers = question.Headers.Split("\r\n").Select(static line => line.Split(": ", 2)).Where(static line => line.Length == 2)
                .ToDictionary(static line => line[0].ToLowerInvariant(), static line => line[1]);
            Assert.Equal("""{"query":"{a \u0022b\u0022}"}""", question.Body);
            Assert.Equal(("player", "1", "v6"), (headers["username"], headers["buildtype"], headers["apiversion"]));
            var signed = MD5.HashData(Encoding.UTF8.GetBytes($"key{headers["nonce"]}{question.Body}"));
            Assert.Equal(Convert.ToHexStringLower(signed), headers["signature"]);
            // The two requests may take more than a second on a busy machine.
            Assert.InRange(long.Parse(headers["nonce"].AsSpan(36), CultureInfo.InvariantCulture), start,
                _game.Root.serverTimer.ServerTimeStamp);
            return headers["nonce"];
        });
        Assert.Equal(2, nonces.Distinct().Count());
    }

    WebRequestInfo Ask(WEB_REQUEST_TYPE type) => _game.Ask<WebRequestInfo>(answer => _game.Root.Run(
        _game.Root.webRequestHandler.Request(type, _game.Server.Address, "test", answer, query: """{a "b"}""")));
}
