namespace Rimvale.Match;

/// <summary>Takes seconds off the match.</summary>
[CardKind(CARD_TYPE.KILL_THE_CLOCK)]
public sealed class KillTheClockFx : CardFx
{
    public override float Duration => 1.9f;

    public override bool ShowsTimer => false;

    protected override void Begin(CardContextData? context)
    {
        Game.gsm.Shorten(Value);
        Game.hudManager.scoreBoardTimer?.PlayKillTheClockAnimation();
    }
}
