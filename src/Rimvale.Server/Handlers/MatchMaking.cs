using System.Globalization;

namespace Rimvale.Server;

/// <summary>Finds opponents. Players can't meet yet, so that all of them are simulated.</summary>
static class MatchMaking
{
    /// <summary>Whom the player shall play against, as JSON in a text.</summary>
    [GameStateQuery("getPvPMatchMaking")]
    static object Find(World world, Player player, string entity_id, int bucket_id)
    {
        var streak = player.profile.stats.actual_streak;
        var now = world.Now.ToUnixTimeSeconds().ToString(CultureInfo.InvariantCulture);
        return new
        {
            pvpMatchMaking = Answer.JsonText(new PVPMatchMakingInfo
            {
                actualStreak = (int)streak,
                // Seconds that a player can believe in.
                queue_limit = Random.Shared.Next(2, 4),
                bot_override = true,
                bot_details = FindBot(world.Game, streak),
                matchMakeIdentifier = Guid.NewGuid().ToString(),
                opponent_timestamp = now,
                timestamp = now,
            }),
        };
    }

    /// <summary>The player no longer waits. Nobody has a list of those who do.</summary>
    [GameStateQuery("endPvPMatchMake")]
    static object End(Player player, string entity_id) => new { endPvPMatchMake = player.id };

    /// <summary>The pictures of those who are simulated.</summary>
    [RestCall("/profile-images/", Access = Access.All)]
    static Answer SendPicture(World world, string file) =>
        world.Game.botProfiles.Exists(bot => bot.Bot_Names.Exists(name => BotDetails.PictureOf(name) == file))
            ? new(File.ReadAllBytes(Path.Combine(world.Configuration.Content, "art", "portraits", file)), "image/svg+xml")
            : throw new RequestException($"There is no picture \"{file}\".", StatusCodes.Status404NotFound);

    static BotDetails FindBot(RG_VDDataHolder game, long streak)
    {
        var profile = MatchMakingCriteriaModel.FindBot(game.matchMakingCriteriasModel, streak)!;
        var people = game.botProfiles.Find(bot => bot.Bot_Profile_ID == profile)!.Bot_Names;
        var name = people[Random.Shared.Next(people.Count)];
        return new() { bot_profile = profile, un = $"bot-{name}", name = name, profile_pic = BotDetails.PictureOf(name), user_id = name };
    }
}
