using System.Globalization;

namespace Rimvale.Game;

/// <summary>
/// The card of a court. A locked court has a bar with the trophies that the player needs to open it. An open court has a bar with the
/// player's progress there, but only in the middle of the screen.
/// </summary>
public sealed class WagerGateWayItem(MainGameHandler game, WagerGateWayInfo stagesInfo, Action onClickItem) : Component
{
    const float ShakeSeconds = 0.4f;

    // The phases of the unlocking animation, in seconds from its start.
    const float LockOpens = 0.3f;
    const float LockFalls = 0.6f;
    const float ColorsAreBack = 1.8f;
    const float IsDone = 3.9f;

    static readonly Color Aside = Color.FromHex("#B3A8D6");

    ScrollItem _place = null!;
    Sprite _picture = null!;
    Area _plate = null!;
    Sprite _bright = null!;
    Label _name = null!;
    Area _bar = null!;
    ProgressBar _progress = null!;
    Label _count = null!;
    float _countWidth;
    Sprite _lock = null!;
    bool? _wasInMiddle;

    // How much the picture is darkened because the court can't be played yet, from 0 to 1.
    float _darkness;

    public WagerGateWayInfo stagesInfo { get; } = stagesInfo;

    /// <summary>Whether the court has no picture yet.</summary>
    public bool IsComingSoon { get; private set; }

    public bool IsLocked { get; private set; }

    GameSessionManager Session => game.gameSessionManager;

    /// <summary>Updates the card to the player's current progress and the available images.</summary>
    public void Refresh()
    {
        var assets = game.menuResourceManagement.GetWagerGateWayAsset(stagesInfo.ID);
        IsComingSoon = !game.menuResourceManagement.IsRoomEnabled(stagesInfo.ID);
        Draw(assets.UnLockedSprite);
        IsLocked = !IsOpen(Session, stagesInfo);
        _lock.Object.IsOn = IsLocked && !IsComingSoon;
        _darkness = IsLocked || IsComingSoon ? 1 : 0;
        var (has, needs) = IsLocked
            ? (Session.HudInfo.trophies, stagesInfo.Cost[0].UnlockTrophies)
            : (Math.Min(Session.FindRoom(stagesInfo.ID)?.EarnedTrophies ?? 0, stagesInfo.rewards[0].MaxTrophys),
                stagesInfo.rewards[0].MaxTrophys);
        _progress.Value = needs == 0 ? 1 : (float)has / needs;
        _count.Text = $"{has.ToString(CultureInfo.CurrentCulture)}/{needs.ToString(CultureInfo.CurrentCulture)}";
        _countWidth = _count.Measure().X;
        _wasInMiddle = null;
        Show();
    }

    /// <summary>Whether the player may play on a court.</summary>
    public static bool IsOpen(GameSessionManager session, WagerGateWayInfo court) =>
        session.IsRoomUnlockedFromServer(court.ID) || session.HudInfo.trophies >= court.Cost[0].UnlockTrophies;

    /// <summary>Returns a text with the court's number, such as "Court 3".</summary>
    public static Wording NumberOf(WagerGateWayInfo court) => new("court_number", Parameter: court.Index + 1);

    /// <summary>Shakes the lock.</summary>
    public Tween Shake() => _lock.Object.PunchRotation(14, ShakeSeconds).InRealTime();

    /// <summary>Plays the unlocking animation: the lock springs open and falls, and the court's colours return.</summary>
    public IEnumerator<Wait> Unlock()
    {
        _lock.Object.IsOn = true;
        _darkness = 1;
        Show();
        yield return Wait.RealSeconds(LockOpens);
        SoundManager.Of(Host).playSound(SoundId.SOUND_ID_BOX_TAP_OPEN);
        _lock.Object.PunchScale(new(0.5f), LockFalls - LockOpens, swings: 1).InRealTime();
        yield return Wait.RealSeconds(LockFalls - LockOpens);
        _lock.Object.TweenPosition(_lock.Object.Position - new Vector2(-60, 1100), 0.6f).Ease(Easing.InQuad).InRealTime();
        _lock.Object.TweenRotation(-160, 0.6f).InRealTime();
        Object.TweenNumber(1, 0, ColorsAreBack - LockFalls, darkness =>
        {
            _darkness = darkness;
            ShowLight();
        }).InRealTime();
        yield return Wait.RealSeconds(ColorsAreBack - LockFalls);
        SoundManager.Of(Host).playSound(SoundId.SOUND_ID_FEEDBACK_POSITIVE);
        _lock.Object.IsOn = false;
        _picture.Object.PunchScale(new(0.04f), 0.5f, swings: 1).InRealTime();
        yield return Wait.RealSeconds(IsDone - ColorsAreBack);
    }

