namespace Rimvale.Match;

/// <summary>All further balls of the owner wait on the spot of the last one.</summary>
[CardKind(CARD_TYPE.SAME_SPOT)]
public sealed class AnchorFx : CardFx
{
    protected override void Begin(CardContextData? context) => Keep(true);

    protected override float End()
    {
        Keep(false);
        return 0;
    }

    void Keep(bool isOn)
    {
        if (targetSideIsEnemy) Game.ballHelper.enemyBotUseSameBallSpot = isOn;
        else Game.ballHelper.useSameBallSpot = isOn;
    }
}
