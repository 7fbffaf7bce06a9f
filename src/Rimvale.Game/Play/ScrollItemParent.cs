namespace Rimvale.Game;

/// <summary>
/// A row of tiles, one of which is in the middle. A drag, an arrow key or a tap on a neighbouring tile moves the row by one. Stages are the
/// tiles' positions in the row, from 1.
/// </summary>
/// <param name="distanceBetweenTwoStages">The distance between the centres of two tiles, in points.</param>
public sealed class ScrollItemParent(float distanceBetweenTwoStages) : Component, IUIParent, IDragBegin, IDrag, IDragEnd, ITouchShape
{
    /// <summary>How far a finger must drag the tiles until the next one moves to the middle, in points.</summary>
    const float DRAG_THRESHOLD = 150;

    const float RESCALE_ANIM_TIME = 0.45f;
    const float BackSeconds = 0.2f;

    readonly List<ScrollItem> _scrollItems = [];
    Pointer? _finger;
    Tween? _motion;

    // The stage that is in the middle, or a value between two stages while the tiles are moving.
    float _place = 1;

    /// <summary>Raised when another tile moves to the middle, and when a tile was removed.</summary>
    public event Action? StageChanged;

    public IReadOnlyList<ScrollItem> scrollItems => _scrollItems;

    public int currentStage { get; private set; } = 1;

    public int numberOfStages => _scrollItems.Count;

    public ScrollItem? Current => _scrollItems.ElementAtOrDefault(currentStage - 1);

    /// <summary>
    /// Touches below this height don't move the tiles, because other controls may be there. In points from the tiles' centre.
    /// </summary>
    public float Lowest { get; init; } = float.NegativeInfinity;

    /// <summary>Whether the player can move the tiles. During a lesson they can't, because the hand points at the middle tile.</summary>
    public bool canDrag => MainGameHandler.Find(Host) is not { IsInLesson: true };

    /// <summary>Adds a tile at the end.</summary>
    public ScrollItem Add(string name, float height)
    {
        // The areas of the tiles touch each other, so that the player can also drag the row by the gaps between the tiles.
        var area = this.Part(name, distanceBetweenTwoStages, height);
        area.TakesTouches = true;
        var item = area.Object.Add(new ScrollItem { parentDelegate = this });
        _scrollItems.Add(item);
        Place(item, _scrollItems.Count);
        return item;
    }

    /// <summary>Removes a tile. The following ones close the gap.</summary>
    public void Remove(ScrollItem item)
    {
        var stage = StageOf(item);
        if (stage == 0) return;
        _scrollItems.RemoveAt(stage - 1);
        item.Object.Destroy();
        if (stage < currentStage || currentStage > numberOfStages)
        {
            currentStage = Math.Max(1, currentStage - 1);
            _place = Math.Max(1, _place - 1);
        }
        EndDrag();
        Settle(RESCALE_ANIM_TIME);
        StageChanged?.Invoke();
    }

    public bool Takes(Vector2 point) => point.Y >= Lowest;

    public int StageOf(ScrollItem item) => _scrollItems.IndexOf(item) + 1;

    /// <summary>Moves a tile to the middle.</summary>
    public void MoveToParticularStage(int stage, bool isAtOnce = false)
    {
        stage = Math.Clamp(stage, 1, Math.Max(1, numberOfStages));
        var isOther = stage != currentStage;
        currentStage = stage;
        if (isAtOnce)
        {
            _motion?.Stop();
            MoveTo(stage);
        }
        else
        {
            Settle(RESCALE_ANIM_TIME);
        }
        if (isOther) StageChanged?.Invoke();
    }

    /// <summary>
    /// Moves the row by one stage: to the next tile with a negative direction, as if a finger dragged the row to the left, and to the
    /// previous one with a positive direction.
    /// </summary>
    public void MoveStageItems(int direction) => MoveToParticularStage(currentStage - Math.Sign(direction));

    public void OnDragBegin(Pointer pointer)
    {
        if (_finger is not null || !canDrag) return;
        _finger = pointer;
        _motion?.Stop();
    }

    public void OnDrag(Pointer pointer)
    {
        if (pointer != _finger) return;
        var dragAmount = pointer.Point.X - pointer.Start.X;
        if (MathF.Abs(dragAmount) <= DRAG_THRESHOLD)
        {
            MoveTo(currentStage - dragAmount / distanceBetweenTwoStages);
            return;
        }
        // Ignore the rest of this drag: a drag moves the row by one stage at most, however long it is.
        _finger = null;
        var before = currentStage;
        MoveStageItems(Math.Sign(dragAmount));
        if (currentStage == before) Settle(BackSeconds);
    }

    public void OnDragEnd(Pointer pointer)
    {
        if (pointer == _finger) EndDrag();
    }

    /// <summary>Moves the row by one stage if the left or right arrow key was pressed. Returns false for other keys.</summary>
    public bool TryHandleKey(Stroke stroke)
    {
        if (stroke.Key is not (Key.Left or Key.Right)) return false;
        if (canDrag) MoveStageItems(stroke.Key == Key.Left ? 1 : -1);
        return true;
    }

    protected override void OnSwitchedOff() => EndDrag();

    void EndDrag()
    {
        if (_finger is null) return;
        _finger = null;
        Settle(BackSeconds);
    }

    void Settle(float seconds)
    {
        _motion?.Stop();
        _motion = Object.TweenNumber(_place, currentStage, seconds, MoveTo).Ease(Easing.OutCubic).InRealTime();
    }

    void MoveTo(float place)
    {
        _place = place;
        for (var i = 0; i < _scrollItems.Count; i++) Place(_scrollItems[i], i + 1);
    }

    void Place(ScrollItem item, int stage)
    {
        var away = stage - _place;
        item.Object.Position = new(away * distanceBetweenTwoStages, 0);
        item.Show(Math.Clamp(away, -1, 1));
    }
}

/// <summary>A tile in a <see cref="ScrollItemParent"/>.</summary>
public sealed class ScrollItem : Component, IUIParent, IPointerStep, ITouchShape
{
    public required ScrollItemParent parentDelegate { get; init; }

    /// <summary>Raised when the tile has moved.</summary>
    public event Action? Moved;

    /// <summary>The tile's contents. They receive touches only while the tile is in the middle.</summary>
    public Area Face { get; private set; } = null!;

    /// <summary>
    /// On which side of the middle the tile is: 0 in the middle, -1 one place or more to the left, 1 one place or more to the right.
    /// </summary>
    public float Side { get; private set; }

    /// <summary>How close the tile is to the middle: 1 in the middle, 0 one place or more away from it.</summary>
    public float Nearness => 1 - MathF.Abs(Side);

    public int stageNumber => parentDelegate.StageOf(this);

    public bool Takes(Vector2 point) => parentDelegate.Takes(point);

    public void OnPointerClick(Pointer pointer)
    {
        // Of the tiles beside the middle one, only the two nearest react to clicks.
        if (parentDelegate.canDrag && Math.Abs(stageNumber - parentDelegate.currentStage) == 1)
            parentDelegate.MoveToParticularStage(stageNumber);
    }

    protected override void OnCreated() => Face = this.Part("Face");

    internal void Show(float side)
    {
        Side = side;
        Face.SubtreeIgnoresTouches = stageNumber != parentDelegate.currentStage;
        Moved?.Invoke();
    }
}
