using System.Globalization;

namespace Rimvale.Rules;

/// <summary>What the places in a league's group bring at the end of the week. The game shows it, and the server does it.</summary>
/// <param name="Players">How many a group has.</param>
/// <param name="Up">Down to this place players move up.</param>
/// <param name="Stay">Below this place they move down.</param>
/// <param name="Prizes">Down to this place there is a box.</param>
public sealed record LeagueZones(int Players, int Up, int Stay, int Prizes)
{
    /// <summary>So many places stand on the stage.</summary>
    const int Stage = 3;

    public bool MovesUp(int place, long points) => place <= Up && points > 0;

    public bool MovesDown(int place) => place > Stay;

    public bool BringsPrize(int place, long points) => place <= Prizes && points > 0;

    /// <summary>How much a place is worth: 3 on the stage, 2 where players move up or win a box, 1 where they stay, and 0 without points or where they move down.</summary>
    public int GetWorth(int place, long points) =>
        points <= 0 || MovesDown(place) ? 0 : place <= Stage ? 3 : MovesUp(place, points) || BringsPrize(place, points) ? 2 : 1;

    /// <param name="isLowest">Nobody moves down from here.</param>
    /// <param name="isHighest">Nobody moves up from here, so the best have nothing but the boxes.</param>
    public static LeagueZones Of(LeaguesInfo league, bool isLowest, bool isHighest)
    {
        var players = Read(league.Total_Players);
        var up = isHighest ? 0 : Share(players, Read(league.Promotion_Zone));
        // The zone begins behind the place that lies partly in it.
        var stay = isLowest ? players : Share(players, 100 - Read(league.Demotion_Zone));
        return new(players, up, stay, Math.Min(league.Rank_Prize.Count, isHighest ? players : up));
    }

    static int Share(int players, int percent) => (players * percent + 99) / 100;

    static int Read(string number) => int.Parse(number, CultureInfo.InvariantCulture);
}
