namespace Rimvale.Game;

/// <summary>
/// The matches that ended without the player, for example because their game closed or lost its connection. The server reports how they
/// ended. The player is told about each match once, at home. Matches that count also appear among their past matches.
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

    /// <summary>The first match that the player hasn't been told about yet, or null.</summary>
    public MissedMatch? Next => _waiting.FirstOrDefault();

    /// <summary>Remembers that the player was told during this match that it doesn't count, so that they aren't told again.</summary>
    public void NoteVoid(string match)
    {
        _notes.Known.toldVoid = match;
        _notes.Save();
    }

    /// <summary>Removes a match that the player has been told about, here and on the server.</summary>
    public void MarkSeen(string match)
    {
        if (_waiting.RemoveAll(missed => missed.match_id == match) == 0) return;
        _game.serverGameState.UpdateGameState(new SeeMissedMatchRequest(match));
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
