/*
 * Fills a MainGameHandler with fixed data in place of a server's answers. Open sets the server
 * time, installs the configuration, lets Fill write the session, starts the managers and then adds
 * the league, mails and past matches. That order matters, because Fill and MakeLeague look up
 * cards, courts and times that the earlier steps provide. MakeNew works on a game that Open has
 * returned and takes it back to the start. Times are offsets from the host's wall clock, so the
 * time left on boxes, quests and the league is the same at each start.
 */
using Rimvale.Game;
using Rimvale.Rules;
using Rimvale.Rules.Cards;
using Rimvale.Rules.Catalogue;

namespace Rimvale;

/// <summary>
/// Mila, a player who has played for some weeks. The gallery shows its screens with her data, which are the same at each start and need no
/// server.
/// </summary>
static class SamplePlayer
{
    /// <summary>The number of courts that Mila has reached.</summary>
    const int Courts = 3;

    /// <summary>Mila's cards, with the copies that upgrades have not used up. The first five are in her deck.</summary>
    static readonly (CARD_TYPE Kind, int Level, int Copies)[] Cards =
    [
        (CARD_TYPE.MAGNET, 5, 14), (CARD_TYPE.UFO, 2, 1), (CARD_TYPE.FREEZER, 3, 8), (CARD_TYPE.VAMPIRE_BUCKETS, 1, 0),
        (CARD_TYPE.ON_FIRE, 2, 2),
        (CARD_TYPE.BRICK_WALL, 4, 9), (CARD_TYPE.BASKET_LARGE, 1, 1), (CARD_TYPE.SKILL_SHOT, 1, 2), (CARD_TYPE.DR_DIET, 2, 3),
        (CARD_TYPE.SOFT_BACKBOARD, 2, 1),
        (CARD_TYPE.WINDY, 5, 21), (CARD_TYPE.CLEAN_SHOT, 4, 7), (CARD_TYPE.AIM_EXTENDER, 4, 3), (CARD_TYPE.LOADING, 3, 5),
        (CARD_TYPE.FART_CLOUD, 3, 2),
    ];

    /// <summary>Mila's quests and their rewards.</summary>
    static readonly (string Id, int Progress, int Goal, string Reward, bool IsClaimed)[] Quests =
    [
        (RVQuestDataManager.First, 3, 3, "oc23-o277-1", false), ("daily-win", 2, 2, "oc2-o1-150", true),
        ("daily-cards", 5, 7, "oc2-o2-3", false),
        ("daily-far", 9, 14, "oc23-o277-1", false), ("daily-box", 2, 2, "oc2-o2-2", true), ("daily-all", 3, 5, "oc23-o278-1", false),
        ("win-50", 37, 50, "oc23-o279-1", false), ("courts-9", 2, 9, "oc23-o281-1", false), ("upgrade-50", 18, 50, "oc23-o280-1", false),
        ("magnetic", 11, 25, "oc1-o50-10", false),
    ];

    /// <summary>
    /// Mila's last matches, the latest first: the opponent's name, ball and score, her own score, and the trophies won or lost.
    /// </summary>
    static readonly (string Name, string Ball, int Score, int Own, int Trophies)[] Matches =
    [
        ("Otto", "o89", 750, 1250, 12), ("Wren", "o86", 1100, 900, 6), ("Gruff", "o92", 950, 1050, 12), ("Nils", "o87", 600, 1400, 12),
        ("Ida", "o93", 1250, 750, 6), ("Rusk", "o88", 800, 1200, 10), ("Pim", "o82", 700, 1300, 10), ("Tuva", "o94", 900, 1150, 10),
    ];

    /// <summary>
    /// Fill gives each of these balls level 1, and marks o103 as new.
    /// </summary>
    static readonly (string Id, int Count)[] Balls =
    [
        ("o85", 1), ("o82", 4), ("o84", 7), ("o86", 2), ("o87", 5), ("o88", 1), ("o89", 3), ("o90", 2), ("o91", 5),
        ("o92", 2), ("o95", 1), ("o103", 1),
    ];

