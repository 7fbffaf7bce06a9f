namespace Rimvale.Rules;

// The numbers of courts, balls and cards are their codes without the "o".

/// <summary>Asks whether the player may play a match with what they chose.</summary>
/// <param name="entity_group_id">The number of the courts' group.</param>
/// <param name="entity_id">The court.</param>
/// <param name="cards">Joined by ","; a blank for none.</param>
/// <param name="game_type">The <see cref="RGGameType"/>.</param>
/// <param name="fee">The coins that the player saw a loss would take.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.GAME_VALIDATION, "gameValidation")]
public sealed record GameValidationRequest(
    string entity_group_id, int entity_id, string cards, int ball, int game_type, bool is_free_entry, [Since("1.1")] int? fee = null)
    : UpdateRequest;

/// <summary>Tells that a match begins.</summary>
/// <param name="is_bot">Whether the opponent is simulated.</param>
/// <param name="room_service_id">The match's id, if its players have one already.</param>
/// <param name="reward_cycle_id">The cycle of the boxes that the court gives.</param>
/// <param name="ball">The ball, unless it is the one that everybody has.</param>
/// <param name="opponent_name">What the opponent is called. The player may have to hear later how the match ended.</param>
/// <param name="opponent_face">The file with their face.</param>
/// <param name="fee">The coins that the player saw a loss would take.</param>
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

/// <summary>Tells how a match ended.</summary>
/// <param name="match_result">1 for a win, 2 for a loss.</param>
/// <param name="match_time">Match seconds.</param>
/// <param name="is_Tutorial">Whether it was one of the first two.</param>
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

/// <param name="rewardDetails">What is in the box that the match brought, as JSON.</param>
public sealed record MatchEnded(
    float avgBallPerSec, int mainWinStreakProgress, string mainWinStreakStartTime, bool isCarryForwardWinStreak, string rewardDetails)
    : UpdateResult;

/// <summary>Ends a match whose result the game never told, because it was closed or crashed.</summary>
/// <param name="is_lost">Whether the player has seen that they lost.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.PENDING_GAME_RESULT, "onPendingGameResult")]
public sealed record PendingGameResultRequest(string match_id, bool is_lost = false) : UpdateRequest;

/// <summary>Asks whom to play against.</summary>
/// <param name="entity_id">The court. Only who plays on the same one is met.</param>
/// <param name="bucket_id">Always 1.</param>
/// <param name="room">The room in which the player already waits, when the game asks again.</param>
[Question("getPvPMatchMaking")]
public sealed record FindOpponentQuestion(string entity_id, int bucket_id = 1, RGGameType game_type = 0, [Since("1.1")] string? room = null)
    : StateQuestion<OpponentFound>;

/// <param name="pvpMatchMaking">The <see cref="PVPMatchMakingInfo"/>, as JSON.</param>
public sealed record OpponentFound(string pvpMatchMaking = "");

/// <summary>Tells that the player no longer waits for an opponent.</summary>
[Question("endPvPMatchMake")]
public sealed record EndSearchQuestion(string entity_id) : StateQuestion<SearchEnded>;

/// <param name="endPvPMatchMake">Who it was.</param>
public sealed record SearchEnded(string endPvPMatchMake);