    protected override void OnCreated()
    {
        _place = Object.Get<ScrollItem>();
        var face = _place.Face;
        var card = face.Part("Court", 656, 356).At(0, 156);
        _picture = card.Picture(game.menuResourceManagement.GetWagerGateWayAsset(stagesInfo.ID).UnLockedSprite);
        card.MakeButton(onClickItem);
        _lock = face.Picture("icons/lock");

        _plate = face.Part("Plate", 512, 136);
        _plate.Picture("kit/shadow").Filling(0, 10, 0, -10);
        _plate.Picture("kit/tile-night").Filling();
        _bright = _plate.Picture("kit/tile-dusk").Filling();
        _name = _plate.Text("", TextStyles.Button);
        _bar = _plate.Part("Trophies");
        _progress = _bar.Bar(100, "gold").Filling();
        _bar.Picture("icons/trophy", 60, 60).AtLeft(-34, 2);
        _count = _plate.Text("", TextStyles.Button with { Size = 28 });
        _count.Align = Align.End;
        _place.Moved += Show;
        Refresh();
        Listen(game.assetBundleManager.OnStageAssetsLoadCompletion, (name, _) =>
        {
            if (name == stagesInfo.ID) Refresh();
        });
    }

    void Show()
    {
        var near = _place.Nearness;
        // If the court is beside the middle one, shift its texts towards the middle. Otherwise, they would leave the screen.
        var lean = -_place.Side * 160;
        _picture.Object.Parent!.Scale = new(float.Lerp(0.9f, 1.2f, near));
        ShowLight();

        var hasBar = (IsLocked || near > 0.5f) && !IsComingSoon;
        var size = Vector2.Lerp(hasBar ? new(328, 126) : new(308, 72), hasBar ? new(512, 136) : new(512, 80), near);
        var top = float.Lerp(42, 0, near);
        _plate.SetSize(size);
        _plate.Object.Position = new(lean, top - size.Y / 2);
        _bright.Alpha = near;
        _bar.Object.IsOn = _count.Object.IsOn = hasBar;
        _name.Sized(size.X - 48, hasBar ? 52 : size.Y - 24).At(0, hasBar ? size.Y / 2 - float.Lerp(32, 40, near) : 4);
        _name.Size = float.Lerp(28, 36, near);
        if (hasBar)
        {
            // The bar takes the width that the count beside it leaves.
            var bar = size.X - 56 - 12 - _countWidth - 28;
            _bar.Sized(bar, 32).At(-size.X / 2 + 56 + bar / 2, -size.Y / 2 + 44);
            _count.Sized(_countWidth + 4, 40).At(size.X / 2 - 28 - _countWidth / 2, -size.Y / 2 + 45);
        }
        _lock.Object.Position = new(lean, float.Lerp(122, 184, near));
        _lock.Object.Scale = new(float.Lerp(1.2f, 1.76f, near));

        var isInMiddle = near > 0.5f;
        if (isInMiddle == _wasInMiddle) return;
        _wasInMiddle = isInMiddle;
        var texts = LocalizationManager.Of(Host);
        _name.Text = IsComingSoon ? texts.GetText("coming_soon")
            : isInMiddle && !IsLocked ? $"{NumberOf(stagesInfo).In(texts)} · {stagesInfo.Name}" : stagesInfo.Name;
    }

    void Draw(Picture picture)
    {
        _picture.Picture = picture;
        var area = _picture.Object.Get<Area>();
        area.SetSize(picture.Size);
        area.Pivot = picture.Pivot / picture.Size;
        _picture.Object.Position = Vector2.Zero;
    }

    void ShowLight() =>
        _picture.Color = Color.Mix(Color.Mix(Aside, Color.White, _place.Nearness), WagerGateWayAssets.LockColor, _darkness);
}
