namespace Rimvale.Bench;

/// <summary>
/// A benchmark that shows whether matches against bots are close for players of every skill. The simulated players aim with the errors that
/// a finger makes on a screen.
/// </summary>
static class FairnessBench
{
    const float Duration = 90;
    const float LastSeconds = 10;

    /// <summary>The largest lead that the other side can still make up in the last seconds, in points.</summary>
    const int OpenLead = 6;

    const int MatchesInRow = 30;

    /// <summary>The number of first matches that are reported one by one, because they decide whether a new player stays.</summary>
    const int NewcomersMatches = 4;

    static readonly (string Name, Skill Skill)[] Skills =
        [("beginner", Skill.Beginner), ("ordinary", Skill.Ordinary), ("expert", Skill.Expert)];

    /// <summary>
    /// Without a configuration, a match has its default bot and a scoreboard. With one, the bots come from the game's ladder, and the match
    /// is a tug of war.
    /// </summary>
    static RG_VDDataHolder?[] Ladders => [null, ShippedCards.Configuration];

    public static void Run(int players)
    {
        Console.WriteLine($"{"",-24}{"hits",8}{"points",8}{"won",8}{"lead",8}{"turns",8}{"open",8}{"early",8}");
        foreach (var bots in Ladders)
            foreach (var (name, skill) in Skills)
            {
                var ends = new End[players][];
                Parallel.For(0, players, seed => ends[seed] = PlayInRow(seed, skill, bots));
                Report(DescribeMatch(name, bots), [.. ends.SelectMany(static row => row.Skip(1))]);
                for (var number = 0; number < NewcomersMatches; number++)
                    Report($"  match {number + 1}", [.. ends.Select(row => row[number])]);
                foreach (var bot in ends.SelectMany(static row => row.Skip(1)).GroupBy(static end => end.Bot)
                    .OrderBy(static bot => bot.Key))
                    if (bot.Key != "") Report($"  {bot.Key} ({bot.Count()})", [.. bot]);
            }
    }

    /// <summary>Reports how players do in tie rounds. Each match is evened at the end of regular time.</summary>
    public static void RunTies(int players)
    {
        Console.WriteLine($"{"first tie rounds",-24}{"played",8}{"won",8}{"lost",8}{"tied",8}");
        foreach (var bots in Ladders)
            foreach (var (name, skill) in Skills)
            {
                var ends = new End[players][];
                Parallel.For(0, players, seed => ends[seed] = PlayInRow(seed, skill, bots, isEvened: true));
                var rounds = ends.SelectMany(static row => row.Skip(1)).Select(static end => end.TieRound)
                    .Where(static result => result != GameResult.Undetermined).ToArray();
                Console.WriteLine(
                    $"{DescribeMatch(name, bots),-24}{rounds.Length,8}{Share(GameResult.Won),8:P0}"
                    + $"{Share(GameResult.Lost),8:P0}{Share(GameResult.Tied),8:P0}");

                double Share(GameResult result) => rounds.Count(round => round == result) / (double)rounds.Length;
            }
    }

    static string DescribeMatch(string player, RG_VDDataHolder? bots) => $"{player}, {(bots is null ? "scoreboard" : "tug of war")}";

    static void Report(string name, End[] ends)
    {
        Console.WriteLine(
            $"{name,-24}{ends.Average(static end => end.Accuracy),8:P0}{ends.Average(static end => end.Points),8:F0}{Share(static end => end.IsWon),8:P0}"
            + $"{ends.Average(static end => Math.Abs(end.Lead)),8:F1}{ends.Average(static end => end.Turns),8:F1}{Share(static end => end.IsOpen),8:P0}"
            + $"{Share(static end => end.IsEarly),8:P0}");

        double Share(Func<End, bool> which) => ends.Count(which) / (double)ends.Length;
    }