    public static MainGameHandler Open(Host host, RVNativeHelper? machine = null)
    {
        // No server listens on this port, so the screens also show what they do without a connection.
        var game = MainGameHandler.Open(host, new ServerSettings("http://127.0.0.1:9", "http://127.0.0.1:9/graphql", "none"), machine);
        // The time comes from the host's clock and not from the system's, so a host with a fixed
        // clock gets fixed data. It must be set before Fill and MakeLeague, which count from
        // ServerTimeStamp.
        var now = host.Options.WallClock.GetUtcNow();
        game.serverTimer.ServerStartTimeInMilliSec = now.ToUnixTimeMilliseconds();
        // The catalogue is read as it stands at this time, and becomes an archive because
        // RefineArchive takes its zip.
        var archive = GameCatalogue.Load(host.Files.Content.PathOf("config")).At(now).ToArchive();
        game.InstallConfiguration(RG_VDDataRefiner.RefineArchive(archive.Zip));
        // This needs the installed configuration: Fill finds the IDs of cards, balls and courts in
        // it.
        Fill(game, game.gameSessionManager, game.rgVDDataHolder, game.serverTimer.ServerTimeStamp);
        game.IntializeAllManagers();
        game.league.currentLeagueId = game.gameSessionManager.SpecialStats.leagueId;
        game.LeaderboardController.ApplyServerData(MakeLeague(game));
        game.runTimeInfoHandler.profilePic = host.Art["portraits/mila"];
        foreach (var team in (string[])["Night Owls", "Harbour Foxes", "Snow Way"])
            game.vdApiHandler.allEmails.Add(new(team, $"{team}:1", EMailMessageType.TEAMJOIN));
        // SetMaxUnlockedCourt also opens the next court if the player has enough trophies. Mila has, but that court must stay locked here.
        // So set her trophies to 0 during the call.
        var scores = game.gameSessionManager.HudInfo;
        (var trophies, scores.trophies) = (scores.trophies, 0);
        game.gameSessionManager.SetMaxUnlockedCourt();
        // The tuple above read the old value before it stored 0, so this brings back the 1236 from
        // Fill.
        scores.trophies = trophies;
        // Matches has the latest first. Reversed, the oldest is logged first and the one against
        // Otto last.
        foreach (var (name, ball, score, own, prize) in Matches.Reverse())
        {
            // The result follows from the scores: 1250 against 750 is a win, 900 against 1100 a
            // loss. The prize is the plain number of trophies and goes into both ltc and wtc,
            // whatever the result. Hand passes true for the first two cards and false for the
            // third, and it needs each kind to be in the configuration.
            game.BattleLogs.UpdateBattleLogDataToFile(() => new()
            {
                matchId = name, win = own > score, court = "harbour",
                battleMetaData = new()
                {
                    pc = Hand(CARD_TYPE.FREEZER, CARD_TYPE.SKILL_SHOT, CARD_TYPE.ON_FIRE),
                    ec = Hand(CARD_TYPE.BRICK_WALL, CARD_TYPE.FART_CLOUD, CARD_TYPE.WINDY),
                    pbId = "o84", ebId = ball, pn = "Mila", en = name, ltc = prize, wtc = prize, lps = own,
                    eps = score, didWin = own > score,
                    numThrown = [6, 5, 6], numMade = [4, 3, 2],
                },
            });
        }
        return game;

        List<CardData> Hand(params CARD_TYPE[] kinds) =>
            [.. kinds.Select((kind, place) =>
                new CardData(game.rgVDDataHolder.cardModelInfo.Find(card => card.type == kind)!.CardID, place < 2))];
    }

    /// <summary>
    /// Takes Mila back to her first day. She has won the first match of the lessons, and opened the box for it. The card lesson comes next.
    /// </summary>
    public static void MakeNew(MainGameHandler game)
    {
        // What isn't set below, such as the session's balls, stays as Open left it.
        var (session, configuration) = (game.gameSessionManager, game.rgVDDataHolder);
        session.TutorialSessionData = new();
        session.TutorialSessionData.Finish(TutorialType.OPEN_SHOE_BOX);
        // The new scores name no trophies, so the 1236 are gone before SetMaxUnlockedCourt runs
        // and can't open a further court.
        session.UserProfile.scores = new() { coins = 615, cash = 25, level_number = 1 };
        session.UserProfile.stats = new() { matches_won = 1, selected_ball_id = configuration.ballsListInfo[0].BallID };
        session.SpecialStats.main_win_streak_progress = 0;
        // The session and the league manager each keep the league's ID, so both are set together,
        // as in Open.
        session.SpecialStats.leagueId = game.league.currentLeagueId = configuration.leaguesModel.leaguesInfo[0].League_Id;
        session.Rooms = [new() { room_id = configuration.itemListInfo[0].ID, games_won = 1 }];
        // This must follow the new scores and Rooms, since the highest open court is to fit the
        // single room that is left.
        session.SetMaxUnlockedCourt();
        // The loop needs the old card list, so it runs before the list is replaced. It clears the
        // mark that Fill put on one of the cards. The first card is in the old list too, so it is
        // marked as new only afterwards.
        foreach (var card in session.SessionCardDetails) game.collection.MarkSeen(card.card_id, isCard: true);
        var first = configuration.cardModelInfo.Find(static card => card.type == CARD_TYPE.AIM_EXTENDER)!.CardID;
        session.SessionCardDetails = [new() { card_id = first, level = 1, cards_count = 3 }];
        game.collection.MarkNew(first, isCard: true);
        session.RewardBoxes.regular = [];
        var today = game.Calendar.Today;
        // The copy keeps the other values of the day. With the end from Fill, 34,800 seconds
        // ahead, the day now ends 75,900 seconds ahead, which is 21 hours and 5 minutes.
        game.Calendar.ApplyServerData(today with { day = 1, day_end = today.day_end + 41_100, is_claimed = true });
        game.runTimeInfoHandler.profilePic = null;
        game.vdApiHandler.allEmails.Clear();
    }

