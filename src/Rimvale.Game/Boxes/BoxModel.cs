namespace Rimvale.Game;

/// <summary>
/// A large animated box: it breathes, rattles, can be squashed, and springs open. Its origin is the middle of its lower edge. It also moves
/// while the game is paused.
/// </summary>
public sealed class BoxModel(BoxLook look, string court, bool isGrey) : Component, IUIParent
{
    const int MaxCards = 4;
    const float LidGravity = 1700;

    /// <summary>The maximum time by which one frame moves the box's parts, in seconds.</summary>
    const float LongestFrame = 0.5f;
    /// <summary>The maximum length of a simulation step, in seconds. A slow frame takes several steps.</summary>
    const float LongestStep = 1 / 60f;

    static readonly Color Shine = Color.FromHex("#FFE9A8");

    readonly List<SceneObject> _cards = [];

    /// <summary>The parts that are visible only while the box is open.</summary>
    readonly List<SceneObject> _inside = [];
    Spring _squash = new(260, 11);
    Spring _lean = new(320, 9);
    SceneObject _shape = null!;
    SceneObject? _closed;
    SceneObject? _lid;
    Sprite _glow = null!;

    /// <summary>The light that shines out from below the lid while the lid jumps.</summary>
    Sprite? _gleam;
    Vector2 _lidPlace;
    float _lift;
    float _liftSpeed;
    float _lidTurn;
    double _birth;

    public BoxLook Look => look;

    public bool IsOpen { get; private set; }

    /// <summary>The colour of the light in the box. It hints at how rare the contents are.</summary>
    public Color Light
    {
        get => _glow.Color.WithAlpha(1);
        set
        {
            _glow.Color = value.WithAlpha(_glow.Alpha);
            _gleam?.Color = value.WithAlpha(_gleam.Alpha);
        }
    }

    /// <summary>The point where the rewards leave the box, in world coordinates.</summary>
    public Vector2 Mouth => _shape.ToWorld(look.StepsAside ? new(0, 230) : new(0, 200));

    /// <param name="on">The parent of the box.</param>
    /// <param name="court">The court's number for the sticker. Empty if the box has no sticker.</param>
    /// <param name="isGrey">Whether the box is drawn in grey, because its contents aren't known yet.</param>
    public static BoxModel Build(IUIParent on, BoxLook look, string court = "", bool isGrey = false) =>
        on.Part(look.Name).Object.Add(new BoxModel(look, court, isGrey));

    /// <summary>Presses the box flat, so that it springs back and swings.</summary>
    public void Squash(float strength) => _squash.Speed -= strength;

    /// <summary>Shakes the box, as if its contents wanted to get out.</summary>
    public void Rattle(float strength = 1)
    {
        _lean.Speed += (Host.Random.Next(2) * 2 - 1) * 150 * strength;
        _squash.Speed += 1.1f * strength;
        // Let the lid jump only if it lies on the box. Otherwise, quick taps would throw it higher and higher.
        if (IsOpen || _lift > 0) return;
        _liftSpeed = 380 * strength;
        _lidTurn = (Host.Random.NextSingle() - 0.5f) * 9 * strength;
    }

    /// <summary>Opens the box. Returns the lid for the caller to throw off. Null if the box has none or is open already.</summary>
    public SceneObject? Open()
    {
        if (IsOpen) return null;
        IsOpen = true;
        _squash.Speed += 5.5f;
        if (_closed is not null) _closed.IsOn = false;
        foreach (var part in _inside) part.IsOn = true;
        _gleam?.Object.Destroy();
        _glow.TweenAlpha(0.95f, 0.2f).InRealTime();
        _glow.Object.TweenScale(1.7f, 0.35f).Ease(Easing.OutBack).InRealTime();
        return _lid;
    }

    /// <summary>Shows a card in the open box for each remaining reward, up to <see cref="MaxCards"/>.</summary>
    public void ShowCards(int count)
    {
        for (var i = 0; i < _cards.Count; i++) _cards[i].IsOn = IsOpen && i < count;
    }

