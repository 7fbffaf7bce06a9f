namespace Rimvale.Game;

/// <summary>The entrance to the tournament's screens.</summary>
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

    /// <summary>
    /// Opens the tournament's screen, or the panel to join if the player can still do that. If the player's league is too low, shows an
    /// alert instead.
    /// </summary>
    /// <returns>A routine that ends when the screen is open.</returns>
    public static Routine Enter(MainGameHandler game)
    {
        var steps = game.Run(Steps());
        game.Host.CurrentAction?.Await(steps);
        return steps;

        IEnumerator<Wait> Steps()
        {
            yield return Wait.For(game.Host.Art.Load(Art.Select(name => game.Host.Art[name])));
            var (tournament, way) = (game.Tournament, PlayFlow.Of(game.Host));
            // If the player has joined again from the tournament's screen, that screen is still open.
            if (game.Host.Find<PlayerTournamentsViewController>() is { IsClosing: false }) yield break;
            if (tournament.State == TournamentState.NotEnrolled && !tournament.IsOpenToPlayer)
                game.CreateAlert(new(RVConstants.Alert_YouAreNotEligibleToPlayTheTournament));
            else if (tournament.State == TournamentState.NotEnrolled && !tournament.IsLookingOn) way.Open(new TournamentRoundPanel());
            else way.Open(new PlayerTournamentsViewController());
        }
    }
}
