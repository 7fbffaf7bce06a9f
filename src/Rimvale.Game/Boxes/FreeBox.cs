namespace Rimvale.Game;

/// <summary>The slot for the free boxes. Another free box is ready after each countdown, and several can be ready at once.</summary>
/// <param name="isSmall">Whether the slot is next to the quests, where there is less space than on the home screen.</param>
sealed class FreeBox(MainGameHandler game, bool isSmall = false) : BoxHandler(game)
{
    public const float Width = 336;
    public const float Height = 240;

    Label? _time;
    SceneObject? _clock;

    /// <summary>Returns a free box that can be opened, or else the one that is ready next.</summary>
    protected override BoxesSessionInfo? FindBox() => Boxes.FreeBoxes.MinBy(Boxes.GetSecondsLeft);

    protected override bool HasDetails => true;

    protected override int Count => Math.Max(1, Boxes.ReadyFreeBoxes);

    protected override void BuildContent(Area on)
    {
        (_time, _clock) = (null, null);
        var isReady = Status == BOX_STATUS.OPEN;
        on.Picture("kit/shadow").Filling(0, 10, 0, -10);
        on.Picture(isReady ? "kit/tile-leaf" : "kit/tile-dusk").Filling();
        Rays.Build(on, 9, 0.9f, isReady ? 0.9f : 0.25f, bottom: 28);
        var boxes = on.Part("Boxes").At(isSmall ? -26 : 0, isSmall ? 24 : 0);
        boxes.Object.Scale = new(isSmall ? 0.77f : 1);
        // The box that is opened next is in front of the others.
        var side = Count > 1 ? -44 : 0;
        for (var behind = Count - 1; behind > 0; behind--)
        {
            boxes.Picture("boxes/shadow").At(side + 104 * behind, -30).Object.Scale = new(0.85f);
            boxes.Picture("boxes/free").At(side + 104 * behind, 36).Object.Scale = new(0.95f);
        }
        boxes.Picture("boxes/shadow").At(side, -46).Object.Scale = new(1.05f);
        Picture = boxes.Picture("boxes/free").At(side, 28).Object;
        Picture.Scale = new(1.2f);
        var line = isSmall ? -50 : -76;
        if (isReady)
        {
            on.Words("box_open", TextStyles.Heading).Sized(on.Width - 36, 70).At(-4, line);
        }
        else
        {
            _clock = on.Picture("icons/clock", 48, 48).At(-46, line).Object;
            _time = on.Text("", TimeStyle).Sized(180, 48).At(24, line - 1);
        }
        var tag = on.Part("Free", 106, 48).At(isSmall ? 84 : 128, isSmall ? 84 : 112);
        tag.Object.Rotation = -7;
        tag.Picture("kit/shadow").Filling(0, 8, 0, -8);
        tag.Picture(isReady ? "kit/tile-gold" : "kit/tile-leaf").Filling();
        var word = tag.Words("box_free", TextStyles.Button with { Size = 28, OutlineWidth = 4 });
        tag.Width = word.Measure().X + 32;
        word.Filling(4, 0, 4, 6);
    }

    protected override void ShowDetails() => this.Tooltip("tip_free_box");

    protected override void ShowTime(long secondsLeft, int price)
    {
        if (_time is null) return;
        _time.Text = Game.timerManager.DisplayTimer(secondsLeft);
        // Keep the clock icon right in front of the text, whose width changes.
        var width = _time.Measure().X;
        _clock!.Position = _clock.Position with { X = _time.Object.Position.X - width / 2 - 32 };
    }
}
