/*
 * Checks the way from raw input to what the game sees in a frame: the phases of fingers, the
 * strokes of keys and texts, and the keys held. Input is queued between frames and becomes visible
 * with the next one, so the tests send events, run a frame and then read the state. Some send
 * events directly to the host's input, others through a simulated player.
 */
namespace Rimvale.Engine.Tests;

public sealed class InputTests : IDisposable
{
    readonly Host _host = new(HostOptions.Headless);

    public void Dispose() => _host.Dispose();

    [Theory]
    // Each word is what happens between two frames: press, move, release, cancel, lose the focus, resize the window.
    [InlineData("p . m r", "Start Rest Move End -")]
    [InlineData("pr", "Start End -")]
    [InlineData("prpr", "Start End Start End -")]
    [InlineData("pmm .", "Start Move Rest")]
    [InlineData("p mr", "Start End -")]
    [InlineData("p c r", "Start Cancel - -")]
    [InlineData("p l r", "Start Cancel - -")]
    [InlineData("pl r", "Start Cancel - -")]
    [InlineData("p w r", "Start Cancel - -")]
    [InlineData("p mw r", "Start Cancel - -")]
    [InlineData("p p r", "Start Cancel Start End -")]
    [InlineData("m r", "- - -")]
    public void A_finger_has_one_phase_per_frame_and_no_event_is_lost(string told, string expected)
    {
        var frames = told.Split(' ');
        var phases = new List<string>();
        var place = 0;
        // The expected phases set the number of frames. Those beyond the told words get no input
        // and show what is still queued.
        for (var i = 0; i < expected.Split(' ').Length; i++)
        {
            foreach (var what in i < frames.Length ? frames[i] : "")
            {
                // Each press or move gets a new place, so that a move really changes the position.
                // A release stays at the last place.
                if (what == 'p') _host.Input.Press(1, new(++place, 0));
                if (what == 'm') _host.Input.Move(1, new(++place, 0));
                if (what == 'r') _host.Input.Release(1, new(place, 0));
                if (what == 'c') _host.Input.Cancel(1);
                if (what == 'l') _host.Input.CancelAll();
                if (what == 'w') _host.FitView(1280, 800);
            }
            _host.Frame(0.02f);
            phases.Add(_host.Input.Fingers is [var finger] ? finger.Phase.ToString() : "-");
        }
        Assert.Equal(expected, string.Join(' ', phases));
    }

    [Fact]
    public void Keys_and_texts_arrive_in_the_order_in_which_they_were_typed()
    {
        var input = new SimulatedInput(_host);
        input.Type("Änn");
        input.Strike(Key.Backspace);
        input.Strike(Key.Backspace);
        input.Press(Key.Shift);
        input.Type("😀");
        _host.RunFor(0.01f);

        Assert.Equal("Änn, Backspace, Backspace, Shift, 😀",
            string.Join(", ", _host.Input.Strokes.Select(it => it.Text ?? it.Key.ToString())));
        // Both are true in the same frame, because the key went down and up before it. That is why
        // it isn't held.
        Assert.True(_host.Input.WasPressed(Key.Backspace) && _host.Input.WasReleased(Key.Backspace));
        Assert.False(_host.Input.IsHeld(Key.Backspace));

        _host.RunFor(0.01f);
        // Shift was never released, so it stays held, while the press and the strokes only last
        // for one frame.
        Assert.True(_host.Input.IsHeld(Key.Shift));
        Assert.False(_host.Input.WasPressed(Key.Shift));
        Assert.Empty(_host.Input.Strokes);
    }

    [Theory]
    [InlineData("", false, "A я")]
    [InlineData("Shift", false, "A я")]
    [InlineData("Control", false, "command A")]
    [InlineData("Command", false, "command A")]
    [InlineData("Control Alt", false, "A")]
    // This is how Windows reports AltGr.
    [InlineData("Control Alt", true, "A я")]
    [InlineData("Control Alt Command", true, "command A")]
    public void Text_that_was_typed_with_a_command_is_ignored(string held, bool isWindows, string expected)
    {
        // This only matters while Control and Alt are held together: the text "я" then counts if
        // it is true and is dropped if it is false. Command makes a command in both cases.
        _host.Input.ControlAndAltType = isWindows;
        foreach (var key in held.Split(' ', StringSplitOptions.RemoveEmptyEntries)) _host.Input.Press(Enum.Parse<Key>(key));
        // This frame uses up the strokes of the held keys, so that they don't appear in the
        // result.
        _host.RunFor(0.01f);
        _host.Input.Press(Key.A);
        _host.Input.Type("я");
        _host.RunFor(0.01f);
        var strokes = _host.Input.Strokes.Select(static it => (it.HasCommand ? "command " : "") + (it.Text ?? $"{it.Key}"));
        Assert.Equal(expected, string.Join(' ', strokes));
    }

    /// <summary>
    /// A letter from A to Z decides by itself, wherever its key is. A character of another script
    /// falls back to the place, so "м" at 25 is V. A comma or "ö" gives no key, although place 27
    /// would be X, and neither does a place without a letter, such as 51.
    /// </summary>
    [Theory]
    // The position of the key, and the character in the player's layout.
    [InlineData(25, 'v', Key.V)]
    [InlineData(25, 'м', Key.V)]
    [InlineData(4, 'ש', Key.A)]
    [InlineData(27, '\u0902', Key.X)]
    // French: A and Q, M and the comma have other places.
    [InlineData(4, 'q', Key.Q)]
    [InlineData(20, 'a', Key.A)]
    [InlineData(16, ',', Key.None)]
    // Turkish F has "ö" where English has X.
    [InlineData(27, 'ö', Key.None)]
    [InlineData(51, 'ж', Key.None)]
    public void Keys_of_layouts_without_Latin_letters_count_by_their_place(int place, int code, Key expected) =>
        Assert.Equal(expected, WindowInput.KeyOf(place, code));

    [Fact]
    public void A_simulated_drag_moves_at_a_constant_speed()
    {
        var way = new List<Vector2>();
        var drag = new SimulatedInput(_host).Drag(1, new(0, 0), new(300, 0), new(300, 100));
        _host.FrameRate = 4;
        while (!drag.IsDone)
        {
            _host.RunFor(0.25f);
            if (_host.Input.Fingers is [var finger]) way.Add(finger.Position);
        }
        // The way is 300 + 100 = 400 long and takes four steps of a quarter of a second, so each
        // step is 100, also around the corner.
        Assert.Equal([new(0, 0), new(100, 0), new(200, 0), new(300, 0), new(300, 100)], way);
        // The finger is lifted in the frame in which it reaches the last point, so that point
        // appears only once.
        Assert.Equal(FingerPhase.End, Assert.Single(_host.Input.Fingers).Phase);
    }
}
