namespace Rimvale.Match;

/// <summary>Only baskets off the board count for the victim.</summary>
[CardKind(CARD_TYPE.ONLY_BANK_SHOT)]
public sealed class OnlyBankShotsFx : CardFx
{
    static readonly Color Unbanked = Color.FromHex("#8CFF74");

    public override bool MayPause => true;

    public override string Prompt => "bank_shots_only";

    public override bool MayScore(RGBall ball) => ball.didTouchWood;

    public override void Advise(ref ShotAdvice advice) => advice.MustBankShot = true;

    public override void UpdateWithDelta(float gameSeconds) => Mark(Unbanked);

    public override void Suppress() => Mark(Color.White);

    protected override float End()
    {
        Mark(Color.White);
        return 0;
    }

    /// <summary>Colours the player's balls that haven't met the board yet.</summary>
    void Mark(Color color)
    {
        if (targetSideIsEnemy) return;
        foreach (var ball in Game.worldSimulation.balls) ball.regularSpriteRenderer.Color = ball.didTouchWood ? Color.White : color;
    }
}
