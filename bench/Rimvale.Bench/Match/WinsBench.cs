using Rimvale.Rules.Cards;

namespace Rimvale.Bench;

/// <summary>
/// A benchmark that shows how soon the best players win, and with how few balls and points, on every court and with the cards that help
/// most. It also measures how long a ball takes in solo matches. The server's limits for results, <see cref="MatchLimits"/>, must be well
/// beyond these values.
/// </summary>
static class WinsBench
{
    /// <summary>A skill that no real player has: it aims without errors, and pauses only as long as a finger must.</summary>
    static readonly Skill Perfect = new(0, 0.15f, 0.25f);

    static readonly (string Name, Skill Skill)[] Hands = [("best", Skill.Expert), ("perfect", Perfect)];

    /// <summary>
    /// No cards, a deck that wins as soon as possible, one that takes points and time from the opponent, and one that brings as many points
    /// per ball as possible.
    /// </summary>
    static readonly (string Name, CARD_TYPE[] Cards)[] Decks =
    [
        ("no cards", []),
        ("haste",
            [CARD_TYPE.AIM_EXTENDER, CARD_TYPE.CLEAN_SHOT, CARD_TYPE.MAGNET, CARD_TYPE.PISTONS,
                CARD_TYPE.MULTIPLIER, CARD_TYPE.BASKET_LARGE]),
        ("theft",
            [CARD_TYPE.CLEAN_SHOT, CARD_TYPE.TWO_BASKETS, CARD_TYPE.VAMPIRE_BUCKETS, CARD_TYPE.KILL_THE_CLOCK,
                CARD_TYPE.FREE_ZONE, CARD_TYPE.AIM_EXTENDER]),
        ("points",
            [CARD_TYPE.STREAK_MULTIPLIER, CARD_TYPE.RAINBOWS, CARD_TYPE.ON_FIRE, CARD_TYPE.MULTIPLIER,
                CARD_TYPE.CLEAN_SHOT, CARD_TYPE.FREE_ZONE]),
    ];

    static readonly ParallelOptions FewAtOnce = new() { MaxDegreeOfParallelism = 4 };

    static RG_VDDataHolder Configuration => ShippedCards.Configuration;

    /// <param name="matches">The number of matches in a row that each player plays on each court with each deck.</param>
    public static void Run(int matches)
    {
        Console.WriteLine($"{"",-36}{"won",8}{"s per win",15}{"shortest",10}{"fewest balls",14}{"points",8}{"max per hit",13}");
        foreach (var (hand, skill) in Hands)
            foreach (var (deck, cards) in Decks)
            {
                var ends = new End[Configuration.itemListInfo.Count][];
                Parallel.For(0, ends.Length, FewAtOnce, court =>
                    ends[court] = PlayInRow(Configuration.itemListInfo[court], skill, cards, matches));
                foreach (var (court, row) in ends.Index()) Report($"{hand}, {deck}, {Configuration.itemListInfo[court].Name}", row);
                Report($"{hand}, {deck}", [.. ends.SelectMany(static row => row)]);
            }

        Console.WriteLine($"{"solo matches",-36}{"seconds",8}{"shortest",15}{"per ball",10}");
        foreach (var (hand, skill) in Hands)
        {
            foreach (var streak in SoloMatches.Events)
                ReportAlone($"{hand}, {streak.titleText}", matches, seed => SoloMatches.BeginEvent(streak, seed, skill));
            foreach (var challenge in Configuration.challengeMainConfigDetails)
                ReportAlone($"{hand}, challenge {challenge.objectId}", matches, seed => SoloMatches.BeginChallenge(challenge, seed, skill));
        }
    }

    static void Report(string name, End[] ends)
    {
        var wins = Array.FindAll(ends, static end => end.IsWon);
        Console.WriteLine(
            $"{name,-36}{wins.Length / (double)ends.Length,8:P0}{ends.Sum(static end => end.Seconds) / wins.Length,15:F1}{wins.Min(static end => end.Seconds),10:F1}"
            + $"{wins.Min(static end => end.Hits),14}{wins.Min(static end => end.Points),8}{wins.Max(static end => end.Points / (double)end.Hits),13:F1}");
    }

