namespace Rimvale.Engine;

/// <summary>The two folders of a game: one with the files that ship with it, and one that it writes to.</summary>
public sealed class Files : IDisposable
{
    readonly string? _temporary;
    readonly IDisposable? _claim;

    internal Files(string contentFolder, string? playerFolder)
    {
        Content = new Folder(contentFolder);
        if (playerFolder is null) playerFolder = _temporary = Path.Combine(Path.GetTempPath(), $"game-{Guid.NewGuid():N}");
        Player = new PlayerFolder(playerFolder);
        // Lock the folder, because two running games would overwrite each other's files. No other game uses a temporary folder.
        if (_temporary is null) _claim = Player.Claim();
    }

    public Folder Content { get; }

    public PlayerFolder Player { get; }

    /// <summary>Returns the folder for the files that a game writes for the current user.</summary>
    public static string UserFolder(string game) =>
        Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify),
            game);

    /// <summary>Opens any folder for reading. Another game may be writing to it.</summary>
    public static Folder OpenToRead(string path) => new(path);

    /// <summary>
    /// Returns the folder "content" beside the program. During development, returns the repository's folder, which is further up. So
    /// changes in it have an effect without a build.
    /// </summary>
    internal static string FindContent()
    {
        var beside = Path.Combine(AppContext.BaseDirectory, "content");
        for (var at = AppContext.BaseDirectory; at is not null; at = Path.GetDirectoryName(at))
            if (Path.Combine(at, "content") is var content && Directory.Exists(content))
                return content;
        return beside;
    }

    public void Dispose()
    {
        _claim?.Dispose();
        if (_temporary is not null && Directory.Exists(_temporary)) RetryingFile.DeleteFolder(_temporary);
    }
}
