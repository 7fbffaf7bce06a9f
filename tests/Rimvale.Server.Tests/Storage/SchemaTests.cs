/*
 * Makes databases as older servers left them, and checks what the schema updates do to their data.
 * The old layout comes from an embedded SQL script, from dropping columns and lowering
 * user_version, or from Schema.Update with a last version at which it stops. Rows that fit this
 * layout are then added, and the remaining updates run, either through Schema.Update or when a
 * TestServer opens the file. A version number that is too high must be refused instead.
 */
using System.Text.Json.Nodes;
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

public sealed class SchemaTests : IDisposable
{
    readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("rimvale-schema-");

    public void Dispose() => _folder.Delete(recursive: true);

    [Fact]
    public async Task Data_of_the_first_server_version_can_still_be_used()
    {
        const string Ann = "7e62709de5a94f039085f33e54657a8c";
        // The script creates the tables, so it has to run before the two updates below. The server
        // starts only after all three, and so meets the old data.
        Write(ReadFirst());
        // Pretend that this value was added to players in a later version.
        Write("UPDATE players SET state = json_remove(state, '$.device_token')");
        // Earlier servers stored all owed prizes in one text.
        Write("UPDATE players SET state = json_set(state, '$.owed', json_object('rewards', 'oc2-o1-30,oc2-o2-4'))");
        using var server = new TestServer(Data);
        using var client = server.Connect();
        Assert.True((bool)(await client.Start(Ann))["isLogin"]!);

        // This login carries no proof and still receives a secret. The same call is refused at the
        // end of the test, once the secret has been given out.
        client.Secrets[Ann] = (string)(await client.Call($"users/login.json?username={Ann}"))["userDet"]!["secret"]!;

        // The data know the player as social-7, but the requests are still proven with the old id,
        // under which the secret was stored above.
        Assert.Equal("Ann", (string)(await client.Ask("social-7", "{getUserProfile{name}}", Ann))["name"]!);
        var mail = Assert.Single((await client.Call("messages/get.json?username=social-7", Ann))["messages"]!.AsArray())!;
        Assert.Equal(("hello", 1), ((string)mail["message"]!, (int)mail["message_type"]!));
        // The answer holds JSON inside a text, so it is parsed a second time. The 30 and the 4 of
        // the old text must arrive as coins and gems of a single prize.
        var owed = JsonNode.Parse((string)(await client.Ask("social-7", "{takeOwed{rewards}}", Ann))["rewards"]!)!;
        Assert.Equal((30, 4), ((int)owed[0]!["coins"]!, (int)owed[0]!["gems"]!));
        // Nobody else can log in as Ann any more.
        Assert.Equal(System.Net.HttpStatusCode.Forbidden, (await client.Get($"users/login.json?username={Ann}")).StatusCode);
    }

    [Fact]
    public async Task Prizes_that_an_older_server_had_forgotten_arrive_after_the_update()
    {
        using var server = new TestServer(Data);
        using var client = server.Connect();
        var player = await client.AddPlayer();
        server.Pass(TimeSpan.FromDays(60));
        // The statements run on the file while the server is stopped. The updates after version 13
        // then run when it starts again.
        server.Restart(meanwhile: static file =>
        {
            // An event that ended long ago, and a match of a challenge that was open when the game was closed.
            file.Execute("""
                UPDATE players SET state = json_set(state,
                    '$.due', 9e9, '$.challenge_match', '1-5', '$.challenge_begun', 7,
                    '$.profile.challenges', json('[{"challenge_id":1,"unique_id":"1-5","end_time":8}]'),
                    '$.profile.PVPEventStarted', json('true'), '$.profile.PVPEventId', 'o5-7', '$.profile.stats.total_events_won', 3,
                    '$.profile.PVPEventRewardClaimed', json('[{"RewardIndex":3},{"RewardIndex":6}]'))
                """);
            // The columns must go together with the version number, so that the updates find the
            // tables without what they add.
            file.Execute("""
                ALTER TABLE accounts DROP COLUMN is_deleted;
                ALTER TABLE server DROP COLUMN changed;
                ALTER TABLE mail DROP COLUMN declined;
                PRAGMA user_version = 13
                """);
        });
        using var later = server.Connect();
        // The id 1-5 is that of the match stored in the player's state above, so the server can
        // connect this late result with it.
        await later.Send(player, new ChallengeEndRequest("1-5", 8));
        var owed = await server.Look(player, static state => state.owed.prizes);
        Assert.Equal([(OwedFor.Event, 3), (OwedFor.Challenge, 8)], owed.Select(static prize => (prize.reason, (int)prize.number)));
    }

