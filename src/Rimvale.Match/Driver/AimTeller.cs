namespace Rimvale.Match;

/// <summary>
/// Writes down where the player's balls wait in the window and which pull scores, for programs that play the real game, such as
/// bench/play.sh. It works only where <c>RIMVALE_TELL_AIM</c> is set, and in no match with another player.
/// </summary>
public sealed class AimTeller : Component
{
    GameManager _match = null!;
    RGBall? _ball;

    public static bool IsWanted => Environment.GetEnvironmentVariable("RIMVALE_TELL_AIM") is { Length: > 0 };

    string Score => $"{_match.gsm.LocalPlayerState.score}:{_match.gsm.EnemyPlayerState.score}";

    public void Init(GameManager match)
    {
        _match = match;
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
        var ball = _match.gsm is { ballState: BallState.Ready, playerInputEnabled: true } ? _match.worldSimulation.ball : null;
        if (ball == _ball) return;
        _ball = ball;
        if (ball is null) return;

        var place = ball.Object.WorldPosition;
        var hoop = _match.worldSimulation.basketPost.GetHoopMiddlePosition();
        _match.trajectoryHelper.GetDragAmountForVelocity(GameManager.CalculateIdealVelocity(fallHeight: 2, hoop - place), out var pull);
        var view = Host.View;
        var (at, pixels) = (_match.cameraController.camera.ToScreen(place), view.PixelsPerPoint);
        Console.WriteLine(FormattableString.Invariant(
            $"ball {view.PixelLeft + at.X * pixels:F0} {view.PixelTop + (View.Size.Y - at.Y) * pixels:F0} pull {pull.X * pixels:F0} {-pull.Y * pixels:F0}"));
    }
}
