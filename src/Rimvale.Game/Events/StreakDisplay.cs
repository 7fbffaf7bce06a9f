using static Rimvale.Game.WholeViewPanel;

namespace Rimvale.Game;

/// <summary>
/// The player's progress in a special event: a cord with a lantern for each step, which is lit once the step is done. The prizes hang below
/// their lanterns, and the last one stands in a booth. Positions are points of the design sheet.
/// </summary>
/// <param name="current">The last step that is done, from 1, or 0 if there is none. Its lantern is the largest.</param>
sealed class StreakDisplay(MainGameHandler game, RGStreak streak, int current = 0) : Component, IUIParent
{
    const float Small = 0.92f;
    const float Large = 1.4f;
    const float Current = 1.62f;
    const float Width = 120;
    const float MinGap = 12;
    const float MaxGap = 25;
    const float First = 119;
    const float Last = 1348;

    /// <summary>The distance from the cord down to a lantern's prize.</summary>
    const float PrizeDepth = 474;

    /// <summary>The vertical position of a prize after it has dropped on to the button to claim it.</summary>
    const float ClaimTop = 800;
    const float Counter = 784;
    const float BoothX = 1576;

    // The pauses between the animations of two lanterns, in real seconds.
    const float BetweenLanterns = 0.04f;
    const float BetweenLights = 0.12f;

    /// <summary>The names of the large images that this display needs.</summary>
    public static readonly string[] Art = ["events/booth", "events/lantern", "events/lantern-lit", "results/prize-rays", "store/moth"];

    static readonly TextStyle Number = TextStyles.Heading with { Size = 52 };
    static readonly Color Wood = Color.FromHex("#8F5A3C");

    readonly List<Lantern> _lanterns = [];
    readonly List<Button> _claims = [];
    Area _light = null!;

    /// <summary>Whether there is a prize to claim.</summary>
    public bool HasClaims => _claims.Exists(static claim => claim.IsAlive());

    /// <summary>Raised when a prize was claimed.</summary>
    public Signal<Action> Claimed { get; } = new();

    /// <summary>Returns the cord's y position at an x position.</summary>
    static float CordAt(float x)
    {
        var t = (1640 - MathF.Sqrt(MathF.Max(0, 1640 * 1640 - 920 * (x + 60)))) / 460;
        return 244 * (1 - t) * (1 - t) + 932 * t * (1 - t) + 224 * t * t;
    }

    /// <summary>Lets the lanterns drop into their places, one after the other.</summary>
    public void Arrive()
    {
        for (var i = 0; i < _lanterns.Count; i++)
        {
            var it = _lanterns[i].Object;
            var place = it.Position;
            it.Position = place + new Vector2(0, 700);
            it.TweenPosition(place, 0.35f).Ease(Easing.OutBack).Delay(BetweenLanterns * i).InRealTime();
        }
    }

    /// <summary>Lights the lanterns of the steps that are done.</summary>
    /// <param name="isAnimated">Whether to light them one after the other, each with a sound.</param>
    /// <param name="lit">Called with the number of lit lanterns: after each one if animated, or else once.</param>
    public void UpdateCurrentStreak(int steps, bool isAnimated, Action<int>? lit = null)
    {
        if (!isAnimated)
        {
            for (var i = 0; i < _lanterns.Count; i++) Show(_lanterns[i], i < steps, i == steps - 1 && steps == current);
            lit?.Invoke(steps);
            return;
        }
        Run(LightAll());

        IEnumerator<Wait> LightAll()
        {
            yield return Wait.RealSeconds(0.4f);
            for (var step = 1; step <= Math.Min(steps, _lanterns.Count); step++)
            {
                Light(step);
                lit?.Invoke(step);
                yield return Wait.RealSeconds(BetweenLights);
            }
        }
    }

    /// <summary>Lights the lantern of a step, with a sound. From the third step on, the sound is always the same.</summary>
    public void Light(int step)
    {
        if (step > 1) Show(_lanterns[step - 2], isLit: true, isCurrent: false);
        Show(_lanterns[step - 1], isLit: true, isCurrent: true);
        _lanterns[step - 1].Object.PunchScale(new(0.2f), 0.3f, swings: 1).InRealTime();
        SoundManager.Of(Host).Play(Sounds.Score[Math.Min(step, Sounds.Score.Count) - 1], 0.6f);
    }

    /// <summary>Adds a caption below the lantern of a step.</summary>
    public void AddCaption(int step, Wording words)
    {
        var lantern = _lanterns[step - 1];
        var caption = this.Words(words, TextStyles.Button with { Size = 36 }).Sized(220, 50);
        caption.Object.Position = lantern.Object.Position - new Vector2(0, 156 * Current * lantern.Room + 20);
    }

