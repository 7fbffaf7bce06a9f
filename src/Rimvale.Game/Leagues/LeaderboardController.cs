namespace Rimvale.Game;

/// <summary>The player's group of this week's league, as it was last read. When the week ends, it reads the next one by itself.</summary>
public sealed class LeaderboardController(MainGameHandler game) : Component
{
    /// <summary>So many seconds before the end the places are read once more.</summary>
    const int REFRESH_LB_BEFORE_TIME = 10;

    /// <summary>The others go on playing, so what was read is old after so many seconds.</summary>
    const int Fresh = 200;

    /// <summary>The real seconds until the server is asked again for the next group.</summary>
    const float Pause = 10;

    string _timer = "";
    Routine? _search;
    bool _isRefreshed;
    long _readAt;

    /// <summary>The group, from the first place to the last; nothing as long as none was read.</summary>
    public League? Group { get; private set; }

    /// <summary>A group was read, or its week is over.</summary>
    public Signal<Action> OnChanged { get; } = new();

    /// <summary>Whether the group's week is over, and nobody knows the next one yet.</summary>
    public bool IsOver => Group is { } group && group.leagueExpiry <= Now;

    public bool IsOld => Group is null || IsOver || Math.Abs(Now - _readAt) > Fresh;

    /// <summary>Whether the player's place is worth more than the one at which they saw themselves last in this week.</summary>
    public bool HasRisen
    {
        get
        {
            var leagues = game.rgVDDataHolder.leaguesModel;
            if (Own is not { } own || leagues.Find(own.lgid) is not { } league) return false;
            var (zones, before) = (leagues.GetZones(league), game.league.FindSeenPlace(Group!, own.un));
            return zones.GetWorth(own.rank, GetPoints(own)) > (before == 0 ? 0 : zones.GetWorth(before, 1));
        }
    }

    long Now => game.serverTimer.ServerTimeStamp;

    /// <summary>The points that somebody has made in this week.</summary>
    public static long GetPoints(User user) => Numbers.Read(user.coins);

    /// <summary>The player's row in the group.</summary>
    public User? Own => Group?.users.Find(user => user.un == game.gameSessionManager.UserID);

    /// <summary>Reads the group anew.</summary>
    /// <param name="callBack">Hears whether that went well. If not, what was known stays.</param>
    public void DownloadLeagueLeaderboard(Action<bool>? callBack = null) => game.serverGameState.DownloadLeagueLB(reply =>
    {
        var league = SessionReader.ReadLeague(reply);
        if (league is not null) ApplyServerData(league);
        callBack?.Invoke(league is not null);
    });

    /// <summary>Takes a group over, with the places that its points make. Who has as many as another keeps the server's order.</summary>
    public void ApplyServerData(League league)
    {
        league.users = [.. league.users.OrderByDescending(GetPoints).Select(static (user, index) => user with { rank = index + 1 })];
        (Group, _readAt) = (league, Now);
        game.league.ApplyServerData(league, Own);
        StartTimer(league);
        OnChanged.Tell?.Invoke();
    }

    protected override void OnCreated() => Listen(game.OnInitializeGlobalNotifications, () => DownloadLeagueLeaderboard());

    void StartTimer(League league)
    {
        game.timerManager.RemoveTimer(_timer);
        (_timer, _isRefreshed) = ("", _isRefreshed && league.leagueExpiry - Now <= REFRESH_LB_BEFORE_TIME);
        // Who is in no group has no end.
        if (league.leagueExpiry <= 0) return;
        if (league.leagueExpiry <= Now)
        {
            if (_search is null or { IsDone: true }) _search = Run(FindNextGroup());
            return;
        }
        _timer = game.timerManager.AddTimer(Now, league.leagueExpiry - Now, EndWeek, (left, _) =>
        {
            if (left is 0 or > REFRESH_LB_BEFORE_TIME || _isRefreshed) return;
            _isRefreshed = true;
            DownloadLeagueLeaderboard();
        }, this);
    }

    void EndWeek()
    {
        OnChanged.Tell?.Invoke();
        _search = Run(FindNextGroup());
    }

    /// <summary>Asks until the next week's group is there, for the server may be away just now.</summary>
    IEnumerator<Wait> FindNextGroup()
    {
        while (IsOver)
        {
            var isAnswered = false;
            DownloadLeagueLeaderboard(_ => isAnswered = true);
            yield return Wait.Until(() => isAnswered);
            if (IsOver) yield return Wait.RealSeconds(Pause);
        }
    }
}
