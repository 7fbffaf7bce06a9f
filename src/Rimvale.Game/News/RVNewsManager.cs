namespace Rimvale.Game;

/// <summary>The news, newest first, and which of them the player has read.</summary>
public sealed class RVNewsManager(List<NewsInfo> news, MainGameHandler game)
{
    readonly LocalNotes<NewsNotes> _notes = new(game, "News");

    public List<NewsInfo> News { get; } = news;

    public int Unread => News.Count(piece => !_notes.Known.read.Contains(piece.id));

    /// <summary>Puts the player's name into a text, where it has a place for it.</summary>
    public string Address(string text) => text.Replace("{0}", game.gameSessionManager.ProfileName, StringComparison.Ordinal);

    public void MarkAllRead()
    {
        _notes.Known.read = [.. News.Select(static piece => piece.id)];
        _notes.Save();
    }
}

/// <summary>The ids of the news that the player has read.</summary>
public sealed record NewsNotes
{
    public List<string> read { get; set; } = [];
}
