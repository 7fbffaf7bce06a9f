namespace Rimvale.Game;

/// <summary>
/// The steps to the cup: one for each of the three rounds, with the number of matches and the time. A pin marks the player's round, and a
/// goat looks up to the cup.
/// </summary>
sealed class RoundDetails(MainGameHandler game) : Component, IUIParent
{
    const float Width = 296;
    const float Foot = 832;
    const float RiseSeconds = 0.3f;
    const float ShineSeconds = 120;

    /// <summary>How far the steps rise, and the pin drops, when the screen opens. In points.</summary>
    const float DistantPlace = 700;

    // The goat hops from time to time, as if it couldn't wait for the cup.
    const float HopPause = 5;
    const float HopSeconds = 0.4f;
    const float HopHeight = 34;

    /// <summary>The horizontal position of each step's middle, and the height of the step, in points of the design sheet.</summary>
    static readonly (float X, float Height)[] Steps = [(204, 284), (508, 358), (812, 432)];

    readonly List<RoundStep> _steps = [];
    readonly List<DayPlate> _days = [];

    /// <summary>The goat on the first step, and the one on the second. Only one of them is visible at a time.</summary>
    readonly List<SceneObject> _goats = [];

    Area _pin = null!;
    Vector2 _pinPlace;
    int _pinStep = -1;

    TournamentManager Tournament => game.Tournament;

    /// <summary>Updates the steps, the qualifying days and the pin to the present time.</summary>
    public void Show()
    {
        var (timers, now) = (Tournament.Timers, Tournament.Now);
        for (var step = 0; step < Steps.Length; step++)
        {
            var first = TournamentTimers.GetFirst(step);
            var next = timers.Rounds.FindIndex(first, TournamentTimers.GetFirst(step + 1) - first, round => now < round.roundEnd);
            var isCurrent = next >= 0 && timers.Rounds[first].roundStart < now;
            _steps[step].Show(isCurrent, new("tournament_matches", Parameter: Tournament.Class?.GetMatches(first)),
                TellTime(timers, next, now));
        }
        for (var day = 0; day < _days.Count; day++) _days[day].Show(timers, day, Tournament.Info, now);
        // A player who isn't in the tournament has no pin.
        _pin.Object.IsOn = Tournament.State != TournamentState.NotEnrolled;
        MovePin(_pin.Object.IsOn ? TournamentTimers.GetStep(Tournament.Info.index) : 0);
    }

    /// <summary>Starts the animation in which the steps rise, from left to right, and the pin drops.</summary>
    public void Arrive()
    {
        for (var step = 0; step < _steps.Count; step++)
            Come(_steps[step].Object, PlaceOf(step), -DistantPlace, Easing.OutBack, 0.08f * step);
        Come(_pin.Object, _pinPlace, DistantPlace, Easing.OutBounce, 0.4f);
    }

    protected override void OnCreated()
    {
        this.Picture("leagues/shine", 823, 823).OnSheet(812, 300).Object.TweenRotation(360, ShineSeconds).Loop().InRealTime();
        this.Picture("boxes/shadow", 1000, 52).OnSheet(512, 832);
        for (var step = 0; step < Steps.Length; step++)
            _steps.Add(RoundStep.Build(this, step, Width, Steps[step].Height).At(PlaceOf(step).X, PlaceOf(step).Y));
        for (var day = 0; day < TournamentTimers.QualifyingDays; day++)
            _days.Add(DayPlate.Build(_steps[0], day, 60).At(72 * (day - 1), 52));
        foreach (var step in _steps.Take(2)) _goats.Add(StandOn(step, "home/goat", 16, 0.88f));
        StandOn(_steps[2], "tournament/cup", 0, 1);
        Run(Hop());
        _pin = this.Part("Pin");
        _pin.Picture("tournament/pin").Object.Position = Vector2.Zero;
        var face = _pin.Part("Face").Object.Add(new PlayerFace(game, 90));
        face.Object.Position = new(0, 82);
        face.ShowOwn();
        if (Tournament is not { State: TournamentState.Finished, Info.rank: 1 }) return;
        var crown = _pin.Picture("icons/crown", 64, 64).Object;
        (crown.Position, crown.Rotation) = (new(34, 140), -20);
    }

    IEnumerator<Wait> Hop()
    {
        while (true)
        {
            yield return Wait.RealSeconds(HopPause + HopPause * Host.Random.NextSingle());
            var goat = _goats.Find(static goat => goat.IsOn)!;
            var foot = goat.Position;
            yield return Wait.For(goat.TweenNumber(0, 1, HopSeconds,
                part => goat.Position = foot + new Vector2(0, 4 * HopHeight * part * (1 - part))).InRealTime());
        }
    }

    Wording TellTime(TournamentTimers timers, int round, long now) =>
        round < 0 ? "tournament_completed"
        : timers.Rounds[round] is var next && next.roundStart < now
            ? new Wording("tournament_ends_in", Parameter: game.timerManager.DisplayTimer(next.roundEnd - now))
        : new Wording("tournament_starts_in", Parameter: game.timerManager.DisplayTimer(next.roundStart - now));

    /// <summary>Adds a picture that stands on a step and moves with it.</summary>
    static SceneObject StandOn(RoundStep step, string picture, float x, float scale)
    {
        var it = step.Picture(picture);
        it.Object.Get<Area>().MovePivot(new(0.5f, 0));
        (it.Object.Position, it.Object.Scale) = (new(x, step.Height / 2 - 5), new(scale));
        return it.Object;
    }

    static Vector2 PlaceOf(int step) => new(Steps[step].X - 960, 540 - Foot + Steps[step].Height / 2);

    static void Come(SceneObject it, Vector2 place, float from, Func<float, float> ease, float delay)
    {
        it.StopTweens();
        it.Position = place + new Vector2(0, from);
        it.TweenPosition(place, RiseSeconds).Ease(ease).Delay(delay).InRealTime();
    }

    void MovePin(int step)
    {
        if (step == _pinStep) return;
        // On the highest step, the pin is beside the cup.
        _pinPlace = PlaceOf(step) + new Vector2(step == 2 ? -116 : 0, Steps[step].Height / 2 - 24);
        // Show the goat on a step without the pin.
        for (var i = 0; i < _goats.Count; i++) _goats[i].IsOn = i == (step == 1 ? 0 : 1);
        if (_pinStep < 0) _pin.Object.Position = _pinPlace;
        else _pin.Object.TweenPosition(_pinPlace, RiseSeconds).Ease(Easing.OutBack).InRealTime();
        _pinStep = step;
    }
}
