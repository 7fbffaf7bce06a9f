using System.Text.Json.Serialization;

namespace Rimvale.Rules;

/// <summary>The player's match statistics, and the ball chosen for the next match.</summary>
public sealed record Stats
{
    public long matches_won { get; set; }
    public long matches_lost { get; set; }
    public long matches_drawn { get; set; }
    public long total_game_points { get; set; }
    public long best_game_points { get; set; }
    public int continuous_games_won { get; set; }
    public int continuous_games_lost { get; set; }
    public long games_won_with_out_booster_cards { get; set; }
    public long total_booster_cards_used { get; set; }
    public long total_events_won { get; set; }
    public long total_event_lost { get; set; }

    // The shots from each of the three scoring zones: all of them (total), and those that scored (success).
    public long pt1_total_goals { get; set; }
    public long pt2_total_goals { get; set; }
    public long pt3_total_goals { get; set; }
    public long pt1_success_goals { get; set; }
    public long pt2_success_goals { get; set; }
    public long pt3_success_goals { get; set; }

    public long actual_streak { get; set; }
    public string selected_ball_id { get; set; } = "";

    /// <summary>Counts a match that was won or lost, also for the current streak and the longest ones.</summary>
    /// <param name="cardsUsed">The number of cards that the player used.</param>
    public void Count(bool hasWon, int cardsUsed)
    {
        if (hasWon)
        {
            matches_won++;
            actual_streak = Math.Max(actual_streak, 0) + 1;
            if (continuous_games_won < actual_streak) continuous_games_won++;
            if (cardsUsed == 0) games_won_with_out_booster_cards++;
        }
        else
        {
            matches_lost++;
            actual_streak = Math.Min(actual_streak, 0) - 1;
            if (actual_streak < -continuous_games_lost) continuous_games_lost++;
        }
    }

    /// <summary>Adds the shots, points and used cards of a match.</summary>
    public void Add(GameResultRequest match)
    {
        pt1_total_goals += match.pt1_total_goals;
        pt2_total_goals += match.pt2_total_goals;
        pt3_total_goals += match.pt3_total_goals;
        pt1_success_goals += match.pt1_success_goals;
        pt2_success_goals += match.pt2_success_goals;
        pt3_success_goals += match.pt3_success_goals;
        total_booster_cards_used += match.total_booster_cards_used;
        total_game_points += match.total_game_points;
        best_game_points = Math.Max(best_game_points, match.total_game_points);
    }
}

/// <summary>The player's results on a court. Each court that they have reached has a record.</summary>
public sealed record StageSessionInfo
{
    public string room_id { get; set; } = "";
    public long trophies_won { get; set; }
    public long trophies_lost { get; set; }
    public long games_won { get; set; }
    public long games_lost { get; set; }

    [JsonIgnore]
    public long EarnedTrophies => Math.Max(0, trophies_won - trophies_lost);
}

[SessionPart("getRoomsInfo")]
public sealed record RoomsInfo(List<StageSessionInfo> rooms);
