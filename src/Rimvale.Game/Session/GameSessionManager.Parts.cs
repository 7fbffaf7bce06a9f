/*
 * Connects incoming session parts to the game: RegisterParts ties a callback to each part's type,
 * and each callback stores its part and passes values on to other features.
 */
namespace Rimvale.Game;

partial class GameSessionManager
{
    /// <summary>Registers callbacks for the parts of the session that no other feature handles.</summary>
    internal void RegisterParts(SessionParts parts)
    {
        parts.Register<TutorialProgress>(lessons => TutorialSessionData = lessons);
        parts.Register<SpecialStats>(TakeSpecialStats);
        parts.Register<UserProfile>(TakeProfile);
    }

    void TakeProfile(UserProfile profile)
    {
        profile.scores.trophies = Math.Max(0, profile.scores.trophies);
        profile.stats.selected_ball_id = SessionReader.AddPrefix(profile.stats.selected_ball_id);
        // The server may be in another country, so take the machine's.
        profile.country_name = game.Host.Options.Country;
        UserProfile = profile;
        var colors = game.runTimeInfoHandler.profileColors;
        // An index outside the list picks the nearest end: with 5 colours, 7 gives the last and -1
        // the first. The list needs at least one colour, or Clamp throws.
        game.runTimeInfoHandler.selectedProfileColor = colors[Math.Clamp(profile.profile_pic_colour, 0, colors.Count - 1)];
        ApplySwitches();
        // Comes last, so listeners find the corrected profile and its colour in place.
        OnProfileReplaced.Listeners?.Invoke();
    }

    void TakeSpecialStats(SpecialStats stats)
    {
        SpecialStats = stats;
        game.runTimeInfoHandler.avilableRewardVideoAds = stats.available_video_ads;
        // An empty ID enters no league, and "0" enters league "1".
        if (stats.leagueId != "") game.league.Enter(stats.leagueId == "0" ? "1" : stats.leagueId);
    }
}
