namespace Rimvale.Match;

/// <summary>The victim's balls take off by themselves, and must be swiped home.</summary>
[CardKind(CARD_TYPE.SLAM_DUNK)]
public sealed class SlamDunkFx : CardFx
{
    public override float? AutoThrow => Value > 0 ? Value : 1;

    public override string Prompt => "swipe_slamdunk";
}
