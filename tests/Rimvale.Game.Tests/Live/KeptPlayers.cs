namespace Rimvale.Game.Tests;

/// <summary>Reads or changes what the server keeps of a player, past all rules.</summary>
static class KeptPlayers
{
    public static T Look<T>(this LiveGames games, string id, Func<Server.Player, T> look) =>
        games.Server.Change(context => look(context.Players.Get(id))).GetAwaiter().GetResult();
}
