using System.Diagnostics;
using Rimvale.Server;

namespace Rimvale.Game.Tests;

/// <summary>
/// A server and complete games that play each other on it, each over a simulated connection of its own. The games run in real time, as
/// their connections do, or faster. The bench plays hundreds of matches with this class.
/// </summary>
sealed class LiveGames : IDisposable
{
    /// <summary>
    /// The timeout for anything that a test waits for, in seconds. A busy machine takes ten times as long as an idle one.
    /// </summary>
    const double Patience = 120;

    const float LongestFrame = 0.1f;

    // The wins and coins that each player has after the lessons.
    const int FirstWins = 2;
    const int FirstCoins = 500;

    readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("rimvale-live-");
    readonly GamesClock _clock;
    long _lastFrame = Stopwatch.GetTimestamp();
    double _played;

    // A test that waits for its server blocks a thread that the server may need.
    static LiveGames() => ThreadPool.SetMinThreads(64, 64);

    /// <param name="speed">How many times faster than real time the games run. Their connections stay as slow as in reality. On a busy
    /// machine the games run slower, because frames have a maximum length.</param>
    public LiveGames(int players = 2, float speed = 1)
    {
        Speed = speed;
        _clock = new GamesClock(this);
        Server = Start($"http://127.0.0.1:{LastingPort.Find()}");
        for (var i = 0; i < players; i++) Add(i);
        RunUntil(() => Players.TrueForAll(static player => player.Root.runTimeInfoHandler.launchOperationsCompleted));
    }

    public GameServer Server { get; private set; }

    /// <summary>
    /// The speed of the games, where 1 is real time. Raise it only while nobody is playing, because the connections don't get faster.
    /// </summary>
    public float Speed { get; set; }

    public List<Player> Players { get; } = [];

    public void Dispose()
    {
        foreach (var player in Players) player.Dispose();
        Server.Dispose();
        _folder.Delete(recursive: true);
    }

    /// <summary>Starts a player's game. It may have been closed before.</summary>
    public Player Add(int number)
    {
        var relay = new Relay(new Uri(Server.Address).Port);
        var servers = new ServerSettings(Server.Address, Server.GameStateAddress, Server.SigningKey)
        {
            RoomsAddress = $"http://127.0.0.1:{relay.Port}"
        };
        var player = new Player(number, servers, Path.Combine(_folder.FullName, $"{number}"), relay);
        Players.Add(player);
        return player;
    }

    public void Close(Player player)
    {
        Players.Remove(player);
        player.Dispose();
    }

    /// <param name="away">How long the server is down, in real seconds.</param>
    /// <param name="meanwhile">Called as soon as the server is down.</param>
    public void RestartServer(double away = 0, Action? meanwhile = null)
    {
        var address = Server.Address;
        Server.Dispose();
        meanwhile?.Invoke();
        RunForReal(away);
        Server = Start(address);
    }

    /// <summary>Lets the players search for an opponent, and waits until their match has begun.</summary>
    /// <param name="apart">The seconds from one player's search to the next one's.</param>
    public void Meet(double apart = 0)
    {
        foreach (var player in Players)
        {
            player.Search();
            if (apart > 0) RunFor(apart);
        }
        RunUntil(() => Players.TrueForAll(static player => player.Match is { gsm.didBeginGame: true }));
        // In the real game, the search is destroyed with its screen.
        foreach (var player in Players) player.Host.Scenes.Persistent.Root.Find("Search")!.Destroy();
    }

    /// <summary>Returns all players to the main menu.</summary>
    public void GoHome()
    {
        foreach (var player in Players) player.Root.LoadScene(RVConstants.SCENE.MAINMENU);
        RunUntil(() => Players.TrueForAll(static player => player.Host.Find<MainMenuManager>() is not null && player.Match is null));
    }

    /// <summary>
    /// Shortens the match, so that its time is up after this many more seconds. The server refuses wins after less than 5 s. On a busy
    /// machine it is told late that the match has begun, so leave some seconds more.
    /// </summary>
    public void Shorten(float seconds)
    {
        foreach (var player in Players) player.Match!.gsm.gs.gameDuration = player.Match.gsm.GetPlayTime() + seconds;
    }

    /// <param name="seconds">Seconds of the games' time, which can run faster than real time.</param>
    public void RunFor(double seconds)
    {
        var end = _played + seconds;
        RunUntil(() => _played >= end);
    }

    /// <summary>
    /// Runs the games for this many real seconds, with which the rooms measure how long a player is away. On a busy machine, less time
    /// passes in the games.
    /// </summary>
    public void RunForReal(double seconds)
    {
        var start = Stopwatch.GetTimestamp();
        RunUntil(() => Stopwatch.GetElapsedTime(start).TotalSeconds >= seconds);
    }

    public void RunUntil(Func<bool> condition)
    {
        var start = Stopwatch.GetTimestamp();
        while (!condition())
        {
            if (Stopwatch.GetElapsedTime(start).TotalSeconds >= Patience)
                throw new TimeoutException($"It didn't happen in {Patience} s: {string.Join(" | ", Players)}");
            var seconds = Math.Min((float)Stopwatch.GetElapsedTime(_lastFrame).TotalSeconds * Speed, LongestFrame);
            _lastFrame = Stopwatch.GetTimestamp();
            Volatile.Write(ref _played, _played + seconds);
            foreach (var player in Players) player.Frame(seconds);
            Thread.Sleep(5);
        }
    }

