namespace Rimvale.Game;

/// <summary>The alerts about a rematch. The opponent's face looks over the alert, and the players' balls lie on its top edge.</summary>
public static class RematchAlert
{
    const float Lower = 100;
    const float Face = 340;
    const float Ball = 80;
    const float Edge = 270;

    /// <summary>The images that alerts about a rematch need in addition to those of the results screen.</summary>
    internal static readonly string[] Art = ["friends/notice-ring", "friends/notice-ring-full", "friends/notice-count"];

    /// <summary>Returns the alert that asks the player whether they want a rematch.</summary>
    /// <param name="until">The real time at which the request expires.</param>
    public static AlertContainer MakeQuestion(MatchEnd end, double until, Action<string> answered) => Make(
        end, new("Alert_Rematch_Confirmation", Parameter: new object[] { end.Opponent.Name, end.Court.Cost[0].Coins }),
        [RVConstants.No, RVConstants.Yes], Mood.Cheer, answered, until);

    /// <summary>Returns the alert for a player who has asked for a rematch. They can wait or cancel.</summary>
    public static AlertContainer MakeWait(MatchEnd end, double until, Action<string> answered) => Make(
        end, new("Alert_Waiting_for_opponent_response", Parameter: end.Opponent.Name), [RVConstants.Cancel], Mood.Calm, answered, until);

    /// <param name="mood">The opponent's expression. Null if they have left.</param>
    public static AlertContainer Make(MatchEnd end, Wording words, AlertButton[] buttons, Mood? mood,
        Action<string>? answered = null, double? until = null) =>
        new(words, buttons, answered) { Decorate = (on, panel) => Build(on, panel, end, mood, hasCross: buttons is [], until) };

    /// <summary>Adds the opponent's face, with a countdown until the request expires.</summary>
    public static Area AddWaiting(IUIParent on, MatchEnd end, Mood mood, double until)
    {
        var face = AddFace(on, end, mood);
        face.Object.Add(new Countdown(until));
        return face;
    }

    static void Build(IUIParent on, Area panel, MatchEnd end, Mood? mood, bool hasCross, double? until)
    {
        panel.At(0, -Lower);
        var top = panel.Height / 2 - Lower;
        // An alert with a close button has it on the right, so put a ball only on the left.
        if (mood is not null) AddBall(end.Opponent.Ball, -Edge, delay: 0.3f);
        if (mood is null || !hasCross) AddBall(end.Player.Ball, hasCross ? -Edge : Edge, delay: mood is null ? 0 : 0.3f);
        if (mood is null) return;

        var face = until is { } time ? AddWaiting(on, end, mood.Value, time) : AddFace(on, end, mood.Value);
        face.Object.Order = 0;
        // The face moves here from its plate on the results screen.
        (face.Object.Position, face.Object.Scale) = (new(-848, 364), new(0.3f));
        face.Object.TweenPosition(new(0, top + 136), 0.3f).Ease(Easing.OutBack).InRealTime();
        face.Object.TweenScale(1, 0.3f).Ease(Easing.OutBack).InRealTime();

        void AddBall(string ball, float x, float delay)
        {
            var it = on.Part("Ball", Ball, Ball);
            BallPicture.Build(it, ball, Ball);
            var place = new Vector2(x, top + Ball / 2 - 4);
            it.Object.Position = place with { X = 4 * x };
            it.Object.TweenPosition(place, 0.5f).Ease(Easing.OutCubic).Delay(delay).InRealTime();
            it.Object.TweenRotation(-MathF.Sign(x) * -360, 0.5f).Ease(Easing.OutCubic).Delay(delay).InRealTime();
        }
    }

    static Area AddFace(IUIParent on, MatchEnd end, Mood mood)
    {
        var face = on.Part("Face", Face, Face);
        face.Picture("results/face-opponent").Object.Scale = new(Face / 128);
        face.Portrait(new Faces(on.Object.Host, end.Opponent.Picture)[mood], 0.88f * Face, hasFrame: false);
        return face;
    }

    /// <summary>The countdown on the opponent's face: a gold ring that empties, and the number of seconds left.</summary>
    sealed class Countdown(double until) : Component, IUIParent
    {
        static readonly TextStyle Number = TextStyles.Heading with { Size = 48, OutlineWidth = 0, ShadowDrop = 0 };

        Sprite _ring = null!;
        Label _seconds = null!;

        protected override void OnCreated()
        {
            this.Picture("friends/notice-ring", Face, Face);
            _ring = this.Picture("friends/notice-ring-full", Face, Face);
            _ring.FillDirection = FillDirection.CounterClockwise;
            this.Picture("friends/notice-count", 96, 96).At(136, 100);
            _seconds = this.Text("", Number).Sized(80, 60).At(135, 100);
        }

        protected override void OnFrame()
        {
            var left = Math.Clamp((float)(until - Clock.RealNow), 0, Rematch.SecondsToAnswer);
            _ring.Fill = left / Rematch.SecondsToAnswer;
            var seconds = $"{MathF.Ceiling(left)}";
            if (_seconds.Text != seconds) _seconds.Text = seconds;
        }
    }
}
