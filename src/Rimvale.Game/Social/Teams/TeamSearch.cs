namespace Rimvale.Game;

/// <summary>
/// The teams that a player without a team can find: those that the server suggests, or the results of a search. One of them is chosen, and
/// its details are loaded.
/// </summary>
sealed class TeamSearch(MainGameHandler game)
{
    /// <summary>The ids of the teams that the player has asked to join and that haven't answered yet, as far as the game knows.</summary>
    readonly HashSet<string> _asked = [];
    int _question;

    /// <summary>A search has started, or has ended with or without a result.</summary>
    public Signal<Action> OnFound { get; } = new();

    /// <summary>New teams have been added after those that were found before.</summary>
    public Signal<Action> OnMore { get; } = new();

    /// <summary>The chosen team's details have arrived, or the player has asked to join the team.</summary>
    public Signal<Action> OnDetails { get; } = new();

    /// <summary>The teams that were found. Null during a search, and if it failed.</summary>
    public IReadOnlyList<ExistingClans>? Teams { get; private set; }

    /// <summary>The words to search for; empty for suggestions.</summary>
    public string Words { get; private set; } = "";

    /// <summary>Whether a search is running. Also true before the first one, which starts when the player opens the page.</summary>
    public bool IsWaiting { get; private set; } = true;

    public ExistingClans? Chosen { get; private set; }

    /// <summary>The current data of the chosen team; null until the server has sent them.</summary>
    public ExistingClans? Details { get; private set; }

    /// <summary>Whether the player has asked to join the chosen team and waits for the answer.</summary>
    public bool HasAsked => Chosen is not null && _asked.Contains(Chosen.clanId);

    /// <summary>Returns a text with the number of trophies that the player lacks for a team, or null if they have enough.</summary>
    public Wording? FindHindrance(ExistingClans team) =>
        team.joiningPoints - game.gameSessionManager.HudInfo.trophies is > 0 and var missing
            ? new("find_teams_missing", Parameter: missing)
            : null;

    /// <summary>Searches for teams with these words in their name. Without words, finds teams that the player may like.</summary>
    public void Find(string words = "")
    {
        _question++;
        (Words, Teams, IsWaiting) = (words.Trim(), null, true);
        Choose(null);
        OnFound.Listeners?.Invoke();
        Ask(Take);
    }

    /// <summary>
    /// Repeats the search. New teams are added at the end of the list, so that the teams already found keep their places.
    /// </summary>
    public void FindMore()
    {
        if (IsWaiting) return;
        Ask(teams =>
        {
            if (teams is null || Teams is [] && teams is []) return;
            if (Teams is null or [])
            {
                Take(teams);
                return;
            }
            var more = teams.ExceptBy(Teams.Select(static team => team.clanId), static team => team.clanId).ToList();
            if (more is []) return;
            Teams = [.. Teams, .. more];
            OnMore.Listeners?.Invoke();
        });
    }

    /// <summary>Chooses a team, and requests its details. With null, no team is chosen.</summary>
    public void Choose(ExistingClans? team)
    {
        (Chosen, Details) = (team, null);
        if (team is null) return;
        game.teamAPIHandler.selectedClanUsers(getUsers: false, team.clanId, answer =>
        {
            if (Chosen != team || answer is null) return;
            Details = answer.clanInfo with { clanId = team.clanId };
            if (answer.isAsking == true) _asked.Add(team.clanId);
            else if (answer.isAsking == false) _asked.Remove(team.clanId);
            OnDetails.Listeners?.Invoke();
        });
    }

    public void MarkAsked(string team)
    {
        _asked.Add(team);
        OnDetails.Listeners?.Invoke();
    }

    void Take(IReadOnlyList<ExistingClans>? teams)
    {
        (Teams, IsWaiting) = (teams, false);
        if (teams is [var first, ..]) Choose(first);
        OnFound.Listeners?.Invoke();
    }

    void Ask(Action<IReadOnlyList<ExistingClans>?> answered)
    {
        var question = _question;
        if (Words is "") game.teamAPIHandler.ExistingRoomClans_(Hear);
        else game.teamAPIHandler.SearchClansWithString(Words, Hear);

        void Hear(IReadOnlyList<ExistingClans>? teams)
        {
            // The player may have started another search by now.
            if (question == _question) answered(teams);
        }
    }
}
