namespace Rimvale.Match.Tests;

public class AimGuideTests
{
    /// <summary>Throws from many spots, and compares each result with what the guide predicted.</summary>
    [Fact]
    public void The_aim_guide_predicts_whether_a_throw_goes_in()
    {
        var words = new Dictionary<(string Word, bool DidScore), int>();
        Parallel.For(0, 24, spot =>
        {
            using var match = new SimulatedMatch(seed: spot, duration: 1000);
            match.Begin();
            var driver = match.Driver;
            var random = new Random(spot);
            driver.ballHelper.overrideBallCycleFromOutside = true;
            driver.ballHelper.StopBallGeneration();
            var input = new SimulatedInput(match.Host);
            for (var pull = 0; pull < 12; pull++)
            {
                var place = new Vector2(-4.4f + 9 * spot / 23f, -2 + 4 * random.NextSingle());
                driver.ballHelper.ForceMakeBall(0, 1 + spot / 8, place, driver.Own);
                driver.BeginDragTutorialPossible();
                match.RunFor(0.1f);
                Assert.True(driver.aimGuide.IsShowing());

                var aim = driver.dragTutorial.GetIdealScreenDrag() * (0.8f + 0.4f * random.NextSingle())
                    + 40 * new Vector2(random.NextSingle() - 0.5f, random.NextSingle() - 0.5f);
                input.Press(driver.cameraController.camera.ToScreen(place));
                match.RunFor(0.05f);
                input.Move(input.Position + aim);
                match.RunFor(0.3f);
                var word = driver.aimGuide.checkObject.IsOn ? "in" : driver.aimGuide.crossObject.IsOn ? "out" : "";
                bool? didScore = null;
                using var ear = driver.gameEventManager.OnBallResolved.Add((ball, result) =>
                {
                    if (!ball.enemyBall) didScore = result.didScore;
                });
                input.Release();
                match.RunUntil(() => didScore is not null);
                lock (words) words[(word, didScore!.Value)] = words.GetValueOrDefault((word, didScore.Value)) + 1;
            }
        });
        Assert.Equal(0, words.GetValueOrDefault(("in", false)));
        Assert.Equal(0, words.GetValueOrDefault(("out", true)));
        Assert.InRange(words[("in", true)], 25, 200);
        Assert.InRange(words[("out", false)], 50, 200);
    }
}
