namespace Rimvale.Server;

/// <summary>Ends a match whose result the game never told, because it was closed or crashed. Who leaves a match has lost it.</summary>
static class PendingGameResult
{
    [GameStateQuery]
    static UpdateResult End(World world, Player player, PendingGameResultRequest request)
    {
        // The result may have come after all, and only its answer was lost.
        if (player.match is not { } match || match.id != request.match_id) return new();

        player.match = null;
        player.profile.stats.matches_lost++;
        player.profile.stats.continuous_games_lost++;
        player.profile.stats.continuous_games_won = 0;
        if (player.rooms.Find(room => room.room_id == match.room_id) is { } room && world.Game.itemListInfo.Find(court => court.ID == match.room_id) is { } court)
        {
            var trophies = Math.Min(court.rewards[0].loseTrophys, player.profile.scores.trophies);
            player.profile.scores.trophies -= trophies;
            room.trophies_lost += trophies;
            room.games_lost++;
        }
        return new();
    }
}
