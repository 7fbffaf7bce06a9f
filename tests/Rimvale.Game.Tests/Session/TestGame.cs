using System.Diagnostics;

namespace Rimvale.Game.Tests;

/// <summary>
/// A game without a window, with a <see cref="StubServer"/> unless the test names another server. It records the events for quests and
/// analytics.
/// </summary>
sealed class TestGame : IDisposable
{
    // Other tests keep every core busy, and a test that waits for its server holds a thread that the server may need.
    static TestGame() => ThreadPool.SetMinThreads(64, 64);

    public TestGame(ServerSettings? servers = null, string? folder = null, RVNativeHelper? machine = null, string country = "")
    {
        Host = new(HostOptions.Headless with { PlayerFolder = folder, Country = country });
        // Quests depend on the weekday where the player is, which may differ from the day in UTC.
        Root = MainGameHandler.Open(Host, servers ?? new(Server.Address, $"{Server.Address}/graphql", "key"),
            machine ?? new() { TimeZone = "UTC" });
        if (servers is null && folder is null) PretendToBeSignedIn();
        Root.questTaskHandler = new Quests(this);
        Root.RVAnalytics = new RecordedAnalytics(Events);
        Root.metaAnalyticsManager = new(Root);
    }

    public StubServer Server { get; } = new();

    public Host Host { get; }

    public MainGameHandler Root { get; }

    public GameSessionManager Session => Root.gameSessionManager;

    /// <summary>The alerts that haven't been answered yet, in their order.</summary>
    public IReadOnlyList<AlertContainer> ShownAlerts => Root.popupController.Unanswered;

    /// <summary>The events that quests have received, such as "UPGRADE_CARD CARDS 1 oc1-o14 oc5-o5".</summary>
    public List<string> QuestNews { get; } = [];

    /// <summary>The events that analytics have received, such as "PelloraCurrencySink type=Soft amount=3".</summary>
    public List<string> Events { get; } = [];

    /// <summary>Sets an account and the game's code. Without them, the game sends no updates.</summary>
    public void PretendToBeSignedIn()
    {
        Root.PlayerIdentity.Learn("player", "secret");
        Root.runTimeInfoHandler.gameCode = "rimvale";
    }

    /// <summary>Runs frames until a condition is met that takes real time, such as a server's response.</summary>
    public void RunUntil(Func<bool> condition)
    {
        var time = Stopwatch.StartNew();
        var last = time.Elapsed;
        while (!condition())
        {
            // This is far longer than usual, because a busy machine takes ten times as long as an idle one.
            Assert.True(time.Elapsed.TotalMinutes < 1, "The condition wasn't met within a minute.");
            // Let the game's time pass about as fast as real time. Otherwise a pause of some seconds would take minutes.
            var now = time.Elapsed;
            Host.Frame((float)Math.Clamp((now - last).TotalSeconds, 0.001, 0.005));
            last = now;
            Thread.Sleep(1);
        }
    }

    /// <summary>Runs a call with a callback, and returns what the callback gets.</summary>
    public T Ask<T>(Action<Action<T>> call)
    {
        var answers = new List<T>();
        call(answers.Add);
        RunUntil(() => answers.Count > 0);
        return Assert.Single(answers);
    }

    /// <summary>Sends the game to the background for some seconds.</summary>
    public void StayAway(int seconds)
    {
        Host.Pause();
        ((SteppedTime)Host.Options.WallClock).Advance(TimeSpan.FromSeconds(seconds));
        Host.Resume();
    }

    public void Dispose()
    {
        Host.Dispose();
        Server.Dispose();
    }

    sealed class Quests(TestGame game) : QuestTaskHandler(game.Root)
    {
        public override void UpdateQuest(
            QuestEventType questEventType, QuestEventConditionType condition, long progressValue, string objectID,
            string rarityCode, bool isSum, bool isPart)
        {
            game.QuestNews.Add($"{questEventType} {condition} {progressValue} {objectID} {rarityCode}".TrimEnd());
            base.UpdateQuest(questEventType, condition, progressValue, objectID, rarityCode, isSum, isPart);
        }
    }
}
