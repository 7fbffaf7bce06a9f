namespace Rimvale.Game;

/// <summary>Tells a player once that somebody took them out of their team, also when that was while they were away.</summary>
public sealed class TeamRemovalNotice(MainGameHandler game)
{
    readonly LocalNotes<LastTeam> _notes = new(game, "LastTeam");

    /// <summary>Notes the player's team, or says that they are in it no more. Call it once the server has told, where the player sees the change.</summary>
    public void NotifyIfRemoved()
    {
        var run = game.runTimeInfoHandler;
        var last = _notes.Known;
        if (run.currentUserClanId == last.lastTeamId) return;
        if (!game.teamAPIHandler.HasTeam)
            game.CreateAlert(new(new Wording("team_lost", Parameter: last.lastTeamName)) { Title = "team_lost_title" });
        Note(run.currentUserClanId, run.currentClanName);
    }

    /// <summary>Who leaves by their own wish need not be told.</summary>
    public void Forget() => Note("", "");

    void Note(string id, string name)
    {
        (_notes.Known.lastTeamId, _notes.Known.lastTeamName) = (id, name);
        _notes.Save();
    }
}

/// <summary>The team in which the player knew themself last.</summary>
public sealed record LastTeam
{
    public string lastTeamId { get; set; } = "";

    public string lastTeamName { get; set; } = "";
}
