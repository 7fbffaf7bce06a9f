namespace Rimvale.Match;

/// <summary>A change that a card makes to a hoop while the card is active.</summary>
public abstract record RGWorldMod(Card activeDuringCard);

public sealed record RGHoopScaleMod(float scale, Card activeDuringCard) : RGWorldMod(activeDuringCard);

/// <param name="rotation">In degrees.</param>
/// <param name="activeDuringCard">The card that tilts the hoop.</param>
public sealed record RGHoopRotationMod(float rotation, Card activeDuringCard) : RGWorldMod(activeDuringCard);

/// <summary>A hoop with its backboard. Balls bounce off it, and it checks whether they went through.</summary>
public sealed class BasketPost : Component
{
    public const string RimTag = "MetalicEdge";
    public const string BoardTag = "Wood";
    public const string NetTag = "Net";

    /// <summary>The tag of things that count as the board, but sound different.</summary>
    public const string SoftBoardTag = "SoftBoard";

    /// <summary>The depth of parts that are drawn in front of the balls, relative to the post.</summary>
    public const float FrontDepth = -1.5f;

    const float LowestRim = -0.75f;
    const float HighestRim = 0.6f;

    /// <summary>How far the rim can be raised before the pole must be raised as well, in world units.</summary>
    const float PoleReach = 0.3f;

    /// <summary>
    /// How far past the post a ball counts as missed, in world units, if it must still bounce off the floor or a rubber rim has flung it.
    /// </summary>
    const float WayPast = 4;

    const float RubberBounciness = 0.9f;

    // The radius of the rim's front for collisions, normally and with a rubber rim, and how much farther out the rubber rim is.
    const float RimThickness = 0.035f;
    const float RubberThickness = 0.12f;
    const float RubberOffset = 0.06f;

    /// <summary>How long a hoop that has moved takes to return to its place, in game seconds.</summary>
    const float LandingTime = 0.5f;

    // The ends of the rim's opening, relative to the hoop group.
    static readonly Vector2 LeftCirclePoint = new(-0.012f, 0);
    static readonly Vector2 RightCirclePoint = new(1.531f, 0);

    // The middle of the upper and of the lower edge of the square on the board.
    static readonly Vector2 TopMiddleSquare = new(-0.16f, 1.33f);
    static readonly Vector2 BottomMiddleSquare = new(-0.16f, 0.44f);

    // The corners of the board's collider.
    static readonly Vector2 LowestOfBoard = new(-0.6f, -0.3f);
    static readonly Vector2 HighestOfBoard = new(-0.1f, 2.2f);

    /// <summary>The position of the local post. The pictures of all its parts are placed relative to it.</summary>
    public static Vector2 Place { get; } = DesignSheet.At(398, 390) - new Vector2(HoopGroup.RimMiddle, 0);

    readonly List<RGHoopScaleMod> _scaleMods = [];
    readonly List<RGHoopRotationMod> _rotationMods = [];
    readonly PhysicsMaterial _rubberPhysicsMat = new(friction: 0.4f, RubberBounciness);
    PhysicsMaterial _defaultRimMat = null!;
    PhysicsMaterial _defaultBackBoardMat = null!;
    RGGameEventManager _gameEventManager = null!;
    Vector2 _defaultHoopGroupPosition;
    Vector2 _invariantHoopEdgePosition;
    Tween? _scaleTweener;
    Tween? _rotationTweener;
    Tween? _landing;
    bool _movingHoop;
    bool _isBoardGone;

    /// <summary>The side that throws at this hoop.</summary>
    public required MatchSide Side { get; init; }

    public required HoopGroup hoopGroup { get; init; }

    // The colliders that balls bounce off: the rim at the board, the front of the rim, and the board.
    public required Collider leftEdge { get; init; }
    public required CircleCollider rightEdge { get; init; }
    public required Collider woodSquareCollider { get; init; }

    public required SceneObject woodenBoard { get; init; }
    public required Sprite woodenBoardRenderer { get; init; }
    public required SceneObject woodSquare { get; init; }
    public required SceneObject PostBase { get; init; }

