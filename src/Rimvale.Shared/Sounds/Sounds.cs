using System.Collections.Concurrent;

namespace Rimvale.Shared;

/// <summary>All sounds of the game. None is recorded: small recipes make them when the game starts.</summary>
public static class Sounds
{
    // What is seen of a match's countdown keeps in step with it.
    public const int CountdownBeats = 3;
    public const float SecondsPerCountdownBeat = 0.7f;

    // The ball and what it meets.
    public static Takes Bounce { get; } = new(5, BallSounds.Bounce);
    public static Takes Rim { get; } = new(6, static (dice, place) => BallSounds.Rim(dice, 366 + 24 * (place * 5 % 6)));
    public static Takes RubberRim { get; } = new(3, BallSounds.RubberRim);
    public static Takes Board { get; } = new(4, BallSounds.Board);
    public static Takes Net { get; } = new(5, BallSounds.Net);
    public static Takes Throw { get; } = new(4, BallSounds.Throw);

    /// <summary>A take for each of the five steps that the aim is pulled, from the weakest.</summary>
    public static Takes Pull { get; } = new(5, BallSounds.Pull);

    // Scoreboard and referee.
    public static Takes Countdown { get; } = new(1, BoardSounds.Countdown);
    public static Takes Tick { get; } = new(2, BoardSounds.Tick);
    public static Takes TimeUp { get; } = new(1, BoardSounds.TimeUp);
    public static Takes PointGain { get; } = new(1, BoardSounds.PointGain);
    public static Takes PointLose { get; } = new(1, BoardSounds.PointLose);
    public static Takes Clean { get; } = new(2, BoardSounds.Clean);

    /// <summary>A take for a basket of one, two and three points.</summary>
    public static Takes Score { get; } = new(3, BoardSounds.Score);

    // The crowd.

    /// <summary>What people say to each other. The <see cref="Murmur"/> is made of it.</summary>
    public static Takes Talk { get; } = new(10, CrowdSounds.Talk);
    public static Takes Applause { get; } = new(4, static dice => CrowdSounds.Clap(dice, 14, 1.1f));
    public static Takes Ovation { get; } = new(5, static dice => CrowdSounds.Clap(dice, 30, 1.4f, cheer: 0.5f));
    public static Takes Cheer { get; } = new(3, static dice => CrowdSounds.Cheer(dice, 1.3f));

    /// <summary>For a won match, the loudest moment of all.</summary>
    public static Takes Triumph { get; } = new(2, CrowdSounds.Triumph);
    public static Takes Rise { get; } = new(3, CrowdSounds.Rise);
    public static Takes Gasp { get; } = new(4, CrowdSounds.Gasp);
    public static Takes Sigh { get; } = new(5, CrowdSounds.Sigh);

    /// <summary>For a ball that met nothing at all.</summary>
    public static Takes Airball { get; } = new(4, ComicSounds.Airball);

    /// <summary>For the third, the fifth and the tenth basket in a row.</summary>
    public static Takes Streak { get; } = new(3, CrowdSounds.Streak);

    /// <summary>One's own, when it is close near the end.</summary>
    public static Takes Heartbeat { get; } = new(1, CrowdSounds.Heartbeat);

    /// <summary>For a streak that breaks.</summary>
    public static Takes Heartbreak { get; } = new(2, CrowdSounds.Heartbreak);

    // Otto has something to say.
    public static Takes OttoGlad { get; } = new(6, ComicSounds.Glad);
    public static Takes OttoGrumbles { get; } = new(7, ComicSounds.Grumble);

    // The interface.
    public static Takes Tap { get; } = new(3, InterfaceSounds.Tap);
    public static Takes Coins { get; } = new(3, static dice => InterfaceSounds.Coins(dice, 5, 0.06f, slide: 1.04f));
    public static Takes CoinsSpent { get; } = new(2, static dice => InterfaceSounds.Coins(dice, 4, 0.07f, slide: 0.93f));
    public static Takes CoinsRunning { get; } = new(1, static dice => InterfaceSounds.Coins(dice, 16, 0.055f, slide: 1.012f));
    public static Takes CardUp { get; } = new(3, static dice => InterfaceSounds.Card(dice, upward: true));
    public static Takes CardDown { get; } = new(3, static dice => InterfaceSounds.Card(dice, upward: false));
    public static Takes Good { get; } = Run(0.08f, "g4", "d5", "g5");
    public static Takes Bad { get; } = Run(0.13f, "e4", "c4");
    public static Takes Reward { get; } = Run(0.07f, "g4", "b4", "d5", "g5", "b5");
    public static Takes BoxTap { get; } = new(3, static dice => InterfaceSounds.Open(dice));
    public static Takes Awning { get; } = new(2, InterfaceSounds.Awning);
    public static Takes Versus { get; } = new(1, InterfaceSounds.Versus);
    public static Takes Win { get; } = new(1, InterfaceSounds.Win);
    public static Takes Lose { get; } = new(1, InterfaceSounds.Lose);

