namespace Rimvale.Game;

/// <summary>The challenges that are announced or running, and the player's last match in a special event.</summary>
public sealed class PlayerEvents
{
    readonly MainGameHandler _game;
    readonly KnownPart<EventRun> _run;
    EventsInfo _known = new([]);

    public PlayerEvents(MainGameHandler game)
    {
        _game = game;
        game.SessionParts.Register<EventsInfo>(ApplyServerData);
        _run = game.SessionParts.Register(new EventRun());
        // Challenges are available only on courts that the player has reached, so update them when a court opens.
        game.Courts.OnOpened.Add(UpdateChallenges);
        // The player's points and tickets in challenges are part of the profile.
        game.gameSessionManager.OnProfileReplaced.Add(UpdateChallenges);
    }

    public List<ActiveEventInfo> Active => _known.events;

    /// <summary>The last special event match that the player played alone.</summary>
    public EventRun Run
    {
        get => _run.Known;
        set => _run.Known = value;
    }

    void ApplyServerData(EventsInfo info)
    {
        _known = info;
        UpdateChallenges();
        _game.serverGameState.RefreshAt<EventsInfo>(info.events_due is 0 ? null : info.events_due);
    }

    void UpdateChallenges() => _game.Managers?.rvChallengeDataManager.StartChallengeTimers();
}
