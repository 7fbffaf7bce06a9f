namespace Rimvale.Match;

/// <summary>The end of a challenge: its points count up in the middle of the screen, and then a button to continue appears.</summary>
public sealed class SinglePlayerEventEndAnimation : Component
{
    static readonly TextStyle Caption = TextStyles.Heading with { Size = 56 };
    static readonly TextStyle Amount = TextStyles.Heading with { Size = 190, OutlineWidth = 14, ShadowDrop = 9, TabularDigits = true };

    Label _pointsAmountLabel = null!;
    SceneObject _pointsLabelsLine = null!;
    Action _continue = null!;
    bool _isGone;

    public int currentDisplayedPoints { get; private set; }

    public void Play(int score, Action continueCallback)
    {
        _continue = continueCallback;
        var shade = Object.Add("Shade").Add(new Box { Size = View.Cover * DesignSheet.UnitsPerPoint, Color = ScoreBoard.Ink.WithAlpha(0) });
        shade.TweenColor(ScoreBoard.Ink.WithAlpha(0.45f), FromMatchSeconds(0.3f));
        var texts = LocalizationManager.Of(Host);
        var all = Object.Add("Points");
        var tint = all.Add(new Tint { Alpha = 0.2f });
        ScoreBoard.AddLabel(all, "Caption", 960, 350, Caption).Text = texts.GetText("challenge_you_got");
        _pointsLabelsLine = all.Add("Line");
        _pointsLabelsLine.WorldPosition = DesignSheet.At(960, 500);
        _pointsAmountLabel = ScoreBoard.AddLabel(_pointsLabelsLine, "Amount", 960, 490, Amount);
        _pointsAmountLabel.Text = "0";
        ScoreBoard.AddLabel(_pointsLabelsLine, "Word", 960, 624, Caption).Text = texts.GetTextWithOneParameter("profile_points", score);
        tint.TweenAlpha(1, FromMatchSeconds(0.25f));
        all.Scale = new(1.5f);
        all.TweenScale(1, FromMatchSeconds(0.4f)).Ease(Easing.OutBack).Then(() => AnimateNumbers(score));
    }

    void AnimateNumbers(int score)
    {
        var seconds = MathF.Min(0.15f * score, 0.075f * score + 0.75f);
        if (seconds <= 0) End();
        else Object.TweenNumber(0, score, FromMatchSeconds(seconds), Show).Then(End);

        void Show(float value)
        {
            var shown = (int)(value + 0.2f);
            if (shown == currentDisplayedPoints) return;
            currentDisplayedPoints = shown;
            _pointsAmountLabel.SetText($"{shown}");
            SoundManager.Of(Host).playSound(SoundId.SOUND_ID_TIMETICK, 0.3f);
        }

        void End()
        {
            _pointsLabelsLine.PunchScale(new(0.1f), FromMatchSeconds(0.4f), swings: 2);
            if (score > 0) SoundManager.Of(Host).playSound(SoundId.SOUND_ID_FEEDBACK_POSITIVE);
            ShowContinueButton();
        }
    }

    void ShowContinueButton()
    {
        var screen = Object.Screen("Continue");
        var button = screen.MainButton("continue", Press).Sized(400, 120).At(0, -344);
        button.Face!.FindBelow<Label>()!.Style = TextStyles.Heading with { Size = 56 };
        button.Object.Scale = Vector2.Zero;
        button.Object.TweenScale(1, 0.25f).Ease(Easing.OutBack).InRealTime();
        Host.Focus.Set(button);
    }

    void Press()
    {
        if (_isGone) return;
        _isGone = true;
        _continue();
    }
}
