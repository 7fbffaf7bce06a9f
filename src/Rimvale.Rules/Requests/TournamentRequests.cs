namespace Rimvale.Rules;

/// <summary>Pays the fee, and puts the player into a qualifying day of the tournament.</summary>
/// <param name="tournament">When it began.</param>
/// <param name="round">The day, as in <see cref="TournamentTimers.Rounds"/>.</param>
/// <param name="fee">The price that the player saw.</param>
[Update("joinTournament")]
public sealed record JoinTournamentRequest(long tournament, int round, int fee) : UpdateRequest;

/// <summary>Opens the box that the player's place in a tournament has brought.</summary>
/// <param name="tournament">When it began.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.REWARD_UNLOCK, "claimTournamentPrize")]
public sealed record ClaimTournamentPrizeRequest(long tournament) : UpdateRequest<Granted>;

/// <summary>Asks for the places among the hundred with whom the player competes.</summary>
[Get("tournaments/tournamentLB", "tournamentLB")]
public sealed record TournamentPlacesRequest(string username, int page, int limit) : RestRequest<TournamentLeaderBoardModel>;

/// <summary>Asks what one of them scored in each match.</summary>
[Get("tournaments/getMatchScores", "getMatchScores")]
public sealed record MatchScoresRequest(string username) : RestRequest<ScoreCardModel>;
