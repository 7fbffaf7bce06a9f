namespace Rimvale.Server;

/// <summary>
/// Marks the method that answers a call by address. The values come from the address or a form; the player is the one called "username".
/// What it returns is sent as JSON, unless it is an <see cref="Answer"/>.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
sealed class RestCallAttribute(string path) : RequestAttribute
{
    /// <summary>Part of most addresses. A game learns it from its first call.</summary>
    public const string GameCode = "rimvale";

    public const string Game = $"/api/v2/production/{GameCode}";

    public string Path => path;
}

/// <summary>The calls by address: accounts, the configuration's download, the mail.</summary>
static class RestApi
{
    static readonly Dictionary<string, Operation> Calls = Operation.FindAll<RestCallAttribute>(static (call, _) => call.Path);

    public static async Task<ReadRequest> Read(SentRequest sent, Caller caller)
    {
        var request = sent.Http;
        if (!Calls.TryGetValue(request.Path, out var call))
            throw new RequestException($"There is nothing at {request.Path}.", StatusCodes.Status404NotFound);
        call.Admit(caller);

        var values = request.Query.ToDictionary(static value => value.Key, static object (value) => value.Value.ToString());
        if (request.HasFormContentType)
            foreach (var (name, value) in await ReadForm(request)) values[name] = value.ToString();

        return new(call.Changes, call.IsOpen, world =>
        {
            var result = call.Run(world, caller, values.GetValueOrDefault("username") as string ?? "", values);
            return result as Answer ?? Answer.Json(result);
        });
    }

    static async Task<IFormCollection> ReadForm(HttpRequest request)
    {
        try
        {
            return await request.ReadFormAsync();
        }
        catch (Exception error) when (error is InvalidDataException or IOException and not BadHttpRequestException)
        {
            throw new RequestException($"The form can't be read: {error.Message}");
        }
    }
}
