namespace Rimvale.Match;

/// <summary>
/// One side of a match, with all that belongs to it. <see cref="GameManager.Own"/> is the local player's. The opponent's court is the mirror
/// image of it at x = 0, and pale: whoever shows something on a court asks its side how.
/// </summary>
public sealed class MatchSide
{
    /// <summary>Makes the local player's side of a new match, and the one across.</summary>
    public MatchSide()
    {
        IsOwn = true;
        State = new();
        Other = new(this);
    }

    MatchSide(MatchSide own)
    {
        State = new();
        Other = own;
    }

    /// <summary>Whether it is the local player's.</summary>
    public bool IsOwn { get; }

    /// <summary>The one across.</summary>
    public MatchSide Other { get; }

    /// <summary>Who plays it.</summary>
    public SidePlayer Player { get; set; } = null!;

    /// <summary>Score, cards in play, and what cards do to it.</summary>
    public PlayerState State { get; }

    /// <summary>Its balls in play.</summary>
    public WorldSimulation Court { get; set; } = null!;

    /// <summary>The hoop on which it plays.</summary>
    public BasketPost Hoop { get; set; } = null!;

    /// <summary>What is known of the balls to come.</summary>
    public BallSupply Balls { get; } = new();

    public CardHolder Hand { get; set; } = null!;

    /// <summary>The plate on which its points are seen.</summary>
    public ScorePlate Plate { get; set; } = null!;

    /// <summary>Hears what is done on it, if anybody wants to know.</summary>
    public GameMessageSender? Sender { get; set; }

    // How its court is seen.

    /// <summary>1, or -1 where left and right are exchanged.</summary>
    public int Direction => IsOwn ? 1 : -1;

    /// <summary>The layer of what stands on its court.</summary>
    public int Layer => IsOwn ? RimvaleGameConstants.localPlayerLayer : RimvaleGameConstants.enemyPlayerLayer;

    public int BallLayer => IsOwn ? RimvaleGameConstants.LocalBallLayer : RimvaleGameConstants.EnemyBallLayer;

    /// <summary>Where its court lies, seen from the front.</summary>
    public float Depth => IsOwn ? 0 : RimvaleGameConstants.rightBasketDeltaZ;

    /// <summary>Turns a place or a way on the own court into the one on this court, and back.</summary>
    public Vector2 Mirror(Vector2 place) => IsOwn ? place : place with { X = -place.X };

    public Picture Show(Picture picture) => IsOwn ? picture : Ghosts.Of(picture);

    public Color Show(Color color) => IsOwn ? color : Ghosts.Of(color);

    public override string ToString() => IsOwn ? "own side" : "opponent's side";
}
