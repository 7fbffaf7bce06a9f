namespace Rimvale.Game;

/// <summary>A list of levels, as stored in a file in the content folder's "levels".</summary>
public sealed record LevelEditor
{
    /// <summary>Whether the game uses this list of levels.</summary>
    public bool isActive { get; init; }

    /// <summary>The scene in which levels are chosen.</summary>
    public string LevelSelectionName { get; init; } = "";

    /// <summary>The levels, in the order in which they are played.</summary>
    public IReadOnlyList<SceneDetails> LevelsConfiguration { get; init; } = [];

    /// <summary>The scene that is shown while a level loads.</summary>
    public string LoadingSceneName { get; init; } = "";

    public string LevelsGroup { get; init; } = "";
    public int WaitDelay { get; init; }
    public int Count { get; init; }
}

/// <param name="LevelIdentifier">The level's key.</param>
/// <param name="LevelName">The name of the level's scene.</param>
/// <param name="Unlocked">Whether the level is unlocked from the start.</param>
/// <param name="UnLockPrice">The price to unlock the level, in coins.</param>
public sealed record SceneDetails(
    string LevelIdentifier, string LevelName, int Stars = 0, bool Unlocked = false, int UnLockPrice = 0,
    UnlockType LevelUnlockType = default);

public enum UnlockType { UnlockPreviousLevelToUnlockLevel, CanUnlockIfHaveMoney }