    /// <summary>Plays the matches of one player in a row, because bots adapt to the player's earlier results.</summary>
    static End[] PlayInRow(int player, Skill skill, RG_VDDataHolder? bots, bool isEvened = false)
    {
        using var home = new Host(HostOptions.Headless);
        var scores = new RecentScores(home.Settings);
        // New players have won both matches of the lessons.
        var stats = new Stats { matches_won = 2, actual_streak = 2 };
        var ends = new End[MatchesInRow];
        for (var match = 0; match < MatchesInRow; match++)
        {
            var bot = bots is null ? null : MatchMakingCriteriaModel.FindBot(bots.matchMakingCriteriasModel, stats);
            var end = ends[match] = Play(MatchesInRow * player + match, skill, parameters =>
                new Adapter(parameters, scores, Find(bot)), isEvened) with { Bot = bot ?? "" };
            if (end.IsWon) (stats.matches_won, stats.actual_streak) = (stats.matches_won + 1, Math.Max(stats.actual_streak, 0) + 1);
            else (stats.matches_lost, stats.actual_streak) = (stats.matches_lost + 1, Math.Min(stats.actual_streak, 0) - 1);
        }
        return ends;

        BotProfile? Find(string? id) => bots?.botProfiles.Find(bot => bot.Bot_Profile_ID == id);
    }

    /// <param name="isEvened">Whether both scores are made equal at the end of regular time, so that a tie round follows.</param>
    static End Play(int seed, Skill skill, Func<GameStartParameters, MetaGameAdapter> connect, bool isEvened)
    {
        using var match = new SimulatedMatch(seed, Duration, connect: (_, parameters) => connect(parameters));
        match.SimulatedPlayer = new(match.Driver, skill, new(seed));
        var state = match.State;
        var (throws, hits, turns, leader) = (0, 0, 0, 0);
        match.Driver.gameEventManager.OnBallResolved.Add((ball, result) =>
        {
            if (!ball.enemyBall) (throws, hits) = (throws + 1, hits + (result.didScore ? 1 : 0));
            if (state.Phase == MatchPhase.LastBalls) Even();
            var sign = Math.Sign(Lead());
            if (sign == 0) return;
            if (leader == -sign) turns++;
            leader = sign;
        });
        match.Driver.gameEventManager.OnTimeUp.Add(_ => Even());
        match.Begin();
        match.RunUntil(() => state.IsGameEnding() || state.GetTimeLeft() <= LastSeconds, Duration);
        var (isEarly, lead) = (state.IsGameEnding(), Lead());
        match.RunUntil(() => state.DidGameEnd() || state.upcomingTieRound > 1, atMost: 600);
        var tieRound = state.upcomingTieRound == 0 ? GameResult.Undetermined
            : state.DidGameEnd() ? state.gameResult
            : GameResult.Tied;
        match.RunUntilDecided();
        return new(hits / Math.Max(1f, throws), state.LocalPlayerState.score, Lead(), turns, !isEarly && Math.Abs(lead) <= OpenLead,
            isEarly, state.gameResult == GameResult.Won, tieRound);

        int Lead() => state.LocalPlayerState.score - state.EnemyPlayerState.score;

        void Even()
        {
            if (isEvened && state.currentTieRound == 0) state.TakeScores(state.LocalPlayerState.score, state.LocalPlayerState.score);
        }
    }

    /// <summary>Returns the match's settings for a bot from the game's ladder.</summary>
    public static BotUser Describe(BotProfile bot) => new()
    {
        botDetails = new()
        {
            usePercentageForScoreBracket = true,
            minScoreAsPercentage = bot.Scoring_threshold_Min,
            maxScoreAsPercentage = bot.Scoring_threshold_Max,
            minBotScore = (int)bot.Min_Score_Limit,
            maxBotScore = bot.Max_Score_Limit,
            minthrowtime = bot.Min_Throw_Time,
            maxthrowtime = bot.Max_Throw_Time,
        },
    };

    sealed class Adapter(GameStartParameters parameters, RecentScores scores, BotProfile? bot)
        : DummyMetaGameAdapter(parameters, scores: scores)
    {
        public override RGMasterValues GetMasterValues() => new() { bucketID = bot is null ? 1 : 2 };

        public override BotUser GetBotUser() => bot is null ? base.GetBotUser() : Describe(bot);
    }

    readonly record struct End(float Accuracy, int Points, int Lead, int Turns, bool IsOpen, bool IsEarly, bool IsWon, GameResult TieRound,
        string Bot = "");
}
