using System.Globalization;

namespace Rimvale.Match;

/// <summary>
/// How a card looks in a match: in its rack, where colour rises in it until it is ready, and below a name while it works. It hears the
/// player's presses.
/// </summary>
public sealed class CardLook : Component
{
    const float Unit = DesignSheet.UnitsPerPoint;

    // Points of the card itself.
    const float Width = 100;
    const float Height = 140;

    const float LockedScale = 0.92f;
    const float ReadyScale = 1.05f;
    const float OpponentScale = 0.55f;
    const float WorkingScale = 0.8f;

    // Match seconds.
    const float Shrink = 0.3f;
    const float Rise = 0.55f;
    const float LastSeconds = 3;

    // Middles on the design sheet.
    static readonly Vector2[] OwnPlaces = [new(1556, 946), new(1692, 958), new(1828, 958)];
    static readonly Vector2[] OpponentPlaces = [new(70, 1006), new(148, 1006), new(226, 1006)];

    static readonly Color Veil = Palette.Night.WithAlpha(0.8f);
    static readonly TextStyle Number = TextStyles.TextOnDark with { Size = 26, Weight = FontWeight.Bold };

    Sprite _frame = null!;
    SceneObject? _front;
    SceneObject? _back;
    Box _veil = null!;
    Sprite _glow = null!;
    SceneObject _lock = null!;
    Label _points = null!;
    SceneObject _ring = null!;
    Sprite _ringFill = null!;
    Label _time = null!;
    int _shownTime = -1;
    bool _wasLocked = true;
    bool _isWorking;
    bool _isPressed;
    Tween? _size;

    public required Card Card { get; init; }

    GameManager Game => Card.gameManager;

    bool IsOwn => !Card.isEnemyCard;

    /// <summary>Comes up out of the rack.</summary>
    /// <param name="delay">Match seconds.</param>
    public void ComeUp(float delay = 0)
    {
        var place = Place;
        Object.Position = place - new Vector2(0, 240 * Unit);
        Object.TweenPosition(place, Seconds(0.5f)).Ease(Easing.OutBack).Delay(Seconds(delay));
        if (IsOwn) After(Seconds(delay), () => Game.audioManager.PlayOneShotSFX(Sounds.CardUp.Next, 0.5f));
    }

    /// <summary>Points fly here from the hoop.</summary>
    public void Receive(int points, Action landed)
    {
        var from = Game.worldSimulation.basketPost.GetHoopMiddlePosition();
        var spark = Object.Parent!.Add("Points");
        spark.WorldPosition = from;
        spark.Depth = -2;
        spark.Add(new Sprite { Picture = Host.Art["match/spark"] });
        spark.Add(new Trail { Seconds = 0.25f, Width = 0.22f, EndWidth = 0, Colors = new(Palette.Gold, Palette.Gold.WithAlpha(0)) });
        var to = Object.WorldPosition;
        var top = new Vector2(to.X + 1.5f, from.Y + 1.75f);
        spark.TweenNumber(0, 1, Seconds(0.8f), part =>
        {
            // A bow over the court.
            var (rise, fall) = (Vector2.Lerp(from, top, part), Vector2.Lerp(top, to, part));
            spark.WorldPosition = Vector2.Lerp(rise, fall, part);
        }).Ease(Easing.InQuad).Then(() =>
        {
            spark.Destroy();
            landed();
        });
    }

    /// <summary>Reminds the player that it is ready.</summary>
    public void Nudge()
    {
        Object.PunchRotation(6, Seconds(0.6f), swings: 3);
        Object.PunchPosition(new(0, 0.12f), Seconds(0.6f), swings: 1);
    }

    /// <summary>Its time is over.</summary>
    public void Leave()
    {
        Game.hudManager.Leave(Card);
        Object.TweenScale(0, Seconds(0.25f)).Ease(Easing.InBack).Then(Object.Destroy);
    }

    /// <summary>Takes a place below a name.</summary>
    public void Work(Vector2 place)
    {
        _isWorking = true;
        _glow.Object.IsOn = _lock.IsOn = false;
        _size?.Stop();
        Object.StopTweens();
        Object.Sequence()
            .Add(Object.TweenScale(0.1f, Seconds(Shrink)).Ease(Easing.InBack))
            .Call(() =>
            {
                if (_front is null) ShowFront();
                _back?.Destroy();
                _back = null;
                Object.Position = place;
                ShowRing();
            })
            .Add(Object.TweenScale(WorkingScale, Seconds(Rise)).Ease(Easing.OutBack));
    }

