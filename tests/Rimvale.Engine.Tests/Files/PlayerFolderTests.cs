/*
 * Checks how the player folder protects files against damage, locks, a second game and names that
 * lead outside, and that settings survive a restart. Most tests write through the folder of a
 * headless host, then disturb the files on disk directly and look at what the folder reads, lists
 * or refuses. Tests about a second or later run start further hosts on a folder of their own,
 * because a folder belongs to one living host at a time.
 */
using System.Text.Json;

namespace Rimvale.Engine.Tests;

public sealed class PlayerFolderTests : IDisposable
{
    readonly Host _host = new(HostOptions.Headless);

    PlayerFolder Folder => _host.Files.Player;

    public void Dispose() => _host.Dispose();

    [Theory]
    [InlineData("whole", 2)]
    [InlineData("torn", 1)]
    [InlineData("lost", 1)]
    [InlineData("both torn", null)]
    public void The_previous_version_of_a_file_is_read_if_the_newest_is_lost_or_damaged(string state, int? expected)
    {
        Folder.Write("save/it.json", "1");
        Folder.Write("save/it.json", "2");
        // The second write has kept "1" as a backup, but the list must only show the file itself.
        Assert.Equal(["save/it.json"], Folder.List("save"));

        var path = Folder.PathOf("save/it.json");
        if (state == "lost") File.Delete(path);
        // This also matches "both torn", where the next step then empties this file together with
        // its backup.
        if (state.EndsWith("torn", StringComparison.Ordinal)) File.WriteAllText(path, "{");
        if (state == "both torn")
            foreach (var file in Directory.GetFiles(Folder.PathOf("save"))) File.WriteAllText(file, "");

        // The type is object so that null can stand for "no readable version". For "torn", parsing
        // "{" throws, and the reader has to go on to the backup with "1".
        Assert.Equal(expected, Folder.Read<object>("save/it.json", bytes => JsonSerializer.Deserialize<int>(bytes)));
        Folder.Write("save/it.json", "3");
        Folder.Write("save/it.json", "4");
        var setAside = Directory.GetFiles(Folder.PathOf("save"), "*.aside").Select(File.ReadAllText);
        // Damaged versions are set aside instead of being overwritten. They are checked after two
        // more writes, because those replace both the file and its backup. A lost file leaves
        // nothing to set aside.
        Assert.Equal(state switch { "torn" => ["{"], "both torn" => ["", ""], _ => [] }, setAside);
        Assert.Equal(["save/it.json"], Folder.List("save"));

        Folder.Delete("save/it.json");
        // The backup must go too, or the deleted file would still count as present.
        Assert.False(Folder.Has("save/it.json"));
    }

    /// <summary>
    /// If the program is killed while it replaces or deletes a secret, the next start can only continue if the file itself is still there.
    /// </summary>
    [Fact]
    public void The_backup_of_a_secret_is_replaced_and_deleted_before_the_file_itself()
    {
        Folder.Write("key.json", "secret");
        // A folder with the backup's name makes each step on the backup fail. As "secret" is still
        // readable afterwards, neither call can have touched the file before its backup.
        var obstacle = Directory.CreateDirectory(Folder.PathOf("key.json.last"));
        Assert.ThrowsAny<Exception>(() => Folder.Write("key.json", "other"u8, replacesBackup: true));
        Assert.ThrowsAny<Exception>(() => Folder.Delete("key.json"));
        Assert.Equal("secret", Folder.ReadText("key.json"));

        obstacle.Delete();
        Folder.Write("key.json", "secret");
        Folder.Write("key.json", "other"u8, replacesBackup: true);
        // An ordinary write would have left "secret" in the backup. With replacesBackup, both
        // files hold the new text.
        Assert.Equal(["other", "other"], Directory.GetFiles(Folder.Path, "key.json*").Select(File.ReadAllText));
        Folder.Delete("key.json");
        Assert.Empty(Directory.GetFiles(Folder.Path, "key.json*"));
    }

    [Fact]
    public void A_file_that_cannot_be_read_is_not_overwritten()
    {
        Folder.Write("it.json", "1");
        Folder.Write("it.json", "2");
        using (File.Open(Folder.PathOf("it.json"), FileMode.Open, FileAccess.Read, FileShare.None))
            Assert.Throws<IOException>(() => Folder.ReadText("it.json"));
        // The lock is gone by now, but the write is still refused: the failed read counts until a
        // read succeeds. Otherwise, a game that started without its data could overwrite it.
        Assert.Throws<IOException>(() => Folder.Write("it.json", "3"));

        // The result is "2" and not the backup's "1", so a locked file isn't treated as a damaged
        // one.
        Assert.Equal("2", Folder.ReadText("it.json"));
        Folder.Write("it.json", "3");
        Assert.Equal("3", Folder.ReadText("it.json"));
    }

    [Fact]
    public void Only_one_game_can_use_a_player_folder_at_a_time()
    {
        var options = HostOptions.Headless with { PlayerFolder = Folder.PathOf("player") };
        using (new Host(options)) Assert.Throws<FolderInUseException>(() => new Host(options));
        new Host(options).Dispose();
    }

    [Theory]
    [InlineData("../it")]
    [InlineData("a/../../it")]
    [InlineData("..")]
    [InlineData("")]
    public void File_names_cannot_lead_out_of_the_folder(string name) => Assert.Throws<ArgumentException>(() => Folder.Write(name, "x"));

    [Fact]
    public void Settings_are_saved_for_the_next_run()
    {
        var folder = Directory.CreateTempSubdirectory();
        var options = HostOptions.Headless with { PlayerFolder = folder.FullName };
        using (var host = new Host(options))
        {
            host.Settings.Set("visits", 3);
            host.Settings.Set("volume", 0.1f);
            host.Settings.Set("name", "Ünal \"U\"");
            host.Settings.Set("gone", 1);
            host.Settings.Delete("gone");
            host.RunFor(0.01f);
        }
        using (var host = new Host(options))
        {
            Assert.Equal((3, 0.1f, "Ünal \"U\""),
                (host.Settings.GetInt("visits"), host.Settings.GetFloat("volume"), host.Settings.GetText("name")));
            Assert.Equal((false, 7, "none"),
                (host.Settings.Has("gone"), host.Settings.GetInt("gone", 7), host.Settings.GetText("gone", "none")));
            // No frame runs after this, so the deletion has to be saved by the call itself or when
            // the host is disposed.
            host.Settings.DeleteAll();
        }
        using (var host = new Host(options)) Assert.False(host.Settings.Has("visits"));
        folder.Delete(recursive: true);
    }
}
