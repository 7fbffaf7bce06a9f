namespace Rimvale.Match.Tests;

/// <summary>Tests that replays show what happened in the match.</summary>
public class ReplayTests
{
    static readonly CardModel[] Deck = [.. ShippedCards.Configuration.cardModelInfo];

    [Fact]
    public void A_replay_repeats_all_baskets_and_cards_and_ends_in_the_same_way() => Parallel.For(41, 56, seed =>
    {
        var (log, played) = Play(seed);
        using var match = Watch(log, speed: 1 << seed % 3);
        var seen = new Course(match);
        match.RunUntilDecided();
        Assert.Equal($"{seed}: {played}", $"{seed}: {seen}");
        Assert.Null(match.Driver.matchLog);
    });

    [Theory]
    [InlineData(1, null)]
    [InlineData(2, null)]
    [InlineData(3, 0)]
    [InlineData(7, 1)]
    public void Both_players_can_replay_their_match(int seed, int? leaver)
    {
        using var duel = new LiveDuel(seed) { Delay = 0.08f, Jitter = 0.05f };
        var courses = duel.Players.Select(static player => new Course(player)).ToArray();
        duel.RunUntil(() => duel.Players.All(player => player.State.GetPlayTime() > 12) || duel.IsOver);
        if (leaver is { } player) duel.Leave(player);
        duel.RunUntil(() => duel.IsOver);
        for (var i = 0; i < courses.Length; i++)
        {
            using var match = Watch(MultiplayerMatchLog.FromJson(duel.Players[i].Driver.matchLog!.ToJson()), speed: 2);
            // The opponent was a remote player, not the bot.
            Assert.False(match.Driver.isBotGame);
            var seen = new Course(match);
            match.RunUntilDecided();
            Assert.Equal(courses[i].ToString(), seen.ToString());
        }
    }

    [Fact]
    public void Balls_follow_their_recorded_paths_in_a_replay()
    {
        var (log, _) = Play(seed: 3, deck: []);
        var balls = log.GetBallPathLog()!;
        using var match = Watch(log, speed: 2);
        // A basket is reported some frames after the ball went through the hoop, so keep each ball's smallest distance to it.
        var nearest = new Dictionary<RGBall, float>();
        match.Driver.physicsManager.Stepped.Add(() =>
        {
            foreach (var ball in match.Driver.worldSimulation.balls.Concat(match.Driver.enemyWorldSimulation.balls))
                nearest[ball] = MathF.Min(nearest.GetValueOrDefault(ball, 99),
                    Vector2.Distance(ball.Object.WorldPosition, ball.targetPost.GetHoopMiddlePosition()));
        });
        List<float> baskets = [];
        match.Driver.gameEventManager.OnBallResolved.Add((ball, result) =>
        {
            if (result.didScore) baskets.Add(nearest[ball]);
        });
        match.RunUntilDecided();
        Assert.NotNull(balls);
        Assert.NotEmpty(baskets);
        // Balls can also go in beside the middle of the hoop.
        Assert.All(baskets, static distance => Assert.InRange(distance, 0, 2 * RGBall.Radius));
        // If logs were much longer, a list of saved matches would take too long to open.
        Assert.InRange(log.data.ballPathLogString.Length, 1000, 60_000);
    }

    [Fact]
    public void A_match_can_be_replayed_even_if_its_ball_paths_are_damaged()
    {
        var (log, _) = Play(seed: 4);
        log.data.ballPathLogString = log.data.ballPathLogString[..400];
        using var match = Watch(log, speed: 4);
        match.RunUntilDecided();
        Assert.Equal((log.data.generalData.localPlayerScore, log.data.generalData.enemyPlayerScore),
            (match.State.LocalPlayerState.score, match.State.EnemyPlayerState.score));
    }

    /// <summary>Plays a match. Depending on the seed, it can be a tug of war, and a player may leave early.</summary>
    /// <param name="deck">The cards from which both sides get six at random, or null for all cards of the game.</param>
    static (MultiplayerMatchLog, string) Play(int seed, CardModel[]? deck = null)
    {
        // Short matches often need tie rounds.
        using var match = new SimulatedMatch(seed, duration: seed % 7 == 6 ? 8 : 40, connect: (_, parameters) =>
        {
            (parameters.cardsDisabled, parameters.forceUseScoreBoard) = (false, seed % 2 == 0);
            var cards = (deck ?? Deck).ToArray();
            new Random(seed).Shuffle(cards);
            parameters.enemyPlayerCardDatas = CardMatchAdapter.Announce(cards.Take(6));
            return new CardMatchAdapter(parameters, [.. cards.TakeLast(6)]);
        });
        match.Clumsiness = seed % 4 == 1 || seed % 7 == 6 ? 0.3f : 0.05f;
        var course = new Course(match);
        match.Begin();
        while (!match.State.DidGameEnd())
        {
            match.RunFor(1);
            if (match.State.playerInputEnabled)
                match.Driver.Own.Hand.Cards.FirstOrDefault(static card => card.IsPressable())?.LocalActivate();
            if (seed % 5 != 4 || match.State.GetPlayTime() < 20) continue;
            if (seed % 2 == 0) match.State.PlayerDisconnected();
            else match.State.EnemyDisconnected();
        }
        return (MultiplayerMatchLog.FromJson(match.Driver.matchLog!.Copy().ToJson()), course.ToString());
    }

    static SimulatedMatch Watch(MultiplayerMatchLog log, int speed)
    {
        var match = new SimulatedMatch(seed: 99, connect: (_, _) => new CardMatchAdapter(new GameStartParameters().InitForReplay(log), []));
        match.RunUntil(() => match.Driver.replayDriver is not null);
        match.Driver.replayDriver!.Speed = speed;
        return match;
    }

    /// <summary>The visible events of a match, by side.</summary>
    sealed class Course
    {
        readonly Dictionary<MatchSide, List<string>> _baskets = [];
        readonly Dictionary<MatchSide, List<string>> _cards = [];
        readonly SimulatedMatch _match;

        public Course(SimulatedMatch match)
        {
            _match = match;
            foreach (var side in (MatchSide[])[match.Driver.Own, match.Driver.Opponent]) (_baskets[side], _cards[side]) = ([], []);
            match.Driver.gameEventManager.OnBallResolved.Add((ball, result) => _baskets[ball.Side].Add(
                $"{(result.intermediaryResult ? "on the way " : result.didScore ? "in " : "out ")}{result.deltaLocalScore}:{result.deltaEnemyScore}"));
            match.Driver.gameEventManager.OnCardActivated.Add(card => _cards[card.Side].Add(card.GetCannonicalCardId()));
        }

        /// <summary>Sorts the cards, because cards that are activated at the same moment can be in any order.</summary>
        public override string ToString() =>
            string.Join("\n",
                _baskets.Values.Concat(_cards.Values.Select(static it => it.Order().ToList())).Select(static it => string.Join(", ", it))
                    .Append(
                        $"{_match.State.LocalPlayerState.score}:{_match.State.EnemyPlayerState.score} {_match.State.gameResult} after {_match.State.currentTieRound} tie rounds"));
    }
}
