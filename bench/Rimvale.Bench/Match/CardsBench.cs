using Rimvale.Rules.Cards;

namespace Rimvale.Bench;

/// <summary>
/// A benchmark of what each card is worth: how many of a hundred even matches it decides if it is played once, by the player or by the
/// opponent, at its lowest and at its highest level. The simulated player doesn't know the card's effect at first, but learns it over three
/// throws. Comparing the results of whole matches would take thousands of them. Instead, the card is played again and again in long
/// matches. The benchmark measures by how many points each use changes the lead, compared with the same time without the card. The usual
/// difference between final scores then shows how many matches a point decides.
/// </summary>
static class CardsBench
{
    /// <summary>The duration of a usual match, in match seconds.</summary>
    const float UsualDuration = 60;

    /// <summary>The duration of a match in which a card is played again and again, in match seconds.</summary>
    const float Duration = 600;

    /// <summary>
    /// How long to wait after a card, in seconds: until its last balls have landed, and the bot has adjusted to the new score.
    /// </summary>
    const float Rest = 8;

    /// <summary>A card that decides more than this many of a hundred matches is too strong.</summary>
    const double Max = 10;

    /// <summary>A card that decides fewer than this many of a hundred matches is too weak.</summary>
    const double Min = 1;

    /// <summary>When KILL_THE_CLOCK is assumed to be played, in match seconds before the end.</summary>
    const double StolenBefore = 20;

    /// <summary>The lead with which KILL_THE_CLOCK is assumed to be played, in points.</summary>
    const double StolenWith = 2;

    static readonly string[] Courts = ["meadow", "harbour", "observatory"];
    static readonly ParallelOptions FewAtOnce = new() { MaxDegreeOfParallelism = 4 };

    /// <param name="matches">
    /// The number of long matches that are played for each number in the table. They are spread over the courts.
    /// </param>
    /// <param name="only">Parts of the names of the cards to measure, separated by commas. If it is empty, all are measured.</param>
    public static void Run(int matches, string only)
    {
        var chosen = ChosenCards.Find(ShippedCards.Kinds, only);
        var (usual, usualWithHands) = (PlayAll(3 * matches, null, 0, byOpponent: false, hasHands: false),
            new Lazy<Moved>(() => PlayAll(3 * matches, null, 0, byOpponent: false, hasHands: true)));
        var spread = FindSpread(30 * matches);
        Console.WriteLine(
            $"Matches of {UsualDuration} s end {spread:F1} points apart: a point decides {100 * WinsOf(1, spread):F1} % of them.");
        // This estimate assumes that a card and the pause after it take about a third of a usual match.
        Console.WriteLine(
            $"The numbers are accurate to about ± {100 * WinsOf(spread * Math.Sqrt(1 / 3.0 / (matches * Duration / UsualDuration * 3)), spread):F1}; with more than {matches} matches they get better.");
        Console.WriteLine($"{"matches that it decides, %",-26}{"player plays it",24}{"opponent plays it",24}");
        Console.WriteLine($"{"at its level",-26}{"lowest",12}{"highest",12}{"lowest",12}{"highest",12}");
        foreach (var card in ShippedCards.Configuration.cardModelInfo.Where(card => chosen.Contains(card.type)))
        {
            double[] wins = [Measure(card, 0, false), Measure(card, card.cardUpgradeModels.Count - 1, false), -Measure(card, 0, true),
                -Measure(card, card.cardUpgradeModels.Count - 1, true)];
            Console.WriteLine($"{card.type,-26}{string.Concat(wins.Select(static win => $"{win,12:+0.0;-0.0;0.0}"))}  {Judge(wins)}");
        }

        // Returns how many more of a hundred matches the player wins. It is negative if the card helps the opponent.
        double Measure(CardModel card, int level, bool byOpponent)
        {
            if (card.type == CARD_TYPE.KILL_THE_CLOCK)
            {
                var stolen = CardDataUtils.GetMultiplayerCardData(card, level, 0).cV;
                var wins = 100 * (WinsOf(StolenWith, SpreadAfter(StolenBefore - stolen)) - WinsOf(StolenWith, SpreadAfter(StolenBefore)));
                return byOpponent ? -wins : wins;
            }
            var hasHands = card.type is CARD_TYPE.FREEZER or CARD_TYPE.CARD_SPEED_UP or CARD_TYPE.ATTACK_COUNTER;
            var (without, with) = (hasHands ? usualWithHands.Value : usual, PlayAll(matches, card, level, byOpponent, hasHands));
            var lead = (with.Lead - without.Lead / without.Seconds * with.Seconds) / with.Times;
            return 100 * WinsOf(lead, spread);
        }

        double SpreadAfter(double seconds) => spread * Math.Sqrt(seconds / UsualDuration);
    }

    static string Judge(double[] wins) =>
        wins.Any(static win => win > Max) ? "too strong"
        : wins.Any(static win => win < -Min) ? "helps its victim"
        : wins.Any(static win => win < Min) ? "too weak"
        : "";

    /// <summary>Returns the share of even matches that this many extra points decide.</summary>
    static double WinsOf(double lead, double spread)
    {
        // An approximation of the normal distribution.
        var x = lead / spread;
        return 1 / (1 + Math.Exp(-1.5976 * x - 0.07056 * x * x * x)) - 0.5;
    }

