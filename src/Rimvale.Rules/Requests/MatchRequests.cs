namespace Rimvale.Rules;

/// <summary>Ends a match whose result the game never told, because it was closed or crashed.</summary>
[Update(SERVER_UPDATE_REQUEST_TYPE.PENDING_GAME_RESULT, "onPendingGameResult")]
public sealed record PendingGameResultRequest(string match_id) : UpdateRequest;
