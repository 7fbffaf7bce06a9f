using System.Globalization;

namespace Rimvale.Server;

/// <summary>The search for opponents: other players, or a bot if none is found.</summary>
static class MatchMaking
{
    [GameStateQuery]
    static OpponentFound Find(RequestContext context, Player player, FindOpponentQuestion request)
    {
        // Players only meet for the same kind of match: a tournament match on a court isn't one of its ordinary matches.
        var search = context.Matchmaker.Search(
            player.id, $"{request.entity_id} {request.game_type}", context.Now, request.room ?? "",
            isKnown: player.has_finished_live_match);
        return new(Answer.JsonText(new PVPMatchMakingInfo
        {
            actualStreak = (int)player.profile.stats.actual_streak,
            // With bot_override, games ignore this limit and show the bot almost at once.
            queue_limit = search is null ? Random.Shared.Next(2, 4) : (int)Matchmaker.Limit.TotalSeconds,
            bot_override = search is null,
            bot_details = FindBot(context.Game, player.profile.stats),
            opponent_details = new() { opponent_ID = search?.Opponent ?? "" },
            matchMakeIdentifier = search?.Room ?? Guid.NewGuid().ToString(),
            // Games give the opponent a few seconds from this time on to open the room. But opponents are only found once their room is
            // open, so send an earlier time.
            opponent_timestamp = Write(search is { Opponent: not "" } ? context.Now - Matchmaker.Limit : context.Now),
            timestamp = Write(context.Now),
        }));

        static string Write(DateTimeOffset time) => time.ToUnixTimeSeconds().ToString(CultureInfo.InvariantCulture);
    }

    [GameStateQuery]
    static SearchEnded End(RequestContext context, Player player, EndSearchQuestion request)
    {
        context.Matchmaker.CancelSearch(player.id);
        return new(player.id);
    }

    /// <summary>Returns the picture of a bot.</summary>
    [RestCall("/profile-images/", Access = Access.All)]
    static Answer SendPicture(RequestContext context, string file) =>
        context.Game.botProfiles.Exists(bot => bot.Bot_Names.Exists(name => BotDetails.PictureOf(name) == file))
            ? new(File.ReadAllBytes(Path.Combine(context.Configuration.Content, "art", "portraits", file)), "image/svg+xml")
            : throw new RequestException($"There is no picture \"{file}\".", StatusCodes.Status404NotFound);

    static BotDetails FindBot(RG_VDDataHolder game, Stats stats)
    {
        var profile = MatchMakingCriteriaModel.FindBot(game.matchMakingCriteriasModel, stats)!;
        var people = game.botProfiles.Find(bot => bot.Bot_Profile_ID == profile)!.Bot_Names;
        return BotDetails.Of(people[Random.Shared.Next(people.Count)], game.RGMasterValues, profile);
    }
}
