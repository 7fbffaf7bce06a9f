/*
 * Checks that a journal of limited size keeps its newest lines over several runs, and that a line
 * it cannot write is dropped without an exception. The journals are disposed before their files
 * are read, so the assertions see what has reached the host's player folder.
 */
namespace Rimvale.Engine.Tests;

public sealed class JournalTests : IDisposable
{
    const string Name = "told/it.txt";

    readonly Host _host = new(HostOptions.Headless);

    PlayerFolder Folder => _host.Files.Player;

    public void Dispose() => _host.Dispose();

    [Fact]
    public void The_oldest_lines_are_removed_from_a_full_journal()
    {
        for (var run = 0; run < 3; run++)
        {
            using var journal = new Journal(Folder, Name, maxBytes: 1000);
            for (var line = 0; line < 20; line++) journal.Write(Line(run * 20 + line));
        }

        var files = Directory.GetFiles(Folder.PathOf("told"));
        Assert.InRange(files.Sum(static file => new FileInfo(file).Length), 500, 1000);
        var kept = File.ReadLines(Folder.PathOf(Name + Journal.Older)).Concat(File.ReadLines(Folder.PathOf(Name))).ToList();
        // With a line feed, a line takes 50 bytes, so the size allows 10 to 20 lines. If 20 are
        // kept, they must be 40 to 59, in order across both files.
        Assert.Equal(Enumerable.Range(60 - kept.Count, kept.Count).Select(Line), kept);

        static string Line(int number) => $"{number:00} {new string('-', 46)}";
    }

    [Fact]
    public void Lines_that_cannot_be_written_are_lost_without_an_error()
    {
        // Nothing can be written, because a folder has the file's name.
        Directory.CreateDirectory(Folder.PathOf(Name));
        using (var journal = new Journal(Folder, Name, maxBytes: 1000)) journal.Write("lost");
        // This only succeeds on an empty folder, so it also shows that the journal put nothing
        // into it.
        Directory.Delete(Folder.PathOf(Name));

        using (var journal = new Journal(Folder, Name, maxBytes: 1000))
        {
            journal.Write(new('x', 100_000));
            journal.Write("kept");
        }
        Assert.Equal(["kept"], File.ReadLines(Folder.PathOf(Name)));
    }
}
