namespace Rimvale.Game;

/// <summary>A panel at the lower edge of the screen that shows one hint after the other. The court's animal sits on it.</summary>
sealed class RVHintItem(IReadOnlyList<HintsModel> totalHints, string animal) : Component, IUIParent
{
    const float SlideSeconds = 0.5f;
    const float Shown = -480;
    const float ShortestHold = 4;

    Label _hintText = null!;
    Routine? _turn;
    Tween? _slide;

    /// <summary>The panel's position below the lower edge of the window, which can be higher than the view.</summary>
    float Hidden => -680 - Host.View.Margin.Y;

    /// <summary>The animal on the panel. Other components can let it fly away from there.</summary>
    public SceneObject Animal { get; private set; } = null!;

    /// <param name="animal">The name of the animal's picture.</param>
    public static RVHintItem Build(IUIParent on, IReadOnlyList<HintsModel> hints, string animal) =>
        on.Part("Hint", 884, 72).At(0, Shown).Object.Add(new RVHintItem(hints, animal));

    /// <summary>Shows the hints one after the other, and starts again after the last one.</summary>
    public void PlayHintAnimation()
    {
        _turn = Run(Steps());

        IEnumerator<Wait> Steps()
        {
            for (var index = 0; ; index = (index + 1) % totalHints.Count)
            {
                Write(totalHints[index]);
                yield return Wait.For(Slide(Shown));
                yield return Wait.RealSeconds(MathF.Max(totalHints[index].hintTimer, ShortestHold));
                if (totalHints.Count > 1) yield return Wait.For(Slide(Hidden));
            }
        }
    }

    /// <summary>Moves the panel below the lower edge of the screen. An animal that has flown away doesn't move with it.</summary>
    public void Leave()
    {
        _turn?.Stop();
        _slide?.Stop();
        Slide(Hidden);
    }

    protected override void OnCreated()
    {
        this.Picture("kit/shadow").Filling(0, 8, 0, -8);
        this.Picture("kit/tooltip").Filling();
        _hintText = this.Text("");
        _hintText.IsRich = true;
        Object.Add(new FitText { Label = _hintText, Padding = new(88, 36), MaxWidth = 1300 });
        Animal = this.Picture(animal).Object;
        Animal.Position = new(-128, 34);
    }

    Tween Slide(float y) => _slide = Object.TweenPosition(new(0, y), SlideSeconds).Ease(Easing.OutCubic).InRealTime();

    void Write(HintsModel hint)
    {
        var texts = LocalizationManager.Of(Host);
        _hintText.Text = $"<color=#1D7FC4><b>{texts.GetText("hint")}:</b></color> {texts.GetText(hint.hintText)}";
    }
}
