using System.Text.Json.Nodes;

namespace Rimvale.Game.Tests;

/// <summary>Several people share computers, accounts and servers, and everybody finds their own game each time.</summary>
public sealed class SharedComputerTests : IDisposable
{
    readonly ServedGame _served = new();

    /// <summary>The ids of the players, by the names that they gave themselves.</summary>
    readonly Dictionary<string, string> _players = [];

    MainGameHandler Root => _served.Root;

    public void Dispose() => _served.Dispose();

    /// <summary>
    /// Each step is a verb, usually followed by a name. "is" checks whose game is open, "others" which other games can be opened, and
    /// "signed in" that the player is signed in. All other steps are what people do, and most of them end with a restart of the game.
    /// </summary>
    [Theory]
    // Three people without accounts.
    [InlineData(
        "named Ann, new, named Ben, new, named Cleo, is Cleo, others Ben Ann, open Ann, is Ann, open Ben, is Ben, " +
        "others Ann Cleo, open Cleo, is Cleo")]
    // A guest signs in on another player's computer, twice.
    [InlineData(
        "at laptop, named Cleo, join cleo, out, at desk, named Ann, enter cleo, keep other, is Cleo, others Ann, out, " +
        "is Ann, others, enter cleo, keep other, is Cleo")]
    // A guest signs in on a computer whose owner has an account, but has signed out.
    [InlineData(
        "at laptop, named Cleo, join cleo, at desk, named Ann, join ann, out, is Ann, enter cleo, is Cleo, out, is Ann, " +
        "enter ann, is Ann")]
    // Players mistype the name of their account. This creates another account, which gets a game of its own.
    [InlineData("named Ann, join ann, out, join anm, named Anm, is Anm, out, others Ann, enter ann, is Ann, out, enter anm, is Anm")]
    [InlineData(
        "named Ann, join ann, out, new, named Ben, join ben, out, join bem, named Bem, out, enter ann, is Ann, out, " +
        "enter ben, is Ben")]
    // A player creates an account. It is linked to their game, and can open it on another computer.
    [InlineData("named Ann, join ann, is Ann, out, is Ann, at laptop, named Guest, enter ann, keep other, is Ann")]
    // A player links their account to the game on this computer instead of its old game. Both can be opened here from then on.
    [InlineData("named Ann, join ann, at laptop, named Other, enter ann, keep own, is Other, out, others Ann, open Ann, is Ann")]
    // A player starts again with their account on the computer where their game began, and returns to the first game later.
    [InlineData(
        "named Ann, join ann, out, new, named Again, enter ann, keep own, is Again, out, others Ann, open Ann, is Ann, " +
        "enter ann, keep own, is Ann, out, others Again")]
    // A player without an account has played meanwhile. Their game stays theirs.
    [InlineData("named Ann, join ann, out, new, named Ben, enter ann, keep other, is Ann, others Ben, out, open Ben, is Ben")]
    // The same game folder is used with two servers, the game's own and a club's. Their addresses change at each start.
    [InlineData("named Ann, on club, named Ann at the club, on server, is Ann, others, on club, is Ann at the club, on server, is Ann")]
    [InlineData(
        "named Ann, join ann, on club, named Clubber, join clubber, on server, is Ann, signed in, on club, is Clubber, " +
        "signed in, out, on server, signed in, is Ann")]
    // Another address of the same server has a folder of its own.
    [InlineData("at localhost, named Ann, by 127.0.0.1, is Ann, on club, named Ben, on server, is Ann")]
    [InlineData("at localhost, named Ann, new, named Ben, new, named Cleo, open Ben, by 127.0.0.1, is Ben, others Cleo Ann, open Ann, is Ann")]
    // A guest stays signed in while somebody plays at another server.
    [InlineData(
        "at laptop, named Cleo, join cleo, at desk, named Ann, enter cleo, keep other, on club, named Ben, on server, " +
        "is Cleo, out, is Ann")]
    // Files are lost.
    [InlineData("named Ann, lose Identity.json*, is Ann")]
    [InlineData("named Ann, new, named Ben, lose Identity.json*, is Ben, others Ann")]
    [InlineData("named Ann, join ann, lose Identity*, is Ann, signed in, out, is Ann")]
    [InlineData("named Ann, join ann, lose Identity*, lose UserInfo.json*, is Ann, signed in")]
    // The files of an earlier version, with and without an account.
    [InlineData("named Ann, old files, is Ann")]
    [InlineData("named Ann, join ann, old files, is Ann, signed in, out, is Ann, enter ann, is Ann")]
    [InlineData(
        "named Ann, new, named Ben, old files, is Ben, others Ann, open Ann, is Ann, on club, named Ann at the club, " +
        "on server, is Ann")]
    // A guest's sign-out is interrupted. The next start must still open the game of the computer's owner.
    [InlineData("at laptop, named Cleo, join cleo, at desk, named Ann, enter cleo, keep other, lose Account.json*, is Ann, others")]
    public void People_who_share_computers_accounts_and_servers_always_get_their_own_game(string story)
    {
        foreach (var step in story.Split(", "))
        {
            var (verb, name) = step.Split(' ', 2) is [var first, var rest] ? (first, rest) : (step, "");
            Do(verb, name);
        }
    }

