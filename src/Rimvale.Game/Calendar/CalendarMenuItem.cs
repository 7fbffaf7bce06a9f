namespace Rimvale.Game;

/// <summary>
/// The button for the calendar on the home screen, with the time until the next reward, and a badge while today's can be claimed.
/// </summary>
/// <param name="open">Opens the calendar.</param>
public sealed class CalendarMenuItem(MainGameHandler game, Action open) : Component, IUIParent
{
    public const float Width = 336;
    public const float Height = 104;

    NoticeBadge _badge = null!;
    Area? _clock;
    long _end = -1;

    protected override void OnCreated()
    {
        Object.Get<Area>().MakeButton(open);
        this.Picture("kit/shadow").Filling(0, 10, 0, -10);
        this.Picture("kit/tile-dusk").Filling();
        var icon = this.Picture("icons/calendar").At(-98, 14).Object;
        (icon.Rotation, icon.Scale) = (6, new(1.16f));
        this.Words("calendar", TextStyles.Button).Sized(176, 48).At(70, 19).Align = Align.Start;
        _badge = this.Badge().At(158, 44);
        Listen(game.Calendar.OnChanged, Show);
        Show();
    }

    void Show()
    {
        _badge.Count = game.Calendar.Today.CanClaim ? 1 : 0;
        var end = game.Calendar.NextReward;
        if (end == _end) return;
        _end = end;
        _clock?.Object.Destroy();
        _clock = null;
        // No further reward follows this month.
        if (end is 0) return;
        _clock = this.Part("Clock").At(-18, -17);
        var time = TimeLeft.Build(_clock, game, end, "", TextStyles.TextOnDark with { Size = 24, Weight = FontWeight.SemiBold });
        (time.Object.Get<Area>().Pivot, time.Object.Position) = (new(0, 0.5f), Vector2.Zero);
    }
}
