/*
 * Builds a scene with three independent components that read the input in different ways. Fingers
 * polls the touches in every frame and moves a ball for each, Typing collects key strokes into a
 * text, and SoundBoard makes buttons that react to pointer events. The sounds are calculated from
 * formulas when the board is created, so the page needs no sound files. SoundBoard owns the loops
 * it starts and ends them when it is destroyed.
 */
namespace Rimvale;

/// <summary>A page that shows all input: fingers, mouse wheel, keys and typed text. Its buttons play sounds.</summary>
static class InputPage
{
    /// <summary>
    /// Samples per second. Synthesize uses it both to space the samples and to label the clip; if
    /// the two differed, pitch and length would be wrong.
    /// </summary>
    const int Rate = 44100;

    public static void Build(Scene scene)
    {
        scene.Root.Add("Camera").Add(new Camera { Background = Color.FromHex("#24215E") });
        scene.Root.Add("Fingers").Add(new Fingers());

        var sheet = scene.Root.Add("Sheet");
        sheet.Add(new Canvas());
        sheet.Add(new TouchReceiver());
        sheet.Add(new Area()).SetSize(View.Size);
        Write(sheet, "Title", new(0, 455), TextStyles.Heading).Text = "Input and sounds";
        // Typing gets its two labels here and rewrites their texts in every frame, so a text set
        // elsewhere would not last.
        sheet.Add(new Typing { Typed = Write(sheet, "Typed", new(0, 325)), Keys = Write(sheet, "Keys", new(0, 260)) });

        sheet.Add(new SoundBoard());
    }

    static Label Write(SceneObject parent, string name, Vector2 position, TextStyle? style = null)
    {
        var it = parent.Add(name);
        it.Position = position;
        return it.Add(new Label { Style = style ?? TextStyle.Plain with { Size = 40 } });
    }

    /// <summary>Returns the sound of a ball that hits the floor: a thud that falls in pitch.</summary>
    static Clip Bounce() => Synthesize(0.25f, time => MathF.Sin(MathF.Tau * (90 * time - 40 * time * time) * 2) * MathF.Exp(-18 * time));

    /// <summary>
    /// Two tones, the higher one half as loud. Their sum can reach 1 + 0.5, so dividing by 1.5
    /// keeps the samples between -1 and 1. The decay leaves less than 1% of the volume at the end
    /// of the second, so the clip doesn't stop with an audible click.
    /// </summary>
    static Clip Bell() => Synthesize(1, time =>
        (MathF.Sin(MathF.Tau * 660 * time) + 0.5f * MathF.Sin(MathF.Tau * 1822 * time)) / 1.5f * MathF.Exp(-5 * time));

    /// <summary>
    /// Calls the wave once for each sample, with the time in seconds: 0.25 seconds give 11,025
    /// samples. The cast comes before the division, because dividing whole numbers would make every
    /// time 0.
    /// </summary>
    static Clip Synthesize(float seconds, Func<float, float> wave) =>
        new([.. Enumerable.Range(0, (int)(Rate * seconds)).Select(i => wave((float)i / Rate))], Rate);

    sealed class SoundBoard : Component
    {
        readonly Clip _bounce = Bounce();
        readonly Clip _bell = Bell();
        /// <summary>
        /// The running loops, the newest on top. Disposing an entry ends its loop, so a loop that
        /// isn't kept here could no longer be stopped.
        /// </summary>
        readonly Stack<IDisposable> _loops = [];

        protected override void OnCreated()
        {
            var (sound, effects, music) = (Host.Sound, Host.Sound.Effects, Host.Sound.Music);
            AddButton("Left", 0, 0, () => effects.Play(_bounce, pan: -1));
            AddButton("Right", 1, 0, () => effects.Play(_bounce, pan: 1));
            AddButton("Low", 2, 0, () => effects.Play(_bell, pitch: 0.5f));
            AddButton("High", 3, 0, () => effects.Play(_bell, pitch: 2));
            AddButton("Effects", 4, 0, () => effects.IsOn = !effects.IsOn);
            AddButton("Loop +1", 0, 1, () => _loops.Push(effects.Loop(_bounce, 0.5f)));
            AddButton("Loop -1", 1, 1, EndLoop);
            AddButton("Music", 2, 1, () => music.PlayTrack(_bell, 0.4f, fade: 1));
            AddButton("No music", 3, 1, () => music.PlayTrack(null, fade: 1));
            AddButton("Pause", 4, 1, () => sound.IsPaused = !sound.IsPaused);
        }

