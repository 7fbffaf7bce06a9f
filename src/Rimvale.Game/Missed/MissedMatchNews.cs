namespace Rimvale.Game;

/// <summary>
/// The matches that ended without the player, because their game or its line broke off. The server knows how. The player hears of each once at home, and
/// it stands among their past matches.
/// </summary>
public sealed class MissedMatchNews
{
    readonly MainGameHandler _game;
    readonly LocalNotes<KnownEnds> _notes;
    List<MissedMatch> _waiting = [];

    public MissedMatchNews(MainGameHandler game)
    {
        (_game, _notes) = (game, new(game, "MissedMatches"));
        game.SessionParts.Register<MissedMatches>(missed => Take(missed.matches));
    }

    /// <summary>The first one that the player hasn't heard of.</summary>
    public MissedMatch? Next => _waiting.FirstOrDefault();

    /// <summary>The player reads in the match that it counts for nobody. They needn't read it again.</summary>
    public void NoteVoid(string match)
    {
        _notes.Known.toldVoid = match;
        _notes.Save();
    }

    /// <summary>The player has heard of a match.</summary>
    public void MarkSeen(string match)
    {
        if (_waiting.RemoveAll(missed => missed.match_id == match) == 0) return;
        _game.serverGameState.UpdateGameState(new SeeMissedMatchRequest(match), isAwaited: false);
    }

    void Take(List<MissedMatch> matches)
    {
        _waiting = [.. matches];
        foreach (var match in matches)
        {
            if (match.end != MissedEnd.Void) _game.BattleLogs.AddMissed(match);
            else if (match.match_id == _notes.Known.toldVoid) MarkSeen(match.match_id);
        }
    }

    public sealed record KnownEnds
    {
        public string toldVoid { get; set; } = "";
    }
}
