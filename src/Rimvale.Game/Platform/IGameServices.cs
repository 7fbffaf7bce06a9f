namespace Rimvale.Game;

/// <summary>What the game expects of a platform that knows its players. A desktop by itself is none.</summary>
public interface IGameServices
{
    /// <summary>Who is signed in, if anybody is.</summary>
    PlatformPlayer? Player { get; }

    /// <summary>Asks the player to sign in. Afterwards <see cref="Player"/> tells whether they did.</summary>
    Task SignIn();

    void SignOut();
}

public sealed record PlatformPlayer(string Name);
