using static Rimvale.Match.MultiPlayerMessageType;

namespace Rimvale.Game.Tests;

/// <summary>Matches against a tampered game. Whatever it sends, the match must go on and come to an end.</summary>
public sealed class TamperedGameTests
{
    [Theory]
    [InlineData(1, true)]
    [InlineData(2, false)]
    public void A_match_ends_even_if_the_opponents_game_sends_random_messages(int seed, bool hasRope)
    {
        var opponent = new RandomOpponent(seed);
        using var match = new SimulatedMatch(seed, duration: 10, connect: (_, parameters) =>
        {
            (parameters.cardsDisabled, parameters.forceUseScoreBoard) = (false, !hasRope);
            return new CardMatchAdapter(parameters, [], opponent);
        })
        { Clumsiness = 0.1f };
        match.RunUntil(match.State.DidGameEnd, atMost: 150);
    }

    [Fact]
    public void A_win_against_an_opponent_who_sends_nothing_needs_no_confirmation_from_them()
    {
        var opponent = new SilentOpponent();
        using var match = new SimulatedMatch(connect: (_, parameters) => new CardMatchAdapter(parameters, [], opponent)) { Clumsiness = 0 };
        match.RunUntil(() => opponent.Finished is not null, atMost: 90);
        Assert.True(opponent.Finished is var (own, other) && own - other >= 20);
        Assert.False(match.State.IsTimeUp());
    }

    [Fact]
    public void Invalid_messages_are_ignored_and_the_match_ends_with_the_right_result()
    {
        using var games = new LiveGames();
        var (ann, bob) = (games.Players[0], games.Players[1]);
        games.Meet();
        var tampered = PlayerVsPlayer.Find(bob.Host)!;
        foreach (var kind in new[] { BallResolved, RematchAsk, RematchAnswerYes, RematchAnswerNo, UserName, CardSelected })
            tampered.SendMessage(new(kind));
        Multiplayer.Of(bob.Root).Finish(new(int.MaxValue, 0, 1));
        games.RunFor(1);
        Assert.Equal((Absence.None, 0), (ann.Opponent!.Absence, ann.Root.popupController.Unanswered.Count));
        games.Shorten(8);
        games.RunUntil(() => games.Players.TrueForAll(static player => player.Results?.IsComplete == true));
        Assert.Null(games.FindDifference(matches: 1));
    }

    [Theory]
    [InlineData("and plays on", 99)]
    [InlineData("with a few points more than they have", 8)]
    [InlineData("and sends nothing else", 99)]
    [InlineData("while the opponent is disconnected", 20)]
    public void A_false_claim_to_have_won_makes_the_match_count_for_neither_player(string how, int points)
    {
        using var games = new LiveGames();
        var (ann, bob) = (games.Players[0], games.Players[1]);
        games.Meet();
        games.RunFor(3);
        ann.Line.IsCut = how is "while the opponent is disconnected";
        if (ann.Line.IsCut) games.RunUntil(() => bob.Opponent!.Absence == Absence.Opponent && !Multiplayer.Of(bob.Root).IsOtherThere);
        Multiplayer.Of(bob.Root).Finish(new(0, points, 0));
        bob.IsSilent = how is "and sends nothing else";
        games.RunForReal(ann.Line.IsCut ? 7 : 0);
        ann.Line.IsCut = false;
        games.RunUntil(() => ann.Root.popupController.Unanswered.Count > 0);
        bob.IsSilent = false;
        AssertCountsForNobody(games);
    }

    [Fact]
    public void A_loss_that_the_opponent_reports_right_after_the_start_makes_the_match_count_for_neither_player()
    {
        using var games = new LiveGames();
        games.Meet();
        games.RunFor(1);
        Multiplayer.Of(games.Players[1].Root).Finish(new(0, 0, 20));
        AssertCountsForNobody(games);
    }

    [Fact]
    public void A_throw_worth_thousands_of_points_is_ignored()
    {
        using var games = new LiveGames();
        var (ann, bob) = (games.Players[0], games.Players[1]);
        games.Meet();
        games.RunUntil(() => bob.Match!.Own.Court.balls.Count > 0);
        var ball = bob.Match!.Own.Court.balls[0].ballId;
        PlayerVsPlayer.Find(bob.Host)!
            .SendMessage(new(BallResolved) { gBID = ball, bR = new() { ballId = ball, didScore = true, deltaLocalScore = 9999 } });
        games.RunFor(2);
        Assert.InRange(ann.Match!.gsm.EnemyPlayerState.score, 0, 20);
        Assert.False(ann.Match.gsm.DidGameEnd());
    }

    /// <summary>Checks that both players are told that the match doesn't count, and have neither won nor lost anything.</summary>
    static void AssertCountsForNobody(LiveGames games)
    {
        games.RunUntil(() => games.Players.TrueForAll(static player => player.Root.popupController.Unanswered.Count > 0));
        Assert.Equal("Alert_Match_counts_for_nobody", games.Players[0].Root.popupController.Unanswered[0].Description.Text);
        foreach (var player in games.Players.ToArray()) games.Close(player);
        for (var i = 0; i < 2; i++) games.Add(i);
        games.RunUntil(() => games.Players.TrueForAll(static player => player.Root.runTimeInfoHandler.launchOperationsCompleted));
        Assert.Null(games.FindDifference(matches: 0));
    }

