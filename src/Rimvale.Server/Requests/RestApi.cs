namespace Rimvale.Server;

/// <summary>
/// Marks the method that answers a call by address. The values come from the address or a form; the player is the one called "username".
/// An address that ends in "/" is a folder, and what follows it the value "file".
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
        var path = request.Path.ToString();
        var folder = path[..(path.LastIndexOf('/') + 1)];
        if (!Calls.TryGetValue(path, out var call) && !Calls.TryGetValue(folder, out call))
            throw new RequestException($"There is nothing at {request.Path}.", StatusCodes.Status404NotFound);
        call.Admit(caller);

        var values = request.Query.ToDictionary(static value => value.Key, static object (value) => value.Value.ToString());
        if (Calls.ContainsKey(folder)) values["file"] = path[folder.Length..];
        if (request.HasFormContentType)
            foreach (var (name, value) in await ReadForm(request)) values[name] = value.ToString();

        return new(call.Changes, call.IsOpen, world =>
        {
            var result = call.Run(world, caller, values.GetValueOrDefault("username") as string ?? "", values);
            return result as Answer ?? Answer.Json(result);
        });
    }

    public static async Task<IFormCollection> ReadForm(HttpRequest request)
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
