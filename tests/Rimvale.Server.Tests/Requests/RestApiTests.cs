using System.Net;
using System.Net.Http.Headers;

namespace Rimvale.Server.Tests;

public sealed class RestApiTests : IDisposable
{
    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Theory]
    [InlineData("multipart/form-data")]
    [InlineData("multipart/form-data; boundary=b")]
    [InlineData("application/x-www-form-urlencoded")]
    public async Task A_malformed_form_is_a_bad_request(string type)
    {
        using var client = _server.Connect();
        using var form = new StringContent(new string('k', 5000), MediaTypeHeaderValue.Parse(type));
        using var reply = await client.Post("/users/gameStart.json", form);
        Assert.Equal(HttpStatusCode.BadRequest, reply.StatusCode);
        Assert.Empty(_server.Log);
    }
}
