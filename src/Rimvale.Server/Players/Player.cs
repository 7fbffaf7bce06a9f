using System.Globalization;
using System.Text.Json.Serialization;

namespace Rimvale.Server;

/// <summary>
/// All that the server keeps of a player. The records bear the names under which their values are asked for. What a newer version adds
/// starts with its default when an older player is read.
/// </summary>
sealed record Player
{
    public required string id { get; init; }

    /// <summary>The id that the player's own game goes by, and by which it knows itself among others.</summary>
    [JsonIgnore]
    public string userID => profile.facebook_id is "" ? id : profile.facebook_id;

    /// <summary>How often the state was updated.</summary>
    public long version { get; set; }

    /// <summary>When the player first came, in milliseconds since 1970.</summary>
    public long installed { get; init; }

    /// <summary>The social accounts that the game had before. They may hold another one since.</summary>
    public List<string> lost_accounts { get; set; } = [];

    /// <summary>Where push messages reach the player.</summary>
    public string device_token { get; set; } = "";

    public UserProfile profile { get; set; } = new();
    public TutorialProgress tutorial { get; set; } = new();
    public SpecialStats specialStats { get; set; } = new();
    public List<CardsSessionInfo> cards { get; set; } = [];
    public List<BallsSessionInfo> balls { get; set; } = [];

    /// <summary>The courts that the player has reached: the first of the configuration, in its order.</summary>
    public List<StageSessionInfo> rooms { get; set; } = [];

    /// <summary>The boxes in the slots, and the free ones.</summary>
    public List<BoxesSessionInfo> regularBoxes { get; set; } = [];
    public List<BoxesSessionInfo> specialBoxes { get; set; } = [];

    /// <summary>The box of the last match, when it found no slot. It is gone when the next match begins.</summary>
    public BoxesSessionInfo? match_box { get; set; }

    /// <summary>When something happens to the player by itself next, in seconds since 1970. For those of an older server it is high time.</summary>
    public long due { get; set; }

    /// <summary>The deals that the store drew for the player last.</summary>
    public DailyRewardsModel deals { get; set; } = new([]);

    /// <summary>The bundles that the player has bought, or whose time is up.</summary>
    public List<BoughtOffer> offer { get; set; } = [];

    public QuestsInfo quests { get; set; } = new();
    public Deeds deeds { get; set; } = new();
    public CalendarInfo calendar { get; set; } = new();

    /// <summary>What the player was given and hasn't fetched yet.</summary>
    public OwedInfo owed { get; set; } = new();

    public List<SessionDeckInfo> deck { get; set; } = [];

    /// <summary>The prizes of the events, challenges and cups that the player has entered, by the ids of their runs.</summary>
    public Dictionary<string, PrizeList> prize_lists { get; set; } = [];

    /// <summary>The match of a special event that was played last.</summary>
    public EventRun event_run { get; set; } = new();

    /// <summary>The group of this week's league, or nothing until the player plays.</summary>
    public string league_group { get; set; } = "";

    /// <summary>The points that the player has made in it.</summary>
    public long league_points { get; set; }

    /// <summary>The last week in which the player had points.</summary>
    public LeagueWeek? league_ended { get; set; }

    /// <summary>The boxes of earlier weeks that the player hasn't taken yet.</summary>
    public List<MatchRewards> league_boxes { get; set; } = [];

    /// <summary>The id of the player's <see cref="Team"/>, or nothing.</summary>
    public string team { get; set; } = "";

    /// <summary>What members of the team gave, and the player hasn't taken yet.</summary>
    public List<GivenCard> donations { get; set; } = [];

    public TournamentInfo tournament { get; set; } = new();

    /// <summary>The hundred with whom the player competes in the tournament.</summary>
    public string tournament_field { get; set; } = "";

    /// <summary>The match that began and has no result yet.</summary>
    public OpenMatch? match { get; set; }

    /// <summary>The id of the last match that has ended. A game that never heard so asks once more.</summary>
    public string last_match { get; set; } = "";

    /// <summary>The matches that ended without the player, who hasn't heard of it yet.</summary>
    public MissedMatches missed { get; set; } = new();

    /// <summary>The last matches that the player lost to others, who haven't been given their wins.</summary>
    public List<LostMatch> lost_matches { get; set; } = [];

    /// <summary>When the player won last because somebody had left, in seconds since 1970.</summary>
    public long left_alone { get; set; }

