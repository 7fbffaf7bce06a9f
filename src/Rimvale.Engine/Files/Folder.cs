using System.Text;

namespace Rimvale.Engine;

/// <summary>A folder that the game reads. File names can include subfolders ("sounds/tap.wav"), but can't lead out of the folder.</summary>
public class Folder
{
    internal Folder(string path) => Path = System.IO.Path.TrimEndingDirectorySeparator(System.IO.Path.GetFullPath(path));

    public string Path { get; }

    /// <summary>Returns the full path of a file or subfolder. Throws if the name leads out of this folder.</summary>
    public string PathOf(string name)
    {
        var path = System.IO.Path.GetFullPath(System.IO.Path.Join(Path, name));
        return path.StartsWith(Path + System.IO.Path.DirectorySeparatorChar, StringComparison.Ordinal)
            ? path
            : throw new ArgumentException($"\"{name}\" leads out of its folder.", nameof(name));
    }

    public virtual bool Has(string name) => File.Exists(PathOf(name));

    /// <summary>
    /// Returns the names of all files in a subfolder and below it, in alphabetical order. They are relative to this folder.
    /// </summary>
    public virtual IReadOnlyList<string> List(string folder, string pattern = "*")
    {
        var path = PathOf(folder);
        if (!Directory.Exists(path)) return [];
        return [.. Directory.EnumerateFiles(path, pattern, SearchOption.AllDirectories)
            .Select(file => System.IO.Path.GetRelativePath(Path, file).Replace('\\', '/'))
            .Order(StringComparer.Ordinal)];
    }

    /// <summary>Reads a whole file. Returns null if it doesn't exist.</summary>
    public byte[]? ReadBytes(string name) => Read(name, static bytes => bytes);

    public string? ReadText(string name) => Read(name, Encoding.UTF8.GetString);

    /// <summary>Reads and parses a file. Returns null if it doesn't exist.</summary>
    public virtual T? Read<T>(string name, Func<byte[], T> parse) where T : class =>
        Has(name) ? parse(File.ReadAllBytes(PathOf(name))) : null;
}
