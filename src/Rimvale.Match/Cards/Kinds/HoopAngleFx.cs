namespace Rimvale.Match;

/// <summary>A card that tilts both hoops, up or down. The subclasses also put a decoration on each board.</summary>
public abstract class HoopAngleFx : CardFx
{
    /// <summary>The hoops' angle if the card's value is 1, in degrees.</summary>
    const float Max = 35;

    /// <summary>
    /// The hoop of the player who plays the card tilts only by this fraction of the angle, so that they have an advantage.
    /// </summary>
    const float Spared = 0.25f;

    /// <summary>Whether the hoops tilt up.</summary>
    protected abstract bool IsUp { get; }

    protected override bool IsFar => false;

    protected BasketPost[] Posts => [Game.Own.Hoop, Game.Opponent.Hoop];

    protected override void Begin(CardContextData? context)
    {
        foreach (var post in Posts)
        {
            var angle = Value * Max * (post.Side == Card.Side ? Spared : 1);
            post.ApplyWorldMod(new RGHoopRotationMod(IsUp ? angle : -angle, Card));
        }
    }

    protected override float End()
    {
        foreach (var post in Posts) post.RemoveModForCard(Card);
        return 0;
    }
}
