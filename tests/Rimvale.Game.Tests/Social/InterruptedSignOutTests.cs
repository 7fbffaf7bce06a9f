namespace Rimvale.Game.Tests;

public sealed class InterruptedSignOutTests : IDisposable
{
    readonly ServedGame _served = new(isBehindProxy: true);

    public void Dispose() => _served.Dispose();

    /// <summary>
    /// A guest signs out on another player's computer. The test copies the files whenever they have changed, and starts the game from each
    /// copy.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_guest_is_signed_out_and_loses_no_change_even_if_the_game_is_killed_after_their_decision(bool isConnected)
    {
        _served.GoTo("laptop");
        _served.SignIn("Cleo");
        _served.GoTo("desk");
        var own = _served.Root.PlayerIdentity.Account;
        _served.SignIn("Cleo");
        _served.Choose(1);
        _served.Game.RunUntil(() => _served.Root.IsDestroyed);
        _served.Leave();
        var (root, guest) = (_served.Root, _served.Root.PlayerIdentity.Keys.Current);
        Assert.True(guest.IsVisit);

        root.OpenPanel(new RVSettingsPanel());
        _served.Game.Host.RunFor(1);
        _served.GetPopups().Press("Sign out");
        _served.Game.Host.RunFor(1);
        if (!isConnected) _served.Proxy!.Spoil = static _ => new(503, ReachesServer: false);
        root.serverGameState.UpdateGameState(new UpdateProfileRequest(name: "Cleo 2"));
        root.popupController.Object.Press("Yes");
        var (copies, state, end) = (0, "", root.Host.Clock.RealNow + 2);
        _served.Game.RunUntil(() =>
        {
            var now = DescribeFiles();
            if (now != state) _served.CopyTo($"copy {copies++}");
            state = now;
            return root.IsDestroyed || root.Host.Clock.RealNow > end;
        });
        Assert.Equal(isConnected, root.IsDestroyed);

        for (var copy = 0; copy < copies; copy++)
        {
            _served.GoTo($"copy {copy}", waits: false);
            _served.Proxy!.Spoil = static _ => null;
            Assert.Equal((own, false), (_served.Root.PlayerIdentity.Account, _served.Root.fbManager.IsLoggedIn));
            Assert.Equal("Cleo 2", _served.Game.Ask<AccountGame?>(tell => _served.Root.fbManager.FindGame(guest.Account, tell))!.name);
            Assert.DoesNotContain(FindFiles(), file => File.ReadAllText(file.FullName).Contains(guest.Secret));
        }
    }

    IEnumerable<FileInfo> FindFiles() =>
        new DirectoryInfo(Path.Combine(_served.Folder, LocalFiles.Root)).EnumerateFiles("*", SearchOption.AllDirectories);

    string DescribeFiles() => string.Join('\n', FindFiles().Select(static file => $"{file.FullName} {file.LastWriteTimeUtc:O}").Order());
}
