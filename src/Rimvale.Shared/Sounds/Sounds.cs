using System.Collections.Concurrent;

namespace Rimvale.Shared;

/// <summary>The sounds of the game. None of them is recorded: small recipes generate them when the game starts.</summary>
public static class Sounds
{
    // The animation of a match's countdown uses these values too, so that it stays in time with the sound.
    public const int CountdownBeats = 3;
    public const float SecondsPerCountdownBeat = 0.7f;

    // Sounds of the ball and of what it hits.
    public static ClipVariations Bounce { get; } = new(5, BallSounds.Bounce);
    public static ClipVariations Rim { get; } = new(6, static (random, place) => BallSounds.Rim(random, 366 + 24 * (place * 5 % 6)));
    public static ClipVariations RubberRim { get; } = new(3, BallSounds.RubberRim);
    public static ClipVariations Board { get; } = new(4, BallSounds.Board);
    public static ClipVariations Net { get; } = new(5, BallSounds.Net);
    public static ClipVariations Throw { get; } = new(4, BallSounds.Throw);

    /// <summary>The sounds for the five strengths to which a throw can be pulled, from the weakest.</summary>
    public static ClipVariations Pull { get; } = new(5, BallSounds.Pull);

    // Sounds of the scoreboard and the referee.
    public static ClipVariations Countdown { get; } = new(1, BoardSounds.Countdown);
    public static ClipVariations Tick { get; } = new(2, BoardSounds.Tick);
    public static ClipVariations TimeUp { get; } = new(1, BoardSounds.TimeUp);
    public static ClipVariations PointGain { get; } = new(1, BoardSounds.PointGain);
    public static ClipVariations PointLose { get; } = new(1, BoardSounds.PointLose);
    public static ClipVariations Clean { get; } = new(2, BoardSounds.Clean);

    /// <summary>The sounds for baskets of one, two and three points.</summary>
    public static ClipVariations Score { get; } = new(3, BoardSounds.Score);

    // Sounds of the crowd.

    /// <summary>The sentences that people in the crowd say to each other. <see cref="Murmur"/> mixes them.</summary>
    public static ClipVariations Talk { get; } = new(10, CrowdSounds.Talk);
    public static ClipVariations Applause { get; } = new(4, static random => CrowdSounds.Clap(random, 14, 1.1f));
    public static ClipVariations Ovation { get; } = new(5, static random => CrowdSounds.Clap(random, 30, 1.4f, cheer: 0.5f));
    public static ClipVariations Cheer { get; } = new(3, static random => CrowdSounds.Cheer(random, 1.3f));

    /// <summary>For a won match. It is the loudest sound of the crowd.</summary>
    public static ClipVariations Triumph { get; } = new(2, CrowdSounds.Triumph);
    public static ClipVariations Rise { get; } = new(3, CrowdSounds.Rise);
    public static ClipVariations Gasp { get; } = new(4, CrowdSounds.Gasp);
    public static ClipVariations Sigh { get; } = new(5, CrowdSounds.Sigh);

    /// <summary>For a ball that touched nothing at all.</summary>
    public static ClipVariations Airball { get; } = new(4, ComicSounds.Airball);

    /// <summary>
    /// The sounds for the third, the fifth and the tenth basket of a streak. The last one is also for every fifth basket after the tenth.
    /// </summary>
    public static ClipVariations Streak { get; } = new(3, CrowdSounds.Streak);

    /// <summary>The player's own heartbeat, in the last seconds of a close match.</summary>
    public static ClipVariations Heartbeat { get; } = new(1, CrowdSounds.Heartbeat);

    /// <summary>For the end of a streak of three or more baskets, and for a lost match.</summary>
    public static ClipVariations Heartbreak { get; } = new(2, CrowdSounds.Heartbreak);

    // The voice of Otto the otter, who speaks for the opponent in matches against bots.
    public static ClipVariations OttoGlad { get; } = new(6, ComicSounds.Glad);
    public static ClipVariations OttoGrumbles { get; } = new(7, ComicSounds.Grumble);

    // Sounds of the interface.
    public static ClipVariations Tap { get; } = new(3, InterfaceSounds.Tap);
    public static ClipVariations Coins { get; } = new(3, static random => InterfaceSounds.Coins(random, 5, 0.06f, slide: 1.04f));
    public static ClipVariations CoinsSpent { get; } = new(2, static random => InterfaceSounds.Coins(random, 4, 0.07f, slide: 0.93f));
    public static ClipVariations CoinsRunning { get; } = new(1, static random => InterfaceSounds.Coins(random, 16, 0.055f, slide: 1.012f));
    public static ClipVariations CardUp { get; } = new(3, static random => InterfaceSounds.Card(random, upward: true));
    public static ClipVariations CardDown { get; } = new(3, static random => InterfaceSounds.Card(random, upward: false));
    public static ClipVariations Good { get; } = Run(0.08f, "g4", "d5", "g5");
    public static ClipVariations Bad { get; } = Run(0.13f, "e4", "c4");
    public static ClipVariations Reward { get; } = Run(0.07f, "g4", "b4", "d5", "g5", "b5");
    public static ClipVariations BoxTap { get; } = new(3, static random => InterfaceSounds.Open(random));
    public static ClipVariations Awning { get; } = new(2, InterfaceSounds.Awning);
    public static ClipVariations Versus { get; } = new(1, InterfaceSounds.Versus);
    public static ClipVariations Win { get; } = new(1, InterfaceSounds.Win);
    public static ClipVariations Lose { get; } = new(1, InterfaceSounds.Lose);

