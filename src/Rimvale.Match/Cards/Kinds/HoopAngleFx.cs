namespace Rimvale.Match;

/// <summary>Both hoops tilt, and something sits on each board that shows how they feel about it.</summary>
public abstract class HoopAngleFx : CardFx
{
    /// <summary>The angle at a value of 1.</summary>
    const float Most = 35;

    /// <summary>Whether the hoops look up.</summary>
    protected abstract bool IsUp { get; }

    protected override bool IsFar => false;

    protected BasketPost[] Posts => [Game.Own.Hoop, Game.Opponent.Hoop];

    protected override void Begin(CardContextData? context)
    {
        var mod = new RGHoopRotationMod(IsUp ? Value * Most : -Value * Most, Card);
        foreach (var post in Posts) post.ApplyWorldMod(mod);
    }

    protected override float End()
    {
        foreach (var post in Posts) post.RemoveModForCard(Card);
        return 0;
    }
}
