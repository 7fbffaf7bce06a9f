namespace Rimvale.Rules;

/// <summary>The ranking of the players who compete with each other in a round of the tournament.</summary>
public sealed record TournamentLeaderBoardModel(TournamentUsers tournamentUsers) : RestAnswer;

/// <param name="users">The players, the best first.</param>
/// <param name="usersRank">The rank of the player who sent the request, or 0 if they aren't in the ranking.</param>
public sealed record TournamentUsers(List<TournamentUser> users, int usersRank)
{
    /// <summary>The number of players who compete with each other. In the last round, each rank wins a prize.</summary>
    public const int Places = 100;

    /// <summary>The last rank that qualifies for the next round.</summary>
    public const int Best = Places / 2;
}

/// <param name="un">The player's user id.</param>
/// <param name="profileName">The player's name.</param>
/// <param name="win_cnt">The matches that the player has won in the tournament.</param>
public sealed record TournamentUser(int rank, string un, string profileName, int points, int win_cnt, int loss_cnt);

/// <summary>A player's points in each match of the tournament, in the order of the matches.</summary>
public sealed record ScoreCardModel(List<int> matchScores) : RestAnswer;
