namespace Rimvale.Game;

/// <summary>The game's entry point. It registers the game's scenes with a host, and opens the first one.</summary>
public static class RimvaleGame
{
    /// <param name="findServers">Finds the game's servers, or starts them. When it fails, the player can try again.</param>
    /// <param name="cryptography">Encrypts the files that the game saves. If null, they are saved unencrypted.</param>
    public static void Open(Host host, Func<Task<ServerSettings>> findServers, AESCryptography? cryptography = null)
    {
        LaunchScene.Register(host, findServers, cryptography);
        MainMenuManager.Register(host);
        VsScreenView.Register(host);
        GameScene.Register(host, () =>
        {
            var game = MainGameHandler.Find(host)!;
            // Load the menu's images as soon as the match is decided, so that the menu opens quickly afterwards.
            return new ActualMetaGameAdapter(game) { Ended = () => MainMenuManager.LoadArt(game) };
        });
        LaunchScene.Open(host);
    }
}
