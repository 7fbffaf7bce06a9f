namespace Rimvale.Game;

/// <summary>The tournament among the ways to play, from some days before it begins until its last places are no longer shown.</summary>
static class TournamentPoster
{
    public static IEnumerable<Poster> Of(MainGameHandler game) => game.rgVDDataHolder.tournamentStreak is null ? [] :
    [
        new("Tournament", game.Host.Art["tournament/poster"], Wording.Plain(game.Tournament.Name), () => Tell(game.Tournament), () => TournamentDoor.Enter(game)),
    ];

    static PosterNews? Tell(TournamentManager tournament)
    {
        if (!tournament.IsListed) return null;
        var (timers, now) = (tournament.Timers, tournament.Now);
        var isToCome = now <= timers.Start;
        return new(isToCome ? "tournament_soon" : now < timers.End ? "tournament_about" : tournament.HasPrize ? "tournament_prize_waits" : "tournament_over")
        {
            Clock = isToCome ? timers.Start - now : now < timers.End ? timers.End - now : null,
            Button = isToCome ? "look" : tournament.HasPrize ? "tournament_claim" : "play",
            IsOnlyToLook = isToCome,
        };
    }
}
