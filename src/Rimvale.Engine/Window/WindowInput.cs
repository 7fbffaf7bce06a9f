using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Rimvale.Engine;

/// <summary>
/// The connection from the window's mouse, touch and keyboard events to the game's input. It passes them on one by one: MonoGame only
/// offers their state once a frame, which would miss keys and buttons that are pressed and released between two frames.
/// </summary>
sealed unsafe class WindowInput : IDisposable
{
    // The types and ids in SDL's events. These, and the offsets at which the fields are read below, are as SDL documents them.
    const uint WindowChanged = 0x200, KeyDown = 0x300, KeyUp = 0x301, TextComposed = 0x302, TextTyped = 0x303, LongTextComposed = 0x305;
    const uint MouseMoved = 0x400, MouseDown = 0x401, MouseUp = 0x402, WheelTurned = 0x403;
    const uint FingerDown = 0x700, FingerUp = 0x701, FingerMoved = 0x702;
    const byte FocusLost = 13;
    const uint MouseThatIsAFinger = uint.MaxValue;
    const long FingerThatIsTheMouse = -1;

    static WindowInput? _current;

    readonly Host _host;
    readonly Func<Vector2> _windowSize;
    readonly List<long?> _fingers = [];

    /// <summary>
    /// Whether the left mouse button is up although SDL thinks that it is pressed, because it was released while the window was minimised.
    /// SDL then doesn't report the next press, only its release.
    /// </summary>
    bool _isMouseLoose;

    public WindowInput(Host host, Func<Vector2> windowSize)
    {
        _host = host;
        _windowSize = windowSize;
        _current = this;
        Sdl.AddEventWatch(&Hear, 0);
    }

    public void Dispose()
    {
        Sdl.RemoveEventWatch(&Hear, 0);
        _current = null;
    }

    /// <summary>Passes on a press of the mouse button that SDL hasn't reported. Call this before each frame.</summary>
    public void Frame()
    {
        if (!Sdl.KnowsMouseDown) return;
        foreach (var finger in _host.Input.Fingers)
            if (finger.Id == 0)
                return;
        var isDown = Sdl.IsMouseDown;
        if (isDown && _isMouseLoose) _host.Input.Press(0, _host.Input.Mouse);
        _isMouseLoose = !isDown;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int Hear(nint data, byte* it)
    {
        _current?.Hear(it);
        return 0;
    }

    void Hear(byte* it)
    {
        var input = _host.Input;
        switch (Read<uint>(it, 0))
        {
            case WindowChanged when it[12] == FocusLost:
                input.CancelAll();
                break;
            case KeyDown when KeyOf(Read<int>(it, 16), Read<int>(it, 20)) is var key and not Key.None:
                input.Press(key);
                break;
            case KeyUp when KeyOf(Read<int>(it, 16), Read<int>(it, 20)) is var key and not Key.None:
                input.Release(key);
                break;
            case TextComposed:
                input.Compose(Marshal.PtrToStringUTF8((nint)it + 12) ?? "");
                break;
            case LongTextComposed:
                input.Compose(Sdl.TakeText(Read<nint>(it, 16)));
                break;
            case TextTyped when Marshal.PtrToStringUTF8((nint)it + 12) is { Length: > 0 } text:
                input.Type(text);
                break;
            case MouseMoved when Read<uint>(it, 12) != MouseThatIsAFinger:
                input.Mouse = Pixel(it, 20);
                input.Move(0, input.Mouse);
                break;
            case MouseDown when Read<uint>(it, 12) != MouseThatIsAFinger && it[16] == 1:
                input.Mouse = Pixel(it, 20);
                input.Press(0, input.Mouse);
                break;
            case MouseUp when Read<uint>(it, 12) != MouseThatIsAFinger && it[16] == 1:
                // SDL hasn't reported the press before this release. Frame hasn't either, because the press came after the last frame.
                if (_isMouseLoose) input.Press(0, Pixel(it, 20));
                _isMouseLoose = false;
                input.Release(0, Pixel(it, 20));
                break;
            case WheelTurned:
                input.Scroll(new(Read<float>(it, 28), Read<float>(it, 32)));
                break;
            case FingerDown when Read<long>(it, 8) != FingerThatIsTheMouse:
                input.Press(Number(Read<long>(it, 16)), Part(it));
                break;
            case FingerMoved when Read<long>(it, 8) != FingerThatIsTheMouse:
                input.Move(Number(Read<long>(it, 16)), Part(it));
                break;
            case FingerUp when Read<long>(it, 8) != FingerThatIsTheMouse:
                var finger = Number(Read<long>(it, 16));
                input.Release(finger, Part(it));
                _fingers[finger - 1] = null;
                break;
        }
    }

    /// <summary>
    /// Returns the game's number for a finger, from 1 because the mouse is 0. The system's own ids can be any number.
    /// </summary>
    int Number(long finger)
    {
        var at = _fingers.IndexOf(finger);
        if (at < 0) at = _fingers.IndexOf(null);
        if (at < 0)
        {
            at = _fingers.Count;
            _fingers.Add(null);
        }
        _fingers[at] = finger;
        return at + 1;
    }

    Vector2 Pixel(byte* it, int at) => _host.View.ToPoint(new(Read<int>(it, at), Read<int>(it, at + 4)));

    /// <summary>Returns the point of a finger. SDL reports it as a fraction of the window's size.</summary>
    Vector2 Part(byte* it) => _host.View.ToPoint(new Vector2(Read<float>(it, 24), Read<float>(it, 28)) * _windowSize());

    static T Read<T>(byte* it, int at) where T : unmanaged => Unsafe.ReadUnaligned<T>(it + at);

    /// <param name="place">The position of the key on the keyboard, whatever the layout is.</param>
    /// <param name="code">What the key means in the player's layout.</param>
    internal static Key KeyOf(int place, int code)
    {
        // SDL's code for a key that types a character is this character. For other keys, it is their position on the keyboard plus this
        // bit.
        const int Place = 1 << 30;
        // Russian, Greek and similar layouts have no Latin letters. The keys for copying and pasting are then where an English keyboard has
        // them. Latin letters with accents don't count: a Turkish keyboard, for example, has both "ö" and "x".
        const int placeOfA = 4, placeOfZ = 29;
        var isLatin = code is < 0x370 or >= 0x1E00 and < 0x1F00;
        if (!isLatin && code < Place && place is >= placeOfA and <= placeOfZ) return Key.A + (place - placeOfA);

        return code switch
        {
            >= 'a' and <= 'z' => Key.A + (code - 'a'),
            >= '0' and <= '9' => Key.Digit0 + (code - '0'),
            >= Place + 58 and <= Place + 69 => Key.F1 + (code - Place - 58),
            27 => Key.Back,
            13 or Place + 88 => Key.Enter,
            9 => Key.Tab,
            ' ' => Key.Space,
            8 => Key.Backspace,
            127 => Key.Delete,
            Place + 74 => Key.Home,
            Place + 75 => Key.PageUp,
            Place + 77 => Key.End,
            Place + 78 => Key.PageDown,
            Place + 79 => Key.Right,
            Place + 80 => Key.Left,
            Place + 81 => Key.Down,
            Place + 82 => Key.Up,
            Place + 224 or Place + 228 => Key.Control,
            Place + 225 or Place + 229 => Key.Shift,
            Place + 226 or Place + 230 => Key.Alt,
            Place + 227 or Place + 231 => Key.Command,
            _ => Key.None,
        };
    }
}
