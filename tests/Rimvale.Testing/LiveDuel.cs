using Rimvale.Rules;
using Rimvale.Rules.Cards;

namespace Rimvale.Testing;

/// <summary>
/// Two games that play a match against each other over a simulated connection, which can be slow and lose packets. Delays are in the games'
/// own time, so a run with the same seed is always the same, and as fast as the machine allows.
/// </summary>
public sealed class LiveDuel : IDisposable
{
    const float Frame = 1 / 60f;

    readonly Random _random;
    readonly SimulatedConnection[] _lines;
    readonly float _hurry;
    double _nextCard;
    double _frozenAt;

    /// <param name="seed">The seed of all random numbers: of both games, both players and the connection.</param>
    /// <param name="duration">The match's duration, in match seconds.</param>
    /// <param name="hasRope">Whether the match is a tug of war, which a large lead ends early.</param>
    /// <param name="kinds">The cards from which each side gets up to six at random, or null for all cards.</param>
    /// <param name="hurry">The maximum time between two attempts to play a card, in seconds.</param>
    public LiveDuel(int seed, float duration = 30, bool hasRope = true, CARD_TYPE[]? kinds = null, float hurry = 1.5f)
    {
        (_random, _hurry) = (new(seed), hurry);
        _lines = [new(this), new(this)];
        (_lines[0].Other, _lines[1].Other) = (_lines[1], _lines[0]);
        var decks = _lines.Select(_ => Draw(kinds)).ToArray();
        Players = [.. _lines.Select((connection, i) =>
        {
            connection.enemyCards = CardMatchAdapter.Announce(decks[1 - i]);
            var match = new SimulatedMatch(2 * seed + i, duration, connect: (_, parameters) =>
            {
                (parameters.cardsDisabled, parameters.forceUseScoreBoard) = (false, !hasRope);
                return new CardMatchAdapter(parameters, decks[i], connection);
            });
            match.SimulatedPlayer = new(match.Driver, Skill.Ordinary, new(seed + i));
            return match;
        })];
    }

    public IReadOnlyList<SimulatedMatch> Players { get; }

    /// <summary>The time that a packet takes to the other side, in seconds.</summary>
    public float Delay { get; set; }

    /// <summary>The maximum random time that is added to the delay, in seconds.</summary>
    public float Jitter { get; set; }

    /// <summary>The share of packets that get lost. Messages are resent and take four times as long; ball states aren't resent.</summary>
    public float Loss { get; set; }

    /// <summary>Whether the games send only what version 1.1.0 sends.</summary>
    public bool IsOldVersion { get; set; }

    /// <summary>The index of the player who has lost the connection, or null. While it is lost, neither side gets messages.</summary>
    public int? CutOff { get; set; }

    /// <summary>The index of the player whose game has frozen, or null. Its connection stays open.</summary>
    public int? Frozen
    {
        get;
        set
        {
            if (field is { } thawed)
            {
                // The window tells the game in the same way that it stood still.
                var host = Players[thawed].Host;
                host.Pause();
                ((SteppedTime)host.Options.WallClock).Advance(TimeSpan.FromSeconds(Now - _frozenAt));
                host.Resume();
            }
            (field, _frozenAt) = (value, Now);
        }
    }

    /// <summary>The simulated seconds since the start.</summary>
    public double Now { get; private set; }

    /// <summary>The final scores as each side reported them after a match that the clock decided. They must be the same for both.</summary>
    public IEnumerable<(int, int)> SeenScores =>
        _lines.Select(static (connection, i) => connection.Seen is var (one, other) ? i == 0 ? (one, other) : (other, one) : default)
            .Where(static it => it != default);

    public bool IsOver => Players.All(static player => player.State.DidGameEnd());

    /// <summary>The match's result as the first and the second side describe it. Both must be the same.</summary>
    public (string, string) Reports => (Describe(Players[0], isOwn: true), Describe(Players[1], isOwn: false));

    public void Dispose()
    {
        foreach (var player in Players) player.Dispose();
    }

    public void RunUntil(Func<bool> condition, double atMost = 300)
    {
        for (var end = Now + atMost; !condition(); Step())
            if (Now >= end)
                throw new TimeoutException(
                    $"The condition wasn't met in {atMost} s: {string.Join(" | ", Players.Select(static it => $"{it.State.Phase} {it.State.GetTieAdjustedPlayTime():F1} {it.State.LocalPlayerState.score}:{it.State.EnemyPlayerState.score} {it.State.LocalPlayerState.numBallsInTheAir} {it.State.EnemyPlayerState.numBallsInTheAir}"))}");
    }

    /// <summary>Ends the match for both sides, as the match room does when a player doesn't return.</summary>
    /// <param name="player">The index of the player who left.</param>
    public void Leave(int player)
    {
        _lines[player].End(new(LiveEnd.PlayerLeft));
        _lines[1 - player].End(new(LiveEnd.OpponentLeft));
    }