        /// <summary>
        /// Sounds are played by the host and not by this page, so loops and music have to be ended
        /// here.
        /// </summary>
        protected override void OnDestroyed()
        {
            while (_loops.Count > 0) EndLoop();
            Host.Sound.Music.PlayTrack(null);
        }

        /// <summary>
        /// Ends the newest loop. With none running it does nothing, so the button can be pressed at
        /// any time.
        /// </summary>
        void EndLoop()
        {
            if (_loops.TryPop(out var loop)) loop.Dispose();
        }

        /// <summary>
        /// Places the button on a grid of five columns with column 2 in the middle: column 0 is at
        /// x = -520, column 4 at 520. Row 1 lies 114 below row 0.
        /// </summary>
        void AddButton(string name, int column, int row, Action press)
        {
            var button = Object.Add(name);
            button.Position = new((column - 2) * 260, -308 - row * 114);
            button.Add(new Area { TakesTouches = true }).SetSize(new(216, 96));
            button.Add(new SoundButton(press));
            Write(button, "Text", new(0, 5)).Text = name;
        }
    }

    sealed class SoundButton(Action press) : Component, IPointerDown, IPointerUp, IPointerClick
    {
        /// <summary>
        /// Set in OnCreated; the pointer methods rely on it.
        /// </summary>
        Sprite _face = null!;

        public void OnPointerDown(Pointer pointer) => _face.Picture = Host.Art["kit/button-secondary-pressed"];

        public void OnPointerUp(Pointer pointer) => _face.Picture = Host.Art["kit/button-secondary"];

        public void OnPointerClick(Pointer pointer) => press();

        protected override void OnCreated() => _face = Object.Add(new Sprite { Picture = Host.Art["kit/button-secondary"] });
    }

    /// <summary>
    /// Balls under the fingers, with each finger's number, phase and position. They take a second to vanish, so that short taps are
    /// visible.
    /// </summary>
    sealed class Fingers : Component
    {
        /// <summary>
        /// The latest ball of each finger number. Entries stay after their ball is destroyed, until
        /// a new touch with the same number replaces them.
        /// </summary>
        readonly Dictionary<int, SceneObject> _balls = [];
        Camera _camera = null!;

        protected override void OnStarted() => _camera = Host.Find<Camera>()!;

        protected override void OnFrame()
        {
            foreach (var finger in Host.Input.Fingers)
            {
                // A new touch gets a new ball even if the last one with this number is still
                // shrinking. The lookup below relies on this entry.
                if (finger.Phase == FingerPhase.Start) _balls[finger.Id] = MakeBall();
                var ball = _balls[finger.Id];
                ball.Position = _camera.ToWorld(finger.Position);
                ball.Find("Text")!.Get<Label>().Text = $"{finger.Id}: {finger.Phase}  {finger.Position.X:0}, {finger.Position.Y:0}";
                // The ball destroys itself after shrinking for a second, so the entry may refer to
                // a dead object; the loop for the wheel checks for that.
                if (finger.Phase is FingerPhase.End or FingerPhase.Cancel) ball.TweenScale(0, 1).Then(ball.Destroy);
            }
            foreach (var ball in _balls.Values)
                if (ball.IsAlive())
                    ball.Find("Ball")!.Rotation += Host.Input.Wheel.Y * 15;
        }

        SceneObject MakeBall()
        {
            var it = Object.Add("Finger");
            var ball = it.Add("Ball");
            ball.Scale = new(2);
            ball.Add(new Sprite { Picture = Host.Art["balls/classic"] });
            Write(it, "Text", new(0, 110), TextStyle.Plain with { Size = 32 });
            return it;
        }
    }

    sealed class Typing : Component
    {
        string _text = "";

        public required Label Typed { get; init; }

        public required Label Keys { get; init; }

        protected override void OnFrame()
        {
            // Handles the strokes in order, so typing and deleting within one frame give the right
            // text.
            foreach (var stroke in Host.Input.Strokes)
            {
                if (stroke.Text is { } text) _text += text;
                if (stroke.Key == Key.Backspace && _text.Length > 0) _text = _text[..^1];
                if (stroke is { Key: Key.V, HasCommand: true }) _text += Host.Input.Clipboard.Text;
                if (stroke is { Key: Key.C, HasCommand: true }) Host.Input.Clipboard.Text = _text;
            }
            Typed.Text = _text.Length > 0 ? _text : "Type something, turn the wheel, drag with the mouse or several fingers.";
            Keys.Text = string.Join("  ", Enum.GetValues<Key>().Where(Host.Input.IsHeld));
        }
    }
}
