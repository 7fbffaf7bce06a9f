using System.Text.Json;

namespace Rimvale.Game;

public enum WEB_REQUEST_TYPE { POST, GET, GRAPH_QUERY }

/// <summary>How a request ended. Failures are values too: whoever asked hears of them the same way.</summary>
public sealed record WebRequestInfo
{
    public enum ERROR_TYPE { None, Undefined, NoInternet, HttpError, ServerDown, NoData }

    public ERROR_TYPE errorType { get; init; }

    public bool isSuccess => errorType == ERROR_TYPE.None;

    /// <summary>The server that keeps the players' state can't be reached for now.</summary>
    public bool isServerDown => errorType == ERROR_TYPE.ServerDown;

    /// <summary>The game's own server says that this is another player's business.</summary>
    public bool IsForbidden { get; init; }

    /// <summary>The game's own server can't keep anything, because the disk of this machine is full or lost.</summary>
    public bool IsUnsaved { get; init; }

    /// <summary>False when nothing was sent, because the machine is offline.</summary>
    public bool isInterNetConnectionAvailable { get; init; } = true;

    public string errorDescription { get; init; } = "";

    /// <summary>Why the server did nothing, in its own words, when it answered so.</summary>
    public string Refusal { get; init; } = "";

    /// <summary>The body of the reply; nothing when the request failed.</summary>
    public byte[] callBackData { get; init; } = [];

    /// <summary>The results of a game-state query by their names.</summary>
    public JsonElement responseObj { get; init; }
}
