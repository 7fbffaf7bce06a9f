using System.Text.Json;

namespace Rimvale.Game;

public enum WEB_REQUEST_TYPE { POST, GET, GRAPH_QUERY }

/// <summary>The result of a request. Callers get failures in the same way as successes, not as exceptions.</summary>
public sealed record WebRequestInfo
{
    public enum ERROR_TYPE { None, Undefined, NoInternet, HttpError, ServerDown, NoData }

    public ERROR_TYPE errorType { get; init; }

    public bool isSuccess => errorType == ERROR_TYPE.None;

    /// <summary>Whether the server that keeps the players' state can't be reached for now.</summary>
    public bool isServerDown => errorType == ERROR_TYPE.ServerDown;

    /// <summary>Whether the game's own server refused the request because the player isn't allowed to make it.</summary>
    public bool IsForbidden { get; init; }

    /// <summary>Whether the game's own server can't save anything, because the disk of this machine is full or unavailable.</summary>
    public bool IsUnsaved { get; init; }

    /// <summary>False if the machine was offline, so that nothing was sent.</summary>
    public bool isInterNetConnectionAvailable { get; init; } = true;

    public string errorDescription { get; init; } = "";

    /// <summary>The server's own explanation if it refused the request. Empty otherwise.</summary>
    public string Refusal { get; init; } = "";

    /// <summary>The body of the response. Empty if the request failed.</summary>
    public byte[] callBackData { get; init; } = [];

    /// <summary>The results of a game-state query by their names.</summary>
    public JsonElement responseObj { get; init; }
}
