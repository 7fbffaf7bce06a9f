namespace Rimvale.Game;

/// <summary>What a player without a team finds: the teams that the server suggests or that have some words in their name, and all about the one that they look at.</summary>
sealed class TeamSearch(MainGameHandler game)
{
    /// <summary>The teams that the player has asked in this run to let them in.</summary>
    readonly HashSet<string> _asked = [];
    int _question;

    /// <summary>Other teams were found, or none, or the server didn't answer.</summary>
    public Signal<Action> onFound { get; } = new();

    /// <summary>More is known about the chosen team, or it is clear that nothing will be.</summary>
    public Signal<Action> onDetails { get; } = new();

    /// <summary>The teams; nothing while the server is asked, and when it doesn't answer.</summary>
    public IReadOnlyList<ExistingClans>? Teams { get; private set; }

    /// <summary>The words that were looked for; empty for suggestions.</summary>
    public string Words { get; private set; } = "";

    /// <summary>Whether teams are on their way, or will be as soon as the player comes.</summary>
    public bool IsWaiting { get; private set; } = true;

    public ExistingClans? Chosen { get; private set; }

    /// <summary>The chosen team as it is now; nothing before the server has told.</summary>
    public ExistingClans? Details { get; private set; }

    /// <summary>The trophies that the player lacks for the chosen team.</summary>
    public long MissingTrophies => Math.Max(0, (Details?.joiningPoints ?? 0) - game.gameSessionManager.HudInfo.trophies);

    /// <summary>Whether the player has asked the chosen team to let them in.</summary>
    public bool HasAsked => Chosen is not null && _asked.Contains(Chosen.clanId);

    /// <summary>Looks for teams; without any words for those that the player may like.</summary>
    public void Find(string words = "")
    {
        var question = ++_question;
        (Words, Teams, IsWaiting) = (words.Trim(), null, true);
        Choose(null);
        onFound.Tell?.Invoke();
        if (Words is "") game.teamAPIHandler.ExistingRoomClans_(Take);
        else game.teamAPIHandler.SearchClansWithString(Words, Take);

        void Take(IReadOnlyList<ExistingClans>? teams)
        {
            // The player may look for others by now.
            if (question != _question) return;
            (Teams, IsWaiting) = (teams, false);
            if (teams is [var first, ..]) Choose(first);
            onFound.Tell?.Invoke();
        }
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
            onDetails.Tell?.Invoke();
        });
    }

    public void MarkAsked(string team)
    {
        _asked.Add(team);
        onDetails.Tell?.Invoke();
    }
}
