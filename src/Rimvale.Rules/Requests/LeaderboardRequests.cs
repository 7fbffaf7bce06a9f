namespace Rimvale.Rules;

// The lists come as JSON within a text, as the server has them ready.

/// <summary>Asks for the best players of all.</summary>
[Question("getGlobalLeaderboard")]
public sealed record GlobalBoardQuestion(int page, int limit) : StateQuestion<GlobalBoard>;

/// <param name="leaderboardInfo">The <see cref="PlayerRanking"/>.</param>
public sealed record GlobalBoard(string leaderboardInfo = "");

/// <summary>Asks for the player's group of their league, with the points that everybody has made in this week.</summary>
[Question("getLeagueLeaderboard")]
public sealed record LeagueBoardQuestion(int page, int limit) : StateQuestion<LeagueBoard>;

/// <param name="leagueLbInfo">The <see cref="League"/>.</param>
public sealed record LeagueBoard(string leagueLbInfo = "");

/// <summary>The same as the first one, for the page of the teams.</summary>
[Get("leagues/globalLB", "downloadGlobalLB")]
public sealed record BestPlayersRequest(string username, int limit, int page) : RestRequest<BestPlayers>;

public sealed record BestPlayers(PlayerRanking global) : RestAnswer;

/// <param name="usersRank">The place of the one who asks, from 1.</param>
public sealed record PlayerRanking(IReadOnlyList<User> users, int usersRank = 0);
