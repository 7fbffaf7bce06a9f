using System.Globalization;

namespace Rimvale.Game;

/// <summary>The news, newest first, and which of them the player has read.</summary>
public sealed class RVNewsManager(List<NewsInfo> news, MainGameHandler game)
{
    readonly LocalNotes<NewsNotes> _notes = new(game, "News");

    public List<NewsInfo> News { get; } = news;

    public int Unread => News.Count(piece => !IsRead(piece));

    /// <summary>The player has read another one.</summary>
    public Signal<Action> OnChanged { get; } = new();

    public bool IsRead(NewsInfo piece) => _notes.Known.read.Contains(KeyOf(piece));

    /// <summary>Puts the player's name into a text, where it has a place for it.</summary>
    /// <param name="isRich">Whether the text may hold links and the like, which names don't.</param>
    public string InsertPlayerName(string text, bool isRich = false)
    {
        var name = game.gameSessionManager.ProfileName;
        return text.Replace("{0}", isRich ? Label.Escape(name) : name, StringComparison.Ordinal);
    }

    public void MarkRead(NewsInfo piece)
    {
        if (IsRead(piece)) return;
        _notes.Known.read = [.. News.Where(IsRead).Append(piece).Select(KeyOf)];
        _notes.Save();
        game.metaAnalyticsManager.TriggerMessageRead("news", piece.id,
            game.serverTimer.ServerTimeStamp.ToString(CultureInfo.InvariantCulture));
        OnChanged.Tell?.Invoke();
    }

    /// <summary>The day of a piece of news, such as "December 20, 2026", as the player's language writes it.</summary>
    public static string DateOf(NewsInfo piece)
    {
        // Nobody asks on which weekday it was.
        var form = CultureInfo.CurrentCulture.DateTimeFormat.LongDatePattern.Replace("dddd, ", "", StringComparison.Ordinal);
        return piece.Day.ToString(form, CultureInfo.CurrentCulture);
    }

    /// <summary>A season comes each year, and is news again.</summary>
    static string KeyOf(NewsInfo piece) => $"{piece.id} {piece.startDate}";
}

/// <summary>The news that the player has read, with their days.</summary>
public sealed record NewsNotes
{
    public List<string> read { get; set; } = [];
}