    public required SceneObject Shadow { get; init; }

    /// <summary>The parent of things that cards put in front of the board, but behind the rim and the balls.</summary>
    public required SceneObject BeforeBoard { get; init; }

    /// <summary>
    /// The parent of everything that cards add to the board. It shrinks while a toy with a smaller board replaces the post.
    /// </summary>
    public required SceneObject OnBoard { get; init; }

    /// <summary>Raised when something has hit the rim.</summary>
    public Signal<Action<Contact>> RimHit { get; } = new();

    public float currentTiltAngle { get; private set; }

    /// <summary>The scale to which the hoop was last animated. It is 1 before that, even if the court's hoop has another scale.</summary>
    public float currentHoopScale { get; private set; } = 1;

    /// <summary>The scale of the hoop without cards: that of the court, unless a step of an event has changed it.</summary>
    public float normalHoopScale { get; private set; } = 1;

    public bool isTiltAnimationPlaying { get; private set; }

    /// <summary>The toy that replaces the post, or null.</summary>
    public KidsHoop? kidsHoop { get; private set; }

    public bool isMagnetMode { get; private set; }
    public bool isRubberMode { get; private set; }

    public void Init(PhysicsMaterial backBoard, PhysicsMaterial rim, RGGameEventManager gameEventManager, float rimHeight)
    {
        (_defaultBackBoardMat, _defaultRimMat, _gameEventManager) = (backBoard, rim, gameEventManager);
        UpdatePhysicsMaterials();
        var height = new Vector2(0, Math.Clamp(rimHeight, LowestRim, HighestRim));
        hoopGroup.Object.Position += height;
        woodenBoard.Position += height;
        OnBoard.Position = BeforeBoard.Position += height;
        if (height.Y > PoleReach) PostBase.Position += height - new Vector2(0, PoleReach);

        _defaultHoopGroupPosition = GetHoopGroupPosition();
        _invariantHoopEdgePosition = GetHoopGroupEdgePointPosition();
    }

    // Positions, in the world unless the name says otherwise.

    public Vector2 GetHoopMiddlePosition() => hoopGroup.Object.ToWorld((LeftCirclePoint + RightCirclePoint) / 2);

    public Vector2 GetHoopGroupPosition() => hoopGroup.Object.WorldPosition;

    /// <summary>Returns the position of the rim's front.</summary>
    public Vector2 GetHoopGroupEdgePointPosition() => hoopGroup.Object.ToWorld(RightCirclePoint);

    public Vector2 GetInvariantHoopEdgePosition() => _invariantHoopEdgePosition;

    public Vector2 GetDefaultHoopGroupPosition() => _defaultHoopGroupPosition;

    public Vector2 GetTopMiddleSquarePosition() => BeforeBoard.ToWorld(kidsHoop is null ? TopMiddleSquare : KidsHoop.TopMiddleSquare);

    public Vector2 GetBottomMiddleSquarePosition() =>
        BeforeBoard.ToWorld(kidsHoop is null ? BottomMiddleSquare : KidsHoop.BottomMiddleSquare);

    public Vector2 GetCenterMiddleSquarePosition() => (GetTopMiddleSquarePosition() + GetBottomMiddleSquarePosition()) / 2;

    /// <summary>Returns the middle of the hoop, mirrored at the board. Bank shots aim at this point.</summary>
    public Vector2 GetMirroredHoopPosition()
    {
        var hoop = GetHoopMiddlePosition();
        return hoop with { X = 2 * GetCenterMiddleSquarePosition().X - hoop.X };
    }

    public Vector2 ConvertWorldPointToHoopGroupCoordinates(Vector2 point) => hoopGroup.Object.ToLocal(point);

    // Checks whether balls go in or miss.

    /// <summary>Returns whether a ball fell through the rim between two points, both relative to the hoop group.</summary>
    public static bool DidBallGoThrough(Vector2 previous, Vector2 current) =>
        current.X > LeftCirclePoint.X && current.X < RightCirclePoint.X && previous.Y >= LeftCirclePoint.Y
        && current.Y <= LeftCirclePoint.Y;

