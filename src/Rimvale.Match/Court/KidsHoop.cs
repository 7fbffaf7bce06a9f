namespace Rimvale.Match;

/// <summary>A toy with a small board that stands in a post's place and carries its hoop. It begins where the post does.</summary>
public sealed class KidsHoop : Component
{
    // As on the post: the middle of what is painted on the board, and the corners of what balls meet.
    public static readonly Vector2 TopMiddleSquare = new(-0.16f, 0.86f);
    public static readonly Vector2 BottomMiddleSquare = new(-0.16f, 0.3f);
    public static readonly Vector2 LowestOfBoard = new(-0.6f, -0.2f);
    public static readonly Vector2 HighestOfBoard = new(-0.08f, 1.2f);

    /// <summary>How large its board is beside the post's.</summary>
    public const float BoardSize = 0.56f;

    /// <summary>Where the post's board would have to lie in that size to be in its place.</summary>
    public static readonly Vector2 BoardPlace = new(-0.144f, -0.032f);

    /// <summary>The way from the post's arm, which it doesn't have, to the top of its board.</summary>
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