    // Cards in a match.
    public static Takes CardReady { get; } = new(2, CardSounds.Ready);
    public static Takes AttackPlayed { get; } = new(3, CardSounds.Attack);
    public static Takes BoostPlayed { get; } = new(2, CardSounds.Boost);
    public static Takes CardBreaks { get; } = new(4, CardSounds.Break);
    public static Takes CardExpires { get; } = new(1, CardSounds.Expire);
    public static Takes IceKnock { get; } = new(3, CardSounds.IceKnock);

    // A box opens.
    public static Takes BoxLands { get; } = new(2, BoxSounds.Land);
    public static Takes BoxRattles { get; } = new(4, BoxSounds.Rattle);
    public static Takes BoxSprings { get; } = new(1, BoxSounds.Spring);
    public static Takes LidLands { get; } = new(2, BoxSounds.Lid);

    /// <summary>A take for each reward, one after the other, that climb.</summary>
    public static Takes RewardSteps { get; } = new(BoxSounds.Steps, BoxSounds.Step);

    /// <summary>Before an epic and before a legendary reward.</summary>
    public static Takes Suspenseful { get; } = new(2, BoxSounds.Suspense);
    public static Takes EpicReward { get; } = new(1, BoxSounds.Epic);
    public static Takes LegendaryReward { get; } = new(1, BoxSounds.Legendary);
    public static Takes AllRewards { get; } = new(1, BoxSounds.All);

    /// <summary>The effects in the order of <see cref="SoundId"/>.</summary>
    public static IReadOnlyList<Takes> Effects { get; } =
    [
        Tap, Coins, CoinsSpent, Tap,
        Run(0.05f, "g5"), Run(0.05f, "b5"), Run(0.05f, "d6"),
        Net, Coins, Countdown, Run(0.1f, "d5", "g5", "b5"), Rush(500, 2400), CardUp, Versus,
        Bounce, Bounce, Bounce,
        Run(0.06f, "c5", "c6"), Run(0.06f, "c6", "g5", "c5"), Run(0.06f, "c4", "g4", "c5"),
        Ovation, Ovation, Ovation, Ovation, Ovation, Applause, Applause, Applause, Applause,
        Rim, Rim, Net, Net, Net, Throw, Throw,
        TimeUp, Tick, Lose, Win,
        BoxTap, Run(0.07f, "e5", "g5", "c6"), Box("g4", "d5", "g5"), Coins, CardDown,
        Run(0.09f, "g5", "d6"), Reward, Coins, Run(0.05f, "e5", "a5"), CoinsRunning, CoinsRunning,
        Good, Bad, CardDown, CardUp, BoxTap,
        Box("c5", "g5"), Box("e5", "b5"), Coins, Box("b5", "e6", "g6"),
    ];

    /// <summary>What begins to play on and on, in the order of <see cref="SoundMusicId"/>.</summary>
    public static IReadOnlyList<Func<LiveClip>> Music { get; } =
        [static () => new Murmur(new Random()), Songs.Evening, Songs.Won, Songs.Search, Songs.Evening, Songs.Lost];

    /// <summary>
    /// Makes sounds ahead, on the other cores. The first are those that a match needs first. Whoever wants one that isn't ready
    /// waits for that one only.
    /// </summary>
    public static Task Prepare() => Task.Run(static () =>
    {
        IEnumerable<Takes> first = [Countdown, Talk, Throw, Pull, Bounce, Rim, Board, Net, Score, Clean, Applause, Sigh, Gasp, Rise, OttoGlad, OttoGrumbles, Airball, Ovation, Heartbreak, Heartbeat, Streak, Cheer, Triumph, CardReady, AttackPlayed, BoostPlayed, CardBreaks, CardExpires];
        IEnumerable<Takes> last = [Awning, IceKnock, BoxLands, BoxRattles, BoxSprings, LidLands, RewardSteps, Suspenseful, EpicReward, LegendaryReward, AllRewards];
        var all = first.Concat(Effects).Concat(EffectSounds.All).Concat(EffectSounds.Obstacles).Concat(HoopSounds.All).Concat(last).Distinct()
            .SelectMany(static takes => Enumerable.Range(0, takes.Count), static (takes, number) => (Takes: takes, Number: number));
        // The other cores are busy with pictures when a game starts.
        var cores = new ParallelOptions { MaxDegreeOfParallelism = Math.Max(1, Environment.ProcessorCount / 3) };
        var oneByOne = Partitioner.Create(all, EnumerablePartitionerOptions.NoBuffering);
        Parallel.ForEach(oneByOne, cores, static take => _ = take.Takes[take.Number]);
    });

    static Takes Run(float every, params string[] notes) => new(1, dice => InterfaceSounds.Notes(dice, every, notes));

    static Takes Box(params string[] notes) => new(1, dice => InterfaceSounds.Open(dice, notes));

    static Takes Rush(float from, float to) => new(1, dice => InterfaceSounds.Rush(dice, from, to, 0.6f));
}
