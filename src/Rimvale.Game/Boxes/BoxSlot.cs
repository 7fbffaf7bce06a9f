namespace Rimvale.Game;

/// <summary>
/// One of the four slots for boxes won in matches: dark while the box is locked, blue during its countdown, green when it can be opened.
/// </summary>
sealed class BoxSlot(MainGameHandler game, RimvaleSeasonsHandler row, int slot) : BoxHandler(game)
{
    public const float Width = 232;
    public const float Height = 216;

    static readonly Color Faint = Color.FromHex("#D3DCEA");

    Label? _time;
    Label? _price;
    SceneObject? _clock;

    protected override bool HasHint => (Box is null ? row.FirstFreeSlot : row.SlotToStart) == slot;

    protected override bool HasDetails => true;

    protected override BoxesSessionInfo? FindBox() => row.GetBox(slot);

    protected override void BuildContent(Area on)
    {
        (_time, _price, _clock) = (null, null, null);
        if (Box is null)
        {
            on.Picture("kit/tile-empty").Filling();
            on.Picture("boxes/empty").At(0, 28).Object.Scale = new(0.8f);
            if (HasHint) on.Words("box_win_a_match", TextStyles.Text with { Fill = Faint }).Sized(204, 40).At(0, -70);
            return;
        }
        on.Picture("kit/shadow").Filling(0, 10, 0, -10);
        on.Picture(Status switch
        {
            BOX_STATUS.OPEN => "kit/tile-leaf",
            BOX_STATUS.TIMER_RUNNING => "kit/tile-sky",
            _ => "kit/tile-night",
        }).Filling();
        switch (Status)
        {
            case BOX_STATUS.OPEN:
                DrawReady(on);
                break;
            case BOX_STATUS.TIMER_RUNNING:
                DrawCounting(on);
                break;
            default:
                DrawLocked(on);
                break;
        }
        AddSticker(on, -84, 76);
    }

    protected override void ShowTime(long secondsLeft, int price)
    {
        if (_time is not null && !HasHint) _time.Text = Game.timerManager.DisplayTimer(secondsLeft);
        _price?.SetText($"{price}");
        // Let the clock tick.
        if (Status == BOX_STATUS.TIMER_RUNNING) _clock?.PunchRotation(14, 0.3f, 1).InRealTime();
    }

    protected override void ShowDetails()
    {
        if (Box is { } box) Game.OpenPanel(new BoxInfoUIHandler(box.box_type, box.entity_id, Picture) { Box = box });
    }

    void DrawReady(Area on)
    {
        Rays.Build(on, 8, 0.8f, 1, bottom: 26);
        var look = Game.CommonBoxTextureManager.GetBoxMaterialInfo(Box!.box_type);
        Place(on, $"boxes/{look.Name}-open", 4, -36, look.SlotScale * 1.1f);
        on.Words("box_open", TextStyles.Heading).Sized(216, 70).At(-4, -62);
        Sparkles.Build(on, (-76, 128, 0.7f), (92, 114, 0.9f), (96, 16, 0.7f));
    }

    void DrawCounting(Area on)
    {
        var look = Game.CommonBoxTextureManager.GetBoxMaterialInfo(Box!.box_type);
        Place(on, $"boxes/{look.Name}", 0, 0, look.SlotScale);
        _clock = on.Picture("icons/clock", 48, 48).At(-78, -32).Object;
        _time = on.Text("", TimeStyle).Sized(146, 48).At(25, -33);
        on.Picture("kit/bar-track", 112, 32).At(0, -76);
        on.Picture("icons/gem", 30, 30).At(-30, -76);
        _price = on.Text("", TextStyles.Button with { Size = 28, OutlineWidth = 4 }).Sized(70, 34).At(14, -75);
    }

    void DrawLocked(Area on)
    {
        var look = Game.CommonBoxTextureManager.GetBoxMaterialInfo(Box!.box_type);
        Place(on, $"boxes/{look.Name}", 0, -32, look.SlotScale);
        on.Picture("icons/lock", 62, 62).At(62, -8);
        _time = HasHint
            ? on.Words("box_tap_to_start", TextStyles.Button with { Size = 28, OutlineWidth = 5 }).Sized(216, 44).At(0, -69)
            : on.Text("", TimeStyle).Sized(200, 48).At(0, -69);
    }

    void Place(Area on, string picture, float x, float y, float scale)
    {
        Picture = on.Picture(picture).Object;
        (Picture.Position, Picture.Scale) = (new(x, y), new(scale));
    }
}
