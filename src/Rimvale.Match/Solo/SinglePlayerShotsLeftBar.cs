namespace Rimvale.Match;

/// <summary>The remaining balls of a challenge, in a pile on a rack. The marks below show how each throw went.</summary>
public sealed class SinglePlayerShotsLeftBar : Component
{
    const float Unit = DesignSheet.UnitsPerPoint;

    // Points of the design sheet.
    const float FirstMark = 1494;
    const float LastMark = 1861.4f;
    const float MarkY = 1029;
    const float WidestStep = 92;
    const float MarkSize = 28;

    const float BetweenBalls = 0.05f;
    const float RollSeconds = 0.35f;

    /// <summary>The positions of the balls in the pile, from bottom to top. If more balls are left, only these are shown.</summary>
    static readonly Vector2[] Places =
    [
        new(1512, 970), new(1588, 970), new(1664, 970), new(1740, 970), new(1550, 906), new(1626, 906), new(1702, 906),
        new(1588, 842), new(1664, 842),
        new(1626, 778),
    ];

    readonly List<Sprite> _marks = [];
    readonly List<SceneObject> _pile = [];
    Label _shotsLeftLabel = null!;
    Label _words = null!;

    /// <summary>The outline that warns when few balls are left.</summary>
    SceneObject _redOutline = null!;
    int _left;

    public int totalStrikes { get; private set; }

    /// <summary>The catalogue id of the balls.</summary>
    public required string Ball { get; init; }

    public void InitForNumberOfStrikes(int numStrikes)
    {
        (totalStrikes, _left) = (numStrikes, numStrikes);
        for (var i = Math.Min(numStrikes, Places.Length) - 1; i >= 0; i--) _pile.Insert(0, AddBall(i));
        var rack = DesignSheet.Add(Object, "match/shot-rack", 1678, 1032);
        _redOutline = DesignSheet.Add(Object, "match/shot-rack", 1678, 1032).Object;
        _redOutline.Depth = 0.01f;
        var outline = _redOutline.Get<Sprite>();
        outline.Picture = rack.Picture!.With(Look.Silhouette(Color.White));
        (outline.Size, outline.Color) = (rack.NaturalSize + new Vector2(14) * Unit, Palette.Berry);
        _redOutline.IsOn = false;

        var step = numStrikes < 2 ? 0 : Math.Min(WidestStep, (LastMark - FirstMark) / (numStrikes - 1));
        for (var i = 0; i < numStrikes; i++)
        {
            var mark = DesignSheet.Add(Object, i == 0 ? "match/shot-next" : "match/shot-later", FirstMark + i * step, MarkY);
            mark.Object.Scale = new(numStrikes < 2 ? 1 : Math.Min(1, step / MarkSize));
            _marks.Add(mark);
        }
        _shotsLeftLabel = ScoreBoard.AddLabel(Object, "Left", 1834, 922, TextStyles.Heading with { Size = 64 });
        _words = ScoreBoard.AddWords(Object, "", 1834, 972, 130, TextStyles.Button with { Size = 28 });
        UpdateLabel(numStrikes);
    }

    /// <summary>Rolls the balls onto the pile, from the bottom up.</summary>
    /// <param name="delay">The match seconds until the first ball begins to roll.</param>
    /// <returns>The match seconds from then until all balls have arrived.</returns>
    public float RollIn(float delay)
    {
        for (var i = 0; i < _pile.Count; i++)
        {
            var (ball, place) = (_pile[i], _pile[i].Position);
            ball.Position = place + new Vector2(6, 0.6f);
            ball.Rotation = -360;
            ball.TweenPosition(place, FromMatchSeconds(RollSeconds)).Ease(Easing.OutBack).Delay(FromMatchSeconds(delay + i * BetweenBalls));
            ball.TweenRotation(place.X * 30, FromMatchSeconds(RollSeconds)).Ease(Easing.OutQuad)
                .Delay(FromMatchSeconds(delay + i * BetweenBalls));
        }
        return RollSeconds + _pile.Count * BetweenBalls;
    }

    /// <summary>Moves a ball from the pile to the spot from which it will be thrown.</summary>
    public void Hand(Vector2 spot)
    {
        // While there are more balls than the pile shows, the pile stays complete.
        if (--_left >= _pile.Count || _pile.Count == 0) return;
        var ball = _pile[^1];
        _pile.RemoveAt(_pile.Count - 1);
        ball.Depth = -1;
        var from = ball.WorldPosition;
        ball.TweenNumber(0, 1, FromMatchSeconds(0.16f), part => ball.WorldPosition = Vector2.Lerp(from, spot, part))
            .Ease(Easing.OutQuad).Then(ball.Destroy);
    }

    /// <summary>Marks how the last throw went, and which one is next.</summary>
    /// <param name="numShotsMade">The number of balls thrown so far.</param>
    /// <param name="numShotsLeft">The number of balls left.</param>
    /// <param name="prevShotWasSuccess">Whether the last ball went in.</param>
    public void UpdateCurrentShot(int numShotsMade, int numShotsLeft, bool prevShotWasSuccess)
    {
        if (numShotsMade > 0 && numShotsMade <= _marks.Count)
        {
            var mark = _marks[numShotsMade - 1];
            mark.Picture = Host.Art[prevShotWasSuccess ? "match/shot-hit" : "match/shot-miss"];
            mark.Object.PunchScale(new(0.5f), FromMatchSeconds(0.3f), swings: 1);
        }
        if (numShotsMade < _marks.Count) _marks[numShotsMade].Picture = Host.Art["match/shot-next"];
        UpdateLabel(numShotsLeft);
        _redOutline.IsOn = totalStrikes / 3 >= numShotsLeft;
    }

    public void UpdateLabel(int num)
    {
        _shotsLeftLabel.SetText($"{num}");
        _words.Text = LocalizationManager.Of(Host).GetTextWithOneParameter("challenge_left", num);
    }

    SceneObject AddBall(int place)
    {
        var it = Object.Add("Ball");
        it.WorldPosition = DesignSheet.At(Places[place].X, Places[place].Y);
        it.Scale = new(76f / 72);
        // The balls in front cover those behind them.
        it.Depth = 0.02f + 0.001f * place;
        it.Add("Body").Add(new Sprite { Picture = LightedBall.PictureOf(Host.Art, Ball) });
        it.Add("Light").Add(new Sprite { Picture = Host.Art["balls/light"] });
        return it;
    }
}