    /// <summary>A connected opponent who says that they are ready, and sends nothing after that.</summary>
    sealed class SilentOpponent : MultiplayerMatch
    {
        bool _isReady;

        public (int, int)? Finished { get; private set; }

        public override Absence Absence => Absence.None;

        public override bool ReceivesNothing => false;

        public override LiveResult? Result => null;

        public override void SendMultiplayerMessage(MultiPlayerMessage message) { }

        public override MultiPlayerMessage? TakeMessage()
        {
            if (_isReady) return null;
            _isReady = true;
            return new(Ready);
        }

        public override void SendBallState(int ball, RGNetworkedBall.BallFullSnapShot state) { }

        public override (int Ball, RGNetworkedBall.BallFullSnapShot State)? TakeBallState() => null;

        public override void Finish(int score, int opponentsScore) => Finished = (score, opponentsScore);

        public override void DisputeEnd() { }
    }

    /// <summary>A connected opponent who sends random messages.</summary>
    sealed class RandomOpponent : MultiplayerMatch
    {
        static readonly MultiPlayerMessageType[] Kinds =
            [.. Enum.GetValues<MultiPlayerMessageType>().Where(static kind => kind is not (None or SelfReady))];

        readonly Random _random;
        readonly Queue<MultiPlayerMessage> _inbox = new([new(Ready)]);
        LiveResult? _result;

        public RandomOpponent(int seed)
        {
            _random = new(seed);
            CardModel[] cards = [.. ShippedCards.Configuration.cardModelInfo];
            _random.Shuffle(cards);
            enemyCards = [.. cards.Take(6).Select(static (card, i) => CardDataUtils.GetMultiplayerCardData(card, 0, i + 1))];
        }

        public override Absence Absence => Absence.None;

        public override bool ReceivesNothing => false;

        public override LiveResult? Result => _result;

        public override void SendMultiplayerMessage(MultiPlayerMessage message)
        {
            if (message.mT == TimeTick) _inbox.Enqueue(new(TimeTick));
        }

        public override MultiPlayerMessage? TakeMessage()
        {
            if (_inbox.TryDequeue(out var next)) return next;
            if (_random.Next(3) == 0) return null;
            var path = new RGBall.BallPath { finalVelocity = new(Number(), Number()) };
            for (var i = _random.Next(4); i > 0; i--) path.snapShots.Add(new(Place(), Number(), Number()));
            var message = PeerMessages.Read(Make().ToString(), _random.Next(2) == 0 ? path : null);
            return message is not null && PeerMessages.IsSound(message) ? message : null;
        }

        public override void SendBallState(int ball, RGNetworkedBall.BallFullSnapShot state) { }

        public override (int Ball, RGNetworkedBall.BallFullSnapShot State)? TakeBallState() =>
            _random.Next(2) == 0 ? null : (_random.Next(1, 8), new(Place(), Place(), Number(), Number(), Number()));

        public override void Finish(int score, int opponentsScore) => _result = new(LiveEnd.Played, score, opponentsScore);

        public override void DisputeEnd() { }

        MultiPlayerMessage Make()
        {
            var card = enemyCards[_random.Next(enemyCards.Count)];
            var (ball, id) = (_random.Next(1, 8), _random.Next(4) == 0 ? "nobody's" : card.uCID);
            return new(Kinds[_random.Next(Kinds.Length)])
            {
                ts = _random.Next(3) == 0 ? Number() : 0,
                pT = Number(),
                cTRN = _random.Next(3),
                tRNTB = _random.Next(3),
                a = _random.Next(1, 4),
                gBID = ball,
                bP = Place(),
                bV = Place(),
                bAV = Number(),
                iABPI = Place(),
                sP = _random.Next(2) == 0,
                sI = _random.Next(3),
                cCID = _random.Next(4) == 0 ? "o99999" : card.cCID,
                uCID = id,
                ccd = _random.Next(3) == 0
                    ? null
                    : new() { pos = Place(), randomSeed = _random.Next(), attackCounteredCardData = _random.Next(2) == 0 ? null! : [card] },
                cData = _random.Next(2) == 0 ? null : [card],
                bR = new()
                {
                    ballId = ball,
                    didScore = _random.Next(2) == 0,
                    deltaLocalScore = _random.Next(-2, 3),
                    deltaEnemyScore = _random.Next(-2, 3),
                    pointArea = _random.Next(4),
                    localPlayerDisposableCardsEvaluated = [id!],
                    localTargetCards = _random.Next(2) == 0 ? [] : [new() { uniqueCardId = id! }],
                    scoreAnimSteps = [new(_random.Next(), _random.Next(2) == 0)],
                },
                cR = new() { uCardId = id!, deltaLocalScore = _random.Next(3) },
            };
        }

        float Number() => _random.Next(4) switch { 0 => 0, 1 => -1e30f, 2 => 1e30f, _ => 60 * _random.NextSingle() - 30 };

        Vector2 Place() => new(_random.Next(-60, 60), _random.Next(-60, 60));
    }
}
