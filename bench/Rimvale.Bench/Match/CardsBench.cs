using Rimvale.Rules.Cards;

namespace Rimvale.Bench;

/// <summary>
/// What each card is worth: the same matches with and without it, played once by the player or by the bot. No card may decide more than one match in
/// ten, and the bot must stay in its bracket.
/// </summary>
static class CardsBench
{
    const float Duration = 60;
    const float PlayedAfter = 15;

    static readonly string[] Courts = ["meadow", "harbour", "observatory"];

    /// <param name="matches">How many matches a number in the table stands for.</param>
    /// <param name="only">The kinds to look at, with commas between them, or nothing for all.</param>
    public static void Run(int matches, string only)
    {
        var usual = PlayAll(matches, null, byOpponent: false);
        Console.WriteLine($"Without cards the player wins {usual.Average(Win):P0}, {usual.Average(static end => end.Player):F1} to {usual.Average(static end => end.Bot):F1}.");
        Console.WriteLine($"{"",-20}{"player plays it",30}{"bot plays it",30}");
        Console.WriteLine($"{"",-20}{"wins",10}{"own",10}{"bot's",10}{"wins",10}{"own",10}{"bot's",10}{"in bracket",12}");
        foreach (var card in ShippedCards.Configuration.cardModelInfo.Where(card => only.Split(',').Any(kind => $"{card.type}".Contains(kind, StringComparison.OrdinalIgnoreCase))))
        {
            var (own, bots) = (PlayAll(matches, card, byOpponent: false), PlayAll(matches, card, byOpponent: true));
            Console.WriteLine($"{card.type,-20}{Compare(own)}{Compare(bots)}{own.Concat(bots).Average(static end => end.IsInBracket ? 1 : 0),12:P0}");
        }

        string Compare(End[] ends) =>
            $"{100 * (ends.Average(Win) - usual.Average(Win)),10:+0;-0;0}{ends.Average(static end => end.Player) - usual.Average(static end => end.Player),10:+0.0;-0.0;0}"
            + $"{ends.Average(static end => end.Bot) - usual.Average(static end => end.Bot),10:+0.0;-0.0;0}";
    }

    static double Win(End end) => end.Player > end.Bot ? 1 : end.Player == end.Bot ? 0.5 : 0;

    static End[] PlayAll(int matches, CardModel? card, bool byOpponent)
    {
        var ends = new End[matches];
        Parallel.For(0, matches, seed => ends[seed] = Play(seed, card, byOpponent));
        return ends;
    }

    static End Play(int seed, CardModel? card, bool byOpponent)
    {
        using var match = new PlayedMatch(seed, Duration, connect: (_, order) =>
        {
            var configuration = ShippedCards.Configuration;
            var court = configuration.coursInfo.Find(court => court.assetBundleName == Courts[seed % Courts.Length])!;
            order.SetCourtSettings(CourtSettings.CreateDefaultSettings((Court)court.courtType, court, configuration.RGMasterValues));
            return new Adapter(order, card, byOpponent);
        });
        match.Hand = new(match.Driver, Skill.Ordinary, new(seed));
        match.Begin();
        match.RunFor(PlayedAfter);
        if (card is not null) match.Driver.cardSetup!.PlaySinglePlayerEventCard(card, card.cardUpgradeModels.Count / 2, byOpponent ? match.Driver.Opponent : match.Driver.Own);
        match.RunUntil(() => match.State.IsTimeUp() && match.State.EnemyPlayerState.numBallsInTheAir + match.State.LocalPlayerState.numBallsInTheAir <= 0, atMost: 2 * Duration);
        var bot = match.Driver.botPlayer!.botScoreTargeter;
        var (player, enemy) = (match.State.LocalPlayerState.score, match.State.EnemyPlayerState.score);
        return new(player, enemy, enemy >= bot.minScore - 1 && enemy <= bot.maxScore + 1);
    }

    /// <summary>An opponent as good as the player usually is, who knows what the card does.</summary>
    sealed class Adapter(GameStartParameters order, CardModel? card, bool byOpponent) : DummyMetaGameAdapter(order)
    {
        public override RGMasterValues GetMasterValues() => new() { bucketID = 1 };

        public override float GetPlayerAverageScorePerSecond() => 0.58f;

        public override BotUser GetBotUser()
        {
            var bot = base.GetBotUser();
            if (card is null || !float.TryParse(card.percentaccuracychange, System.Globalization.CultureInfo.InvariantCulture, out var change)) return bot;
            bot.botDetails!.botBehaviour ??= new();
            if (!byOpponent && change < 0) bot.botDetails.botBehaviour.opponentCardEffects[card.CardID] = new(change, 0);
            if (byOpponent && change > 0) bot.botDetails.botBehaviour.ownCardEffects[card.CardID] = new(change, 0);
            return bot;
        }
    }

    readonly record struct End(int Player, int Bot, bool IsInBracket);
}
