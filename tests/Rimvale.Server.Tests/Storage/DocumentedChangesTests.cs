using System.Text.RegularExpressions;

namespace Rimvale.Server.Tests;

/// <summary>The changes to the data that docs/hosting.md tells people who run a server to make.</summary>
public sealed partial class DocumentedChangesTests : IDisposable
{
    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Fact]
    public async Task The_documented_statements_rename_and_delete_a_player()
    {
        var document = await File.ReadAllTextAsync(Path.Combine(Content.Root, "..", "docs", "hosting.md"));
        string[] changes = [.. Block().Matches(document).Select(static block => block.Groups[1].Value)];
        Assert.Equal(2, changes.Length);
        using var client = _server.Connect();
        var (ann, ben) = (await client.AddPlayer(), await client.AddPlayer());
        // A player with a social account is known by the account's id.
        var account = await client.Link(ann, "Ann");
        await _server.Change(context => context.Players.File.Execute(
            """
            INSERT INTO friends (player, friend) VALUES ($0, $1), ($1, $0);
            INSERT INTO team_lines (team, number, player, name, message, type, role, time)
                VALUES ('A team', 1, $0, 'Ann', 'Hello!', 0, 0, 0);
            """,
            ann, ben));

        Apply(changes[0]);
        Assert.Equal("Anna", await _server.Look(ann, static player => player.profile.name));

        Apply(changes[1]);
        Assert.Equal([ben], await _server.Change(static context =>
            context.Players.File.Read("SELECT id FROM players", static row => row.GetString(0))));
        Assert.Equal((0, 0, 0), await _server.Change(static context =>
            (Count(context, "friends"), Count(context, "team_lines"), Count(context, "social_accounts"))));
        // The account must stay in the data, marked as deleted. Without that mark, recovering damaged data could bring the player back.
        Assert.Equal(1, await _server.Change(static context => Count(context, "accounts WHERE is_deleted")));

        void Apply(string change) => _server.Restart(
            meanwhile: file => file.Execute(change.Replace("PLAYER_NUMBER", account).Replace("NEW_NAME", "Anna")));

        static int Count(RequestContext context, string table) =>
            context.Players.File.Read($"SELECT count(*) FROM {table}", static row => row.GetInt32(0))[0];
    }

    [GeneratedRegex("```sql\r?\n(.*?)```", RegexOptions.Singleline)]
    private static partial Regex Block();
}
