namespace Rimvale.Game;

/// <summary>The game services of a platform with player accounts. A plain desktop has none.</summary>
public interface IGameServices
{
    /// <summary>The signed-in player, or null.</summary>
    PlatformPlayer? Player { get; }

    /// <summary>Asks the player to sign in. Afterwards <see cref="Player"/> tells whether they did.</summary>
    Task SignIn();

    void SignOut();
}

public sealed record PlatformPlayer(string Name);