    /// <summary>Returns Mila's league group. She has just climbed three ranks, to the first one that isn't promoted.</summary>
    static Rules.League MakeLeague(MainGameHandler game)
    {
        // The three arrays belong together by index and must keep the same length. The empty name
        // is the player, at index 10: rank 11 now with 114 points, and rank 14 before.
        string[] people = ["Gruff", "Ida", "Bram", "Rusk", "Tuva", "Otto", "Nils", "Bruno", "Kofi", "Wren", "", "Pim", "Noor", "Tomo"];
        int[] points = [214, 186, 171, 158, 150, 143, 137, 129, 124, 121, 114, 109, 102, 96];
        int[] before = [1, 3, 2, 4, 6, 5, 7, 9, 8, 10, 14, 10, 13, 12];
        const string Week = "2026-12-21-4-000001";
        // Known.placesOf and leagueUniqueId must hold the same ID, so that the earlier places
        // count for this group.
        game.league.Known.placesOf = Week;
        // The list must run from the most points to the fewest. The 36 further players go on below
        // Tomo's 96, from 93 points down to 93 - 70 - 11 = 12. Their earlier places, 15 to 50,
        // equal their present ranks, so none of them has moved.
        List<User> users =
        [
            .. people.Select((name, place) => Make(name, points[place], before[place])),
            .. Enumerable.Range(0, 36).Select(static place => $"Player{4711 + 37 * place}")
                .Select((name, place) => Make(name, 93 - 2 * place - place / 3, place + 15)),
        ];
        // The league ends in 223,800 seconds, which is 2 days, 14 hours and 10 minutes.
        return new() { users = users, leagueUniqueId = Week, leagueExpiry = game.serverTimer.ServerTimeStamp + 223_800 };

        User Make(string name, int score, int place)
        {
            var id = name is "" ? game.gameSessionManager.UserID : $"bot-{name}";
            // Besides making the user, Make records the earlier place under the same ID, so the
            // rank can be compared with it.
            game.league.Known.places[id] = place;
            // The other figures follow from the points, so that they fit each other. Gruff's 214
            // points give 900 + 856 = 1756 trophies, 274 wins, 140 - 107 = 33 losses and a streak
            // of 1 + 4 = 5.
            return new()
            {
                un = id, name = name, coins = Numbers.Write(Math.Max(0, score)), lgid = "4", is_bot = "1",
                trophies = Numbers.Write(900 + 4 * score),
                level = "4", win_cnt = Numbers.Write(60 + score), loss_cnt = Numbers.Write(140 - score / 2),
                streak_cnt = Numbers.Write(1 + score % 5), colour = Math.Abs(score) % 10,
                profile_pic = name.StartsWith("Player", StringComparison.Ordinal) ? "" : BotDetails.PictureOf(name),
            };
        }
    }

