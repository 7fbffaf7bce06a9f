namespace Rimvale.Match;

/// <summary>Only balls that come by way of the crates count for the victim.</summary>
[CardKind(CARD_TYPE.SKILL_SHOT)]
public sealed class SkillShotFx : CardFx
{
    public override bool NeedsDetour => true;
}