    /// <summary>Makes room for others that work.</summary>
    public void MoveTo(Vector2 place) => Object.TweenPosition(place, Seconds(0.25f)).Ease(Easing.OutCubic);

    protected override void OnCreated()
    {
        Object.Depth = -1;
        Object.Position = Place;
        Object.Scale = new(IsOwn ? LockedScale : OpponentScale);
        _glow = Add("Glow", "match/card-glow");
        _glow.Object.Depth = 0.2f;
        _glow.Object.IsOn = false;
        if (IsOwn) ShowFront();
        else _back = Add("Back", "match/card-back").Object;
        (_lock, _points) = MakeLock();
        MakeRing();
        Listen(Card.Changed, Follow);
        Listen(Card.Broken, ShowBreak);
        Follow();
        if (!IsOwn) return;
        Object.Layer = RimvaleGameConstants.UIInputLayer;
        Object.Add(new BoxCollider { Size = new Vector2(Width + 16, Height + 16) * Unit, IsTrigger = true });
        Listen(Game.touchInput.OnTouchStarted, TouchStarted);
        Listen(Game.touchInput.OnTouchEnd, TouchEnded);
    }

    protected override void OnFrame()
    {
        if (_isWorking) ShowTime();
        else if (Card.cooldownDuration > 0 && Card.locked) ShowProgress(Card.UnlockProgress);
    }

    /// <summary>Its place in the hand; a card that was never there comes from the middle one.</summary>
    Vector2 Place
    {
        get
        {
            var slot = Game.hudManager.HandOf(Card.isEnemyCard).SlotOf(Card);
            var place = (IsOwn ? OwnPlaces : OpponentPlaces)[slot < 0 ? 1 : slot];
            return DesignSheet.At(place.X, place.Y);
        }
    }

    static float Seconds(float matchSeconds) => matchSeconds * RimvaleConstants.timeScaleCorrection;

    Sprite Add(string name, string picture) => Object.Add(name).Add(new Sprite { Picture = Host.Art[picture] });

    /// <summary>The picture behind its frame. A part of the card's kind shows through.</summary>
    void ShowFront()
    {
        var front = _front = Object.Add("Front");
        front.Depth = 0.1f;
        var window = front.Add("Window");
        window.Add(new Box { Size = new Vector2(Width, Height) * Unit, Color = Palette.Night });
        window.Add(new Mask { ShowsShape = true });
        var picture = window.Add("Picture");
        picture.Scale = new(0.6f);
        picture.Add(new Sprite { Picture = Host.Art[$"cards/{CommonCardResourceManager.NameOf(Card.cardType)}"] });
        _veil = window.Add("Veil").Add(new Box { Color = Veil });
        var rarity = CommonCardResourceManager.NameOf(Codes.GetCardBallType(Card.cardData.rT));
        _frame = front.Add("Frame").Add(new Sprite { Picture = Host.Art[$"match/card-{rarity}"] });
        front.Add("Mark").Add(new Sprite { Picture = Host.Art[$"match/mark-{Card.cardBehaviour.ToString().ToLowerInvariant()}"] });
    }

    (SceneObject, Label) MakeLock()
    {
        var it = Object.Add("Lock");
        it.Position = new Vector2(0, 94) * Unit;
        it.Add(new Sprite { Picture = Host.Art["match/points-left"], Size = new Vector2(108, 44) * Unit });
        var icon = it.Add("Icon");
        icon.Position = new Vector2(-36, 2) * Unit;
        icon.Scale = new(0.42f);
        icon.Add(new Sprite { Picture = Host.Art["icons/lock"] });
        var label = it.Add("Number").Add(new Label { Style = Number });
        label.Object.Position = new Vector2(14, 0) * Unit;
        return (it, label);
    }

