namespace Rimvale.Match;

/// <summary>Both hoops tilt up.</summary>
[CardKind(CARD_TYPE.HOOP_TILT_UP)]
public sealed class HoopAngleUpFx : CardFx
{
    /// <summary>The angle at a value of 1.</summary>
    public const float Most = 35;

    protected override void Begin(CardContextData? context)
    {
        var mod = new RGHoopRotationMod(Value * Most, Card);
        Game.courtPack.leftBasketPost.ApplyWorldMod(mod);
        Game.courtPack.rightBasketPost.ApplyWorldMod(mod);
    }

    protected override float End()
    {
        Game.courtPack.leftBasketPost.RemoveModForCard(Card);
        Game.courtPack.rightBasketPost.RemoveModForCard(Card);
        return 0;
    }
}