    /// <summary>Returns whether a ball is below the rim and falling. While the rim is tilting, this is always false.</summary>
    public bool DidBallMissTheHoop(Vector2 position, Vector2 velocity, float extraHeight)
    {
        if (isTiltAnimationPlaying || velocity.Y >= -0.1f) return false;
        var lower = MathF.Min(hoopGroup.Object.ToWorld(LeftCirclePoint).Y, hoopGroup.Object.ToWorld(RightCirclePoint).Y);
        return position.Y < lower + extraHeight;
    }

    /// <summary>
    /// Returns whether a throw will go in, or null if it touches the rim or the board first, which makes the result uncertain.
    /// </summary>
    public bool? WillGoIn(Vector2 from, Vector2 velocity)
    {
        const float Step = 0.004f;
        // Slightly more than the radius of a ball, because the rim has a thickness.
        const float Reach = RGBall.Radius + 0.08f;
        var (back, front) = (GetHoopGroupPosition(), GetHoopGroupEdgePointPosition());
        var (lowest, highest) = kidsHoop is null ? (LowestOfBoard, HighestOfBoard) : (KidsHoop.LowestOfBoard, KidsHoop.HighestOfBoard);
        var (last, time) = (from, 0f);
        while (true)
        {
            time += Step;
            var place = from + TrajectoryHelper.PlaceAfter(time, velocity);
            var seenFromBoard = BeforeBoard.ToLocal(place);
            var hitsBoard = !_isBoardGone && Vector2.Distance(seenFromBoard, Vector2.Clamp(seenFromBoard, lowest, highest)) < Reach;
            if (hitsBoard || Vector2.Distance(place, back) < Reach || Vector2.Distance(place, front) < Reach) return null;
            if (place.Y < last.Y)
            {
                if (DidBallGoThrough(ConvertWorldPointToHoopGroupCoordinates(last), ConvertWorldPointToHoopGroupCoordinates(place)))
                    return true;
                if (place.Y < MathF.Min(back.Y, front.Y)) return false;
            }
            last = place;
        }
    }

    public bool IsBallWayPastThePost(Vector2 previous, Vector2 current)
    {
        var limit = MathF.Abs(hoopGroup.Object.ToWorld(LeftCirclePoint).X) + WayPast;
        return MathF.Abs(current.X) > limit && MathF.Abs(previous.X) < limit;
    }

    /// <summary>Sets the balls that the net reacts to. The list may change later.</summary>
    public void SetNetClothColliders(List<RGBall> balls) => hoopGroup.netCloth.SetBalls(balls);

    /// <summary>Applies the current materials to the colliders.</summary>
    public void UpdatePhysicsMaterials()
    {
        var rim = isRubberMode ? _rubberPhysicsMat : _defaultRimMat;
        rim.GiveTo(leftEdge);
        rim.GiveTo(rightEdge);
        _defaultBackBoardMat.GiveTo(woodSquareCollider);
        if (kidsHoop is not null) _defaultBackBoardMat.GiveTo(kidsHoop.Board);
    }

    // Changes to the hoop. If several cards scale or tilt it, the newest one applies.

    public void SetNormalHoopScale(float scale) => normalHoopScale = scale;

    public void SwitchToNormalHoopScaleWithNoAnimation(float scale)
    {
        normalHoopScale = scale;
        hoopGroup.Object.Scale = ScaleOf(scale);
    }

    public void ApplyWorldMod(RGWorldMod? mod)
    {
        switch (mod)
        {
            case RGHoopScaleMod scale:
                _scaleMods.Add(scale);
                AdjustToScaleMod();
                break;
            case RGHoopRotationMod rotation:
                _rotationMods.Add(rotation);
                AdjustToRotationMod();
                break;
        }
    }

    public void RemoveModForCard(Card card)
    {
        if (RemoveLast(_scaleMods)) AdjustToScaleMod();
        if (RemoveLast(_rotationMods)) AdjustToRotationMod();

        bool RemoveLast<T>(List<T> mods) where T : RGWorldMod
        {
            var place = mods.FindLastIndex(mod => mod.activeDuringCard == card);
            if (place >= 0) mods.RemoveAt(place);
            return place >= 0;
        }
    }

