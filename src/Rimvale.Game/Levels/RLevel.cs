using System.Text.Json;
using System.Text.Json.Serialization;

namespace Rimvale.Game;

/// <summary>
/// The levels of the active <see cref="LevelEditor"/>: which of them are unlocked, and how many stars the player has in each. This is a
/// template for other games, because this one has no levels.
/// </summary>
public sealed class RLevel
{
    const string Folder = "levels";
    const string FirstRun = "FirstRun";
    const string CurrentLevel = "CurrentLevel";
    const string LevelSelection = "Level Selection";
    const string BackUp = "BackUp";
    const string Unknown = "Level Name Do Not Exist";
    const int NotFound = 2222;

    readonly Host _host;
    LevelEditor _configuration;

    public RLevel(Host host)
    {
        (_host, _configuration) = (host, GetActiveConfig(host));
        if (host.Settings.Has(FirstRun)) return;
        foreach (var level in Levels) host.Settings.Set(LockOf(level.LevelIdentifier), level.Unlocked ? 1 : 0);
        host.Settings.Set(FirstRun, "No");
    }

    public IReadOnlyList<SceneDetails> Levels => _configuration.LevelsConfiguration;

    public bool CheckHaveActiveConfig => _configuration.isActive;

    /// <summary>Returns the first active list of levels, or an empty one.</summary>
    static LevelEditor GetActiveConfig(Host host) =>
        host.Files.Content.List(Folder, "*.json").Select(name => host.Files.Content.Read(name, Read)!)
            .FirstOrDefault(static it => it.isActive) ?? new();

    /// <summary>Returns the name of the level's scene.</summary>
    public string GetLevel(string identifier) => Find(identifier)?.LevelName ?? Unknown;

    public int GetLevelToIndex(string identifier) => IndexOf(identifier) is var index and >= 0 ? index : NotFound;

    /// <summary>Shows the loading scene, which then loads the level.</summary>
    public void LoadLevel(string identifier)
    {
        if (Find(identifier) is null) Log.Error(Unknown);
        else LoadBehindLoading(identifier);
    }

    /// <summary>Loads a level or the level selection directly, without the loading scene.</summary>
    public void LoadLevelWithOutLoading(string identifier)
    {
        Log.Info($"Loading {identifier} Scene");
        var isSelection = identifier == LevelSelection || identifier == _configuration.LevelSelectionName;
        if (!isSelection && Find(identifier) is null)
        {
            Log.Error(Unknown);
            return;
        }
        SetCurrentLevel(isSelection ? LevelSelection : identifier);
        _host.Scenes.Load(isSelection ? _configuration.LevelSelectionName : GetLevel(identifier));
    }

    public void LoadLevelSelection()
    {
        if (_configuration.LevelSelectionName is "") Log.Error(Unknown);
        else LoadBehindLoading(LevelSelection);
    }

    public void LoadFirstLevel() => LoadLevel(Levels is [var first, ..] ? first.LevelIdentifier : "");

    public void ReloadLevel() => LoadLevel(GetCurrentLevel());

    /// <summary>Loads the level after the current one, if there is one.</summary>
    public void LoadNextLevel() => LoadLevel(FindNext()?.LevelIdentifier ?? "");

    /// <summary>Returns the level after the current one, or null.</summary>
    public SceneDetails? FindNext() => IndexOf(GetCurrentLevel()) is var at and >= 0 && at + 1 < Levels.Count ? Levels[at + 1] : null;

    public void SetCurrentLevel(string identifier) => _host.Settings.Set(CurrentLevel, identifier);

    public string GetCurrentLevel() => _host.Settings.GetText(CurrentLevel);

    public void LockLevel(string identifier) => SetLock(identifier, 0);

    public void UnLockLevel(string identifier) => SetLock(identifier, 1);

    /// <summary>Returns 1 for an unlocked level, 0 for a locked one, and NotFound for an unknown one.</summary>
    public int GetLockStatus(string identifier) => IsKnown(identifier) ? _host.Settings.GetInt(LockOf(identifier)) : NotFound;

    public void SetStars(string identifier, int stars)
    {
        if (IsKnown(identifier)) _host.Settings.Set(StarsOf(identifier), stars);
    }

    public int GetStars(string identifier) => IsKnown(identifier) ? _host.Settings.GetInt(StarsOf(identifier)) : 0;

    public int GetTotalStars() => Levels.Sum(level => GetStars(level.LevelIdentifier));

    public int UnLockPrice(string identifier) => Find(identifier)?.UnLockPrice ?? 0;

    /// <summary>Whether the level needs the previous level to be unlocked first. Otherwise, it is unlocked with coins.</summary>
    public bool UnLockType(string identifier) => Find(identifier)?.LevelUnlockType == UnlockType.UnlockPreviousLevelToUnlockLevel;

    public void SaveCurrentStateData() => _host.Settings.Set(BackUp, Write());

    /// <summary>
    /// Restores the list of levels from a text, or from the last backup if there is none. If that can't be read, nothing changes.
    /// </summary>
    public void RestoreData(string? text = null)
    {
        try
        {
            _configuration = Read(System.Text.Encoding.UTF8.GetBytes(text ?? _host.Settings.GetText(BackUp)));
        }
        catch (JsonException error)
        {
            Log.Error($"The levels can't be restored: {error.Message}");
        }
    }

    public IReadOnlyDictionary<string, string> SaveData() => new Dictionary<string, string> { ["A"] = "1", ["B"] = "2" };

    public IReadOnlyDictionary<string, string> SaveData(string identifier) => new Dictionary<string, string> { ["LevelData"] = Write() };

    static string LockOf(string identifier) => $"{identifier}LockedStatus";

    static string StarsOf(string identifier) => $"{identifier}Stars";

    static LevelEditor Read(byte[] json) => JsonSerializer.Deserialize(json, LevelFormat.Default.LevelEditor) ?? new();

    string Write() => JsonSerializer.Serialize(_configuration, LevelFormat.Default.LevelEditor);

    SceneDetails? Find(string identifier) => IndexOf(identifier) is var index and >= 0 ? Levels[index] : null;

    int IndexOf(string identifier)
    {
        for (var i = 0; i < Levels.Count; i++)
            if (Levels[i].LevelIdentifier == identifier)
                return i;
        return -1;
    }

    bool IsKnown(string identifier)
    {
        if (Find(identifier) is not null) return true;
        Log.Error($"No level found with name {identifier}");
        return false;
    }

    void SetLock(string identifier, int status)
    {
        if (IsKnown(identifier)) _host.Settings.Set(LockOf(identifier), status);
    }

    void LoadBehindLoading(string identifier)
    {
        SetCurrentLevel(identifier);
        _host.Scenes.Load(_configuration.LoadingSceneName);
    }
}

[JsonSourceGenerationOptions(RespectNullableAnnotations = true)]
[JsonSerializable(typeof(LevelEditor))]
sealed partial class LevelFormat : JsonSerializerContext;
