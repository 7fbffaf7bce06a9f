using System.Text;

namespace Rimvale.Engine;

/// <summary>
/// A folder that the game reads. Names may lead into folders below ("sounds/tap.wav"), but never out of it.
/// </summary>
public class Folder
{
    internal Folder(string path) => Path = System.IO.Path.TrimEndingDirectorySeparator(System.IO.Path.GetFullPath(path));

    public string Path { get; }

    /// <summary>The full path of what has this name here.</summary>
    public string PathOf(string name)
    {
        var path = System.IO.Path.GetFullPath(System.IO.Path.Join(Path, name));
        return path.StartsWith(Path + System.IO.Path.DirectorySeparatorChar, StringComparison.Ordinal)
            ? path
            : throw new ArgumentException($"\"{name}\" leads out of its folder.", nameof(name));
    }

    public virtual bool Has(string name) => File.Exists(PathOf(name));

    /// <summary>The names of all files in a folder and below it, in alphabetical order.</summary>
    public virtual IReadOnlyList<string> List(string folder, string pattern = "*")
    {
        var path = PathOf(folder);
        if (!Directory.Exists(path)) return [];
        return [.. Directory.EnumerateFiles(path, pattern, SearchOption.AllDirectories)
            .Select(file => System.IO.Path.GetRelativePath(Path, file).Replace('\\', '/'))
            .Order(StringComparer.Ordinal)];
    }

    /// <summary>Reads a whole file, or answers null when there is none.</summary>
    public byte[]? ReadBytes(string name) => Read(name, static bytes => bytes);

    public string? ReadText(string name) => Read(name, Encoding.UTF8.GetString);

    /// <summary>Reads a file and makes something of it, or answers null when there is none.</summary>
    public virtual T? Read<T>(string name, Func<byte[], T> parse) where T : class =>
        Has(name) ? parse(File.ReadAllBytes(PathOf(name))) : null;
}
