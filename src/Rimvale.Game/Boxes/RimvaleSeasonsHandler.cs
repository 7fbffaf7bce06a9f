namespace Rimvale.Game;

/// <summary>The boxes on the home screen: four slots for boxes won in matches, and the free box until the player has quests.</summary>
public sealed class RimvaleSeasonsHandler(MainGameHandler game) : Component, IUIParent
{
    const int BOX_SLOT_COUNT = BoxesSessionInfo.Slots;

    // Positions and distances, in points. Positions are relative to the middle of the screen.
    const float FirstSlotX = -284;
    const float SlotY = -408;
    const float Step = 248;
    static readonly Vector2 FreePlace = new(-560, 236);

    readonly List<BoxHandler> boxes = [];
    long _second;

    /// <summary>
    /// The first slot with a locked box. Null if there is none, or if another box is counting down, because only one can.
    /// </summary>
    public int? SlotToStart { get; private set; }

    /// <summary>The first slot without a box, or null.</summary>
    public int? FirstFreeSlot { get; private set; }

    /// <summary>The images for this part of the home screen, for loading them before it opens.</summary>
    public static IEnumerable<string> Pictures =>
    [
        .. BoxLook.All.SelectMany(static look => (string[])[$"boxes/{look.Name}", $"boxes/{look.Name}-open"]), "boxes/empty",
        "boxes/free", "boxes/shadow",
        "boxes/court-sticker", "home/rays", "icons/clock", "icons/lock", "icons/gem", "icons/sparkle", "kit/tile-empty",
        "kit/tile-leaf", "kit/tile-sky", "kit/tile-night", "kit/tile-dusk", "kit/tile-gold", "kit/bar-track", "kit/shadow",
    ];

    /// <summary>Returns the button that opens the box in a slot, or shows its details.</summary>
    public Button ButtonOf(int slot) => boxes[slot - 1].Button;

    /// <summary>
    /// Returns the box that is shown in a slot, or null. Until the lesson about power cards is finished, players see only the box with
    /// which they learn to open boxes.
    /// </summary>
    public BoxesSessionInfo? GetBox(int slot) => game.rewardBoxes.GetBox(slot) is { } box
        && (!game.IsLessonPending(TutorialType.POWER_CARD) || game.rewardBoxes.IsFirst(box)) ? box : null;

    protected override void OnCreated()
    {
        UpdateHints();
        Listen(game.rewardBoxes.OnBoxesChanged, UpdateHints);
        for (var slot = 1; slot <= BOX_SLOT_COUNT; slot++)
        {
            var place = this.Part($"Slot{slot}", BoxSlot.Width, BoxSlot.Height).At(FirstSlotX + Step * (slot - 1), SlotY);
            Add(place, new BoxSlot(game, this, slot), 0.08f + 0.04f * slot);
        }
        // When the player has quests, the free box is on the quests panel instead.
        if (!game.rgVDDataHolder.CanShowQuestButton())
            Add(this.Part("FreeBox", FreeBox.Width, FreeBox.Height).At(FreePlace.X, FreePlace.Y), new FreeBox(game), 0.08f);
        DropNewBox();
    }

    protected override void OnFrame()
    {
        // Update SlotToStart and FirstFreeSlot before the slots read them, which they do once a second.
        var now = game.serverTimer.ServerTimeStamp;
        if (now == _second) return;
        _second = now;
        UpdateHints();
    }

    void Add(Area place, BoxHandler box, float delay)
    {
        boxes.Add(place.Object.Add(box));
        place.Object.Scale = new(0.6f);
        place.Object.TweenScale(1, 0.3f).Ease(Easing.OutBack).Delay(SceneSwitcher.FadeInDelay + delay).InRealTime();
    }

    /// <summary>Updates which slots show the player what to do next.</summary>
    void UpdateHints()
    {
        var state = game.rewardBoxes;
        (SlotToStart, FirstFreeSlot) = (null, null);
        for (var slot = BOX_SLOT_COUNT; slot >= 1; slot--)
        {
            var status = state.GetStatus(GetBox(slot));
            if (status == BOX_STATUS.EMPTY) FirstFreeSlot = slot;
            else if (status == BOX_STATUS.LOCKED) SlotToStart = slot;
        }
        if (state.IsAnyRewardBoxTimerRunning) SlotToStart = null;
    }

    /// <summary>Lets the box that was won in the last match fall into its slot, once.</summary>
    void DropNewBox()
    {
        var run = game.runTimeInfoHandler;
        if (game.rewardBoxes.MatchBox is not { } won || ReferenceEquals(won, run.SeenMatchBox)) return;
        run.SeenMatchBox = won;
        boxes.Find(box => ReferenceEquals(box.Box, won))?.Drop(0.7f);
    }
}
