namespace Rimvale.Match;

/// <summary>What is seen of a script: the coach with his board, the dark layer, and what it leaves clear.</summary>
public sealed class GamePlayTutorialTextHelper : Component
{
    const string TapToContinue = "ftue_tap_continue";

    /// <summary>Where the board's middle is, in points from that of the view.</summary>
    static readonly Vector2 Middle = new(0, -160);
    static readonly Vector2 Top = new(0, -60);

    // Below the path that is shown, on the side where the ball isn't.
    static readonly Vector2 BelowLeft = new(-140, -396);
    static readonly Vector2 BelowRight = new(440, -396);

    /// <summary>From where on a ball is on the right side, in world units.</summary>
    const float RightSide = 2;

    // The rope with its scores, on the design sheet.
    static readonly Vector2 Rope = new(0, 415);
    static readonly Vector2 RopeSize = new(560, 216);

    readonly List<Label> _ropeLabels = [];

    GameManager _gameManager = null!;
    Area _sheet = null!;
    CoachBoard _coach = null!;
    DarkLayer _dark = null!;

    public static GamePlayTutorialTextHelper Build(SceneObject below, GameManager gameManager)
    {
        var it = below.Add("Overlay");
        var sheet = it.Screen("Sheet");
        return it.Add(new GamePlayTutorialTextHelper
        {
            _gameManager = gameManager,
            _dark = DarkLayer.Build(it, RimvaleGameConstants.tutorialSortingLayer),
            _sheet = sheet,
            _coach = CoachBoard.Build(sheet),
        });
    }

    /// <summary>Shows what the coach says at a step; he leaves if that is nothing.</summary>
    public void UpdateTextForStep(TutorialStep step, float? number)
    {
        if (step.keyIdentifier is "")
        {
            TextBarDisappear();
            return;
        }
        var texts = LocalizationManager.Of(Host);
        _coach.Say(number is { } value ? texts.GetTextWithOneParameter(step.keyIdentifier, value) : texts.GetText(step.keyIdentifier));
        var isLeft = step.objectPosition != default && step.objectPosition.X < RightSide;
        _coach.Place(step.textLocation switch
        {
            RGGamePlayTutorial.TOP_CENTER => Top,
            RGGamePlayTutorial.BOTTOM => isLeft ? BelowRight : BelowLeft,
            _ => Middle,
        }, looksLeft: isLeft && step.textLocation == RGGamePlayTutorial.BOTTOM);
    }

    /// <summary>Says something between the steps.</summary>
    public void Say(string key)
    {
        _coach.Say(LocalizationManager.Of(Host).GetText(key));
        _coach.Place(Middle);
        _gameManager.metaGameAdapter.UpdateFTUEMessageShownCount(key);
    }

    public void TextBarDisappear() => _coach.Leave();

    public void ShowTapToContinue() => _coach.ShowHint();

    public void HideTapToContinue() => _coach.HideHint();

    public void FadeInBlackLayer(params ReadOnlySpan<Vector2> lights)
    {
        Span<Vector2> points = stackalloc Vector2[lights.Length];
        for (var i = 0; i < points.Length; i++) points[i] = lights[i] / DesignSheet.UnitsPerPoint;
        _dark.FadeIn(points);
    }

    public void FadeOutBlackLayer() => _dark.FadeOut();

    /// <summary>Explains the rope: whose end is whose.</summary>
    public void ShowTugOfWar()
    {
        _dark.FadeIn();
        _dark.OpenWindow(Rope, RopeSize);
        AddLabel("ftue_tow_opponentscore", -1);
        AddLabel("ftue_tow_yourscore", 1);

        void AddLabel(string key, int side)
        {
            var label = _sheet.Words(key, TextStyles.Heading).Sized(400, 72).At(side * (RopeSize.X / 2 + 220), Rope.Y + 24);
            label.Align = side < 0 ? Align.End : Align.Start;
            label.Object.Scale = Vector2.Zero;
            label.Object.TweenScale(1, 0.3f).Ease(Easing.OutBack).Delay(0.35f).InRealTime();
            _ropeLabels.Add(label);
        }
    }

    public void HideTugOfWar()
    {
        _dark.FadeOut();
        foreach (var label in _ropeLabels) label.Object.Destroy();
        _ropeLabels.Clear();
    }
}
