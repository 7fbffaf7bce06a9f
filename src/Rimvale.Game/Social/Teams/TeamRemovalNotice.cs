namespace Rimvale.Game;

/// <summary>
/// Tells the player once that somebody has removed them from their team, even if that happened while they weren't playing.
/// </summary>
public sealed class TeamRemovalNotice(MainGameHandler game)
{
    readonly LocalNotes<LastTeam> _notes = new(game, "LastTeam");

    /// <summary>
    /// Tells the player if they were removed from their team, and saves their current one. Call this when the server has sent the team, and
    /// where the player sees the change.
    /// </summary>
    public void NotifyIfRemoved()
    {
        var run = game.runTimeInfoHandler;
        var last = _notes.Known;
        if (run.currentUserClanId == last.lastTeamId) return;
        if (!game.teamAPIHandler.HasTeam)
            game.CreateAlert(new(new Wording("team_lost", Parameter: last.lastTeamName)) { Title = "team_lost_title" });
        Note(run.currentUserClanId, run.currentClanName);
    }

    /// <summary>Forgets the team. Players who leave it themselves needn't be told.</summary>
    public void Forget() => Note("", "");

    void Note(string id, string name)
    {
        (_notes.Known.lastTeamId, _notes.Known.lastTeamName) = (id, name);
        _notes.Save();
    }
}

/// <summary>The team that the player was in, as far as they know.</summary>
public sealed record LastTeam
{
    public string lastTeamId { get; set; } = "";

    public string lastTeamName { get; set; } = "";
}