    public void SpecialEventAnimateToScale(float scale) => AnimateToScale(scale);

    public void SwitchToRubberMode() => SetRubberMode(true);

    public void SwitchToRegularMode() => SetRubberMode(false);

    /// <summary>Sets whether balls can pass through the edges of the rim. A rubber rim always stops them.</summary>
    public void SetHoopEdgesMagnetMode(bool isOn)
    {
        isMagnetMode = isOn;
        leftEdge.IsTrigger = rightEdge.IsTrigger = isOn && !isRubberMode;
    }

    public void ReplaceBasketPostWithKidsHoop(KidsHoop stand)
    {
        kidsHoop = stand;
        ShowStand();
    }

    public void ReturnToDefaultBasketPost()
    {
        kidsHoop = null;
        ShowStand();
    }

    public void StartHoopMovement()
    {
        _landing?.Stop();
        _movingHoop = true;
    }

    public void SetMovingHoopGroupPositionY(float y)
    {
        if (!_movingHoop) Log.Error("SetMovingHoopGroupPositionY called while hoop not moving");
        hoopGroup.Object.WorldPosition = GetHoopGroupPosition() with { Y = y };
    }

    public void StopHoopMovement()
    {
        _movingHoop = false;
        _landing = hoopGroup.Object.TweenWorldPosition(_defaultHoopGroupPosition, LandingTime).Ease(Easing.InOutQuad);
    }

    /// <summary>Makes the board almost invisible, and lets balls fly through it.</summary>
    public void HideWoodenBoard() => SetBoardGone(true);

    public void ShowWoodenBoard() => SetBoardGone(false);

    /// <summary>Creates the hoop of a side.</summary>
    public static BasketPost Build(SceneObject court, MatchSide side)
    {
        var post = court.Add(side.IsOwn ? "LeftBasketPost" : "RightBasketPost");
        (post.Layer, post.Depth, post.Position, post.Scale) = (side.Layer, side.Depth, side.Mirror(Place), new(side.Direction, 1));

        var shadow = AddPart(post, "Shadow", "hoop-shadow", side);
        var pole = AddPart(post, "PostBase", "pole", side);
        var board = post.Add("WoodenBoard");
        var boardPicture = AddPart(board, "Board", "backboard", side);
        var square = AddPart(board, "WoodSquare", "backboard-square", side);
        // The board is drawn in perspective. Balls bounce off the middle of its face.
        var wood = board.Add(new PolygonCollider
        {
            Points = [LowestOfBoard, new(HighestOfBoard.X, LowestOfBoard.Y), HighestOfBoard, new(LowestOfBoard.X, HighestOfBoard.Y)],
            Tag = BoardTag,
        });

        var beforeBoard = post.Add("BeforeBoard");
        var onBoard = post.Add("OnBoard");
        var hoop = HoopGroup.Build(post, side);
        var left = hoop.Object.Add("MetalCircleLeftEdge");
        left.Position = LeftCirclePoint;
        left.Scale = new(1.401937f);
        left.Rotation = 13.63f;
        var right = hoop.Object.Add("MetalCircleRightEdge");
        right.Position = new(1.531f, 0.019f);
        right.Scale = new(1.401935f);
        hoop.Object.Add("Net")
            .Add(new BoxCollider { Size = new(1, 0.6f), Offset = new(HoopGroup.RimMiddle, -0.6f), IsTrigger = true, Tag = NetTag });

        return side.Hoop = post.Add(new BasketPost
        {
            Side = side,
            hoopGroup = hoop,
            leftEdge = left.Add(new BoxCollider { Size = new(0.1f, 0.09148344f), Offset = new(0, -0.004258279f), Tag = RimTag }),
            rightEdge = right.Add(new CircleCollider { Radius = RimThickness, Tag = RimTag }),
            woodSquareCollider = wood,
            woodenBoard = board,
            woodenBoardRenderer = boardPicture,
            woodSquare = square.Object,
            PostBase = pole.Object,
            Shadow = shadow.Object,
            BeforeBoard = beforeBoard,
            OnBoard = onBoard,
        });
    }

