namespace Rimvale.Game;

/// <summary>
/// Tiles side by side, of which one stands in the middle. A drag, an arrow key or a tap on the next tile moves them by one. Stages are the
/// tiles' places, from 1.
/// </summary>
/// <param name="distanceBetweenTwoStages">In points.</param>
public sealed class ScrollItemParent(float distanceBetweenTwoStages) : Component, IUIParent, IDragBegin, IDrag, IDragEnd, ITouchShape
{
    /// <summary>How far a finger draws, in points, before the next tile comes.</summary>
    const float DRAG_THRESHOLD = 150;

    const float RESCALE_ANIM_TIME = 0.45f;
    const float BackSeconds = 0.2f;

    readonly List<ScrollItem> _scrollItems = [];
    Pointer? _finger;
    Tween? _motion;

    // The stage in the middle, also between two of them.
    float _place = 1;

    /// <summary>Another tile is in the middle, or on its way there.</summary>
    public event Action? StageChanged;

    public IReadOnlyList<ScrollItem> scrollItems => _scrollItems;

    public int currentStage { get; private set; } = 1;

    public int numberOfStages => _scrollItems.Count;

    public ScrollItem? Current => _scrollItems.ElementAtOrDefault(currentStage - 1);

    /// <summary>How far down a finger takes hold of the tiles, in points from their middle. What lies further down is for others.</summary>
    public float Lowest { get; init; } = float.NegativeInfinity;

    /// <summary>Whether the player can move the tiles.</summary>
    public bool canDrag { get; set; } = true;

    /// <summary>Adds a tile at the end.</summary>
    public ScrollItem Add(string name, float height)
    {
        // A finger takes hold of a tile's whole place.
        var area = this.Part(name, distanceBetweenTwoStages, height);
        area.TakesTouches = true;
        var item = area.Object.Add(new ScrollItem { parentDelegate = this });
        _scrollItems.Add(item);
        Place(item, _scrollItems.Count);
        return item;
    }

    /// <summary>Takes a tile out, and those behind it move up.</summary>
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

    /// <summary>Brings a tile to the middle.</summary>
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
    /// Moves by one: on with a negative direction, as if a finger drew the tiles to the left, and back with a positive one.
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
        // One drag is one step, however far it goes.
        _finger = null;
        var before = currentStage;
        MoveStageItems(Math.Sign(dragAmount));
        if (currentStage == before) Settle(BackSeconds);
    }

    public void OnDragEnd(Pointer pointer)
    {
        if (pointer == _finger) EndDrag();
    }

    /// <summary>Moves by an arrow key. Answers whether it was one.</summary>
    public bool Take(Stroke stroke)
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

/// <summary>The place of a tile among others.</summary>
public sealed class ScrollItem : Component, IUIParent, IPointerStep, ITouchShape
{
    public required ScrollItemParent parentDelegate { get; init; }

    /// <summary>Tells that the tile has moved.</summary>
    public event Action? Moved;

    /// <summary>What the tile is made of. Only in the middle it can be touched.</summary>
    public Area Face { get; private set; } = null!;

    /// <summary>On which side of the middle it stands: 0 there, -1 at the next place to the left or further.</summary>
    public float Side { get; private set; }

    /// <summary>How near it is to the middle: 1 there, 0 at the next place or further.</summary>
    public float Nearness => 1 - MathF.Abs(Side);

    public int stageNumber => parentDelegate.StageOf(this);

    public bool Takes(Vector2 point) => parentDelegate.Takes(point);

    public void OnPointerClick(Pointer pointer)
    {
        // Only the next ones are near enough to be meant.
        if (parentDelegate.canDrag && Math.Abs(stageNumber - parentDelegate.currentStage) == 1)
            parentDelegate.MoveToParticularStage(stageNumber);
    }

    protected override void OnCreated() => Face = this.Part("Face");

    internal void Show(float side)
    {
        Side = side;
        Face.IgnoresTouches = stageNumber != parentDelegate.currentStage;
        Moved?.Invoke();
    }
}