    /// <summary>Returns the standard deviation of the player's final lead in matches without cards, in points.</summary>
    static double FindSpread(int matches)
    {
        var leads = new double[matches];
        Parallel.For(0, matches, FewAtOnce, seed =>
        {
            using var match = Begin(seed, UsualDuration, hasHands: false);
            match.RunUntil(match.State.IsGameEnding, UsualDuration + 10);
            leads[seed] = LeadOf(match);
        });
        var mean = leads.Average();
        return Math.Sqrt(leads.Average(lead => (lead - mean) * (lead - mean)));
    }

    static Moved PlayAll(int matches, CardModel? card, int level, bool byOpponent, bool hasHands)
    {
        var moved = new Moved[matches];
        Parallel.For(0, matches, FewAtOnce, seed => moved[seed] = Play(seed, card, level, byOpponent, hasHands));
        return new(moved.Sum(static it => it.Lead), moved.Sum(static it => it.Seconds), moved.Sum(static it => it.Times));
    }

    static Moved Play(int seed, CardModel? card, int level, bool byOpponent, bool hasHands)
    {
        using var match = Begin(seed, Duration, hasHands);
        RunUntil(() => false, Rest);
        var (lead, start, times) = (LeadOf(match), match.State.GetPlayTime(), 0);
        while (match.State.GetTimeLeft() > 40)
        {
            times++;
            if (card is not null)
            {
                var played = match.Driver.cardSetup!.PlaySinglePlayerEventCard(card, level,
                    byOpponent ? match.Driver.Opponent : match.Driver.Own);
                RunUntil(() => played.markedToDeactivate, 60);
            }
            RunUntil(() => false, Rest);
        }
        return new(LeadOf(match) - lead, match.State.GetPlayTime() - start, times);

        void RunUntil(Func<bool> condition, float seconds)
        {
            var end = match.Host.Clock.RealNow + seconds;
            match.RunUntil(() =>
            {
                // The bot plays the opponent's cards by itself.
                if (hasHands) match.Driver.Own.Hand.GetRandomUsableCard()?.LocalActivate();
                return condition() || match.Host.Clock.RealNow >= end;
            }, seconds + 1);
        }
    }

    static int LeadOf(SimulatedMatch match) => match.State.LocalPlayerState.score - match.State.EnemyPlayerState.score;

    static SimulatedMatch Begin(int seed, float duration, bool hasHands)
    {
        var match = new SimulatedMatch(seed, duration, connect: (_, parameters) =>
        {
            var configuration = ShippedCards.Configuration;
            var court = configuration.coursInfo.Find(court => court.assetBundleName == Courts[seed % Courts.Length])!;
            parameters.SetCourtSettings(CourtSettings.CreateDefaultSettings((Court)court.courtType, court, configuration.RGMasterValues));
            parameters.cardsDisabled = !hasHands;
            if (hasHands)
                parameters.enemyPlayerCardDatas = [.. Deck.Select(static (card, number) =>
                    CardDataUtils.GetMultiplayerCardData(card, card.cardUpgradeModels.Count / 2, 1000 + number))];
            return new Adapter(parameters);
        });
        match.SimulatedPlayer = new(match.Driver, Skill.Ordinary, new(seed));
        match.Begin();
        return match;
    }

    /// <summary>
    /// The six cards of the first court, repeated. Both sides have them when a card is measured that affects other cards.
    /// </summary>
    static IEnumerable<CardModel> Deck =>
        Enumerable.Repeat(ShippedCards.Configuration.cardModelInfo.Take(6), 20).SelectMany(static cards => cards);

    /// <summary>An adapter with a bot that is as good as the player usually is, and takes the effects of cards into account.</summary>
    sealed class Adapter(GameStartParameters parameters) : DummyMetaGameAdapter(parameters)
    {
        public override RGMasterValues GetMasterValues() =>
            ShippedCards.Configuration.RGMasterValues with { bucketID = 1, isAutoPlayCards = true };

        public override SpawnBoxesModel? GetSpawnBoxesModel(string? spawnWeightsId) =>
            ShippedCards.Configuration.GetSpawnBoxesModelWithId(spawnWeightsId ?? "");

        public override float GetPlayerAverageScorePerSecond() => 0.58f;

        public override List<CardModel> GetLocalPlayerSelectedCardModels() => [.. Deck];

        public override CardModel? GetCardModelWithId(string cardId) => ShippedCards.Configuration.GetCardItemWithID(cardId);

        public override BotUser GetBotUser()
        {
            var bot = base.GetBotUser();
            var behaviour = bot.botDetails!.botBehaviour ??= new();
            foreach (var card in ShippedCards.Configuration.cardModelInfo)
                if (float.TryParse(card.percentaccuracychange, System.Globalization.CultureInfo.InvariantCulture, out var change))
                    (change < 0 ? behaviour.opponentCardEffects : behaviour.ownCardEffects)[card.CardID] = new(change);
            return bot;
        }
    }

    /// <param name="Lead">The points by which the player's lead grew.</param>
    /// <param name="Seconds">The match seconds in which it grew.</param>
    /// <param name="Times">How often the card was played meanwhile.</param>
    readonly record struct Moved(double Lead, double Seconds, int Times);
}
