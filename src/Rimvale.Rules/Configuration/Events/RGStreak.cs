using System.Diagnostics;
using System.Globalization;

namespace Rimvale.Rules;

public enum RGGameType
{
    Regular, SpecialEvent_RegularStreak, SpecialEvent_FreeShooter, SpecialEvent_CleanStreak, SpecialEvent_PVP_Streak, Tournament_Streak,
    FriendVsFriend, SinglePlayerEvent, CardTryOut,
}

public enum StreakRewardType { Box, Coin, Cash }

/// <summary>A special event, or the tournament.</summary>
public sealed record RGStreak
{
    const int SecondsPerDay = 86400;

    public List<StreakMileStone> mileStones { get; set; } = [];
    public int streakLength { get; set; }
    public List<string>? ruleTexts { get; set; }
    public string? titleText { get; set; }
    public long startUTCTimeStamp { get; set; }
    public long endUTCTimeStamp { get; set; }
    public TournamentModel tournamentModel { get; set; } = new();

    public TournamentInfoModelUpdated TournamentRounds { get; set; } = new();
    public float duration { get; set; }
    public int strikesAllowed { get; set; }
    public int cost { get; set; }
    public string? courtId { get; set; }
    public string? code { get; set; }
    public List<float> hoopSizes { get; set; } = [];
    public List<string?> aiCardIdsByHoop { get; set; } = [];
    public List<int> zones { get; set; } = [];
    public RGGameType gameType { get; set; }

    /// <summary>Returns the special event of an entity, or null if its kind is unknown or its days aren't valid dates.</summary>
    internal static RGStreak? ReadEvent(ConfigEntry entity)
    {
        RGGameType? gameType = entity.Defaulted("eventType", 0) switch
        {
            0 => RGGameType.SpecialEvent_FreeShooter,
            1 => RGGameType.SpecialEvent_RegularStreak,
            2 => RGGameType.SpecialEvent_CleanStreak,
            3 => RGGameType.SpecialEvent_PVP_Streak,
            4 => RGGameType.Regular,
            _ => null,
        };
        if (gameType is null)
            return null;

        var streak = new RGStreak
        {
            gameType = gameType.Value,
            duration = entity.Defaulted("duration", 0),
            cost = entity.Defaulted("entryFee", 0),
            courtId = entity.Text("courtid"),
            strikesAllowed = entity.Defaulted("availablechances", 0),
            code = entity.Text("code"),
            ruleTexts = entity.Text("rules") is { Length: > 0 } rules ? SplitRules(rules) : null,
            titleText = entity.Text("label"),
        };
        foreach (var step in entity.Rows("eventData"))
            streak.AddStep(step);
        return streak.SetStartEndDates(entity.Text("eventStartTime"), entity.Text("eventEndTime")) ? streak : null;
    }

    internal static RGStreak ReadTournament(ConfigEntry entity, ConfigEntry root)
    {
        var tournament = new RGStreak
        {
            gameType = RGGameType.Tournament_Streak,
            startUTCTimeStamp = ParseDateTime(entity.Text("eventStartTime")),
            endUTCTimeStamp = ParseDateTime(entity.Text("eventEndTime")),
            code = entity.Text("code"),
            duration = entity.Defaulted("eventTimer", 0),
            titleText = entity.Text("label"),
            tournamentModel = TournamentModel.Read(entity),
        };
        // If the tournament has classes of leagues, its rounds decide when it runs.
        if (tournament.tournamentModel.tournamentsData is not [])
        {
            var rounds = TournamentInfoModelUpdated.Read(root.Object("tournamentTimings"));
            tournament.TournamentRounds = rounds;
            (tournament.startUTCTimeStamp, tournament.endUTCTimeStamp) = (rounds.qr1_st, rounds.fr_et);
        }
        return tournament;
    }

