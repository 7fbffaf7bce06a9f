namespace Rimvale.Match;

/// <summary>Both hoops tilt down.</summary>
[CardKind(CARD_TYPE.HOOP_TILT_DOWN)]
public sealed class HoopAngleDownFx : CardFx
{
    protected override void Begin(CardContextData? context)
    {
        var mod = new RGHoopRotationMod(Value * -HoopAngleUpFx.Most, Card);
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