    static void Fill(MainGameHandler game, GameSessionManager session, RG_VDDataHolder configuration, long now)
    {
        // The coins, trophies, wins, losses and streak also stand in the player's row of
        // SampleTeam.Members. Change them in both places.
        session.UserProfile = new()
        {
            name = "Mila", country_name = "NO",
            scores = new() { coins = 12_450, cash = 380, trophies = 1236, level_number = 3 },
            stats = new()
            {
                matches_won = 86, matches_lost = 61, total_game_points = 3120, best_game_points = 41,
                continuous_games_won = 4, actual_streak = 4,
                pt1_total_goals = 640, pt1_success_goals = 452, pt2_total_goals = 710, pt2_success_goals = 430, pt3_total_goals = 590,
                pt3_success_goals = 281, games_won_with_out_booster_cards = 12, total_booster_cards_used = 304,
                selected_ball_id = configuration.ballsListInfo[0].BallID,
            },
        };
        session.TutorialSessionData = new()
        {
            sling_shot = true, scoring = true, first_opponent = true, power_card = true, weekly_leagues = true,
            quests = true, post_match = true,
            open_shoe_box = true, open_rookie_box = true, bot_game_one = true, bot_game_two = true, first_pvp = true, events = true,
        };
        // The streak of 4 matches the one in the stats above. It began 52,800 seconds ago, which
        // is 14 hours and 40 minutes.
        session.SpecialStats = new()
        {
            leagueId = "4", streak_win_count = 4, main_win_streak_progress = 4, main_win_streak_day_reward = true,
            main_win_streak_start_time = $"{now - 52_800}", avgBallPerSec = 0.3f, available_video_ads = 3
        };
        // Each further court has fewer games and more trophies won. The third has 40 - 18 = 22
        // wins, 24 - 6 = 18 losses and 320 + 180 = 500 trophies.
        session.Rooms = [.. configuration.itemListInfo.Take(Courts).Select(static (room, place) => new StageSessionInfo
        {
            room_id = room.ID, games_won = 40 - 9 * place, games_lost = 24 - 3 * place, trophies_won = 320 + 90 * place, trophies_lost = 60,
        })];
        // The order of Cards is kept, because the deck, the new card and the boxes below pick
        // cards by their position. A kind that the configuration lacks would fail here.
        session.SessionCardDetails = [.. Cards.Select(card => new CardsSessionInfo
        {
            card_id = configuration.cardModelInfo.Find(model => model.type == card.Kind)!.CardID,
            level = card.Level, cards_count = card.Copies,
        })];
        session.SessionBallsDetails =
            [.. Balls.Select(static ball => new BallsSessionInfo { ball_id = ball.Id, level = 1, balls_count = ball.Count })];
        game.collection.Decks =
            [new() { deck_id = 1, deck = string.Join(',', session.SessionCardDetails.Take(5).Select(static card => card.card_id)) }];
        // Index 6 is BASKET_LARGE, which is outside the deck.
        game.collection.MarkNew(session.SessionCardDetails[6].card_id, isCard: true);
        game.collection.MarkNew("o103", isCard: false);
        // The three boxes show three states. The first has used 20,700 of its 28,800 seconds, so 2
        // hours and 15 minutes are left. The second needed 43,200 seconds and began 50,000 ago, so
        // its time is over. The third hasn't been started.
        session.RewardBoxes.regular =
        [
            Box(1, "o279", court: 4, hours: 8, begun: now - 20_700), Box(2, "o280", court: 6, hours: 12, begun: now - 50_000),
            Box(3, "o278", court: 5, hours: 3, begun: null),
        ];
        // The first box has 14,400 - 11,500 = 2900 seconds left. The second has a start time of 0,
        // which is long past, so its time is over. That isn't the same as null, which means not
        // started.
        session.RewardBoxes.special =
            [Box(5, "o277", court: Courts, hours: 4, begun: now - 11_500), Box(6, "o277", court: Courts, hours: 4, begun: 0)];
        // The daily quests end in 5 hours and 12 minutes.
        var evening = now + 18_720;
        // The calendar always shows its seventh day, whatever the date.
        var today = DateTimeOffset.FromUnixTimeSeconds(now);
        game.Calendar.ApplyServerData(new() { year = today.Year, month = today.Month, day = 7, day_end = now + 34_800, is_seen = true });
        // The last entry owes two rewards at once, so its codes are joined with a comma.
        game.OwedRewards.Waiting =
        [
            new(OwedFor.Day, "oc2-o1-120", 6, "o12"), new(OwedFor.WinStreak, "oc23-o278-1", 5, ""),
            new(OwedFor.Quest, "oc23-o277-1", 14, "daily-far"),
            new(OwedFor.Quest, "oc2-o2-3", 7, "daily-cards"), new(OwedFor.Challenge, "oc23-o278-1,oc2-o2-5", 26, "1"),
        ];
        // The first six entries of Quests are the daily ones and end this evening. The others get
        // 0 as their end, so a new daily quest must go among the first six and the 6 must grow
        // with it.
        game.quests.ApplyServerData(new()
        {
            daily_end = evening,
            quest = [.. Quests.Select((quest, place) => new UserQuests
            {
                quest_id = quest.Id, progress = quest.Progress, goal = quest.Goal, reward_id = quest.Reward, claim_status = quest.IsClaimed,
                end_time = place < 6 ? evening : 0,
            })],
        });
        // The quests must have been applied by now, and the list must hold at least six.
        game.quests.Track(game.quests.GetLocalUserQuests()[5]);
        return;

        // Courts count from 1 here, so court 4 is itemListInfo[3]. Hours become seconds, and a
        // start of null becomes an empty text. The cards name the first card of the session, so
        // SessionCardDetails must be filled before a box is made.
        BoxesSessionInfo Box(int slot, string type, int court, int hours, long? begun) => new()
        {
            entity_id = configuration.itemListInfo[court - 1].ID, slot_number = Numbers.Write(slot), box_type = type,
            unlock_duration = Numbers.Write(hours * 3600),
            start_time = begun is { } time ? Numbers.Write(time) : "", coins = 120, gems = 4,
            cards = $"{session.SessionCardDetails[0].card_id}-4",
        };
    }
}
