namespace Rimvale.Match;

/// <summary>
/// A console log for programs that play the real game, such as bench/play.sh: where the player's balls and ready cards are in the window,
/// and which drag scores. It works only if <c>RIMVALE_LOG_AIM</c> is set, and never in a match with another player.
/// </summary>
public sealed class AimLogger : Component
{
    GameManager _match = null!;
    SimulatedPlayer _player = null!;
    readonly HashSet<Card> _toldCards = [];
    RGBall? _ball;

    public static bool IsWanted => Environment.GetEnvironmentVariable("RIMVALE_LOG_AIM") is { Length: > 0 };

    string Score => $"{_match.gsm.LocalPlayerState.score}:{_match.gsm.EnemyPlayerState.score}";

    public void Init(GameManager match)
    {
        _match = match;
        // Use a skill that makes no errors, to log the exact drag. The program that plays adds errors of its own.
        _player = new(match, new(0, 0, 0), Random.Shared);
        Listen(match.gameEventManager.OnBallResolved, (ball, result) =>
            Console.WriteLine($"{(ball.enemyBall ? "opponent" : "player")} {(result.didScore ? "hit" : "missed")} {Score}"));
    }

    protected override void OnFrame()
    {
        if (_match.gsm.DidGameEnd())
        {
            Console.WriteLine($"{_match.gsm.gameResult} {Score}");
            IsOn = false;
            return;
        }
        foreach (var card in _match.Own.Hand.Cards)
        {
            if (!card.IsPressable() || !card.Object.Get<CardLook>().IsUp || !_toldCards.Add(card)) continue;
            var place = ToPixels(card.Object.WorldPosition);
            Console.WriteLine(FormattableString.Invariant($"card {place.X:F0} {place.Y:F0} {card.cardType}"));
        }
        var ball = _match.gsm is { ballState: BallState.Ready, playerInputEnabled: true } ? _match.worldSimulation.ball : null;
        if (ball == _ball) return;
        _ball = ball;
        if (ball is null) return;

        var pull = _player.FindPull(ball);
        var (at, pixels) = (ToPixels(ball.Object.WorldPosition), Host.View.PixelsPerPoint);
        Console.WriteLine(FormattableString.Invariant($"ball {at.X:F0} {at.Y:F0} pull {pull.X * pixels:F0} {-pull.Y * pixels:F0}"));
    }

    Vector2 ToPixels(Vector2 place)
    {
        var view = Host.View;
        var at = _match.cameraController.camera.ToScreen(place);
        return new(view.PixelLeft + at.X * view.PixelsPerPoint, view.PixelTop + (View.Size.Y - at.Y) * view.PixelsPerPoint);
    }
}
