namespace Rimvale.Game.Tests;

/// <summary>A platform that signs the player in when the test says so.</summary>
sealed class PlatformServices : IGameServices
{
    TaskCompletionSource _answer = new();

    public int Asked { get; private set; }

    public PlatformPlayer? Player { get; private set; }

    public Task SignIn()
    {
        Asked++;
        _answer = new();
        return _answer.Task;
    }

    public void SignOut() => Player = null;

    public void Answer(string? name)
    {
        Player = name is null ? null : new(name);
        _answer.SetResult();
    }
}
