using System.Text.Json;
using System.Text.Json.Serialization.Metadata;

namespace Rimvale.Game;

/// <summary>
/// What a feature notes on this machine and no server knows, in a file of its own. After a change, call <see cref="Save"/>. Each game that is played here
/// has its own notes.
/// </summary>
public sealed class LocalNotes<T> where T : class, new()
{
    static readonly JsonTypeInfo<T> Format = (JsonTypeInfo<T>)new JsonSerializerOptions
    {
        RespectNullableAnnotations = true, TypeInfoResolver = new DefaultJsonTypeInfoResolver(),
    }.GetTypeInfo(typeof(T));

    readonly LocalFiles _files;
    readonly string _name;

    /// <param name="name">The file's, without its ending.</param>
    /// <param name="isForAll">Whether they belong to the machine, whichever game is played.</param>
    public LocalNotes(MainGameHandler game, string name, bool isForAll = false)
    {
        (_files, _name) = (isForAll ? game.LocalFiles : game.GameFiles, $"LocalDB/{name}.json");
        try
        {
            Known = _files.Read(_name, Format) ?? Begin(game.gameSessionManager.userLocalDB.gameLocalData);
        }
        catch (IOException error)
        {
            // Nobody writes over it, so that it is there again when it can be read.
            Log.Error($"\"{_name}\" can't be read: {error.Message}");
            Known = new();
        }
    }

    public T Known { get; }

    /// <summary>Writes all of it. When that fails, the log tells, and the next time takes it along.</summary>
    public bool Save() => _files.Write(_name, Known, Format);

    /// <summary>Games before this one kept all notes in one file. What has the same names there is taken along.</summary>
    static T Begin(GameLocalData earlier)
    {
        try
        {
            return earlier.movedOut is { } notes ? JsonSerializer.SerializeToElement(notes).Deserialize(Format) ?? new() : new();
        }
        catch (JsonException error)
        {
            Log.Warning($"Older notes can't be taken along: {error.Message}");
            return new();
        }
    }
}
