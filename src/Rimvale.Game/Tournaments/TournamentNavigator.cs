namespace Rimvale.Game;

/// <summary>Leads the player into the tournament.</summary>
public static class TournamentNavigator
{
    static readonly string[] Art =
    [
        .. Confetti.Names,
        "leagues/shine", "tournament/cup", "tournament/pin", "home/goat", "icons/whistle", "icons/crown", "icons/cross", "icons/coin",
        "icons/copies", "icons/clock", "portraits/plain", "portraits/ball", "icons/medal-gold", "icons/medal-silver", "icons/medal-bronze",
        "kit/tile-dusk", "kit/tile-gold", "kit/tile-leaf", "kit/tile-mist", "kit/list-row", "kit/list-row-up", "kit/tab", "kit/tab-current",
        "kit/panel", "kit/panel-stage", "kit/panel-stage-rays", "kit/button-main",
    ];

    /// <summary>Opens its screen for who has joined it. Others may join or, when it is too late for that, look on, unless they are too new.</summary>
    /// <returns>Is done when that is open.</returns>
    public static Routine Enter(MainGameHandler game)
    {
        var steps = game.Run(Steps());
        game.Host.CurrentAction?.Await(steps);
        return steps;

        IEnumerator<Wait> Steps()
        {
            yield return Wait.For(game.Host.Art.Load(Art.Select(name => game.Host.Art[name])));
            var (tournament, way) = (game.Tournament, PlayFlow.Of(game.Host));
            // Who joined again is there already.
            if (game.Host.Find<PlayerTournamentsViewController>() is { IsClosing: false }) yield break;
            if (tournament.State == TournamentState.NotEnrolled && !tournament.IsOpenToPlayer)
                game.CreateAlert(new(RVConstants.Alert_YouAreNotEligibleToPlayTheTournament));
            else if (tournament.State == TournamentState.NotEnrolled && !tournament.IsLookingOn) way.Open(new TournamentRoundPanel());
            else way.Open(new PlayerTournamentsViewController());
        }
    }
}
