using System.Net;

namespace Rimvale.Game;

/// <summary>
/// The check for a server that this game can't play on, because it has another signing key or is much older or newer. Alerts then give this
/// reason, instead of blaming the connection.
/// </summary>
public sealed class ServerCompatibility(MainGameHandler game)
{
    /// <summary>The key of the text that says why the server doesn't understand the game. Null if no reason is known.</summary>
    string? _reason;

    /// <summary>The server's version, from its response to the start request.</summary>
    public Version ServerVersion { get; private set; } = new(1, 0);

    public void LearnVersion(string version) => ServerVersion = Version.TryParse(version, out var known) ? known : new(1, 0);

    /// <summary>Notes that the server has sent something that this game can't read.</summary>
    public void NoteUnreadable() => _reason = FindOlder();

    /// <summary>Notes whether the server understood a request.</summary>
    internal void Learn(WEB_REQUEST_TYPE type, ServerReply reply)
    {
        if (reply.Status is null) _reason = null;
        if (type != WEB_REQUEST_TYPE.GRAPH_QUERY) return;
        _reason = reply switch
        {
            { Status: HttpStatusCode.Unauthorized } when reply.Error.Contains(QueryData.WrongSignature, StringComparison.Ordinal) =>
                RVConstants.Alert_WrongKey,
            { Status: HttpStatusCode.BadRequest, IsRejection: true } => FindOlder(),
            _ => null,
        };
    }

    /// <summary>
    /// If an alert blames the connection although the server isn't compatible with the game, returns it with the real reason.
    /// </summary>
    internal AlertContainer Correct(AlertContainer alert) =>
        _reason is { } reason && alert.Description.Text
            is RVConstants.Alert_No_internet or RVConstants.Alert_DoneLater or RVConstants.Alert_UnableToDownloadTheGameContent
            ? alert with { Description = reason, AnalyticsId = reason }
            : alert;

    /// <summary>Returns the key of the text that says which side is too old, or null if both have the same version.</summary>
    string? FindOlder() => Version.Parse(game.RVNativeHelper.GameVersion).CompareTo(ServerVersion) switch
    {
        > 0 => RVConstants.Alert_ServerTooOld,
        < 0 => RVConstants.Alert_GameTooOld,
        _ => null,
    };
}
