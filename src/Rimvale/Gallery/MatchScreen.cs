/*
 * Opens a match without the menus, either held in one pose or as an ongoing series of duels. Open
 * registers the match scene with set names and trophies, starts loading it, and gives the pending
 * load to a Pose. Pose waits for that load, moves the match on to its last seconds, and then holds
 * a simulated drag on the ball.
 */
using Rimvale.Match;

namespace Rimvale;

/// <summary>A match with 42 seconds to go, in which the player leads and is aiming.</summary>
static class MatchScreen
{
    const float SecondsLeft = 42;

    public static void Open(Host host)
    {
        var player = SamplePlayer.Open(host).gameSessionManager.UserProfile;
        var parameters = new GameStartParameters().InitForTesting();
        (parameters.localPlayerName, parameters.localTrophies) = (player.name, player.scores.trophies);
        parameters.LocalPicture = host.Art["portraits/mila"];
        (parameters.enemyPlayerName, parameters.enemyTrophies) = ("Otto", 1284);
        GameScene.Register(host, () => new DummyMetaGameAdapter(parameters));
        var load = host.Scenes.Load(GameScene.Name);
        // Pose has to outwait the load, so it hangs on the persistent scene and not on the one
        // being loaded.
        host.Scenes.Persistent.Root.Add("Pose").Add(new Pose { Load = load });
    }

    /// <summary>
    /// Plays one match after the other against Otto, without the menus. He scores about as much as the player did lately; with --data,
    /// those scores are saved.
    /// </summary>
    public static void OpenDuel(Host host)
    {
        _ = Sounds.Prepare();
        GameScene.Register(host, () => new DummyMetaGameAdapter(scores: new RecentScores(host.Settings)));
        host.Scenes.Load(GameScene.Name);
    }

    sealed class Pose : Component
    {
        public required SceneLoad Load { get; init; }

        protected override void OnStarted() => Run(Steps());

        IEnumerator<Wait> Steps()
        {
            yield return Wait.For(Load);
            var match = Host.Find<GameManager>()!;
            var state = match.gsm;
            // Speed up the countdown.
            using (Clock.Scale.Multiply(6)) yield return Wait.Until(() => state.didBeginGame);
            // The clock is set by time played, so a match of 90 seconds would go to 48.
            state.gs.playTime = state.gs.gameDuration - SecondsLeft;
            state.PlayerScored(state.EnemyPlayerState, 14, animationTime: 0);
            state.PlayerScored(state.LocalPlayerState, 19, animationTime: 0);
            match.hudManager.ApplyEndOfScoreAnimations(new(19, 14));
            yield return Wait.Until(() => state.ballState == BallState.Ready);

            var ball = match.worldSimulation.ball!.Object.WorldPosition;
            var way = match.worldSimulation.basketPost.GetHoopMiddlePosition() - ball;
            // The pull is worked out backwards, from the velocity that takes the ball along the
            // way to the hoop.
            match.trajectoryHelper.GetDragAmountForVelocity(GameManager.CalculateIdealVelocity(2, way), out var pull);
            var input = new SimulatedInput(Host);
            // Press and move fall in different frames. No release follows, so the shot stays aimed
            // and is not thrown.
            input.Press(match.cameraController.camera.ToScreen(ball));
            yield return Wait.NextFrame;
            input.Move(input.Position + pull);
        }
    }
}
