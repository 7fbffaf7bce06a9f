using System.Text;

namespace Rimvale.Engine;

/// <summary>
/// The folder that the game writes to. A write never leaves half a file, whatever happens meanwhile, and the file that
/// it replaces is kept: it is read again when the newer one is lost or can't be understood.
/// </summary>
public sealed class PlayerFolder : Folder
{
    const string LastGood = ".last";
    const string Unfinished = ".new";

    internal PlayerFolder(string path) : base(path) { }

    public override bool Has(string name) => base.Has(name) || base.Has(name + LastGood);

    public override T? Read<T>(string name, Func<byte[], T> parse) where T : class
    {
        foreach (var version in (ReadOnlySpan<string>)[name, name + LastGood])
        {
            if (!base.Has(version)) continue;
            try
            {
                return parse(File.ReadAllBytes(PathOf(version)));
            }
            catch (Exception error)
            {
                Log.Warning($"\"{version}\" can't be read: {error.Message}");
            }
        }
        return null;
    }

    public override IReadOnlyList<string> List(string folder, string pattern = "*") =>
        [.. base.List(folder, pattern).Where(static name => System.IO.Path.GetExtension(name) is not (LastGood or Unfinished))];

    public void Write(string name, string text) => Write(name, Encoding.UTF8.GetBytes(text));

    public void Write(string name, ReadOnlySpan<byte> bytes)
    {
        var path = PathOf(name);
        Directory.CreateDirectory(System.IO.Path.GetDirectoryName(path)!);
        using (var file = File.Create(path + Unfinished))
        {
            file.Write(bytes);
            file.Flush(flushToDisk: true);
        }
        if (File.Exists(path)) File.Replace(path + Unfinished, path, path + LastGood);
        else File.Move(path + Unfinished, path);
    }

    /// <summary>Deletes a file, or a folder with all that is in it.</summary>
    public void Delete(string name)
    {
        var path = PathOf(name);
        if (Directory.Exists(path)) Directory.Delete(path, recursive: true);
        if (!Has(name)) return;
        File.Delete(path);
        File.Delete(path + LastGood);
    }
}
