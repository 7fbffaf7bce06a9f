namespace Rimvale.Rules;

/// <summary>A request to pay the fee and join the tournament for a qualifying day.</summary>
/// <param name="tournament">When the tournament began, in seconds of the server's time.</param>
/// <param name="round">The day, as in <see cref="TournamentTimers.Rounds"/>.</param>
/// <param name="fee">The price that the player saw.</param>
[Update("joinTournament", MayBeRefused = true)]
public sealed record JoinTournamentRequest(long tournament, int round, int fee) : UpdateRequest;

/// <summary>A request to open the box that the player has won with their rank in a tournament.</summary>
/// <param name="tournament">When the tournament began, in seconds of the server's time.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.REWARD_UNLOCK, "claimTournamentPrize")]
public sealed record ClaimTournamentPrizeRequest(long tournament) : UpdateRequest<Granted>;

/// <summary>
/// A query for the ranking of the player's group in the tournament. Players who can only watch get the ranking of another group.
/// </summary>
[Get("tournaments/tournamentLB", "tournamentLB")]
public sealed record TournamentPlacesRequest(string username, int page, int limit) : RestRequest<TournamentLeaderBoardModel>;

/// <summary>A query for a tournament player's score in each match.</summary>
[Get("tournaments/getMatchScores", "getMatchScores")]
public sealed record MatchScoresRequest(string username) : RestRequest<ScoreCardModel>;