    void Do(string verb, string name)
    {
        var games = Root.PlayerIdentity.Keys.Others;
        switch (verb)
        {
            case "named":
                Assert.DoesNotContain(Root.PlayerIdentity.Account, _players.Values);
                _players.Add(name, Root.PlayerIdentity.Account);
                Assert.True(_served.Game.Ask<bool>(tell => Root.gameSessionManager.UpdateNewUserName(name, tell)));
                return;
            case "is":
                Assert.Equal((_players[name], name), (Root.PlayerIdentity.Account, Root.gameSessionManager.ProfileName));
                return;
            case "others":
                Assert.Equal(name, string.Join(' ', games.Select(game => _players.First(player => player.Value == game.Account).Key)));
                return;
            case "signed":
                Assert.True(Root.fbManager.IsLoggedIn);
                return;
            case "at":
                _served.GoTo(name);
                return;
            case "by":
                _served.GoToAddress(name);
                return;
            case "on":
                _served.GoToServer(name);
                return;
            case "lose":
                _served.Leave();
                foreach (var file in Directory.EnumerateFiles(_served.Folder, name, SearchOption.AllDirectories)) File.Delete(file);
                return;
            case "old":
                MakeOldFiles();
                return;
            case "new":
                Root.facebookController.OnClickCreateAccount();
                _served.Answer("Yes");
                break;
            case "open":
                _served.OpenAccount();
                _served.GetPopups().Press("Games on this computer");
                _served.Game.Host.RunFor(1);
                var buttons = Screens.Find<Button>(_served.GetPopups().FindBelow<ListView>()!.Object);
                buttons.ElementAt(games.ToList().FindIndex(game => game.Account == _players[name])).Object.Parent!.Press("Play");
                _served.Game.Host.RunFor(1);
                break;
            case "join" or "enter":
                _served.SignIn(name);
                // If a panel asks which game to keep, the next step answers it.
                if (!Root.IsDestroyed && _served.GetPopups().FindBelow<FBLoadAccountPanel>() is not null) return;
                break;
            case "keep":
                var root = Root;
                _served.Choose(name is "own" ? 0 : 1);
                _served.Game.RunUntil(() => root.IsDestroyed || root.gameSessionManager.IsLinked);
                break;
            case "out":
                var last = Root;
                _served.OpenAccount();
                _served.Game.RunUntil(() => last.IsDestroyed || !last.fbManager.IsLoggedIn && !last.PlayerIdentity.Keys.Current.IsVisit);
                break;
            default:
                throw new ArgumentException($"Unknown step: \"{verb}\".");
        }
        _served.Leave();
    }

    /// <summary>Converts the keys of saved games to an earlier format, without the server's identity and the player's name.</summary>
    void MakeOldFiles()
    {
        var open = Root.PlayerIdentity.Account;
        _served.Leave();
        foreach (var file in Directory.EnumerateFiles(Path.Combine(_served.Folder, LocalFiles.Root), "Identity*"))
        {
            var key = JsonNode.Parse(File.ReadAllText(file))!.AsObject();
            foreach (var name in (string[])["Server", "Name", "IsVisit", "LastOpened"]) key.Remove(name);
            key["Earlier"] = "";
            // In that version, the open game had no file of its own.
            if (Path.GetFileName(file).StartsWith($"Identity of {open}", StringComparison.Ordinal)) File.Delete(file);
            else File.WriteAllText(file, key.ToJsonString());
        }
    }
}
