namespace Rimvale.Rules;

/// <summary>The places in the player's class.</summary>
public sealed record TournamentLeaderBoardModel(TournamentUsers tournamentUsers) : RestAnswer;

/// <param name="users">From the first place on.</param>
/// <param name="usersRank">The place of the one who asked; 0 for who isn't among them.</param>
public sealed record TournamentUsers(List<TournamentUser> users, int usersRank)
{
    /// <summary>So many play against each other, and each place wins something.</summary>
    public const int Places = 100;

    /// <summary>Down to this place players go on to the next round.</summary>
    public const int Best = Places / 2;
}

/// <param name="un">Who it is.</param>
/// <param name="profileName">What they are called.</param>
/// <param name="win_cnt">The matches that they have won in the tournament.</param>
public sealed record TournamentUser(int rank, string un, string profileName, int points, int win_cnt, int loss_cnt);

/// <summary>What somebody scored in each match of the tournament, in their order.</summary>
public sealed record ScoreCardModel(List<int> matchScores) : RestAnswer;