    /// <summary>Makes a call, and returns the one answer that its callback gets.</summary>
    public T Ask<T>(Action<Action<T>> call)
    {
        var answers = new List<T>();
        call(answers.Add);
        RunUntil(() => answers.Count > 0);
        return answers.Single();
    }

    /// <summary>
    /// Returns null if both games and the server agree on who has won and what the players have got. If not, returns a text with what each
    /// of them says.
    /// </summary>
    /// <param name="matches">How many matches the players should have finished.</param>
    public string? FindDifference(int matches)
    {
        var (one, other) = (Players[0], Players[1]);
        var areAlike = one.Match is not { gsm: var first } || other.Match is not { gsm: var second }
            || (first.LocalPlayerState.score, first.EnemyPlayerState.score) == (second.EnemyPlayerState.score,
                second.LocalPlayerState.score);
        areAlike &= one.Has.Won - FirstWins + one.Has.Lost == matches
            && (one.Has.Won - FirstWins, one.Has.Lost) == (other.Has.Lost, other.Has.Won - FirstWins);
        areAlike &= one.Has.Coins + other.Has.Coins == 2 * FirstCoins;
        var says = string.Join(" | ", Players.Select(static player => $"{player} {player.Has}"));
        foreach (var player in Players)
        {
            var (known, quests, isAnswered) = (player.Has, player.Quests, false);
            player.Root.serverGameState.InitiateSessionDownload(() => isAnswered = true);
            RunUntil(() => isAnswered);
            says += $" server {player.Has}{(quests == player.Quests ? "" : $" {quests} / {player.Quests}")}";
            areAlike &= (known, quests) == (player.Has, player.Quests);
        }
        return areAlike ? null : says;
    }

    GameServer Start(string address) => GameServer.Start(new()
    {
        Address = address, Data = Path.Combine(_folder.FullName, "server", "players.db"),
        Content = HostOptions.Headless.ContentFolder, SkipsLessons = true,
        Clock = _clock, NewAccounts = 200,
    });

    /// <summary>
    /// The server's clock. It runs as fast as the games, even if a busy machine slows them down. Otherwise, the server would misjudge
    /// whether a match was long enough to be won.
    /// </summary>
    sealed class GamesClock(LiveGames games) : TimeProvider
    {
        readonly DateTimeOffset _start = WeekdayClock.Running.GetUtcNow();

        public override DateTimeOffset GetUtcNow() => _start.AddSeconds(Volatile.Read(ref games._played));
    }

    public sealed class Player : IDisposable
    {
        readonly Random _random;
        SimulatedPlayer? _player;
        GameManager? _played;
        double _nextCard;

        public Player(int number, ServerSettings servers, string folder, Relay relay)
        {
            (Line, _random) = (relay, new(number));
            Host = new(HostOptions.Headless with { PlayerFolder = folder, Seed = number });
            Root = MainGameHandler.Open(Host, servers);
            MainMenuManager.Register(Host);
            GameScene.Register(Host, () => new ActualMetaGameAdapter(Root));
            Root.InitVDOperations();
        }

        public Host Host { get; }

        public MainGameHandler Root { get; }

        public Relay Line { get; }

        public GameManager? Match => Host.Find<GameManager>();

        public RVGameOver? Results => Host.Find<RVGameOver>();

        public LivePlayer? Opponent => Match?.Opponent.Player as LivePlayer;

        /// <summary>Whether the player neither throws nor plays cards.</summary>
        public bool IsIdle { get; set; }

        /// <summary>Whether the player's game hangs. Its connection stays open.</summary>
        public bool IsSilent { get; set; }

        /// <summary>The player's coins, trophies, wins and losses, according to their game.</summary>
        public (long Coins, long Trophies, long Won, long Lost) Has =>
            (Root.gameSessionManager.HudInfo.coins, Root.gameSessionManager.HudInfo.trophies,
                Root.gameSessionManager.UserProfile.stats.matches_won, Root.gameSessionManager.UserProfile.stats.matches_lost);

        /// <summary>The progress of the player's quests, according to their game.</summary>
        public string Quests =>
            string.Join(", ", Root.quests.GetLocalUserQuests().Select(static quest => $"{quest.quest_id} {quest.progress}"));

        public void Search()
        {
            new MatchPreparation(Root).PrepareDuel(Root.rgVDDataHolder.itemListInfo[0]);
            Host.Scenes.Persistent.Root.Add("Search").Add(new MatchMakingManager(Root));
        }

        public void Frame(float seconds)
        {
            if (Host.IsPaused || IsSilent) return;
            Play();
            Host.Frame(seconds);
        }

        public void Dispose()
        {
            Host.Dispose();
            Line.Dispose();
        }

        public override string ToString() =>
            string.Join(' ',
                Root.popupController.Unanswered.Select(static it => it.Description.Text).Append(Match is not { gsm: var state } ? ""
                    : $"{state.Phase} {state.gameResult} {state.GetTieAdjustedPlayTime():F1} of {state.gs.gameDuration} {state.LocalPlayerState.score}:{state.EnemyPlayerState.score} {Opponent?.Absence}"));

        void Play()
        {
            if (IsIdle || Match is not { gsm: { didBeginGame: true } state } match || state.IsGameEnding()) return;
            if (_played != match) (_played, _player) = (match, new(match, Skill.Ordinary, _random));
            _player!.Play();
            if (Host.Clock.RealNow < _nextCard || !state.playerInputEnabled) return;
            _nextCard = Host.Clock.RealNow + 1;
            match.Own.Hand.Cards.FirstOrDefault(static card => card.IsPressable())?.LocalActivate();
        }
    }
}
