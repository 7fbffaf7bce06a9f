namespace Rimvale.Server;

/// <summary>
/// Marks a method that handles a REST call. The method takes a <see cref="RestRequest{TAnswer}"/>, which defines the path, and returns its
/// response, which is sent as JSON. A method without such a record, such as one that sends a file, has an attribute that defines the path.
/// If a path ends in "/", it is a folder, and the method gets the name of the requested file as the value "file".
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
sealed class RestCallAttribute(string? path = null) : RequestAttribute
{
    /// <summary>A part of most paths. Games get it with the response to their first call.</summary>
    public const string GameCode = "rimvale";

    public string AddressFor(Operation operation) =>
        RestAttribute.GetAddress(path ?? RestAttribute.Of(operation.RecordType!).Path, GameCode);
}

/// <summary>The REST calls: accounts, the download of the configuration, the mail and more.</summary>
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
