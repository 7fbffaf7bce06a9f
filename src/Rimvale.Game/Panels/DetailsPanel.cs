namespace Rimvale.Game;

/// <summary>
/// The base of panels that tell all about one thing. It flies from where it lay to a stage in its colour, and back when the panel closes.
/// Beside it lies the paper that tells about it.
/// </summary>
/// <param name="from">Where the thing lies. It isn't there as long as it stands on the stage.</param>
public abstract class DetailsPanel(SceneObject? from) : VaziRiza
{
    /// <summary>The middle of the texts' column and its width.</summary>
    protected const float PaperX = 240;
    protected const float PaperWidth = 592;

    const float FlySeconds = 0.3f;
    const float BackSeconds = 0.22f;

    protected static readonly TextStyle LineStyle = TextStyles.Text with { Weight = FontWeight.Bold };

    /// <summary>Hides the place of the thing while the thing flies back there.</summary>
    Tint? _homeTint;
    float _nextTag = PaperX - PaperWidth / 2;

    public override bool dismissPopupWithoutsideTouch => true;

    /// <summary>Everything but the thing itself.</summary>
    protected Area Sheet { get; private set; } = null!;

    /// <summary>The thing on the stage. It lies above the sheet, and may be larger than the stage.</summary>
    protected Area Hero { get; private set; } = null!;

    protected internal override PlayUiAnimation MakeMotion() => new SheetMotion(Leave);

    /// <summary>Lays the sheet out.</summary>
    /// <param name="color">The stage's.</param>
    /// <param name="x">Where the thing's middle lies.</param>
    protected void BuildSheet(Color color, float x, float y, float height = 744)
    {
        const float StageWidth = 482;
        const float Edges = 22;
        Sheet = this.Part("Sheet", 1168, height).At(0, 0);
        Sheet.TakesTouches = true;
        // Nothing is seen before its pictures are there.
        Sheet.Object.Add(new Tint()).Alpha = 0;
        Sheet.Picture("kit/panel-shadow").Filling(0, 16, 0, -16);
        Sheet.Picture("kit/panel").Filling();
        Sheet.Picture("kit/panel-stage", StageWidth, height - Edges).At(-337, 5).Color = color;
        Sheet.Picture("kit/panel-stage-rays", StageWidth, height - Edges).At(-337, 5);
        Sheet.RoundButton("icons/cross", "danger", OnClose).At(572, height / 2 - 8).IsCloseButton = true;
        Hero = this.Part("Hero").At(x, y);
        Hero.Object.Scale = Vector2.Zero;
    }

    /// <summary>Adds a word on a coloured pill to the paper's first line.</summary>
    protected void AddTag(Wording words, Color color)
    {
        var tag = Sheet.Part("Tag", 0, 52);
        tag.Picture("kit/pill").Filling().Color = color;
        var label = tag.Words(words, TextStyles.TextOnDark with { Size = 26, Weight = FontWeight.SemiBold });
        var width = label.Measure().X + 48;
        tag.Sized(width, 52).At(_nextTag + width / 2, 298);
        _nextTag += width + 8;
    }

    protected void AddDescription(string text)
    {
        var description = Sheet.Paragraph(Wording.Plain(text), PaperWidth, 116,
            TextStyles.Text with { Size = 30, Weight = FontWeight.SemiBold }).At(PaperX, 184);
        (description.Align, description.VerticalAlign) = (Align.Start, Align.Start);
    }

    /// <summary>A button with a word above and a price below it.</summary>
    protected Button AddPriceButton(IUIParent on, Wording words, SG_COST_TYPE currency, int cost, Action clicked)
    {
        var button = on.MainButton(words, clicked).Sized(PaperWidth, 136);
        var face = button.Face!.Get<Area>();
        var label = face.Object.FindBelow<Label>()!.Filling(24, 18, 24, 56);
        label.Size = 42;
        AddPrice(face, currency, cost).At(0, -33);
        return button;
    }

    /// <summary>The button that takes what the store offers.</summary>
    protected Button AddDealButton(IUIParent on, StoreDeal deal)
    {
        if (!deal.IsSoldOut && deal.Cost > 0)
            return AddPriceButton(on, new("buy_count", Parameter: deal.Count), deal.Currency, deal.Cost, deal.Buy);
        var button = on.MainButton(deal.IsSoldOut ? "out_of_stock" : "free", deal.Buy).Sized(PaperWidth, 136);
        button.IsEnabled = !deal.IsSoldOut;
        return button;
    }

