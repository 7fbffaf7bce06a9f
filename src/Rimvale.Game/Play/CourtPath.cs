using System.Globalization;

namespace Rimvale.Game;

/// <summary>
/// The path from the first court to the last. A ball marks the court that the player is looking at, and hops from stop to stop.
/// </summary>
sealed class CourtPath : Component, IUIParent
{
    const float HopSeconds = 0.12f;
    const float HopHeight = 44;
    const float Width = 1296;
    const int DotsBetween = 7;
    const float BallHeight = 24;

    static readonly Color Unknown = Color.FromHex("#9C90DA");

    readonly List<Sprite> _stops = [];
    Sprite _here = null!;
    Area _ball = null!;
    Routine? _hops;
    int _at;

    public required int Count { get; init; }

    /// <summary>How many courts, from the first one on, are open.</summary>
    public required int Reached { get; init; }

    public required Action<int> Clicked { get; init; }

    public required Picture Ball { get; init; }

    /// <summary>Lets the ball hop to a stop. The first stop is 1.</summary>
    public void GoTo(int stop, bool isAtOnce = false)
    {
        _hops?.Stop();
        if (isAtOnce) Stand(stop);
        else _hops = Run(Hop());

        IEnumerator<Wait> Hop()
        {
            while (_at != stop)
            {
                var next = _at + Math.Sign(stop - _at);
                var (from, to) = (PlaceOf(_at), PlaceOf(next));
                yield return Wait.For(Object.TweenNumber(0, 1, HopSeconds, part =>
                    _ball.Object.Position = Vector2.Lerp(from, to, part) + new Vector2(0, BallHeight + 4 * HopHeight * part * (1 - part)))
                    .InRealTime());
                Stand(next);
            }
        }
    }

    protected override void OnCreated()
    {
        for (var i = 1; i < Count; i++) AddDots(PlaceOf(i), PlaceOf(i + 1), i < Reached);
        for (var i = 1; i <= Count; i++) AddStop(i);
        _here = Standing(this.Picture("home/stop-here"), Vector2.Zero);
        _ball = this.Part("Ball", 56, 56);
        _ball.Picture(Ball).Filling();
        _ball.Picture("balls/light").Filling();
    }

    static Sprite Standing(Sprite picture, Vector2 at)
    {
        picture.Object.Position = at;
        return picture;
    }

    Vector2 PlaceOf(int stop) => new(Count < 2 ? 0 : Math.Min(144, Width / (Count - 1)) * (stop - (Count + 1) / 2f), 0);

    void AddDots(Vector2 from, Vector2 to, bool isWalked)
    {
        for (var i = 1; i <= DotsBetween; i++)
        {
            var part = i / (DotsBetween + 1f);
            var height = 62 - 81 * (part - 0.5f) * (part - 0.5f) * 1.75f;
            this.Picture("kit/pill", 8, 8).At(float.Lerp(from.X, to.X, part), height).Color = Palette.Paper.WithAlpha(isWalked
                ? 0.9f
                : 0.24f);
        }
    }

    void AddStop(int stop)
    {
        var place = this.Part($"Stop {stop}", 100, 64).At(PlaceOf(stop).X, -4);
        place.MakeButton(() => Clicked(stop)).Repeats = true;
        _stops.Add(Standing(place.Picture(stop <= Reached ? "home/stop" : "home/stop-locked"), new(0, 4)));
        if (stop <= Reached) place.Text(Number(stop), TextStyles.Button with { Size = 28 }).At(0, 4);
        else if (stop == Reached + 1) place.Picture("icons/lock", 52, 52).At(0, 18);
        else if (stop == Count) Standing(place.Picture("home/stop-flag"), new(-6, 2));
        else place.Text(Number(stop), TextStyles.Text with { Size = 26, Weight = FontWeight.Bold, Fill = Unknown }).At(0, 4);
    }

    static string Number(int stop) => stop.ToString(CultureInfo.CurrentCulture);

    void Stand(int stop)
    {
        if (_at > 0) _stops[_at - 1].Object.Parent!.IsOn = true;
        _at = stop;
        _stops[stop - 1].Object.Parent!.IsOn = false;
        _here.Object.Position = PlaceOf(stop);
        _ball.Object.Position = PlaceOf(stop) + new Vector2(0, BallHeight);
    }
}
