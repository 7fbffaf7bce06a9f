using System.Net;

namespace Rimvale.Game;

/// <summary>
/// Recognises a server that this game can't play on: one with another signing key, or one that is much older or newer. The player then
/// reads that, where they would otherwise try in vain to get a connection.
/// </summary>
public sealed class ServerCompatibility(MainGameHandler game)
{
    /// <summary>Why the server doesn't understand the game, as the text's key; null while it does.</summary>
    string? _reason;

    /// <summary>The server's version, from its answer to the start call.</summary>
    public Version ServerVersion { get; private set; } = new(1, 0);

    public void LearnVersion(string version) => ServerVersion = Version.TryParse(version, out var known) ? known : new(1, 0);

    /// <summary>The server sent something that this game can't read.</summary>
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

    /// <summary>Replaces the reason of an alert that would blame the connection.</summary>
    internal AlertContainer Correct(AlertContainer alert) =>
        _reason is { } reason && alert.Description.Text is RVConstants.Alert_No_internet or RVConstants.Alert_UnableToDownloadTheGameContent
            ? alert with { Description = reason, AnalyticsId = reason }
            : alert;

    /// <summary>Returns the text that says which side is too old, or null if both have the same version.</summary>
    string? FindOlder() => Version.Parse(game.RVNativeHelper.GameVersion).CompareTo(ServerVersion) switch
    {
        > 0 => RVConstants.Alert_ServerTooOld,
        < 0 => RVConstants.Alert_GameTooOld,
        _ => null,
    };
}
