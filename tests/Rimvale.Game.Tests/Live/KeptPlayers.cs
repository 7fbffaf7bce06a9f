namespace Rimvale.Game.Tests;

/// <summary>Direct access to the players that the server has stored, past all rules.</summary>
static class KeptPlayers
{
    public static T Look<T>(this LiveGames games, string id, Func<Server.Player, T> look) =>
        games.Server.Change(context => look(context.Players.Get(id))).GetAwaiter().GetResult();
}
