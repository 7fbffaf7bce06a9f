using Rimvale.Game;

namespace Rimvale;

/// <summary>A platform at which Mila can sign in and out.</summary>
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
