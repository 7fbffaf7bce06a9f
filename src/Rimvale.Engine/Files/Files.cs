namespace Rimvale.Engine;

/// <summary>The two folders of a game: what ships with it, and what the player's game writes.</summary>
public sealed class Files : IDisposable
{
    readonly string? _temporary;
    readonly IDisposable? _claim;

    internal Files(string contentFolder, string? playerFolder)
    {
        Content = new Folder(contentFolder);
        if (playerFolder is null) playerFolder = _temporary = Path.Combine(Path.GetTempPath(), $"game-{Guid.NewGuid():N}");
        Player = new PlayerFolder(playerFolder);
        // Two games would write over each other's files. A temporary folder is known to nobody else.
        if (_temporary is null) _claim = Player.Claim();
    }

    public Folder Content { get; }

    public PlayerFolder Player { get; }

    /// <summary>The place for what a game writes for this user of the machine.</summary>
    public static string UserFolder(string game) =>
        Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify),
            game);

    /// <summary>Opens any folder for reading. Another game may be writing to it.</summary>
    public static Folder OpenToRead(string path) => new(path);

    /// <summary>
    /// The folder "content" beside the program. While the game is developed there is none, and the one of the sources is
    /// used as it stands: nothing is copied, and a new picture is seen without a build.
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
