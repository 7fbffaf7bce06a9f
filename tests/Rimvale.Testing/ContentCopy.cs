namespace Rimvale.Testing;

/// <summary>A copy of the game's content that a test can change, for a server of its own.</summary>
public static class ContentCopy
{
    public static void Make(string source, string folder)
    {
        foreach (var file in Directory.EnumerateFiles(source, "*", SearchOption.AllDirectories))
        {
            var copy = Path.Combine(folder, Path.GetRelativePath(source, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(file, copy);
        }
    }
}
