namespace Rimvale.Game;

/// <summary>
/// The player's group in this week's league, as last read from the server. When the week ends, it reads the next group by itself.
/// </summary>
public sealed class LeaderboardController(MainGameHandler game) : Component
{
    /// <summary>How long before the end of the week the ranks are read once more, in seconds.</summary>
    const int REFRESH_LB_BEFORE_TIME = 10;

    /// <summary>
    /// How long the ranks count as current, in seconds. After that they are old, because the other players go on playing.
    /// </summary>
    const int Fresh = 200;

    /// <summary>The pause between two requests for the next week's group, in real seconds.</summary>
    const float Pause = 10;

    string _timer = "";
    Routine? _search;
    bool _isRefreshed;
    long _readAt;

    /// <summary>The group, sorted by rank. Null until it has been read.</summary>
    public League? Group { get; private set; }

    /// <summary>Raised when the group has been read, and when its week ends.</summary>
    public Signal<Action> OnChanged { get; } = new();

    /// <summary>
    /// Whether the group's week has ended, and the next group hasn't been read yet. Also true for the empty group that the server sends
    /// before the player's first match.
    /// </summary>
    public bool IsOver => Group is { } group && group.leagueExpiry <= Now;

    public bool IsOld => Group is null || IsOver || Math.Abs(Now - _readAt) > Fresh;

    /// <summary>
    /// Whether the player's rank is worth more than the one that they last saw this week, for example because it brings a box.
    /// </summary>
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

    /// <summary>Returns the points that a player has scored this week.</summary>
    public static long GetPoints(User user) => Numbers.Read(user.coins);

    /// <summary>The player's row in the group.</summary>
    public User? Own => Group?.users.Find(user => user.un == game.gameSessionManager.UserID);

    /// <summary>Reads the group from the server.</summary>
    /// <param name="callBack">Called with whether that succeeded. If not, the game keeps the last group.</param>
    public void DownloadLeagueLeaderboard(Action<bool>? callBack = null) => game.serverGameState.DownloadLeagueLB(reply =>
    {
        var league = SessionReader.ReadLeague(reply);
        if (league is not null) ApplyServerData(league);
        callBack?.Invoke(league is not null);
    });

    /// <summary>Replaces the group, and ranks the players by their points. Players with equal points stay in the server's order.</summary>
    public void ApplyServerData(League league)
    {
        league.users = [.. league.users.OrderByDescending(GetPoints).Select(static (user, index) => user with { rank = index + 1 })];
        (Group, _readAt) = (league, Now);
        game.league.ApplyServerData(league, Own);
        StartTimer(league);
        OnChanged.Listeners?.Invoke();
    }

    protected override void OnCreated()
    {
        Listen(game.OnInitializeGlobalNotifications, () => DownloadLeagueLeaderboard());
        // When the player links an account, their user id changes in the group, too.
        Listen(game.gameSessionManager.onHudProfileNameAndPicValuesChanged, () =>
        {
            if (Group is not null && !IsOver && Own is null) DownloadLeagueLeaderboard();
        });
    }

    void StartTimer(League league)
    {
        game.timerManager.RemoveTimer(_timer);
        (_timer, _isRefreshed) = ("", _isRefreshed && league.leagueExpiry - Now <= REFRESH_LB_BEFORE_TIME);
        // The player isn't in a group yet, so there is no end to wait for.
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
        OnChanged.Listeners?.Invoke();
        _search = Run(FindNextGroup());
    }

    /// <summary>Reads the group repeatedly until it is that of the next week, because the server may be unreachable right now.</summary>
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
