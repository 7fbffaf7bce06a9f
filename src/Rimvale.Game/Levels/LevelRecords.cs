using System.Text.Json.Nodes;

namespace Rimvale.Game;

// Descriptions of the levels, weapons and upgrades of other games. This game creates none of them.

public sealed record LevelComplete(int Level, int Stops, float timeToComplete);

public sealed record LevelProperties(string levelName, string Goal);

public sealed record PlayerProperties(string Identifier, float MaxSpeed, float Power, float Guage);

public sealed record StoredSettingEntry(string Key, string value);

public sealed record InputProperties(string InputIdentifier, string Key);

/// <summary>The position, size and rotation of a part of a screen.</summary>
public sealed record ArrowProperties(
    Vector2 sizeDelta, Vector2 offsetMax, Vector2 offsetMin, Vector2 anchorMax, Vector2 anchorMin, Vector2 pivot, Vector3 eulerAngles,
    Vector3 position, Vector3 scale);

public sealed record RecomedWeapons(string weaponCode, int weaponLevelNo);

public sealed record IntelModel(string code, int generationRate, int generationCap, int storageCapecity, long lastGeneratedTime);

public sealed record UnlockInfoModal(int level, int count, int maxUpgradeLimit, int nextUpgradeUnlockLevel, int nextObjectUnlockLevel);

public sealed record UpgradeInfoModal(
    int level, int repairCost, int income, int resaleCost, int upgradeCost, int maxStorage, int recurringIncom,
    int damage, int health, int hackTime,
    string behaviour, int gridSize);

/// <summary>The keys that identify an entry in an older catalogue.</summary>
public record VDBaseModal
{
    public string categoryCode { get; init; } = "";
    public string objectCode { get; init; } = "";
    public string ID { get; init; } = "";
}

/// <summary>A level in the older catalogue.</summary>
public sealed record LevelModel : VDBaseModal
{
    public int difficultyType { get; init; }
    public string region { get; init; } = "";
    public string episodeName { get; init; } = "";
    public Vector2 position { get; init; }
    public IReadOnlyList<string> AllObjectives { get; init; } = [];
    public bool levelUnlocked { get; init; }
    public bool isRecentlyunlocked { get; init; }
    public int badgesRewarded { get; init; }
    public int bluePrintsRewarded { get; init; }
    public int stars { get; init; }

    /// <summary>Returns the properties that are saved.</summary>
    public JsonObject ToJson() => new()
    {
        [nameof(categoryCode)] = categoryCode,
        [nameof(objectCode)] = objectCode,
        [nameof(ID)] = ID,
        ["levelCompleted"] = levelUnlocked,
        [nameof(isRecentlyunlocked)] = isRecentlyunlocked,
        [nameof(stars)] = stars,
        [nameof(badgesRewarded)] = badgesRewarded,
        [nameof(bluePrintsRewarded)] = bluePrintsRewarded,
    };

    /// <summary>Reads a level that <see cref="ToJson"/> has written. Missing properties get the values of a new level.</summary>
    public static LevelModel FromJson(JsonObject json)
    {
        return new()
        {
            categoryCode = Get(nameof(categoryCode), ""),
            objectCode = Get(nameof(objectCode), ""),
            ID = Get(nameof(ID), ""),
            levelUnlocked = Get("levelCompleted", false),
            isRecentlyunlocked = Get(nameof(isRecentlyunlocked), false),
            stars = Get(nameof(stars), 0),
            badgesRewarded = Get(nameof(badgesRewarded), 0),
            bluePrintsRewarded = Get(nameof(bluePrintsRewarded), 0),
        };

        T Get<T>(string name, T otherwise) => json[name] is { } value ? value.GetValue<T>() : otherwise;
    }
}
