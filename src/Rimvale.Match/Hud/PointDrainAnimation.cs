namespace Rimvale.Match;

/// <summary>
/// The animation of points that cards move from one side's score to the other's, below the clock. The first score changes when the points
/// leave it, the second when they arrive.
/// </summary>
public sealed class PointDrainAnimation : Component
{
    /// <summary>Half the duration of the points' flight, in match seconds.</summary>
    const float Half = 0.3f;

    /// <summary>How far the points dip below the scores on their way, in world units.</summary>
    const float Dip = 1.25f;

    static readonly TextStyle Points = TextStyles.Heading with { Size = 64, Fill = Palette.Berry };

    /// <param name="gameManager">The match.</param>
    /// <param name="loser">The side that loses the points.</param>
    /// <param name="points">The number of points.</param>
    /// <param name="change">The change of both scores.</param>
    public static void Play(GameManager gameManager, MatchSide loser, int points, ScoreChange change)
    {
        var hud = gameManager.hudManager;
        if (!hud.IsActiveInHierarchy)
        {
            hud.ApplyEndOfScoreAnimations(change);
            return;
        }
        var loss = ScoreChange.Of(loser, change.For(loser));
        var it = hud.Object.Add("Drained");
        it.Depth = -2;
        it.Add<PointDrainAnimation>().Fly(gameManager, loser, $"{points * gameManager.rules.displayScoreMultiplier}", loss, change - loss);
    }

    void Fly(GameManager gameManager, MatchSide loser, string text, ScoreChange loss, ScoreChange gain)
    {
        var hud = gameManager.hudManager;
        var label = Object.Add(new Label { Text = text, Style = Points });
        var from = loser.Plate.scoreLabel.Object.WorldPosition - new Vector2(0, 0.25f);
        var to = loser.Other.Plate.scoreLabel.Object.WorldPosition - new Vector2(0, 0.25f);
        hud.ApplyEndOfScoreAnimations(loss);
        gameManager.gsm.MustWaitAnimationForGameEndPlayWillBeginWithDuration(2 * Half + 0.2f);
        gameManager.audioManager.PlayOneShotSFX(gameManager.resourceManager.scoreModifierPointLose, 0.7f);
        Object.TweenNumber(0, 1, 2 * Half * RimvaleConstants.timeScaleCorrection, part =>
        {
            Object.WorldPosition = Vector2.Lerp(from, to, part) - new Vector2(0, Dip * MathF.Sin(part * MathF.PI));
            Object.Scale = new(Math.Min(1, 0.2f + 3.2f * Math.Min(part, 1 - part)));
            label.Color = Color.Mix(Color.White, Palette.Leaf, part);
        }).Then(() =>
        {
            hud.ApplyEndOfScoreAnimations(gain);
            Object.Destroy();
        });
    }
}
