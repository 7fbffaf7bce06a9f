namespace Rimvale.Match;

/// <summary>A toy with a small board that replaces a post and carries its hoop. It has the same origin as the post.</summary>
public sealed class KidsHoop : Component
{
    // As in BasketPost: the middle of the painted square's upper and lower edge, and the corners of the board's collider.
    public static readonly Vector2 TopMiddleSquare = new(-0.16f, 0.86f);
    public static readonly Vector2 BottomMiddleSquare = new(-0.16f, 0.3f);
    public static readonly Vector2 LowestOfBoard = new(-0.6f, -0.2f);
    public static readonly Vector2 HighestOfBoard = new(-0.08f, 1.2f);

    /// <summary>The size of the toy's board, compared with the post's board.</summary>
    public const float BoardSize = 0.56f;

    /// <summary>Objects on the post's board are scaled to BoardSize and moved by this offset, to fit on the toy's board.</summary>
    public static readonly Vector2 BoardPlace = new(-0.144f, -0.032f);

    /// <summary>Figures on the post's arm are moved by this offset to the top of the toy's board, because the toy has no arm.</summary>
    public static readonly Vector2 FromArm = new(1.1f, 0);

    public required Sprite Picture { get; init; }

    public Collider Board { get; private set; } = null!;

    public void SetBoardGone(bool isGone)
    {
        Picture.Alpha = isGone ? 0.4f : 1;
        Board.IsOn = !isGone;
    }

    protected override void OnCreated() => Board = Object.Add(new PolygonCollider
    {
        Points = [LowestOfBoard, new(HighestOfBoard.X, LowestOfBoard.Y), HighestOfBoard, new(LowestOfBoard.X, HighestOfBoard.Y)],
        Tag = BasketPost.BoardTag,
    });
}
