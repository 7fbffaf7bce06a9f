namespace Rimvale.Server;

/// <summary>
/// Marks the method that answers a call by address. It takes a <see cref="RestRequest{TAnswer}"/>, which knows the address, and returns its answer, which
/// is sent as JSON. What fetches a file has no such record: it tells the address itself, and returns an <see cref="Answer"/>. An address that ends in "/"
/// is a folder, and what follows it the value "file".
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
sealed class RestCallAttribute(string? path = null) : RequestAttribute
{
    /// <summary>Part of most addresses. A game learns it from its first call.</summary>
    public const string GameCode = "rimvale";

    public string AddressFor(Operation operation) =>
        RestAttribute.GetAddress(path ?? RestAttribute.Of(operation.RecordType!).Path, GameCode);
}

/// <summary>The calls by address: accounts, the configuration's download, the mail.</summary>
sealed class RestApi
{
    readonly Dictionary<string, Operation> _calls = Operation.FindAll<RestCallAttribute>(static (call, operation) =>
        call.AddressFor(operation));

    public async Task<ParsedRequest> Read(ReceivedRequest sent, Caller caller)
    {
        var request = sent.Http;
        var path = request.Path.ToString();
        var folder = path[..(path.LastIndexOf('/') + 1)];
        if (!_calls.TryGetValue(path, out var call) && !_calls.TryGetValue(folder, out call))
            throw new RequestException($"There is nothing at {request.Path}.", StatusCodes.Status404NotFound);
        call.Admit(caller);

        var values = request.Query.ToDictionary(static value => value.Key, static object (value) => value.Value.ToString());
        if (_calls.ContainsKey(folder)) values["file"] = path[folder.Length..];
        if (request.HasFormContentType)
            foreach (var (name, value) in await ReadForm(request)) values[name] = value.ToString();

        return new(call.Changes, call.AllowsAnonymous, context =>
        {
            var result = call.Run(context, caller, values.GetValueOrDefault(Operation.PlayerName) as string ?? "", values);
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
