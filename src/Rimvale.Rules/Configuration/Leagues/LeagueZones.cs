using System.Globalization;

namespace Rimvale.Rules;

/// <summary>
/// The consequences of the ranks in a league's group at the end of the week: who moves up or down, and who gets a box. The game
/// displays this, and the server applies it.
/// </summary>
/// <param name="Players">The number of players in a group.</param>
/// <param name="Up">The last rank that moves up.</param>
/// <param name="Stay">The last rank that doesn't move down.</param>
/// <param name="Prizes">The last rank that gets a box.</param>
public sealed record LeagueZones(int Players, int Up, int Stay, int Prizes)
{
    /// <summary>The number of ranks on the podium.</summary>
    const int Stage = 3;

    public bool MovesUp(int place, long points) => place <= Up && points > 0;

    public bool MovesDown(int place) => place > Stay;

    public bool BringsPrize(int place, long points) => place <= Prizes && points > 0;

    /// <summary>
    /// Returns how good a rank is: 3 on the podium, 2 if the player moves up or gets a box, 1 if they stay, and 0 if they move down or have
    /// no points.
    /// </summary>
    public int GetWorth(int place, long points) =>
        points <= 0 || MovesDown(place) ? 0 : place <= Stage ? 3 : MovesUp(place, points) || BringsPrize(place, points) ? 2 : 1;

    /// <param name="isLowest">Whether this is the lowest league, from which nobody moves down.</param>
    /// <param name="isHighest">Whether this is the highest league, from which nobody moves up. The best players only get boxes
    /// there.</param>
    public static LeagueZones Of(LeaguesInfo league, bool isLowest, bool isHighest)
    {
        var players = Read(league.Total_Players);
        var up = isHighest ? 0 : Share(players, Read(league.Promotion_Zone));
        // Round up: a rank that is only partly in the zone doesn't move down.
        var stay = isLowest ? players : Share(players, 100 - Read(league.Demotion_Zone));
        return new(players, up, stay, Math.Min(league.Rank_Prize.Count, isHighest ? players : up));
    }

    static int Share(int players, int percent) => (players * percent + 99) / 100;

    static int Read(string number) => int.Parse(number, CultureInfo.InvariantCulture);
}
