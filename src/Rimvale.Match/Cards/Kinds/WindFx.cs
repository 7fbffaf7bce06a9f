namespace Rimvale.Match;

/// <summary>A wind pushes the victim's balls away from the hoop.</summary>
[CardKind(CARD_TYPE.WINDY)]
public sealed class WindFx : CardFx
{
    public override float Wind => Value;

    public override bool MayPause => true;
}
