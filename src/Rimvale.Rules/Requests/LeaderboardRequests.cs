namespace Rimvale.Rules;

/// <summary>Asks for the best players of all.</summary>
[Get("leagues/globalLB", "downloadGlobalLB")]
public sealed record BestPlayersRequest(string username, int limit, int page) : RestRequest<BestPlayers>;

public sealed record BestPlayers(PlayerRanking global) : RestAnswer;

/// <param name="usersRank">The place of the one who asks, from 1.</param>
public sealed record PlayerRanking(IReadOnlyList<User> users, int usersRank = 0);
