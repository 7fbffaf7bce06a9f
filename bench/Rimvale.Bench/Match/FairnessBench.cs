namespace Rimvale.Bench;

/// <summary>Whether matches against the bot are close for players of every skill, who aim with a finger on the screen.</summary>
static class FairnessBench
{
    const float Duration = 90;
    const float LastSeconds = 10;

    /// <summary>A lead that the other side can still make up in the last seconds.</summary>
    const int OpenLead = 6;

    const int MatchesInRow = 10;

    public static void Run(int players)
    {
        Console.WriteLine($"{"",-24}{"hits",8}{"points",8}{"won",8}{"lead",8}{"turns",8}{"open",8}{"early",8}");
        foreach (var isTugOfWar in (bool[])[true, false])
            foreach (var (name, skill) in ((string, Skill)[])[("beginner", Skill.Beginner), ("ordinary", Skill.Ordinary), ("expert", Skill.Expert)])
            {
                var ends = new End[players][];
                Parallel.For(0, players, seed => ends[seed] = PlayInRow(seed, skill, isTugOfWar));
                Report($"{name}, {(isTugOfWar ? "rope" : "board")}", [.. ends.SelectMany(static row => row.Skip(1))]);
                Report("  first match", [.. ends.Select(static row => row[0])]);
            }
    }

    static void Report(string name, End[] ends)
    {
        Console.WriteLine(
            $"{name,-24}{ends.Average(static end => end.Accuracy),8:P0}{ends.Average(static end => end.Points),8:F0}{Share(static end => end.IsWon),8:P0}"
            + $"{ends.Average(static end => Math.Abs(end.Lead)),8:F1}{ends.Average(static end => end.Turns),8:F1}{Share(static end => end.IsOpen),8:P0}"
            + $"{Share(static end => end.IsEarly),8:P0}");

        double Share(Func<End, bool> which) => ends.Count(which) / (double)ends.Length;
    }

    /// <summary>The bot knows a player by the matches before.</summary>
    static End[] PlayInRow(int player, Skill skill, bool isTugOfWar)
    {
        using var home = new Host(HostOptions.Headless);
        var scores = new RecentScores(home.Settings);
        return [.. Enumerable.Range(0, MatchesInRow).Select(match => Play(MatchesInRow * player + match, skill, isTugOfWar, scores))];
    }

    static End Play(int seed, Skill skill, bool isTugOfWar, RecentScores scores)
    {
        using var match = new PlayedMatch(seed, Duration, connect: (_, order) => new Adapter(order, scores, isTugOfWar));
        match.Hand = new(match.Driver, skill, new(seed));
        var state = match.State;
        var (throws, hits, turns, leader) = (0, 0, 0, 0);
        match.Driver.gameEventManager.OnBallResolved.Add((ball, result) =>
        {
            if (!ball.enemyBall) (throws, hits) = (throws + 1, hits + (result.didScore ? 1 : 0));
            var sign = Math.Sign(Lead());
            if (sign == 0) return;
            if (leader == -sign) turns++;
            leader = sign;
        });
        match.Begin();
        match.RunUntil(() => state.IsTimeUp() || state.GetTimeLeft() <= LastSeconds, Duration);
        var (isEarly, lead) = (state.IsTimeUp(), Lead());
        match.RunUntilDecided();
        return new(hits / Math.Max(1f, throws), state.LocalPlayerState.score, Lead(), turns, !isEarly && Math.Abs(lead) <= OpenLead,
            isEarly, state.gameResult == GameResult.Won);

        int Lead() => state.LocalPlayerState.score - state.EnemyPlayerState.score;
    }

    sealed class Adapter(GameStartParameters order, RecentScores scores, bool isTugOfWar) : DummyMetaGameAdapter(order, scores: scores)
    {
        public override RGMasterValues GetMasterValues() => new() { bucketID = isTugOfWar ? 2 : 1 };
    }

    readonly record struct End(float Accuracy, int Points, int Lead, int Turns, bool IsOpen, bool IsEarly, bool IsWon);
}
