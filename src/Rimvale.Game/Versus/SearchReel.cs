namespace Rimvale.Game;

/// <summary>
/// A round window through which portraits run while the game searches for an opponent. The opponent's portrait stops in it.
/// </summary>
sealed class SearchReel : Component, IUIParent
{
    public const float Size = 336;

    const float Step = 340;
    const float Speed = 1500;
    const float StopSeconds = 0.4f;

    static readonly string[] Faces = ["gruff", "rusk", "ida", "pim", "bruno", "kofi", "noor", "nils", "tuva", "wren", "tomo", "bram"];

    readonly List<Sprite> _faces = [];
    Area _window = null!;
    Sprite _lines = null!;
    int _next;
    bool _isStopped;

    /// <summary>The names of all portraits that run through the window.</summary>
    public static IEnumerable<string> Pictures => Faces.Select(static face => $"portraits/{face}");

    public static SearchReel Build(IUIParent on) => on.Part("Reel", Size, Size).Object.Add(new SearchReel());

    /// <summary>Stops the reel at the opponent's portrait.</summary>
    /// <param name="color">The colour of the disc behind the portrait, or null for no disc.</param>
    public Tween Stop(Picture face, Color? color)
    {
        _isStopped = true;
        foreach (var other in _faces)
            other.Object.TweenPosition(other.Object.Position - new Vector2(0, 3 * Step), StopSeconds).InRealTime();
        if (color is { } own)
        {
            var disc = Add(Host.Art["portraits/plain"]);
            disc.Color = own;
            Arrive(disc);
        }
        _lines.TweenAlpha(0, StopSeconds).InRealTime();
        return Arrive(Add(face));

        static Tween Arrive(Sprite last)
        {
            last.Object.Position = new(0, 2 * Step);
            return last.Object.TweenPosition(Vector2.Zero, StopSeconds).Ease(Easing.OutBack).InRealTime();
        }
    }

    protected override void OnCreated()
    {
        _window = this.Part("Window").Filling();
        _window.Object.Add(new Sprite { Picture = Host.Art["portraits/plain"] });
        _window.Object.Add(new Mask());
        _window.Part("Dark").Filling().Object.Add(new Box { Color = Color.FromHex("#1E1A55") });
        for (var i = 0; i < 3; i++) Add(Next()).Object.Position = new(0, (i - 1) * Step);
        _lines = this.Picture("match/versus-reel");
    }

    protected override void OnFrame()
    {
        if (_isStopped) return;
        foreach (var face in _faces)
        {
            var y = face.Object.Position.Y - Speed * Clock.RealDelta;
            if (y < -1.2f * Step)
            {
                y += _faces.Count * Step;
                face.Picture = Next();
            }
            face.Object.Position = new(0, y);
        }
    }

    Picture Next() => Host.Art[$"portraits/{Faces[_next++ % Faces.Length]}"];

    Sprite Add(Picture picture)
    {
        var face = _window.Picture(picture).Sized(Size, Size).At(0, 0);
        _faces.Add(face);
        return face;
    }
}
