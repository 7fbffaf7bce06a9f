namespace Rimvale.Engine;

/// <summary>
/// The player's input in this frame. Positions are in points of the game's view: (0, 0) is its lower left and (1920, 1080) its upper right
/// corner, however large the window is. A window of another shape has positions beyond these. Cameras convert them to world positions.
/// </summary>
public sealed class Input
{
    static readonly int KeyCount = Enum.GetValues<Key>().Length;

    readonly List<Touch> _touches = [];
    readonly List<Finger> _fingers = [];
    readonly List<Stroke> _heard = [];
    readonly List<Stroke> _strokes = [];
    readonly bool[] _isHeld = new bool[KeyCount];
    readonly bool[] _wasPressed = new bool[KeyCount];
    readonly bool[] _wasReleased = new bool[KeyCount];
    Vector2 _scrolled;

    internal Input() { }

    /// <summary>The fingers on the screen, in the order in which they touched it.</summary>
    public Listing<Finger> Fingers => new(_fingers);

    /// <summary>The position of the mouse, whether its button is held or not.</summary>
    public Vector2 Mouse { get; internal set; } = View.Size / 2;

    /// <summary>The notches that the mouse wheel was turned by in this frame. Up and right are positive.</summary>
    public Vector2 Wheel { get; private set; }

    /// <summary>The texts and keys that were typed in this frame, in order and with key repeats.</summary>
    public Listing<Stroke> Strokes => new(_strokes);

    /// <summary>
    /// The text that the player is composing with an input method, such as the reading of a Japanese word. Empty if there is none. The
    /// finished text arrives in <see cref="Strokes"/>.
    /// </summary>
    public string Composition { get; private set; } = "";

    public Clipboard Clipboard { get; internal set; } = new();

    /// <summary>
    /// Whether Control and Alt together type text. Windows does that: it reports the AltGr key as these two, and they can replace it.
    /// </summary>
    internal bool ControlAndAltType { get; set; } = OperatingSystem.IsWindows();

    public bool IsHeld(Key key) => _isHeld[(int)key];

    /// <summary>Whether the key was pressed in this frame. It may have been released again.</summary>
    public bool WasPressed(Key key) => _wasPressed[(int)key];

    public bool WasReleased(Key key) => _wasReleased[(int)key];

    // The window and SimulatedInput report input with the following methods. Frame processes it.

    internal void Press(int finger, Vector2 point) => _touches.Add(new(TouchKind.Press, finger, point));

    internal void Move(int finger, Vector2 point) => _touches.Add(new(TouchKind.Move, finger, point));

    internal void Release(int finger, Vector2 point) => _touches.Add(new(TouchKind.Release, finger, point));

    internal void Cancel(int finger) => _touches.Add(new(TouchKind.Cancel, finger, default));

    /// <summary>
    /// Reports a key. During a composition, keys belong to the input method: Enter accepts its text, and Escape discards it. macOS also
    /// reports them to the game.
    /// </summary>
    internal void Press(Key key)
    {
        if (Composition.Length == 0) _heard.Add(new Stroke(key));
    }

    internal void Release(Key key) => _heard.Add(new Stroke(key) { IsRelease = true });

    internal void Type(string text)
    {
        Composition = "";
        _heard.Add(new Stroke(text));
    }

    internal void Compose(string text) => Composition = text;

    internal void Scroll(Vector2 notches) => _scrolled += notches;

    /// <summary>
    /// Cancels all touches and the composition, and releases all keys. Called when the window loses the focus or the game is paused,
    /// because the game won't receive the releases.
    /// </summary>
    internal void CancelAll()
    {
        Composition = "";
        CancelTouches();
        for (var key = Key.None; (int)key < KeyCount; key++)
            if (IsHeld(key))
                Release(key);
    }

    internal void CancelTouches()
    {
        var told = _touches.Count;
        for (var i = 0; i < told; i++)
            if (_touches[i].Kind == TouchKind.Press)
                Cancel(_touches[i].Finger);
        foreach (var finger in _fingers) Cancel(finger.Id);
    }

