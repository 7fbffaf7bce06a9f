namespace Rimvale.Game;

partial class ServerGameState
{
    /// <summary>The whole session in one question.</summary>
    const string GET_USER_SESSION_QUERY =
        "{getTutorialInfo{sling_shot,scoring,first_opponent,power_card,card_upgrade,win_streak,weekly_leagues,quests,profile_name, post_match,"
        + " open_shoe_box, bot_game_one, bot_game_two, open_rookie_box, first_pvp, events,second_opponent,scoring_timer_fails,"
        + "first_opponent_fails,power_card_fails}"
        + "getBallsInfo{balls{ball_id balls_count level}}"
        + "getCardsInfo{cards{card_id cards_count level}}"
        + $"getRewardBoxInfo{{regularBoxes{{{BoxParts}}}}}"
        + $"specialBoxesInfo{{specialBoxes{{{BoxParts}}}}}"
        + "getRoomsInfo{rooms{room_id trophies_won trophies_lost games_won games_lost}}"
        + $"getSpecialStats {{{SpecialStatsParts}}}"
        + "getDailyRewards{dailyrewards{entity_id is_claimed purchase_count category_id}}"
        + "getUserProfile{device_name name facebook_id profile_pic country_name music sounds push_notification app_version selected_deck"
        + " profile_pic_colour scores{cash coins level_number trophies}"
        + " stats{matches_won matches_lost matches_drawn total_game_points best_game_points continuous_games_won continuous_games_lost"
        + " games_won_with_out_booster_cards total_booster_cards_used total_events_won total_event_lost pt1_total_goals pt2_total_goals"
        + " pt3_total_goals pt1_success_goals pt2_success_goals pt3_success_goals actual_streak selected_ball_id}"
        + "challenges{unique_id points reward_progress challenge_id free_tickets end_time}}"
        + "getOfferData{offer{entity_id}}"
        + "getQuestsInfo{quest{progress goal quest_id claim_status reward_id end_time court_id}}"
        + "getDecksInfo{deck{deck,deck_id}}"
        + "getEventsInfo{events{start_time challenge_id end_time unique_id}}}";

    readonly SessionReader _reader = new(game);
    Action? _sessionDownloadCompleteCallBack;

    /// <summary>Downloads the player's session and calls back once it is whole, however often the player must try again.</summary>
    public void InitiateSessionDownload(Action callBack)
    {
        _sessionDownloadCompleteCallBack = callBack;
        DownloadUserSession();
    }

    /// <summary>Downloads the session anew, in place of the one that is known.</summary>
    public void DownloadUserSession() => SendAfterUpdates(GET_USER_SESSION_QUERY, "getUserSession", reply =>
    {
        if (reply.isSuccess && _reader.ReadSession(reply.responseObj) is var missing)
        {
            if (missing is [])
            {
                CompleteSession();
                return;
            }
            Log.Warning($"The session lacks {string.Join(", ", missing)}.");
        }
        game.RVAnalytics.LogEvent(
            RVAnalytics.Event.NoNetworkOnLaunch,
            ("api", "session_download"),
            ("error", game.internetValidator.IsInternetAvailable ? "Server Error" : "No Network"));
        DisplayPopUP_InternetCheck(DownloadUserSession);
    });

    void CompleteSession()
    {
        var session = game.gameSessionManager;
        var device = game.RVNativeHelper;
        var knownAs = session.UserProfile.device_name;
        if (knownAs != device.DeviceName && knownAs != device.DeviceModel) session.SetDeviceName();
        if (session.UserProfile.app_version != device.GameVersion) session.UpdateUserProfileInfo(UPDATE_PRIFILE_TYPE.APP_VERSION);

        // Only the start waits for the session. Later downloads just replace it.
        var callBack = _sessionDownloadCompleteCallBack;
        _sessionDownloadCompleteCallBack = null;
        callBack?.Invoke();
    }
}