    [Fact]
    public void The_schema_update_only_marks_accounts_without_a_player_as_deleted()
    {
        using var file = new DataFile(Data);
        // Version 14 has no is_deleted column yet, so the accounts below are inserted without it.
        // Both have the same forgotten value, and differ in that only Ann has a row in players.
        Schema.Update(file, last: 14);
        file.Execute("""
            INSERT INTO players (id, state) VALUES ('Ann', '{}');
            INSERT INTO accounts (id, secret, login, forgotten) VALUES ('Ann', '', 'a', 7), ('Eve', '', 'e', 7);
            """);
        Schema.Update(file);
        Assert.Equal(["Eve"], file.Read("SELECT id FROM accounts WHERE is_deleted", static row => row.GetString(0)));
    }

    [Fact]
    public void The_schema_update_deletes_mail_that_no_game_shows()
    {
        using var file = new DataFile(Data);
        // At version 15 the mail has no declined column. The query at the end uses it, and so also
        // checks that the update adds it and leaves it at 0 for the mail that stays.
        Schema.Update(file, last: 15);
        file.Execute("INSERT INTO mail (player, id, message, message_type) VALUES ('Ann', 'a', 'Hello', 0), ('Ann', 'b', 'Goats:1', 1)");
        Schema.Update(file);
        Assert.Equal(["b"], file.Read("SELECT id FROM mail WHERE declined = 0", static row => row.GetString(0)));
    }

    [Fact]
    public void The_schema_update_deletes_the_invitations_of_teams_that_no_longer_exist()
    {
        using var file = new DataFile(Data);
        Schema.Update(file, last: 17);
        // Only the first key gets a row in gatherings. The message ends with the key, and the
        // team's name contains a colon itself, so an update that took the text after the first
        // colon would find the wrong key.
        var (team, lost) = (new string('a', 32), new string('b', 32));
        file.Execute("INSERT INTO gatherings (kind, key, state) VALUES ('team', $0, '{}')", team);
        foreach (var key in (string[])[team, lost])
            file.Execute("INSERT INTO mail (player, id, message, message_type) VALUES ('Ann', $0, $1, 1)", key, $"Goats: the herd:{key}");
        Schema.Update(file);
        Assert.Equal([team], file.Read("SELECT id FROM mail", static row => row.GetString(0)));
    }

    [Fact]
    public void Data_of_a_newer_server_are_refused()
    {
        // The file holds nothing but this version number, so the number alone must make the server
        // refuse to start.
        Write("PRAGMA user_version = 1000");
        var error = Assert.Throws<InvalidDataException>(() => new TestServer(Data));
        Assert.Contains("newer", error.Message);
    }

    string Data => Path.Combine(_folder.FullName, "players.db");

    static string ReadFirst()
    {
        using var text = new StreamReader(typeof(SchemaTests).Assembly.GetManifestResourceStream("first-players.sql")!);
        return text.ReadToEnd();
    }

    /// <summary>
    /// DataFile opens the file without updating its schema, so the data keep their old version. The
    /// file is closed again each time, which lets a server open it next.
    /// </summary>
    void Write(string sql)
    {
        using var file = new DataFile(Data);
        file.Execute(sql);
    }
}
