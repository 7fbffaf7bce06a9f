using System.Runtime.CompilerServices;

namespace Rimvale.Engine;

/// <summary>Methods that animate objects: <c>ball.TweenPosition(hoop, 0.4f).Ease(Easing.OutBack).Then(ball.Destroy)</c>.</summary>
public static class Motions
{
    public static Tween TweenPosition(this SceneObject it, Vector2 to, float seconds) =>
        Make(it, it, seconds, to, static it => it.Position, static (it, value) => it.Position = value, Vector2.Lerp);

    public static Tween TweenWorldPosition(this SceneObject it, Vector2 to, float seconds) =>
        Make(it, it, seconds, to, static it => it.WorldPosition, static (it, value) => it.WorldPosition = value, Vector2.Lerp);

    /// <summary>
    /// Rotates to an angle in degrees. Whole turns count: 360 more than the current angle rotates the object once around.
    /// </summary>
    public static Tween TweenRotation(this SceneObject it, float to, float seconds) =>
        Make(it, it, seconds, to, static it => it.Rotation, static (it, value) => it.Rotation = value, float.Lerp);

    public static Tween TweenScale(this SceneObject it, Vector2 to, float seconds) =>
        Make(it, it, seconds, to, static it => it.Scale, static (it, value) => it.Scale = value, Vector2.Lerp);

    public static Tween TweenScale(this SceneObject it, float to, float seconds) => it.TweenScale(new Vector2(to), seconds);

    public static Tween TweenColor(this Visual it, Color to, float seconds) =>
        Make(it.Object, it, seconds, to, static it => it.Color, static (it, value) => it.Color = value, Color.Mix);

    public static Tween TweenAlpha(this Visual it, float to, float seconds) =>
        Make(it.Object, it, seconds, to, static it => it.Alpha, static (it, value) => it.Alpha = value, float.Lerp);

    public static Tween TweenColor(this Tint it, Color to, float seconds) =>
        Make(it.Object, it, seconds, to, static it => it.Color, static (it, value) => it.Color = value, Color.Mix);

    public static Tween TweenAlpha(this Tint it, float to, float seconds) =>
        Make(it.Object, it, seconds, to, static it => it.Alpha, static (it, value) => it.Alpha = value, float.Lerp);

    /// <summary>Animates how much of the picture is shown, as in a progress bar or a loading ring.</summary>
    public static Tween TweenFill(this Sprite it, float from, float to, float seconds)
    {
        it.Fill = from;
        return Make(it.Object, it, seconds, to, static it => it.Fill, static (it, value) => it.Fill = value, float.Lerp);
    }

    /// <summary>Animates a number by calling a setter.</summary>
    public static Tween TweenNumber(this SceneObject it, float from, float to, float seconds, Action<float> set)
    {
        set(from);
        return Make(it, set, seconds, to, _ => from, static (set, value) => set(value), float.Lerp);
    }

    /// <summary>Swings around the current position, less and less, and ends where it began.</summary>
    public static Tween PunchPosition(this SceneObject it, Vector2 by, float seconds, int swings = 3) =>
        MakeSwing(it, seconds, by, static it => it.Position, static (it, value) => it.Position = value,
            (from, by, part) => from + by * Swing(part, swings));

    /// <summary>Grows and shrinks around the current size, less and less, and ends where it began.</summary>
    public static Tween PunchScale(this SceneObject it, Vector2 by, float seconds, int swings = 3) =>
        MakeSwing(it, seconds, by, static it => it.Scale, static (it, value) => it.Scale = value,
            (from, by, part) => from + by * Swing(part, swings));

    public static Tween PunchRotation(this SceneObject it, float by, float seconds, int swings = 3) =>
        MakeSwing(it, seconds, by, static it => it.Rotation, static (it, value) => it.Rotation = value,
            (from, by, part) => from + by * Swing(part, swings));

    /// <summary>Trembles around the current position, less and less, and ends where it began.</summary>
    public static Tween ShakePosition(this SceneObject it, Vector2 by, float seconds)
    {
        // The speeds of the horizontal and the vertical movement, in radians per second. As they are unrelated, the shaking looks random.
        const float Wide = 59;
        const float High = 73;
        return MakeSwing(it, seconds, by, static it => it.Position, static (it, value) => it.Position = value,
            (from, by, part) => from + by * (1 - part) * new Vector2(MathF.Sin(part * seconds * Wide), MathF.Sin(part * seconds * High)));
    }

    public static Sequence Sequence(this SceneObject it) => new(it);

    /// <summary>Stops all tweens of the object. It stays as it is at that moment.</summary>
    public static void StopTweens(this SceneObject it) => it.Host.Tweens.Stop(it);

    static float Swing(float part, int swings) => (1 - part) * MathF.Sin(part * swings * MathF.Tau);

    static ValueTween<SceneObject, T> MakeSwing<T>(
        SceneObject it, float seconds, T by, Func<SceneObject, T> get, Action<SceneObject, T> set, Func<T, T, float, T> mix,
        [CallerMemberName] string swing = "")
    {
        // Finish an earlier punch or shake of this kind first. Otherwise the new one would start from a displaced position, and the object
        // would never return to its original position.
        it.Host.Tweens.FinishSwing(it, swing);
        var tween = Make(it, it, seconds, by, get, set, mix);
        tween.Swing = swing;
        return tween;
    }

    static ValueTween<TTarget, T> Make<TTarget, T>(
        SceneObject owner, TTarget target, float seconds, T to, Func<TTarget, T> get, Action<TTarget, T> set, Func<T, T, float, T> mix) =>
        new(owner, target, seconds, to, get, set, mix);
}