    /// <summary>Adds a picture of the match to an object, in the colours of its side.</summary>
    public static Sprite AddPicture(SceneObject it, string picture, MatchSide side) =>
        it.Add(new Sprite { Picture = side.ApplyLook(it.Host.Art[$"match/{picture}"]) });

    protected override void OnCreated()
    {
        leftEdge.ContactBegan += HitRim;
        rightEdge.ContactBegan += HitRim;

        void HitRim(Contact contact)
        {
            if (contact.Other.IsTrigger || leftEdge.IsTrigger) return;
            hoopGroup.Shake(contact.Speed, contact.Other.Object.WorldPosition.Y > contact.Point.Y);
            RimHit.Listeners?.Invoke(contact);
        }
    }

    /// <summary>Adds a part whose picture has its pivot in the middle of the rim.</summary>
    static Sprite AddPart(SceneObject parent, string name, string picture, MatchSide side)
    {
        var part = parent.Add(name);
        part.Position = new(HoopGroup.RimMiddle, 0);
        return AddPicture(part, picture, side);
    }

    static Vector2 ScaleOf(float scale) => new(scale, (scale + 1) * 0.5f);

    static bool IsAlike(float a, float b) => MathF.Abs(a - b) < 1e-4f;

    void SetBoardGone(bool isGone)
    {
        _isBoardGone = isGone;
        woodenBoardRenderer.TweenAlpha(isGone ? 0.25f : 1, 0.4f);
        woodSquare.IsOn = woodSquareCollider.IsOn = !isGone;
        ShowStand();
    }

    void ShowStand()
    {
        woodenBoard.IsOn = PostBase.IsOn = Shadow.IsOn = kidsHoop is null;
        (OnBoard.Position, OnBoard.Scale) = kidsHoop is null ? (BeforeBoard.Position, Vector2.One)
            : (BeforeBoard.Position + KidsHoop.BoardPlace, new(KidsHoop.BoardSize));
        kidsHoop?.SetBoardGone(_isBoardGone);
        UpdatePhysicsMaterials();
        _gameEventManager.BasketPostStateChanged(this);
    }

    void SetRubberMode(bool isOn)
    {
        isRubberMode = isOn;
        (rightEdge.Radius, rightEdge.Offset) = isOn ? (RubberThickness, new(RubberOffset, 0)) : (RimThickness, Vector2.Zero);
        UpdatePhysicsMaterials();
        if (isMagnetMode) SetHoopEdgesMagnetMode(true);
    }

    void AdjustToScaleMod() => AnimateToScale(normalHoopScale * (_scaleMods.Count > 0 ? _scaleMods[^1].scale : 1));

    void AdjustToRotationMod() => AnimateToAngle(_rotationMods.Count > 0 ? _rotationMods[^1].rotation : 0);

    void AnimateToScale(float scale)
    {
        if (IsAlike(scale, currentHoopScale)) return;
        var isBack = IsAlike(scale, normalHoopScale);
        var seconds = !isBack ? 0.4f : currentHoopScale < normalHoopScale ? 0.5f : 0.8f;
        _scaleTweener?.Stop();
        _scaleTweener = hoopGroup.Object.TweenScale(ScaleOf(scale), seconds).Ease(isBack ? Easing.Linear : Easing.OutBack);
        currentHoopScale = scale;
    }

    void AnimateToAngle(float angle)
    {
        if (IsAlike(angle, currentTiltAngle)) return;
        var isBack = IsAlike(angle, 0);
        _rotationTweener?.Stop();
        isTiltAnimationPlaying = true;
        _rotationTweener = hoopGroup.Object.TweenRotation(angle, isBack ? 0.75f : 0.4f).Ease(isBack ? Easing.Linear : Easing.OutBack)
            .Then(() => isTiltAnimationPlaying = false);
        currentTiltAngle = angle;
    }
}
