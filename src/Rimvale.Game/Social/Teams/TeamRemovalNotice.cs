namespace Rimvale.Game;

/// <summary>
/// The notice that somebody has removed the player from their team. It appears once, even if that happened while the player was away.
/// </summary>
public sealed class TeamRemovalNotice(MainGameHandler game)
{
    readonly LocalNotes<LastTeam> _notes = new(game, "LastTeam");

    /// <summary>
    /// The team from which the player was removed, as the server sent it last: see <see cref="OwnTeamPlace.removedFrom"/>. Without it, the
    /// notice would also appear if the player has left their team on another machine.
    /// </summary>
    public string? RemovedFrom { private get; set; }

    /// <summary>
    /// Tells the player if they were removed from their team, and saves the team that they are in now. Call this after the server has sent
    /// the team, when the player can see the change.
    /// </summary>
    public void NotifyIfRemoved()
    {
        var run = game.runTimeInfoHandler;
        var last = _notes.Known;
        if (run.currentUserClanId == last.lastTeamId) return;
        if (!game.teamAPIHandler.HasTeam && (RemovedFrom is null || RemovedFrom == last.lastTeamId))
            game.CreateAlert(new(new Wording("team_lost", Parameter: last.lastTeamName)) { Title = "team_lost_title" });
        Note(run.currentUserClanId, run.currentClanName);
    }

    /// <summary>Forgets the team, so that the notice doesn't appear. Call this when the player leaves the team themselves.</summary>
    public void Forget() => Note("", "");

    void Note(string id, string name)
    {
        (_notes.Known.lastTeamId, _notes.Known.lastTeamName) = (id, name);
        _notes.Save();
    }
}

/// <summary>The team that the player believes they are in. If they have been removed from it, they still have to be told.</summary>
public sealed record LastTeam
{
    public string lastTeamId { get; set; } = "";

    public string lastTeamName { get; set; } = "";
}