    protected override void OnCreated()
    {
        _birth = Clock.RealNow;
        var shadow = this.Picture("boxes/shadow").Object;
        (shadow.Position, shadow.Scale) = (new(look.StepsAside ? 10 : 0, -2), new(look.StepsAside ? 1.75f : 2.1f));
        var shape = this.Part("Shape");
        _shape = shape.Object;
        _glow = shape.Picture("boxes/glow");
        (_glow.Object.Position, _glow.Object.Scale, _glow.Color) = (new(0, 210), new(look.Lid is null ? 2.2f : 1.4f), Shine.WithAlpha(0));
        if (look.Back is { } back) _inside.Add(Put(back));
        AddCards(shape);
        if (look.Body is { } body && Put(body) is var front && look.Closed is not null) _inside.Add(front);
        if (look.Closed is { } closed) _closed = Put(closed);
        foreach (var part in _inside) part.IsOn = false;
        if (look.Lid is { } lid)
        {
            _gleam = shape.Picture("boxes/glow");
            (_gleam.Object.Position, _gleam.Object.Scale, _gleam.Color, _gleam.IsAdditive) =
                (new(0, look.Rim), new(2, 0.5f), Shine.WithAlpha(0), true);
            _lid = Put(lid);
            _lid.Get<Area>().MovePivot(new(0.5f));
            _lidPlace = _lid.Position;
        }
        if (court is not "") AddSticker(shape);

        SceneObject Put(string picture)
        {
            var sprite = shape.Picture(picture);
            if (isGrey) sprite.Picture = sprite.Picture!.With(Engine.Look.Grey);
            sprite.Object.Position = Vector2.Zero;
            return sprite.Object;
        }
    }

    protected override void OnFrame()
    {
        // Simulate a slow frame in several short steps. With a single short step, the lid would fall too slowly.
        var steps = Math.Max(1, (int)MathF.Ceiling(Math.Min(Clock.RealDelta, LongestFrame) / LongestStep));
        for (var i = 0; i < steps; i++) Move(Math.Min(Clock.RealDelta, LongestFrame) / steps);
        var breath = IsOpen ? 0 : 0.012f * MathF.Sin((float)(Clock.RealNow - _birth) * 2.6f);
        var tall = Math.Clamp(_squash.Value, -0.3f, 0.3f) + breath;
        _shape.Scale = new(1 - tall * 0.7f, 1 + tall);
        _shape.Rotation = Math.Clamp(_lean.Value, -12, 12);
        if (IsOpen) return;
        _glow.Alpha = Math.Min(0.8f, _lift / 20);
        if (_lid is null) return;
        _gleam!.Alpha = Math.Min(1, _lift / 8);
        _lid.Position = _lidPlace + new Vector2(0, _lift);
        _lid.Rotation = _lidTurn * Math.Min(1, _lift / 8);
    }

    void Move(float seconds)
    {
        _squash.Step(seconds);
        _lean.Step(seconds);
        // The lid falls back after a jump, and bounces if it is fast enough.
        _liftSpeed -= LidGravity * seconds;
        _lift += _liftSpeed * seconds;
        if (_lift <= 0) (_lift, _liftSpeed) = (0, _liftSpeed < -120 ? -0.35f * _liftSpeed : 0);
    }

    /// <summary>Adds the backs of the cards that stick out of the open box.</summary>
    void AddCards(Area on)
    {
        const float Fan = 13.8f;
        for (var i = 0; i < MaxCards; i++)
        {
            var part = i / (MaxCards - 1f) - 0.5f;
            var card = on.Picture("cards/back").Object;
            var isOuter = i is 0 or MaxCards - 1;
            var turn = -part * Fan * (look.StepsAside ? 0.5f : 1);
            var rise = look.CardsRise + (look.StepsAside ? 0 : isOuter ? -6 : 4);
            var (sin, cos) = MathF.SinCos(float.DegreesToRadians(turn));
            card.Position = look.CardsFoot + new Vector2(part * look.CardsWidth, 0) + rise * new Vector2(-sin, cos);
            (card.Rotation, card.Scale, card.IsOn) = (turn, new(look.CardScale), false);
            _cards.Add(card);
        }
    }

    void AddSticker(Area on)
    {
        var sticker = on.Part("Sticker", 88, 88);
        (sticker.Object.Position, sticker.Object.Rotation) = (look.Sticker, 8);
        sticker.Picture("boxes/court-sticker").Filling();
        sticker.Text(court, TextStyles.Text with { Size = 42, Weight = FontWeight.Bold, Slant = 8 }).Sized(64, 52).At(-1, 0);
    }

    /// <summary>A value that a damped spring pulls back to 0.</summary>
    struct Spring(float stiffness, float damping)
    {
        public float Value;
        public float Speed;

        public void Step(float seconds)
        {
            Speed += (-stiffness * Value - damping * Speed) * seconds;
            Value += Speed * seconds;
        }
    }
}