    // Sounds of cards in a match.
    public static ClipVariations CardReady { get; } = new(2, CardSounds.Ready);
    public static ClipVariations AttackPlayed { get; } = new(3, CardSounds.Attack);
    public static ClipVariations BoostPlayed { get; } = new(2, CardSounds.Boost);
    public static ClipVariations CardBreaks { get; } = new(4, CardSounds.Break);
    public static ClipVariations CardExpires { get; } = new(1, CardSounds.Expire);
    public static ClipVariations IceKnock { get; } = new(3, CardSounds.IceKnock);

    // Sounds of a reward box that opens.
    public static ClipVariations BoxLands { get; } = new(2, BoxSounds.Land);
    public static ClipVariations BoxRattles { get; } = new(4, BoxSounds.Rattle);
    public static ClipVariations BoxSprings { get; } = new(1, BoxSounds.Spring);
    public static ClipVariations LidLands { get; } = new(2, BoxSounds.Lid);

    /// <summary>The sounds for the rewards from a box, one after the other. Each is higher than the one before.</summary>
    public static ClipVariations RewardSteps { get; } = new(BoxSounds.Steps, BoxSounds.Step);

    /// <summary>The sounds before an epic and before a legendary reward.</summary>
    public static ClipVariations Suspenseful { get; } = new(2, BoxSounds.Suspense);
    public static ClipVariations EpicReward { get; } = new(1, BoxSounds.Epic);
    public static ClipVariations LegendaryReward { get; } = new(1, BoxSounds.Legendary);
    public static ClipVariations AllRewards { get; } = new(1, BoxSounds.All);

    /// <summary>The effects in the order of <see cref="SoundId"/>.</summary>
    public static IReadOnlyList<ClipVariations> Effects { get; } =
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

    /// <summary>The methods that create the loops, in the order of <see cref="SoundMusicId"/>.</summary>
    public static IReadOnlyList<Func<GeneratedClip>> Music { get; } =
        [static () => new Murmur(new Random()), Songs.Evening, Songs.Won, Songs.Search, Songs.Evening, Songs.Lost];

    /// <summary>
    /// Generates sounds in advance, in the background, beginning with those that a match needs first. Playing a sound that isn't ready yet
    /// waits for that one only.
    /// </summary>
    public static Task Prepare() => Task.Run(static () =>
    {
        IEnumerable<ClipVariations> first = [Countdown, Talk, Throw, Pull, Bounce, Rim, Board, Net, Score, Clean, Applause, Sigh, Gasp,
            Rise, OttoGlad, OttoGrumbles, Airball, Ovation, Heartbreak, Heartbeat, Streak, Cheer, Triumph, CardReady, AttackPlayed,
            BoostPlayed, CardBreaks, CardExpires];
        IEnumerable<ClipVariations> last = [Awning, IceKnock, BoxLands, BoxRattles, BoxSprings, LidLands, RewardSteps, Suspenseful,
            EpicReward, LegendaryReward, AllRewards];
        var all = first.Concat(Effects).Concat(EffectSounds.All).Concat(EffectSounds.Obstacles)
            .Concat(HoopSounds.All).Concat(last).Distinct()
            .SelectMany(static clipVariations => Enumerable.Range(0, clipVariations.Count), static (clipVariations, number) =>
                (Takes: clipVariations, Number: number));
        // Use only some of the cores, because the others are busy with pictures when the game starts.
        var cores = new ParallelOptions { MaxDegreeOfParallelism = Math.Max(1, Environment.ProcessorCount / 3) };
        var oneByOne = Partitioner.Create(all, EnumerablePartitionerOptions.NoBuffering);
        Parallel.ForEach(oneByOne, cores, static take => _ = take.Takes[take.Number]);
    });

    static ClipVariations Run(float every, params string[] notes) => new(1, random => InterfaceSounds.Notes(random, every, notes));

    static ClipVariations Box(params string[] notes) => new(1, random => InterfaceSounds.Open(random, notes));

    static ClipVariations Rush(float from, float to) => new(1, random => InterfaceSounds.Rush(random, from, to, 0.6f));
}