    void Step()
    {
        Now += Frame;
        foreach (var (i, player) in Players.Index())
        {
            if (i == Frozen) continue;
            if (!player.State.DidGameEnd()) player.SimulatedPlayer!.Play();
            player.Host.Frame(Frame);
        }
        if (Now < _nextCard) return;
        _nextCard = Now + _hurry * _random.NextSingle();
        var one = Players[_random.Next(2)];
        if (one.State.playerInputEnabled && one.State.didBeginGame)
            one.Driver.Own.Hand.Cards.FirstOrDefault(static card => card.IsPressable())?.LocalActivate();
    }

    List<CardModel> Draw(CARD_TYPE[]? kinds)
    {
        CardModel[] all = [.. ShippedCards.Configuration.cardModelInfo.Where(card => kinds?.Contains(card.type) != false)];
        _random.Shuffle(all);
        return [.. all.Take(6)];
    }

    static string Describe(SimulatedMatch player, bool isOwn)
    {
        var state = player.State;
        var (one, other) = (state.LocalPlayerState.score, state.EnemyPlayerState.score);
        var hasWon = state.gameResult == GameResult.Won;
        return $"{(isOwn ? (one, other) : (other, one))} {(hasWon == isOwn ? "first" : "second")} wins, {state.currentTieRound} tie rounds{(state.isGameResultFromForfeit ? ", somebody left" : "")}";
    }

    sealed class SimulatedConnection(LiveDuel duel) : MultiplayerMatch
    {
        readonly Queue<(double Due, MultiPlayerMessage Message)> _inbox = [];
        readonly Queue<(double Due, int Ball, RGNetworkedBall.BallFullSnapShot State)> _states = [];
        double _lastDue;
        double _endDue;
        double _claimDue;
        LiveResult? _claim;
        LiveResult? _end;

        public SimulatedConnection Other { get; set; } = null!;

        public (int, int)? Seen { get; private set; }

        public override Absence Absence => Absence.None;

        public override bool ReceivesNothing => duel.CutOff is { } off && duel._lines[off] == this;

        public override LiveResult? Result => duel.CutOff is null && duel.Now >= _endDue ? _end : null;

        public override void SendMultiplayerMessage(MultiPlayerMessage message)
        {
            var copy = MultiPlayerMessage.ToMessage(message.ToString());
            copy.ballPath = message.ballPath;
            if (duel.IsOldVersion) copy.bMB = null;
            Other.Take(copy);
        }

        public override MultiPlayerMessage? TakeMessage() =>
            duel.CutOff is null && _inbox.TryPeek(out var next) && duel.Now >= next.Due ? _inbox.Dequeue().Message : null;

        public override void SendBallState(int ball, RGNetworkedBall.BallFullSnapShot state)
        {
            if (duel.CutOff is null && duel._random.NextSingle() >= duel.Loss) Other._states.Enqueue((duel.Now + duel.Way(), ball, state));
        }

        public override (int Ball, RGNetworkedBall.BallFullSnapShot State)? TakeBallState() =>
            _states.TryPeek(out var next) && duel.Now >= next.Due && _states.Dequeue() is var (_, ball, state) ? (ball, state) : null;

        public override LiveResult? Claim => duel.CutOff is null && duel.Now >= _claimDue ? _claim : null;

        public override void Finish(int score, int opponentsScore)
        {
            if (_end is { End: LiveEnd.OpponentLeft })
            {
                Other.End(new(LiveEnd.Played, opponentsScore, score));
                return;
            }
            Seen = (score, opponentsScore);
            // As in the match rooms, a win counts only once the opponent's game has reported its score, too.
            if (score > opponentsScore && _claim is null)
                (Other._claim, Other._claimDue) = (new(LiveEnd.Played, opponentsScore, score), duel.Now + 2 * duel.Way());
            else if (score > opponentsScore) DisputeEnd();
            else
            {
                var end = _claim ?? new(LiveEnd.Played, score, opponentsScore);
                End(end);
                Other.End(end with { Score = end.OpponentsScore, OpponentsScore = end.Score });
            }
        }

        public override void DisputeEnd() => throw new InvalidOperationException("The two games disagree about the match's result.");

        public void End(LiveResult end)
        {
            if (_end is { End: LiveEnd.PlayerLeft, Score: null }) _end = end with { End = LiveEnd.PlayerLeft };
            if (_end is not null) return;
            (_end, _endDue) = (end, duel.Now + 2 * duel.Way());
        }

        void Take(MultiPlayerMessage message)
        {
            var way = duel.Way();
            if (duel._random.NextSingle() < duel.Loss) way *= 4;
            _lastDue = Math.Max(_lastDue, duel.Now + way);
            _inbox.Enqueue((_lastDue, message));
        }
    }

    float Way() => Delay + Jitter * _random.NextSingle();
}
