/*
 * Lays the courts out as columns on one long strip, which moves sideways behind a window that
 * clips it to five columns. OnCreated builds the window, the first five columns and the two hidden
 * arrows. ProfilePanel calls Arrive once its slide-in time is over, which adds the other columns
 * and reveals the right arrow. From then on, each arrow moves the strip through Turn and gives way
 * to the opposite arrow.
 */
namespace Rimvale.Game;

/// <summary>The trophies that the player has won and lost on each court, five courts at a time.</summary>
public sealed class CupsPanel(MainGameHandler game) : Component, IUIParent
{
    const int OnPage = 5;
    const float Step = 214;
    const float PageWidth = OnPage * Step;
    const float TurnSeconds = 0.25f;

    static readonly TextStyle WonStyle = TextStyles.Text with { Weight = FontWeight.Bold, Fill = Color.FromHex("#1F9E4B") };
    static readonly TextStyle LostStyle = WonStyle with { Fill = Color.FromHex("#B92850") };

    Area _pages = null!;
    SameSizeLabels _names = null!;
    Button? _leftButton;
    Button? _rightButton;
    Tween? _turn;

    List<WagerGateWayInfo> Courts => game.rgVDDataHolder.itemListInfo;

    /// <summary>
    /// Adds the remaining courts and the arrow that leads to them. The panel opens faster because they are added only now.
    /// </summary>
    public void Arrive()
    {
        // Call this only once after OnCreated, because a second call would add the same columns
        // again. With five courts or fewer the loop adds nothing.
        for (var i = OnPage; i < Courts.Count; i++) Add(i);
        Show(_rightButton);
    }

    /// <summary>Scrolls to the first courts.</summary>
    public void Left() => Turn(0, _leftButton, _rightButton);

    /// <summary>Scrolls to the last courts.</summary>
    public void Right() => Turn(-PageWidth, _rightButton, _leftButton);

    protected override void OnCreated()
    {
        this.Picture("icons/trophy", 56, 56).AtTopLeft(652, 650);
        var heading = this.Words("profile_cups", TextStyles.Button).Sized(600, 52).AtTopLeft(720, 652);
        heading.Align = Align.Start;
        var window = this.Part("Window", PageWidth, 250).AtTopLeft(647, 716);
        window.ClipsContent = true;
        _pages = window.Part("Pages", PageWidth, 250);
        _names = _pages.Object.Add<SameSizeLabels>();
        for (var i = 0; i < Math.Min(OnPage, Courts.Count); i++) Add(i);
        // Without a second page both arrows stay null, which Show and Turn accept.
        if (Courts.Count <= OnPage) return;
        _leftButton = AddArrow("icons/chevron-left", 612, Left);
        _rightButton = AddArrow("icons/chevron-right", 1776, Right);
    }

    void Add(int place)
    {
        // Places count from the middle of the first page: place 0 is at -428, place 2 at 0. Place
        // 5 is at 642, so moving the strip by -1070 brings it to -428, where place 0 was.
        var (court, x) = (Courts[place], Step * (place - (OnPage - 1) / 2f));
        var room = game.gameSessionManager.Rooms.Find(room => room.room_id == court.ID);
        var picture = _pages.Picture(game.menuResourceManagement.GetWagerGateWayAsset(court.ID).UnLockedSprite);
        (picture.Object.Position, picture.Object.Scale) = (new(x, 37), new(0.3f));
        // A court without a room in the session is tinted and gets a lock, and both its counts are
        // 0.
        if (room is null)
        {
            picture.Color = WagerGateWayAssets.LockColor;
            _pages.Picture("icons/lock", 56, 56).At(x, 37);
        }
        _names.Add(_pages.Text(court.Name).Sized(Step - 14, 40).At(x, -55));
        // Each count is 93 wide. This one ends at x - 8 and the lost one starts at x + 8, which
        // leaves a gap of 16.
        var won = _pages.Text($"+{room?.trophies_won ?? 0:N0}", WonStyle).Sized(Step / 2 - 14, 40).At(x - Step / 4 - 1, -93);
        var lost = _pages.Text($"−{room?.trophies_lost ?? 0:N0}", LostStyle).Sized(Step / 2 - 14, 40).At(x + Step / 4 + 1, -93);
        (won.Align, lost.Align) = (Align.End, Align.Start);
    }

    Button AddArrow(string icon, float x, Action turn)
    {
        var arrow = this.RoundButton(icon, "secondary", turn).AtTopLeft(x - 40, 764);
        (arrow.Object.Scale, arrow.Object.IsOn) = (Vector2.Zero, false);
        return arrow;
    }

    void Turn(float x, Button? from, Button? to)
    {
        // A tap during a turn would otherwise leave two tweens moving the strip. The new one
        // starts from wherever the strip is.
        _turn?.Stop();
        _turn = _pages.Object.TweenPosition(new(x, _pages.Object.Position.Y), TurnSeconds).Ease(Easing.InOutQuad).InRealTime();
        if (from is not null) from.Object.IsOn = false;
        Show(to);
    }

    static void Show(Button? arrow)
    {
        if (arrow is null) return;
        (arrow.Object.IsOn, arrow.Object.Scale) = (true, Vector2.Zero);
        arrow.Object.TweenScale(0.9f, 0.2f).Ease(Easing.OutBack).InRealTime();
    }
}
