namespace Rimvale.Server;

/// <summary>The error of a request that can't be handled. The message tells the sender why.</summary>
sealed class RequestException(string message, int status = StatusCodes.Status400BadRequest) : Exception(message)
{
    /// <summary>The HTTP status of the response.</summary>
    public int Status => status;

    /// <summary>A message that the server logs once, for the person who runs it. Null if the error only concerns the sender.</summary>
    public string? Notice { get; init; }
}