    /// <summary>
    /// The time zone of the player's quests. It follows the profile's once a week. Otherwise switching it would bring new quests.
    /// </summary>
    public string quest_zone { get; set; } = "";

    /// <summary>Whether the player has ever played a match with another player to its end.</summary>
    public bool has_finished_live_match { get; set; }

    /// <summary>When the last match ended, in seconds since 1970.</summary>
    public long played_until { get; set; }

    /// <summary>Until when all wins of the player would have taken, one after the other, in seconds since 1970.</summary>
    public long won_until { get; set; }

    /// <summary>What the player made in a second in each of the last matches.</summary>
    public List<float> recent_scores { get; set; } = [];

    /// <summary>The rewarded video that was started and not yet rewarded.</summary>
    public string video_ad { get; set; } = "";

    /// <summary>When it was started, in seconds since 1970.</summary>
    public long video_begun { get; set; }

    /// <summary>From when on the player can have played the next match. When that lies in the future, the clock was ahead, and nobody knows.</summary>
    public long GetFreeSince(long now) => new[] { installed / 1000, played_until }.Where(time => time <= now).DefaultIfEmpty().Max();

    /// <summary>
    /// Whether the player had the time for one more win. Each takes its part, and some of what is left over stays for later: of wins without a connection
    /// the server hears all at once. All of it would be too much, for a week has time for tens of thousands.
    /// </summary>
    public bool HasTimeForWin(long now) => now - GetWonUntil(now) >= MatchLimits.AverageWin;

    public void UseTimeForWin(long now) => won_until = Math.Min(now, GetWonUntil(now) + MatchLimits.AverageWin);

    /// <summary>When that lies in the future, the clock was ahead, and nobody knows.</summary>
    long GetWonUntil(long now) =>
        new[] { won_until, installed / 1000 - MatchLimits.FirstWins * MatchLimits.AverageWin,
            now - MatchLimits.LateWins * MatchLimits.AverageWin }.Where(time => time <= now).Max();

    public StageSessionInfo? FindRoom(string id) => rooms.Find(room => room.room_id == id);

    public BoxesSessionInfo? FindBox(int slot) => regularBoxes.Find(box => box.slot_number == slot.ToString(CultureInfo.InvariantCulture));

    /// <summary>Whether the player has all these cards, and none is named twice.</summary>
    public bool OwnsCards(IReadOnlyCollection<string> ids) =>
        ids.Distinct().Count() == ids.Count && ids.All(id => cards.Exists(card => card.card_id == id));

    /// <summary>Opens the courts for which there are trophies enough: one after a win, and more when the configuration asks for fewer than before.</summary>
    public void OpenRooms(RG_VDDataHolder game)
    {
        while (WagerGateWayInfo.FindOpening(game.itemListInfo, rooms, profile.scores.trophies) is { } next)
        {
            rooms.Add(new() { room_id = next.ID });
            deeds.Add(QuestEventType.UNLOCK_COURT);
        }
    }

    /// <summary>Lets happen what has come due: free boxes fill, with what the player's court and league give by then, and quests and days come and go.</summary>
    public void ApplyDue(RG_VDDataHolder game, DateTimeOffset now)
    {
        if (specialBoxes is []) specialBoxes = NewFreeBoxes(game, now);
        foreach (var box in regularBoxes.Append(specialBoxes[0])) box.CorrectStart(now.ToUnixTimeSeconds());
        specialStats.CorrectStart(now.ToUnixTimeSeconds());
        due = long.MaxValue;
        for (var place = 0; place < specialBoxes.Count && due == long.MaxValue; place++)
        {
            if (specialBoxes[place].entity_id != "") continue;
            if (FreeBoxes.GetEnd(specialBoxes, place) is var end && end > now.ToUnixTimeSeconds()) due = end;
            else Fill(specialBoxes[place], game, rooms[^1].room_id);
        }
        // Quests count the courts.
        OpenRooms(game);
        var offers = new QuestOffers(game, this, now);
        offers.BeginDay();
        Endings.CloseDue(this, game, now);
        offers.Renew();
        owed.due = due = new[] { due, quests.quests_due, calendar.due, specialStats.PeriodEnd }.Min();
    }

    /// <summary>Puts into a box what the court and the player's league give.</summary>
    public void Fill(BoxesSessionInfo box, RG_VDDataHolder game, string court, CHALLENGE_MODETYPE difficulty = CHALLENGE_MODETYPE.NONE)
    {
        box.entity_id = court;
        BoxTable.Find(game, box.box_type, court, game.leaguesModel.GetBoxBonus(specialStats.leagueId), difficulty)
            ?.Fill(box, Random.Shared);
    }

