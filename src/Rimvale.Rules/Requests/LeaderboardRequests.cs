namespace Rimvale.Rules;

// GlobalBoard and LeagueBoard contain their list as JSON text, because the server already has the list in this form.

/// <summary>A query for the best players in the whole game.</summary>
[Question("getGlobalLeaderboard")]
public sealed record GlobalBoardQuestion(int page, int limit) : StateQuestion<GlobalBoard>;

/// <param name="leaderboardInfo">The <see cref="PlayerRanking"/>, as JSON.</param>
public sealed record GlobalBoard(string leaderboardInfo = "");

/// <summary>A query for the player's league group, with the points that everybody has made this week.</summary>
[Question("getLeagueLeaderboard")]
public sealed record LeagueBoardQuestion(int page, int limit) : StateQuestion<LeagueBoard>;

/// <param name="leagueLbInfo">The <see cref="League"/>, as JSON.</param>
public sealed record LeagueBoard(string leagueLbInfo = "");

/// <summary>
/// A query for the best players in the whole game, for the teams page. It returns the same as <see cref="GlobalBoardQuestion"/>.
/// </summary>
[Get("leagues/globalLB", "downloadGlobalLB")]
public sealed record BestPlayersRequest(string username, int limit, int page) : RestRequest<BestPlayers>;

public sealed record BestPlayers(PlayerRanking global) : RestAnswer;

/// <param name="usersRank">The rank of the player who sent the query, from 1.</param>
public sealed record PlayerRanking(IReadOnlyList<User> users, int usersRank = 0);
