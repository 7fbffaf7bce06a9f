using System.Text.Json;
using System.Text.Json.Serialization.Metadata;

namespace Rimvale.Game;

/// <summary>
/// A feature's data that are saved only on this machine, in a separate file. After a change, call <see cref="Save"/>. Each saved game on
/// this machine has its own file, unless all of them share one.
/// </summary>
public sealed class LocalNotes<T> where T : class, new()
{
    static readonly JsonTypeInfo<T> Format = (JsonTypeInfo<T>)new JsonSerializerOptions
    {
        RespectNullableAnnotations = true, TypeInfoResolver = new DefaultJsonTypeInfoResolver(),
    }.GetTypeInfo(typeof(T));

    readonly LocalFiles _files;
    readonly string _name;
    readonly bool _isSecret;

    /// <param name="name">The name of the file, without its extension.</param>
    /// <param name="isForAll">Whether all saved games on this machine share the file.</param>
    /// <param name="isSecret">Whether old data must not stay in the file's backup.</param>
    public LocalNotes(MainGameHandler game, string name, bool isForAll = false, bool isSecret = false)
    {
        (_files, _name, _isSecret) = (isForAll ? game.LocalFiles : game.GameFiles, $"LocalDB/{name}.json", isSecret);
        try
        {
            Known = _files.Read(_name, Format) ?? Begin(game.gameSessionManager.userLocalDB.gameLocalData);
        }
        catch (IOException error)
        {
            // The file is never overwritten while it can't be read, so its data may return with a later start.
            Log.Error($"\"{_name}\" can't be read: {error.Message}");
            Known = new();
        }
    }

    public T Known { get; }

    /// <summary>Saves the data. If that fails, logs the reason and returns false. The next call then saves these changes too.</summary>
    public bool Save() => Save(Known);

    /// <summary>Saves other data than <see cref="Known"/>, which stays the same until the next start.</summary>
    public bool Save(T data) => _files.Write(_name, data, Format, replacesBackup: _isSecret);

    /// <summary>
    /// Returns this feature's data from the single file that earlier versions had for all features. If there are none, returns new data.
    /// </summary>
    static T Begin(GameLocalData earlier)
    {
        try
        {
            return earlier.movedOut is { } notes ? JsonSerializer.SerializeToElement(notes).Deserialize(Format) ?? new() : new();
        }
        catch (JsonException error)
        {
            Log.Warning($"The data of an earlier version can't be read: {error.Message}");
            return new();
        }
    }
}