    /// <summary>What something costs: red when the player can't pay it.</summary>
    /// <param name="size">Of its letters, in points.</param>
    protected Area AddPrice(IUIParent on, SG_COST_TYPE currency, int cost, float size = 36) =>
        PriceTag.Build(on, currency, cost, isTooDear: game.gameSessionManager.HudInfo.Of(currency) < cost, size);

    /// <summary>The animal of the thing's court lands on it.</summary>
    /// <param name="picture">That of the animal.</param>
    protected void AddAnimal(string picture, float x, float y)
    {
        var animal = Hero.Picture(picture).Object;
        animal.Position = new(x, y + 200);
        animal.Scale = Vector2.Zero;
        animal.TweenScale(0.85f, 0.12f).Delay(FlySeconds).InRealTime();
        animal.TweenPosition(new(x, y), 0.35f).Ease(Easing.OutBounce).Delay(FlySeconds).InRealTime();
    }

    /// <summary>From now on the thing belongs elsewhere. When the panel closes, it flies there.</summary>
    protected void MoveHome(SceneObject home)
    {
        from.IfAlive()?.IsOn = true;
        from = home;
        home.IsOn = false;
    }

    protected override void OnStarted()
    {
        Run(Steps());

        IEnumerator<Wait> Steps()
        {
            yield return Wait.For(LoadPictures());
            // The player may have closed the panel meanwhile.
            if (IsClosing) yield break;
            Sheet.Object.Get<Tint>().Alpha = 1;
            Arrive();
        }
    }

    protected override void OnRvDestroy()
    {
        if (_homeTint is not null) ShowHome();
        else if (from.IfAlive() is { } home) home.IsOn = true;
    }

    void Arrive()
    {
        var hero = Hero.Object;
        var place = hero.Position;
        Sheet.Object.Scale = new(0.55f, 0.9f);
        Sheet.Object.TweenScale(1, FlySeconds).Ease(Easing.OutBack).InRealTime();
        if (from is { IsDestroyed: false, IsActiveInHierarchy: true })
        {
            hero.WorldPosition = from.WorldPosition;
            hero.Scale = new(ScaleOf(from));
            from.IsOn = false;
        }
        else
        {
            hero.Scale = new(0.6f);
        }
        hero.TweenPosition(place, FlySeconds).Ease(Easing.OutCubic).InRealTime();
        hero.TweenScale(1, FlySeconds).Ease(Easing.OutBack).InRealTime().Then(OnArrived);
    }

    /// <summary>The thing stands on its stage.</summary>
    protected virtual void OnArrived() { }

    void Leave()
    {
        var hero = Hero.Object;
        hero.StopTweens();
        Sheet.Object.Get<Tint>().TweenAlpha(0, 0.15f).Delay(0.06f).InRealTime();
        Sheet.Object.TweenScale(new Vector2(0.6f, 0.9f), BackSeconds).Ease(Easing.InQuad).InRealTime();
        if (from.IfAlive() is not { Parent.IsActiveInHierarchy: true } home)
        {
            hero.TweenScale(0, BackSeconds).Ease(Easing.InQuad).InRealTime();
            return;
        }
        hero.TweenPosition(Object.ToLocal(home.WorldPosition), BackSeconds).Ease(Easing.InOutQuad).InRealTime();
        hero.TweenScale(ScaleOf(home), BackSeconds).Ease(Easing.InOutQuad).InRealTime().Then(() =>
        {
            hero.IsOn = false;
            ShowHome();
        });
        // The place stays invisible until the thing is back, but can be pressed at once. It gets a tint of its own: others may belong to
        // its button, or to an earlier panel whose thing hasn't arrived yet.
        home.IsOn = true;
        _homeTint = home.Add<Tint>();
        _homeTint.Alpha = 0;
    }

    void ShowHome() => _homeTint.IfAlive()?.Destroy();

    /// <summary>How large the thing is there, compared with the stage.</summary>
    float ScaleOf(SceneObject home) => new Vector2(home.WorldMatrix.M11, home.WorldMatrix.M12).Length() / HeroScale;

    /// <summary>How much larger the thing stands on the stage than its own picture is.</summary>
    protected abstract float HeroScale { get; }

    /// <summary>Leaves the coming and going to the panel.</summary>
    sealed class SheetMotion(Action leave) : PlayUiAnimation
    {
        public override void PlayCloseTransition()
        {
            if (!IsHidden) leave();
        }

        protected override void OnSwitchedOn() { }
    }
}