    /// <summary>Whether the event is running. Both ends are included.</summary>
    /// <param name="now">Seconds of the server's time.</param>
    public bool IsOpen(long now) => startUTCTimeStamp <= now && now <= endUTCTimeStamp;

    /// <summary>
    /// Sets the event to run from the start of one day to the end of another, both in UTC and written as "day,month,year". Returns false if
    /// one of the texts isn't such a date.
    /// </summary>
    public bool SetStartEndDates(string? start, string? end)
    {
        if (!TryDate(start, "d,M,yyyy", out var first) || !TryDate(end, "d,M,yyyy", out var last))
        {
            Debug.WriteLine($"Event {code}: \"{start}\" to \"{end}\" aren't days of the form day,month,year");
            return false;
        }
        startUTCTimeStamp = first.ToUnixTimeSeconds();
        endUTCTimeStamp = last.ToUnixTimeSeconds() + SecondsPerDay;
        return true;
    }

    /// <summary>Returns the seconds since 1970 of a UTC time such as "2027-05-31 18:00:00", or 0 if the text isn't one.</summary>
    public static long ParseDateTime(string? text) => TryDate(text, "yyyy-MM-dd HH:mm:ss", out var time) ? time.ToUnixTimeSeconds() : 0;

    /// <summary>Whether the event is played in matches against other players.</summary>
    public bool IsAgainstOthers => gameType == RGGameType.SpecialEvent_PVP_Streak;

    /// <summary>The id of this run of the event. Another run has the same code, but another id.</summary>
    public string RunId => string.Create(CultureInfo.InvariantCulture, $"{code}-{startUTCTimeStamp}");

    /// <summary>Splits a text into rules: each line and each sentence is one rule.</summary>
    public static List<string> SplitRules(string text) => [.. text.Split('\r', '\n', '.')];

    /// <summary>
    /// Returns the court for an event's matches against other players. They cost nothing, because the player has paid for the event.
    /// </summary>
    public static WagerGateWayInfo MakeCourt(WagerGateWayInfo court) => court with { Cost = [new()], rewards = [new()] };

    /// <summary>Returns the rules of an event that is played alone: each step takes one hit, with its own zone, hoop and card.</summary>
    public SinglePlayerRulesModel MakeRules() => new()
    {
        code = code,
        courtId = courtId,
        duration = duration,
        onlyMissesCount = true,
        onlyCleanShotsCount = gameType == RGGameType.SpecialEvent_CleanStreak,
        sequences =
        [
            .. zones.Select((zone, step) => new SinglePlayerSequence
            {
                sequenceValue = 1,
                zone = zone,
                hoopSize = hoopSizes[step] > 0 ? hoopSizes[step] : 1,
                cards = aiCardIdsByHoop[step] is { Length: > 0 } card ? [Codes.GetSecondPartOfCodeSeperatedByDash(card)] : [],
            }),
        ],
    };

    /// <summary>Adds the scoring zone of a step: 1, 2 or 3. Anything else is added as 0.</summary>
    public void AddZone(string? text) =>
        zones.Add(ConfigEntry.TryNumber<int>(text, out var zone) && zone is 1 or 2 or 3 ? zone : 0);

    void AddStep(ConfigEntry step)
    {
        streakLength = step.Defaulted("Hoop_No", 0);
        hoopSizes.Add((float)step.Defaulted("Hoop_Size", 0d));
        aiCardIdsByHoop.Add(step.Text("AI_Card"));
        AddZone(step.Text("Zone"));
        if (step.Defaulted("Check_Point", 0) > 0)
            mileStones.Add(new(streakLength, StreakRewardType.Box, 1, step.Text("Reward")));
    }

    static bool TryDate(string? text, string format, out DateTimeOffset date) =>
        DateTimeOffset.TryParseExact(text, format, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out date);
}

/// <summary>A reward that players get at a certain step of an event.</summary>
public sealed record StreakMileStone(int milestoneNumber, StreakRewardType rewardType, int rewardAmount, string? boxId);
