namespace Rimvale.Match;

/// <summary>The victim's court shakes.</summary>
[CardKind(CARD_TYPE.EARTHQUAKE)]
public sealed class EarthquakeFx : CardFx
{
    protected override void Begin(CardContextData? context)
    {
        // Who plays it must still be able to aim.
        if (!targetSideIsEnemy) Game.cameraController.ShakeCamera(Value * RimvaleGameConstants.earthquakeMagnitude);
    }

    protected override float End()
    {
        if (!targetSideIsEnemy) Game.cameraController.StopShake();
        return 0;
    }
}
