using Rimvale.Game;

namespace Rimvale;

/// <summary>A simulated platform that the sample player can sign in to.</summary>
sealed class SampleServices : IGameServices
{
    public PlatformPlayer? Player { get; private set; }

    public Task SignIn()
    {
        Player = new("mila_11");
        return Task.CompletedTask;
    }

    public void SignOut() => Player = null;
}
