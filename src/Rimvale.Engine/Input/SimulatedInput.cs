namespace Rimvale.Engine;

/// <summary>
/// Simulated touches, mouse and keyboard input, for tests and demonstrations. The game receives the input in its next frame. Taps and drags
/// take time, so wait for the returned routine. Two instances with different fingers can play at once.
/// </summary>
public sealed class SimulatedInput(Host host, int finger = 0)
{
    public Vector2 Position { get; private set; } = View.Size / 2;

    public void Press(Vector2 point) => host.Input.Press(finger, Reach(point));

    public void Move(Vector2 point) => host.Input.Move(finger, Reach(point));

    public void Release() => host.Input.Release(finger, Position);

    /// <summary>Interrupts the touch, as when another program comes to the front.</summary>
    public void Cancel() => host.Input.Cancel(finger);

    public Routine Tap(Vector2 point) => Drag(0, point);

    /// <summary>Drags along a path at a constant speed, and releases the finger at its end.</summary>
    public Routine Drag(float seconds, params Vector2[] path)
    {
        return host.Routines.Start(host.Scenes.Persistent.Root, Steps());

        IEnumerator<Wait> Steps()
        {
            var start = host.Clock.RealNow;
            Press(path[0]);
            yield return Wait.NextFrame;
            for (double passed; (passed = host.Clock.RealNow - start) < seconds;)
            {
                Move(Along(path, (float)(passed / seconds)));
                yield return Wait.NextFrame;
            }
            Move(path[^1]);
            Release();
            yield return Wait.NextFrame;
        }
    }

    public void Scroll(float notches) => host.Input.Scroll(new(0, notches));

    public void Press(Key key) => host.Input.Press(key);

    public void Release(Key key) => host.Input.Release(key);

    /// <summary>Presses and releases a key.</summary>
    public void Strike(Key key)
    {
        Press(key);
        Release(key);
    }

    public void Type(string text) => host.Input.Type(text);

    /// <summary>Simulates an input method that shows an unfinished text. An empty text ends the composition.</summary>
    public void Compose(string text) => host.Input.Compose(text);

    static Vector2 Along(Vector2[] path, float part)
    {
        var way = 0f;
        for (var i = 1; i < path.Length; i++) way += Vector2.Distance(path[i - 1], path[i]);
        way *= part;
        for (var i = 1; i < path.Length; i++)
        {
            var length = Vector2.Distance(path[i - 1], path[i]);
            if (way < length) return Vector2.Lerp(path[i - 1], path[i], way / length);
            way -= length;
        }
        return path[^1];
    }

    Vector2 Reach(Vector2 point)
    {
        if (finger == 0) host.Input.Mouse = point;
        return Position = point;
    }
}
