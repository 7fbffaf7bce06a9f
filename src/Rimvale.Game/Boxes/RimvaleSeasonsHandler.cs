namespace Rimvale.Game;

/// <summary>The boxes at home: four slots for those won in matches, and the free one.</summary>
public sealed class RimvaleSeasonsHandler(MainGameHandler game) : Component, IUIParent
{
    const int BOX_SLOT_COUNT = BoxesSessionInfo.Slots;

    // Points from the middle of the screen.
    const float FirstSlotX = -284;
    const float SlotY = -408;
    const float Step = 248;
    static readonly Vector2 FreePlace = new(-560, 236);

    readonly List<BoxHandler> boxes = [];
    long _second;

    /// <summary>The first locked box, unless another box is counting down: only one can.</summary>
    public int? SlotToStart { get; private set; }

    /// <summary>The first slot without a box.</summary>
    public int? FirstFreeSlot { get; private set; }

    /// <summary>The pictures that home begins with.</summary>
    public static IEnumerable<string> Pictures =>
    [
        .. BoxLook.All.SelectMany(static look => (string[])[$"boxes/{look.Name}", $"boxes/{look.Name}-open"]), "boxes/empty",
        "boxes/free", "boxes/shadow",
        "boxes/court-sticker", "home/rays", "icons/clock", "icons/lock", "icons/gem", "icons/sparkle", "kit/tile-empty",
        "kit/tile-leaf", "kit/tile-sky", "kit/tile-night", "kit/tile-dusk", "kit/tile-gold", "kit/bar-track", "kit/shadow",
    ];

    /// <summary>What the player taps on to open the box in a slot, or to see more of it.</summary>
    public Button ButtonOf(int slot) => boxes[slot - 1].Button;

    /// <summary>Gives the box that is seen in a slot. Before their last lesson, players see none but the one with which they learn to open them.</summary>
    public BoxesSessionInfo? GetBox(int slot) => game.rewardBoxes.GetBox(slot) is { } box
        && (!game.IsLessonPending(TutorialType.POWER_CARD) || game.rewardBoxes.IsFirst(box)) ? box : null;

    protected override void OnCreated()
    {
        Look();
        Listen(game.rewardBoxes.OnBoxesChanged, Look);
        for (var slot = 1; slot <= BOX_SLOT_COUNT; slot++)
        {
            var place = this.Part($"Slot{slot}", BoxSlot.Width, BoxSlot.Height).At(FirstSlotX + Step * (slot - 1), SlotY);
            Add(place, new BoxSlot(game, this, slot), 0.08f + 0.04f * slot);
        }
        // Once players know of quests, it lies there.
        if (!game.rgVDDataHolder.CanShowQuestButton())
            Add(this.Part("FreeBox", FreeBox.Width, FreeBox.Height).At(FreePlace.X, FreePlace.Y), new FreeBox(game), 0.08f);
        DropNewBox();
    }

    protected override void OnFrame()
    {
        // Before the slots, which look once a second too.
        var now = game.serverTimer.ServerTimeStamp;
        if (now == _second) return;
        _second = now;
        Look();
    }

    void Add(Area place, BoxHandler box, float delay)
    {
        boxes.Add(place.Object.Add(box));
        place.Object.Scale = new(0.6f);
        place.Object.TweenScale(1, 0.3f).Ease(Easing.OutBack).Delay(SceneSwitcher.Dawn + delay).InRealTime();
    }

    /// <summary>Finds out what the player can do next.</summary>
    void Look()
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

    /// <summary>What the last match brought falls into its slot, once.</summary>
    void DropNewBox()
    {
        var run = game.runTimeInfoHandler;
        if (game.rewardBoxes.MatchBox is not { } won || ReferenceEquals(won, run.SeenMatchBox)) return;
        run.SeenMatchBox = won;
        boxes.Find(box => ReferenceEquals(box.Box, won))?.Drop(0.7f);
    }
}
