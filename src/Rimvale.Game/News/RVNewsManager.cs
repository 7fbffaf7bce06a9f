using System.Globalization;

namespace Rimvale.Game;

/// <summary>All pieces of news, newest first, and which of them the player has read.</summary>
public sealed class RVNewsManager(List<NewsInfo> news, MainGameHandler game)
{
    readonly LocalNotes<NewsNotes> _notes = new(game, "News");

    public List<NewsInfo> News { get; } = news;

    public int Unread => News.Count(piece => !IsRead(piece));

    /// <summary>Raised when the player has read another piece of news.</summary>
    public Signal<Action> OnChanged { get; } = new();

    public bool IsRead(NewsInfo piece) => _notes.Known.read.Contains(KeyOf(piece));

    /// <summary>Replaces the placeholder in a text, if there is one, with the player's name.</summary>
    /// <param name="isRich">
    /// Whether the text can contain markup, such as links. The name is then escaped, so that it can't contain any.
    /// </param>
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
        OnChanged.Listeners?.Invoke();
    }

    /// <summary>Returns the date of a piece of news in the format of the player's language, such as "December 20, 2026".</summary>
    public static string DateOf(NewsInfo piece)
    {
        // Leave out the day of the week, which nobody needs.
        var form = CultureInfo.CurrentCulture.DateTimeFormat.LongDatePattern.Replace("dddd, ", "", StringComparison.Ordinal);
        return piece.Day.ToString(form, CultureInfo.CurrentCulture);
    }

    /// <summary>
    /// Returns the key by which a piece of news is saved as read. It includes the start date, because news about a season returns every
    /// year.
    /// </summary>
    static string KeyOf(NewsInfo piece) => $"{piece.id} {piece.startDate}";
}

/// <summary>The keys of the news that the player has read.</summary>
public sealed record NewsNotes
{
    public List<string> read { get; set; } = [];
}
