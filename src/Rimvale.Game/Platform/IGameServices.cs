namespace Rimvale.Game;

/// <summary>What the game expects of a platform that knows its players.</summary>
public interface IGameServices
{
    /// <summary>Who is signed in, if anybody is.</summary>
    PlatformPlayer? Player { get; }

    /// <summary>Asks the player to sign in. Afterwards <see cref="Player"/> tells whether they did.</summary>
    Task SignIn();

    void SignOut();
}

public sealed record PlatformPlayer(string Name);

/// <summary>Stands in where there is no platform: it knows the player by their name in the game, and whether they are signed in.</summary>
public sealed class OwnGameServices(MainGameHandler game) : IGameServices
{
    const string Setting = "IsSignedInAtGameServices";

    public PlatformPlayer? Player => game.Host.Settings.Has(Setting) ? new(game.gameSessionManager.ProfileName) : null;

    public Task SignIn()
    {
        game.Host.Settings.Set(Setting, 1);
        return Task.CompletedTask;
    }

    public void SignOut() => game.Host.Settings.Delete(Setting);
}
