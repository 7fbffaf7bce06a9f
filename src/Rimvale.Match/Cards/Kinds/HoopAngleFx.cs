namespace Rimvale.Match;

/// <summary>Both hoops tilt, and something sits on each board that shows how they feel about it.</summary>
public abstract class HoopAngleFx : CardFx
{
    /// <summary>The angle at a value of 1.</summary>
    const float Most = 35;

    /// <summary>How much of the angle the hoop gets of whoever plays it, so that they are better off.</summary>
    const float Spared = 0.25f;

    /// <summary>Whether the hoops look up.</summary>
    protected abstract bool IsUp { get; }

    protected override bool IsFar => false;

    protected BasketPost[] Posts => [Game.Own.Hoop, Game.Opponent.Hoop];

    protected override void Begin(CardContextData? context)
    {
        foreach (var post in Posts)
        {
            var angle = Value * Most * (post.Side == Card.Side ? Spared : 1);
            post.ApplyWorldMod(new RGHoopRotationMod(IsUp ? angle : -angle, Card));
        }
    }

    protected override float End()
    {
        foreach (var post in Posts) post.RemoveModForCard(Card);
        return 0;
    }
}
