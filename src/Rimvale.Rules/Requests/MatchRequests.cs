namespace Rimvale.Rules;

// These requests name courts, balls and cards by the numbers in their codes: 22 for "o22". Only the search for an opponent uses the whole
// code.

/// <summary>A request to check whether the player can play a match with the chosen court, ball and cards.</summary>
/// <param name="entity_group_id">The number in the code of the courts' category.</param>
/// <param name="entity_id">The court.</param>
/// <param name="cards">The cards, joined by ",", or a space if there are none.</param>
/// <param name="game_type">The <see cref="RGGameType"/>.</param>
/// <param name="fee">The coins that a loss would cost, as the player saw it.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.GAME_VALIDATION, "gameValidation")]
public sealed record GameValidationRequest(
    string entity_group_id, int entity_id, string cards, int ball, int game_type, bool is_free_entry, [Since("1.1")] int? fee = null)
    : UpdateRequest;

/// <summary>A request to begin a match.</summary>
/// <param name="is_bot">Whether the opponent is a bot.</param>
/// <param name="room_service_id">The id of the match, if it already has one.</param>
/// <param name="reward_cycle_id">The court's reward cycle, which decides the boxes for wins.</param>
/// <param name="ball">The ball, or null for the default ball.</param>
/// <param name="opponent_name">The opponent's name. The server saves it in case the player must be told later how the match ended.</param>
/// <param name="opponent_face">The file name of the opponent's picture.</param>
/// <param name="fee">The coins that a loss would cost, as the player saw it.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.GAME_START, "onGameStart")]
public sealed record GameStartRequest(
    int entity_id,
    string entity_group_id,
    bool is_free_entry,
    string cards,
    int game_type,
    bool is_bot,
    string opponent_id,
    string room_service_id,
    int reward_cycle_id,
    int? ball = null,
    string opponent_name = "",
    string opponent_face = "",
    [Since("1.1")] int? fee = null) : UpdateRequest<MatchBegun>;

public sealed record MatchBegun(string matchId) : UpdateResult;

/// <summary>A request to end a match with its result.</summary>
/// <param name="match_result">1 for a win, 2 for a loss.</param>
/// <param name="match_time">The length of the match, in match seconds. Before the player's first regular match, it is always 90.</param>
/// <param name="is_Tutorial">Whether the player hasn't played a regular match yet.</param>
/// <param name="pending_cards">The cards that were not played.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.GAME_RESULT, "onGameResult")]
public sealed record GameResultRequest(
    string match_id,
    int match_result,
    int pt1_total_goals,
    int pt2_total_goals,
    int pt3_total_goals,
    int pt1_success_goals,
    int pt2_success_goals,
    int pt3_success_goals,
    int match_time,
    bool is_Tutorial,
    int total_game_points,
    int total_booster_cards_used,
    string pending_cards,
    int entity_id,
    string entity_group_id,
    int reward_cycle_id) : UpdateRequest<MatchEnded>
{
    public const int Won = 1;
    public const int Lost = 2;
}

/// <param name="rewardDetails">The contents of the box that the player won in the match, as JSON.</param>
public sealed record MatchEnded(
    float avgBallPerSec, int mainWinStreakProgress, string mainWinStreakStartTime, bool isCarryForwardWinStreak, string rewardDetails)
    : UpdateResult;

/// <summary>
/// A request to end a match without its statistics, for example because the game was closed during the match, or because a new player lost
/// it. Without the statistics, the score of that match doesn't influence how well the next bots play.
/// </summary>
/// <param name="is_lost">Whether the player has seen that they lost.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.PENDING_GAME_RESULT, "onPendingGameResult")]
public sealed record PendingGameResultRequest(string match_id, bool is_lost = false) : UpdateRequest;

/// <summary>A query for an opponent.</summary>
/// <param name="entity_id">
/// The court's code. In a tournament, the leagues of the player's class are added to it. Two players can only meet if this text and the
/// game type are the same for both.
/// </param>
/// <param name="bucket_id">Always 1.</param>
/// <param name="room">The room in which the player is already waiting, if the game repeats the query.</param>
[Question("getPvPMatchMaking")]
public sealed record FindOpponentQuestion(string entity_id, int bucket_id = 1, RGGameType game_type = 0, [Since("1.1")] string? room = null)
    : StateQuestion<OpponentFound>;

/// <param name="pvpMatchMaking">The <see cref="PVPMatchMakingInfo"/>, as JSON.</param>
public sealed record OpponentFound(string pvpMatchMaking = "");

/// <summary>A request to stop the search for an opponent.</summary>
[Question("endPvPMatchMake")]
public sealed record EndSearchQuestion(string entity_id) : StateQuestion<SearchEnded>;

/// <param name="endPvPMatchMake">The id of the player who stopped the search.</param>
public sealed record SearchEnded(string endPvPMatchMake);
