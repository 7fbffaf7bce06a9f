/*
 * Opens a solo match and scores its first hits before the player takes over. OpenChallenge and
 * OpenEvent differ in the number of hits and in how they fill the start parameters; Open then
 * prepares the match and loads the scene. Pose waits for that scene, throws and scores each ball
 * itself at five times the speed, and then gives the clock its old scale back.
 */
using Rimvale.Game;
using Rimvale.Match;
using Rimvale.Rules;

namespace Rimvale;

/// <summary>Solo matches. They begin with some hits that are scored automatically, before the player takes over.</summary>
static class SoloScreens
{
    public static void OpenChallenge(Host host) => Open(host, hits: 1, static (game, parameters) =>
    {
        // This takes the last challenge in the configuration. Its rules must exist there.
        var challenge = game.rgVDDataHolder.challengeMainConfigDetails[^1];
        parameters.InitForSinglePlayer(ChallengeRuns.FindRules(game.rgVDDataHolder, challenge)!).challengeMainConfigInfo = challenge;
    });

    public static void OpenEvent(Host host) =>
        Open(host, hits: 4, static (game, parameters) =>
            game.specialEventsManager!.Fill(parameters, game.rgVDDataHolder.streakEventsInfo[0].code!));

    static void Open(Host host, int hits, Action<MainGameHandler, GameStartParameters> fill)
    {
        var game = SamplePlayer.Open(host);
        var parameters = new GameStartParameters(game.gameSessionManager);
        // The parameters must be filled before the match is prepared from them.
        fill(game, parameters);
        new MatchPreparation(game).Prepare(new(parameters));
        GameScene.Register(host, () => new ActualMetaGameAdapter(game));
        host.Scenes.Persistent.Root.Add("Pose").Add(new Pose { Load = host.Scenes.Load(GameScene.Name), Hits = hits });
    }

    sealed class Pose : Component
    {
        public required SceneLoad Load { get; init; }

        public required int Hits { get; init; }

        protected override void OnStarted() => Run(Steps());

        IEnumerator<Wait> Steps()
        {
            yield return Wait.For(Load);
            var match = Host.Find<GameManager>()!;
            using (Clock.Scale.Multiply(5))
                for (var i = 0; i < Hits; i++)
                {
                    // The pattern also turns down a missing ball, so the wait goes on until there
                    // is one that hasn't been thrown.
                    yield return Wait.Until(() =>
                        match.gsm.ballState == BallState.Ready && match.worldSimulation.ball is { isThrown: false });
                    yield return Wait.Seconds(0.3f);
                    var ball = match.worldSimulation.ball!;
                    match.BallThrowGestureCompleted(new(0.1f, 5));
                    // The hit is reported directly, so it doesn't depend on where the throw goes.
                    // The ball is then removed, which ends its flight.
                    match.BallDidEnter(ball, null);
                    ball.Object.Destroy();
                    yield return Wait.Seconds(1);
                }
        }
    }
}
