namespace Rimvale.Game;

/// <summary>What a player without a team finds: the teams that the server suggests or that have some words in their name, and all about the one that they look at.</summary>
sealed class TeamSearch(MainGameHandler game)
{
    /// <summary>The teams whose request to join hasn't been answered, as far as the game knows.</summary>
    readonly HashSet<string> _asked = [];
    int _question;

    /// <summary>Other teams were found, or none, or the server didn't answer.</summary>
    public Signal<Action> OnFound { get; } = new();

    /// <summary>There are more teams behind those that were found before.</summary>
    public Signal<Action> OnMore { get; } = new();

    /// <summary>More is known about the chosen team, or it is clear that nothing will be.</summary>
    public Signal<Action> OnDetails { get; } = new();

    /// <summary>The teams; nothing while the server is asked, and when it doesn't answer.</summary>
    public IReadOnlyList<ExistingClans>? Teams { get; private set; }

    /// <summary>The words that were looked for; empty for suggestions.</summary>
    public string Words { get; private set; } = "";

    /// <summary>Whether teams are on their way, or will be as soon as the player comes.</summary>
    public bool IsWaiting { get; private set; } = true;

    public ExistingClans? Chosen { get; private set; }

    /// <summary>The chosen team as it is now; nothing before the server has told.</summary>
    public ExistingClans? Details { get; private set; }

    /// <summary>Whether the player has asked to join the chosen team and waits for the answer.</summary>
    public bool HasAsked => Chosen is not null && _asked.Contains(Chosen.clanId);

    /// <summary>Tells how many trophies the player lacks for a team; nothing when they have enough.</summary>
    public Wording? FindHindrance(ExistingClans team) =>
        team.joiningPoints - game.gameSessionManager.HudInfo.trophies is > 0 and var missing
            ? new("find_teams_missing", Parameter: missing)
            : null;

    /// <summary>Looks for teams; without any words for those that the player may like.</summary>
    public void Find(string words = "")
    {
        _question++;
        (Words, Teams, IsWaiting) = (words.Trim(), null, true);
        Choose(null);
        OnFound.Tell?.Invoke();
        Ask(Take);
    }

    /// <summary>Asks for the same once more. New teams join behind the others, so that none moves.</summary>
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
            OnMore.Tell?.Invoke();
        });
    }

    /// <summary>Asks all about a team.</summary>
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
            OnDetails.Tell?.Invoke();
        });
    }

    public void MarkAsked(string team)
    {
        _asked.Add(team);
        OnDetails.Tell?.Invoke();
    }

    void Take(IReadOnlyList<ExistingClans>? teams)
    {
        (Teams, IsWaiting) = (teams, false);
        if (teams is [var first, ..]) Choose(first);
        OnFound.Tell?.Invoke();
    }

    void Ask(Action<IReadOnlyList<ExistingClans>?> answered)
    {
        var question = _question;
        if (Words is "") game.teamAPIHandler.ExistingRoomClans_(Hear);
        else game.teamAPIHandler.SearchClansWithString(Words, Hear);

        void Hear(IReadOnlyList<ExistingClans>? teams)
        {
            // The player may look for others by now.
            if (question == _question) answered(teams);
        }
    }
}