    public static List<BoxesSessionInfo> NewFreeBoxes(RG_VDDataHolder game, DateTimeOffset now)
    {
        List<BoxesSessionInfo> boxes = [.. Enumerable.Range(0, game.RGMasterValues.specialBoxMaxCount).Select(_ => FreeBoxes.New(game))];
        FreeBoxes.Number(boxes, now.ToUnixTimeSeconds());
        return boxes;
    }

    /// <summary>Gives the player what everybody begins with, in place of all that they have. Who they are stays.</summary>
    public void BeginAnew(RG_VDDataHolder game, DateTimeOffset now, bool skipsLessons = false)
    {
        var start = game.RGMasterValues;
        var time = now.ToUnixTimeSeconds().ToString(CultureInfo.InvariantCulture);
        cards = [.. start.defaultCards.Select(static card => card with { })];
        balls = [.. start.defaultBalls.Select(static ball => ball with { })];
        rooms = [new() { room_id = game.itemListInfo[0].ID }];
        tutorial = new();
        specialStats = new()
        {
            leagueId = game.leaguesModel.leaguesInfo[0].League_Id,
            main_win_streak_start_time = time,
            main_win_streak_day_reward = true,
            avgBallPerSec = 0,
            available_video_ads = start.maxAdsPerDay,
            video_reward_start_time = time,
        };
        profile.scores = new() { coins = start.Coins, cash = start.Gems, level_number = 1 };
        profile.stats = new() { selected_ball_id = balls[0].ball_id };
        profile.challenges = [];
        profile.selected_deck = 0;
        (deals, offer, quests, deeds, calendar, owed, deck, donations) = (new([]), [], new(), new(), new(), new(), [], []);
        (event_run, prize_lists) = (new(), []);
        (league_group, league_points, league_ended, league_boxes) = ("", 0, null, []);
        (tournament, tournament_field) = (new(), "");
        (match, match_box, missed, recent_scores, video_ad) = (null, null, new(), [], "");
        (regularBoxes, specialBoxes) = ([LessonBoxes.MakeFirst(game)], NewFreeBoxes(game, now));
        if (skipsLessons)
        {
            // Their two matches are won, and the box is ready.
            (tutorial, profile.stats.matches_won, regularBoxes[0].unlock_duration) = (TutorialProgress.All, 2, "0");
        }
        ApplyDue(game, now);
    }
}

/// <summary>A match that began and has no result yet.</summary>
/// <param name="room_id">The court.</param>
/// <param name="begun">When it began as the game tells it, in seconds since 1970.</param>
/// <param name="heard">When the server heard of it.</param>
/// <param name="is_bot">Whether the opponent is simulated.</param>
/// <param name="is_lost">Whether the opponent has been given the win.</param>
/// <param name="fee">The coins that the player saw a loss would take; null if an older game began the match.</param>
sealed record OpenMatch(
    string id, string room_id, RGGameType kind = RGGameType.Regular, string ball = "", string cards = "", string opponent = "",
    bool is_free_entry = false,
    long begun = 0, long heard = 0, bool is_bot = true, bool is_lost = false, string opponent_name = "", string opponent_face = "",
    int? fee = null)
{
    /// <summary>
    /// The seconds from its beginning to its end, of which the game tells when they were. It may tell of both long afterwards, even at the same time, when
    /// it had no connection. But its clock may have been set in between. Then what the server saw holds, which nobody can make up.
    /// </summary>
    /// <param name="ended">When it ended, as the game tells it.</param>
    /// <param name="free">From when on the player can have played it.</param>
    public long GetLength(long ended, long free, long now)
    {
        // The server's own clock was set back since. It can't tell, so the player is believed.
        if (now < heard) return long.MaxValue;
        // Who could play in the future, or in two matches at a time, could win as often as they like.
        return Math.Max(now - heard, Math.Min(ended, now) - Math.Max(begun, free));
    }
}

/// <summary>A match between two players that one of them lost. Both play it on the same court, for the same.</summary>
sealed record LostMatch(string id, string room_id, RGGameType kind)
{
    public static LostMatch Of(OpenMatch match) => new(match.id, match.room_id, match.kind);
}

[JsonSerializable(typeof(Player))]
sealed partial class PlayerFormat : JsonSerializerContext;