    /// <summary>
    /// Adds the button to claim a prize, and lets the prize drop on to it. The last prize stays in its booth, above its button.
    /// </summary>
    /// <param name="place">The index of the prize, from 0.</param>
    /// <param name="claim">
    /// Called when the button is pressed. It must request the prize, and then call its argument with whether the player has got the prize.
    /// </param>
    public void OfferClaim(int place, Action<Action<bool>> claim)
    {
        var lantern = _lanterns[streak.mileStones[place].milestoneNumber - 1];
        var isGrand = lantern == _lanterns[^1];
        var (x, y) = (isGrand ? BoothX : lantern.X, isGrand ? Counter + 44 : ClaimTop + 48);
        var holder = this.Part("Claim", 336, 112);
        holder.Object.Position = Place(x, y);
        holder.Picture("kit/shadow").Filling(top: 8, bottom: -8).Alpha = 0.3f;
        Button button = null!;
        button = holder.ConfirmButton("event_claim", () => claim(isTaken =>
        {
            if (!isTaken || !button.IsAlive()) return;
            button.Object.Parent!.DestroyNow();
            lantern.Prize.IfAlive()?.Destroy();
            Claimed.Listeners?.Invoke();
        })).Filling();
        button.IsMain = true;
        button.Face!.FindBelow<Label>()!.Style = TextStyles.Heading with { Size = 56 };
        _claims.Add(button);
        holder.Object.Scale = Vector2.Zero;
        holder.Object.TweenScale(1, 0.25f).Ease(Easing.OutBack).Delay(0.2f).InRealTime();
        if (isGrand || lantern.Prize is not { } box) return;
        lantern.Strings?.Destroy();
        var rays = _light.Picture("results/prize-rays");
        (rays.Object.Position, rays.Object.Scale, rays.Alpha) = (Place(x, 700), new(0.62f), 0.5f);
        rays.Object.TweenRotation(-360, 60).Loop().InRealTime();
        Claimed.Add(() =>
        {
            if (!button.IsAlive()) rays.IfAlive()?.Object.Destroy();
        });
        box.Order = Object.Children.Count;
        box.TweenPosition(Place(x, ClaimTop), 0.35f).Ease(Easing.OutBounce).InRealTime();
        box.TweenScale(1.5f, 0.35f).InRealTime();
    }

    /// <summary>Removes a claimed prize from its lantern. The last prize stays in its booth.</summary>
    public void HidePrize(int place)
    {
        var lantern = _lanterns[streak.mileStones[place].milestoneNumber - 1];
        lantern.Strings?.Destroy();
        lantern.Prize?.Destroy();
        (lantern.Strings, lantern.Prize) = (null, null);
    }

    protected override void OnCreated()
    {
        AddBooth();
        // Put the glow of all lanterns behind them, so that it covers none of them.
        _light = this.Part("Light");
        AddCord();
        // Choose the gaps between the lanterns by the available width.
        var widths = Enumerable.Range(1, streak.streakLength)
            .Select(step => Width * SizeOf(FindPrize(step) is not null, step == current)).ToArray();
        var length = widths.Sum() - (widths[0] + widths[^1]) / 2;
        var gap = Math.Clamp((Last - First - length) / Math.Max(1, widths.Length - 1), MinGap, MaxGap);
        length += gap * (widths.Length - 1);
        var scale = length > 0 ? MathF.Min(1, (Last - First) / length) : 1;
        var x = Last - length * scale;
        for (var i = 0; i < widths.Length; i++)
        {
            if (i > 0) x += ((widths[i - 1] + widths[i]) / 2 + gap) * scale;
            var it = this.Part($"Lantern {i + 1}");
            it.Object.Position = Place(x, CordAt(x));
            var lantern = new Lantern(it.Object, i + 1, x) { Room = MathF.Max(0.45f, scale), Milestone = FindPrize(i + 1) };
            _lanterns.Add(lantern);
            if (lantern.Milestone is { } prize && i < widths.Length - 1) AddPrize(lantern, prize);
            Show(lantern, isLit: false, isCurrent: false);
        }
        var moth = this.Picture("store/moth");
        (moth.Object.Position, moth.Object.Rotation, moth.Object.Scale) =
            (Place(_lanterns[0].X + 8, CordAt(_lanterns[0].X) - 34), 10, new(0.86f));
        moth.Object.TweenRotation(-4, 1.4f).Ease(Easing.InOutQuad).BackAndForth().InRealTime();
    }

    static float SizeOf(bool hasPrize, bool isCurrent) => isCurrent ? Current : hasPrize ? Large : Small;

    StreakMileStone? FindPrize(int step) => streak.mileStones.Find(prize => prize.milestoneNumber == step);