    internal void Frame()
    {
        HearTouches();
        HearKeys();
        Wheel = _scrolled;
        _scrolled = Vector2.Zero;
    }

    void HearTouches()
    {
        _fingers.RemoveAll(static finger => finger.Phase is FingerPhase.End or FingerPhase.Cancel);
        for (var i = 0; i < _fingers.Count; i++) _fingers[i] = _fingers[i] with { Phase = FingerPhase.Rest };

        // A touch must start and end in different frames, or a quick tap would be missed. Events that arrive too early wait for the next
        // frame.
        var waiting = 0;
        for (var i = 0; i < _touches.Count; i++)
            if (!Hear(_touches[i]))
                _touches[waiting++] = _touches[i];
        _touches.RemoveRange(waiting, _touches.Count - waiting);
    }

    bool Hear(Touch touch)
    {
        var at = _fingers.Count - 1;
        while (at >= 0 && _fingers[at].Id != touch.Finger) at--;
        if (at < 0)
        {
            if (touch.Kind == TouchKind.Press) _fingers.Add(new(touch.Finger, FingerPhase.Start, touch.Point));
            return true;
        }

        var finger = _fingers[at];
        if (finger.Phase is not (FingerPhase.Rest or FingerPhase.Move)) return false;
        _fingers[at] = touch.Kind switch
        {
            TouchKind.Move when touch.Point == finger.Position => finger,
            TouchKind.Move => finger with { Phase = FingerPhase.Move, Position = touch.Point },
            TouchKind.Release => finger with { Phase = FingerPhase.End, Position = touch.Point },
            _ => finger with { Phase = FingerPhase.Cancel },
        };
        // A second press of the same finger means that its release got lost. The touch is cancelled now, and the press waits for the next
        // frame.
        return touch.Kind != TouchKind.Press;
    }

    void HearKeys()
    {
        Array.Clear(_wasPressed);
        Array.Clear(_wasReleased);
        _strokes.Clear();
        foreach (var stroke in _heard)
        {
            var key = (int)stroke.Key;
            if (stroke.IsRelease)
            {
                _wasReleased[key] |= _isHeld[key];
                _isHeld[key] = false;
                continue;
            }
            if (stroke.Text is not null && !CanType()) continue;
            _strokes.Add(stroke with
            {
                HasShift = IsHeld(Key.Shift),
                HasCommand = IsHeld(Key.Control) && !IsHeld(Key.Alt) || IsHeld(Key.Command),
                IsRepeat = IsHeld(stroke.Key),
            });
            if (stroke.Key == Key.None) continue;
            _wasPressed[key] |= !_isHeld[key];
            _isHeld[key] = true;
        }
        _heard.Clear();
    }

    /// <summary>
    /// Returns whether a text is input, and not a side effect of a command. With a Russian keyboard, for example, Linux also reports the
    /// text "м" when the player presses Control and V.
    /// </summary>
    bool CanType() => !IsHeld(Key.Command) && (!IsHeld(Key.Control) || ControlAndAltType && IsHeld(Key.Alt));

    enum TouchKind { Press, Move, Release, Cancel }

    readonly record struct Touch(TouchKind Kind, int Finger, Vector2 Point);
}

/// <summary>A text that was typed, or a key that was pressed.</summary>
public readonly record struct Stroke
{
    internal Stroke(Key key) => Key = key;

    internal Stroke(string text) => Text = text;

    /// <summary>
    /// The key that was pressed or repeated, or None for a text. If the key produces text, that follows as a stroke of its own.
    /// </summary>
    public Key Key { get; }

    public string? Text { get; }

    /// <summary>Whether Shift was held at the same time.</summary>
    public bool HasShift { get; internal init; }

    /// <summary>
    /// Whether Control or Command was held at the same time, so that the key is a command such as copying. Control with Alt isn't one,
    /// because it can be AltGr.
    /// </summary>
    public bool HasCommand { get; internal init; }

    /// <summary>Whether the key was down already, and is only repeated because the player holds it.</summary>
    public bool IsRepeat { get; internal init; }

    internal bool IsRelease { get; init; }
}
