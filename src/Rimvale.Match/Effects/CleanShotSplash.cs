namespace Rimvale.Match;

/// <summary>The effect that celebrates a clean shot, or the player's very first basket: light over the hoop, and sparks.</summary>
sealed class CleanShotSplash : Component
{
    Sprite _lines = null!;
    Particles _sparks = null!;
    Tint _tint = null!;

    public required MatchSide Side { get; init; }

    public void Play(Vector2 place)
    {
        Object.StopTweens();
        Object.WorldPosition = place;
        Object.IsOn = true;
        _tint.Alpha = Side.IsOwn ? 1 : 0.45f;
        _sparks.Play();

        _lines.Object.StopTweens();
        _lines.Object.Scale = new(1, 0.2f);
        _lines.Object.TweenScale(Vector2.One, FromMatchSeconds(0.2f)).Ease(Easing.OutQuad);
        Object.Sequence()
            .Pause(FromMatchSeconds(0.6f))
            .Add(_tint.TweenAlpha(0, FromMatchSeconds(0.25f)))
            .Then(() => Object.IsOn = false);
    }

    public void Hide()
    {
        Object.StopTweens();
        Object.IsOn = false;
    }

    protected override void OnCreated()
    {
        Object.Add(new SortingGroup { SortingOrder = HUDManager.SortingOrder });
        _tint = Object.Add<Tint>();
        _lines = Object.Add("Lines").Add(new Sprite { Picture = Host.Art["match/speed-lines"] });
        _sparks = Object.Add("Sparks").Add(new Particles
        {
            PlaysAtOnce = false,
            Pictures = [Host.Art["match/spark"]],
            Bursts = [(0, 14)],
            Radius = 0.5f,
            Direction = (30, 150),
            Speed = (2, 5),
            Drag = 2,
            Life = (0.6f, 1.2f),
            Size = (0.7f, 1.5f),
            Sizes = new Curve((0, 0.3f), (0.2f, 1), (1, 0)),
        });
        Object.IsOn = false;
    }
}
