namespace Rimvale.Game;

/// <summary>The game: makes its scenes known to a host, and opens the first one.</summary>
public static class RimvaleGame
{
    /// <param name="findServers">Finds the game's servers, or starts them. When it fails, the player can try again.</param>
    /// <param name="cryptography">Encrypts the player's files, if anything shall.</param>
    public static void Open(Host host, Func<Task<ServerSettings>> findServers, AESCryptography? cryptography = null)
    {
        LaunchScene.Register(host, findServers, cryptography);
        MainMenuManager.Register(host);
        VsScreenView.Register(host);
        GameScene.Register(host, () =>
        {
            var game = MainGameHandler.Find(host)!;
            // The way home is short, then.
            return new ActualMetaGameAdapter(game) { Ended = () => MainMenuManager.LoadArt(game) };
        });
        LaunchScene.Open(host);
    }
}