    void AddCord()
    {
        Vector2[] points = [.. Enumerable.Range(0, 41).Select(static i => i * 1410f / 40 - 60).Select(static x => Place(x, CordAt(x)))];
        // Wide windows show more of the cord, so extend it to the left.
        points = [Place(-1400, -119), .. points];
        var cord = Object.Add("Cord");
        cord.Add(new Line { Points = [.. points], Width = 11, Color = Palette.Ink });
        cord.Add("Wood").Add(new Line { Points = [.. points], Width = 5, Color = Wood });
    }

    void AddBooth()
    {
        var booth = this.Picture("events/booth");
        booth.Object.Position = Place(BoothX, Counter);
        var inside = this.Part("Inside", 446, 480).At(Place(BoothX, 544).X, Place(BoothX, 544).Y);
        inside.ClipsContent = true;
        var rays = inside.Picture("results/prize-rays");
        (rays.Object.Position, rays.Object.Scale, rays.Alpha) = (new(0, -10), new(0.62f), 0.9f);
        rays.Object.TweenRotation(-360, 60).Loop().InRealTime();
        if (streak.mileStones is not [.., var grand]) return;
        var (boxes, code) = (game.CommonBoxTextureManager, Codes.GetSecondPartOfCodeSeperatedByDash(grand.boxId ?? ""));
        var look = boxes.GetBoxMaterialInfo(code);
        var prize = this.Part("GrandPrize");
        prize.Object.Position = Place(BoothX, Counter);
        var box = BoxModel.Build(prize, look);
        box.Object.Scale = new(0.9f * look.StageScale);
        var guest = prize.Picture(CourtAnimals.GuestOf(game.specialEventsManager!.SceneryOf(streak)));
        (guest.Object.Position, guest.Object.Scale) = (look.Top * look.StageScale * 0.9f + new Vector2(-16, 10), new(1.1f));
        var touch = prize.Part("Touch", 320, 400).At(0, 200);
        touch.MakeButton(() => ShowContents(code, touch.Object));
        var name = this.Text(boxes.GetRewardBoxName(code), TextStyles.Button with { Size = 38 }).Sized(480, 50);
        name.Object.Position = Place(BoothX, 854);
    }

    void AddPrize(Lantern lantern, StreakMileStone prize)
    {
        var code = prize.boxId ?? "";
        if (game.CommonBoxTextureManager.GetRewardItemSprite(code) is not { } picture) return;
        var hook = Place(lantern.X, CordAt(lantern.X) + 204);
        var strings = Object.Add("Strings");
        lantern.Strings = strings;
        foreach (var side in (float[])[-1, 1])
        {
            Vector2[] points = [hook, hook + new Vector2(side * 64, -72)];
            strings.Add("String").Add(new Line { Points = [.. points], Width = 10, Color = Palette.Ink });
            strings.Add("String").Add(new Line { Points = [.. points], Width = 4, Color = Palette.Paper });
        }
        var box = this.Picture(picture).Object;
        (box.Position, box.Scale) = (Place(lantern.X, CordAt(lantern.X) + PrizeDepth), new(1.34f * lantern.Room));
        lantern.Prize = box;
        box.Get<Area>().MakeButton(() => ShowContents(Codes.GetSecondPartOfCodeSeperatedByDash(code), box));
    }

    void ShowContents(string code, SceneObject from) =>
        game.OpenPanel(new BoxInfoUIHandler(code, game.gameSessionManager.MaxUnlockedCourt!.ID, from));

    void Show(Lantern lantern, bool isLit, bool isCurrent)
    {
        foreach (var child in lantern.Object.Children.ToArray()) child.Destroy();
        var hasPrize = lantern.Milestone is not null;
        var part = lantern.Object.Add("Face").Add(new Area());
        part.Object.Scale = new(lantern.Room * SizeOf(hasPrize, isCurrent));
        if (isLit)
        {
            lantern.Glow ??= _light.Picture("boxes/glow").Object;
            (lantern.Glow.Position, lantern.Glow.Scale) =
                (lantern.Object.Position - new Vector2(0, 72 * part.Object.Scale.X), 1.3f * part.Object.Scale);
        }
        part.Picture(isLit ? "events/lantern-lit" : "events/lantern").Object.Position = Vector2.Zero;
        if (isLit && hasPrize && !isCurrent) part.Picture("icons/check", 62, 62).At(0, -68);
        else if (isCurrent || hasPrize) part.Text($"{lantern.Step}", Number).Sized(100, 70).At(-2, -68);
    }

    sealed class Lantern(SceneObject it, int step, float x)
    {
        public SceneObject Object => it;

        public int Step => step;

        /// <summary>The horizontal position on the design sheet.</summary>
        public float X => x;

        /// <summary>The scale of the lantern. It is less than 1 if there are too many for the usual size.</summary>
        public float Room { get; init; } = 1;

        public StreakMileStone? Milestone { get; init; }

        public SceneObject? Prize { get; set; }

        public SceneObject? Strings { get; set; }

        public SceneObject? Glow { get; set; }
    }
}
