namespace Rimvale.Match;

/// <summary>
/// One side of a match, with everything that belongs to it. <see cref="GameManager.Own"/> is the local player's side. The opponent's court
/// is its mirror image at x = 0, in pale colours. To show something on a court, convert its position and colours with this class.
/// </summary>
public sealed class MatchSide
{
    /// <summary>Creates the local player's side of a new match, and the opponent's.</summary>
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

    /// <summary>Whether this is the local player's side.</summary>
    public bool IsOwn { get; }

    /// <summary>The opposite side.</summary>
    public MatchSide Other { get; }

    /// <summary>The player of this side: local, simulated, remote or recorded.</summary>
    public SidePlayer Player { get; set; } = null!;

    /// <summary>The score, the active cards, and the effects of cards on this side.</summary>
    public PlayerState State { get; }

    /// <summary>The court, with the balls in play.</summary>
    public WorldSimulation Court { get; set; } = null!;

    /// <summary>The hoop at which this side throws.</summary>
    public BasketPost Hoop { get; set; } = null!;

    /// <summary>Information about the side's next balls.</summary>
    public BallSupply Balls { get; } = new();

    public CardHolder Hand { get; set; } = null!;

    /// <summary>The visible plate with this side's points.</summary>
    public ScorePlate Plate { get; set; } = null!;

    /// <summary>
    /// Reports everything that is done on this side to the match log and, if the opponent is another player, to their game. Null if the
    /// side only repeats what was done in another game or in a recorded match.
    /// </summary>
    public GameMessageSender? Sender { get; set; }

    // How this side's court is shown.

    /// <summary>1, or -1 if left and right are swapped.</summary>
    public int Direction => IsOwn ? 1 : -1;

    /// <summary>The layer of the objects on this side's court.</summary>
    public int Layer => IsOwn ? RimvaleGameConstants.localPlayerLayer : RimvaleGameConstants.enemyPlayerLayer;

    public int BallLayer => IsOwn ? RimvaleGameConstants.LocalBallLayer : RimvaleGameConstants.EnemyBallLayer;

    /// <summary>The depth of this side's court. The opponent's is further back.</summary>
    public float Depth => IsOwn ? 0 : RimvaleGameConstants.rightBasketDeltaZ;

    /// <summary>Converts a position or direction on the local player's court to the one on this side's court, and back.</summary>
    public Vector2 Mirror(Vector2 place) => IsOwn ? place : place with { X = -place.X };

    public Picture ApplyLook(Picture picture) => IsOwn ? picture : Ghosts.Of(picture);

    public Color ApplyLook(Color color) => IsOwn ? color : Ghosts.Of(color);

    public override string ToString() => IsOwn ? "own side" : "opponent's side";
}
