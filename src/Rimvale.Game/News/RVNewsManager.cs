namespace Rimvale.Game;

/// <summary>The news, newest first, and which of them the player has read.</summary>
public sealed class RVNewsManager(List<NewsInfo> news, MainGameHandler game)
{
    readonly LocalNotes<NewsNotes> _notes = new(game, "News");

    public List<NewsInfo> News { get; } = news;

    public int Unread => News.Count(piece => !_notes.Known.read.Contains(KeyOf(piece)));

    /// <summary>Puts the player's name into a text, where it has a place for it.</summary>
    public string Address(string text) => text.Replace("{0}", game.gameSessionManager.ProfileName, StringComparison.Ordinal);

    public void MarkAllRead()
    {
        _notes.Known.read = [.. News.Select(KeyOf)];
        _notes.Save();
    }

    /// <summary>A season comes each year, and is news again.</summary>
    static string KeyOf(NewsInfo piece) => $"{piece.id} {piece.startDate}";
}

/// <summary>The news that the player has read, with their days.</summary>
public sealed record NewsNotes
{
    public List<string> read { get; set; } = [];
}