    void MakeRing()
    {
        _ring = Object.Add("Ring");
        _ring.Position = new Vector2(32, -70) * Unit;
        _ring.Scale = new(1.54f);
        _ring.IsOn = false;
        _ring.Add(new Sprite { Picture = Host.Art["match/card-timer"] });
        _ringFill = _ring.Add("Fill").Add(new Sprite
        {
            Picture = Host.Art[Card.IsAttackCard() ? "match/card-timer-attack-full" : "match/card-timer-full"], FillDirection = FillDirection.Clockwise,
        });
        _time = _ring.Add("Time").Add(new Label { Style = Number with { Size = 22 } });
    }

    void Follow()
    {
        if (_isWorking || !IsOwn) return;
        ShowProgress(Card.UnlockProgress);
        _points.Text = Card.neededScoreToUnlock.ToString(CultureInfo.CurrentCulture);
        _lock.IsOn = Card.locked;
        if (Card.locked == _wasLocked) return;
        _wasLocked = Card.locked;
        if (!_wasLocked) GetReady();
    }

    void ShowProgress(float part)
    {
        if (_front is null) return;
        _veil.Size = new Vector2(Width, Height * (1 - part)) * Unit;
        _veil.Object.Position = new Vector2(0, Height / 2 * part) * Unit;
    }

    /// <summary>The lock bursts, the card hops, swells and glows.</summary>
    void GetReady()
    {
        Game.audioManager.PlayOneShotSFX(Sounds.Notice.Next, 0.8f);
        _glow.Object.IsOn = true;
        _glow.Alpha = 0;
        _glow.TweenAlpha(1, Seconds(0.4f));
        Object.PunchPosition(new(0, 0.4f), Seconds(0.4f), swings: 1);
        _size = Object.TweenScale(ReadyScale, Seconds(0.5f)).Ease(Easing.OutBack);
    }

    void ShowRing()
    {
        _ring.IsOn = Card.cardFx?.ShowsTimer == true;
        ShowTime();
    }

    void ShowTime()
    {
        if (!_ring.IsOn) return;
        var left = Card.HasTimer ? Card.GetTimeLeft() : Card.numAttempts;
        _ringFill.Fill = Card.HasTimer ? Math.Clamp(left / Card.cardDuration, 0, 1) : 1;
        var shown = Math.Max(0, Card.HasTimer ? (int)(left + 0.8f) : Card.numAttempts);
        if (shown == _shownTime) return;
        _shownTime = shown;
        _time.SetText($"{shown}");
        if (Card.HasTimer && shown <= LastSeconds) _ring.PunchScale(new(0.25f), Seconds(0.4f), swings: 1);
    }

    /// <summary>Shows the seconds that a basket took.</summary>
    void ShowBreak(float seconds)
    {
        var text = Object.Add("Break").Add(new Label { Text = $"−{seconds:0.#}", Style = TextStyles.Heading with { Fill = Palette.Gold, Size = 52 } });
        var it = text.Object;
        it.Position = new Vector2(0, -190) * Unit;
        it.Depth = -0.5f;
        it.TweenPosition(_ring.Position, Seconds(0.45f)).Ease(Easing.InBack).Then(() =>
        {
            it.Destroy();
            _ring.PunchScale(new(0.4f), Seconds(0.3f), swings: 1);
        });
    }

    void TouchStarted(RGTouchInput.TouchGesture touch)
    {
        if (touch.pickedObject != Object || _isWorking || !Game.gsm.playerInputEnabled) return;
        if (Card.IsPressable())
        {
            _isPressed = true;
            _size?.Stop();
            Object.Scale = new(ReadyScale * 0.95f);
            return;
        }
        SayNotReady();
    }

    void TouchEnded(RGTouchInput.TouchGesture touch)
    {
        if (!_isPressed) return;
        _isPressed = false;
        Object.Scale = new(ReadyScale);
        if (touch.pickedObject == Object && Card.IsPressable() && Game.gsm.playerInputEnabled) Card.LocalActivate();
    }

    void SayNotReady()
    {
        Object.PunchRotation(4, Seconds(0.3f), swings: 2);
        var text = Object.Parent!.Add("NotReady").Add(new Label { Text = LocalizationManager.Of(Host).GetText("card_not_ready"), Style = TextStyles.Button with { Size = 28 } });
        text.Object.Position = Object.Position + new Vector2(0, 130 * Unit);
        text.Object.Depth = -2;
        text.Object.TweenPosition(text.Object.Position + new Vector2(0, 0.5f), Seconds(1)).Then(text.Object.Destroy);
    }
}