    static void ReportAlone(string name, int matches, Func<int, SimulatedMatch> begin)
    {
        var ends = new (double Seconds, int Balls)[matches];
        Parallel.For(0, matches, FewAtOnce, seed =>
        {
            using var match = begin(seed);
            var start = match.Host.Clock.RealNow;
            match.RunUntilDecided();
            ends[seed] = (match.Host.Clock.RealNow - start, match.Driver.SpecialEventDriver!.numBallsResolved);
        });
        Console.WriteLine(
            $"{name,-36}{ends.Average(static end => end.Seconds),8:F1}{ends.Min(static end => end.Seconds),15:F1}{ends.Min(static end => end.Seconds / end.Balls),10:F2}");
    }

    /// <summary>Plays the matches of one player in a row, because bots adapt to the player's earlier results.</summary>
    static End[] PlayInRow(WagerGateWayInfo court, Skill skill, CARD_TYPE[] cards, int matches)
    {
        using var home = new Host(HostOptions.Headless);
        var scores = new RecentScores(home.Settings);
        var stats = new Stats { matches_won = 2, actual_streak = 2 };
        var ends = new End[matches];
        for (var match = 0; match < matches; match++)
        {
            var bot = MatchMakingCriteriaModel.FindBot(Configuration.matchMakingCriteriasModel, stats);
            var end = ends[match] = Play(matches * court.Index + match, court, skill, cards, scores,
                Configuration.botProfiles.Find(it => it.Bot_Profile_ID == bot)!);
            if (end.IsWon) (stats.matches_won, stats.actual_streak) = (stats.matches_won + 1, Math.Max(stats.actual_streak, 0) + 1);
            else (stats.matches_lost, stats.actual_streak) = (stats.matches_lost + 1, Math.Min(stats.actual_streak, 0) - 1);
        }
        return ends;
    }

    static End Play(int seed, WagerGateWayInfo court, Skill skill, CARD_TYPE[] cards, RecentScores scores, BotProfile bot)
    {
        using var match = new SimulatedMatch(seed, court.gametimer, connect: (_, parameters) =>
        {
            Prepare(parameters, court.courtID);
            parameters.cardsDisabled = false;
            return new Adapter(parameters, scores,
                [.. cards.Select(static kind => Configuration.cardModelInfo.First(card => card.type == kind))], bot);
        });
        match.SimulatedPlayer = new(match.Driver, skill, new(seed));
        match.Begin();
        var begin = match.Host.Clock.RealNow;
        match.RunUntil(() =>
        {
            if (match.State.playerInputEnabled) match.Driver.Own.Hand.GetRandomUsableCard()?.LocalActivate();
            return match.State.DidGameEnd();
        }, atMost: 600);
        return new(
            match.State.gameResult == GameResult.Won, match.Host.Clock.RealNow - begin, match.Driver.GetShotStatistics().NumShotsMade,
            match.State.LocalPlayerState.score);
    }

    /// <summary>Sets the match's court, and gives the player the ball that reappears soonest after a throw.</summary>
    static void Prepare(GameStartParameters parameters, string? court)
    {
        var model = Configuration.GetCourtModelWithID(court!)!;
        parameters.SetCourtSettings(CourtSettings.CreateDefaultSettings((Court)model.courtType, model, Configuration.RGMasterValues));
        parameters.localBallData = Configuration.ballsListInfo.Select(static ball => CardDataUtils.GetMultiplayerBallData(ball, 1))
            .MinBy(static ball => ball.bPD!.respawnTime);
    }

    /// <summary>An adapter with the game's rules, and the player's cards at their highest level. The opponent has no cards.</summary>
    sealed class Adapter(GameStartParameters parameters, RecentScores scores, List<CardModel> cards, BotProfile bot)
        : DummyMetaGameAdapter(parameters, scores: scores)
    {
        public override RGMasterValues GetMasterValues() => Configuration.RGMasterValues;

        public override List<CardModel> GetLocalPlayerSelectedCardModels() => cards;

        public override CardModel? GetCardModelWithId(string cardId) => Configuration.GetCardItemWithID(cardId);

        public override MultiplayerCardData GetCardDataForLocalPlayerCard(string cardId, int uniqueCardId)
        {
            var card = GetCardModelWithId(cardId)!;
            return CardDataUtils.GetMultiplayerCardData(card, card.cardUpgradeModels.Count - 1, uniqueCardId);
        }

        public override BotUser GetBotUser() => FairnessBench.Describe(bot);
    }

    readonly record struct End(bool IsWon, double Seconds, int Hits, int Points);
}
