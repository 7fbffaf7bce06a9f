namespace Rimvale.Game;

public sealed partial record Film
{
    /// <summary>Tells how a gull on a lighthouse can't sleep because of the light.</summary>
    static void Lighthouse(Stage film)
    {
        const string Night = "#1B1A5A";
        const float Lamp = 420;
        const float Dusk = 2.35f;
        const float Crash = 4.5f;
        const float LightAgain = 5.3f;

        film.Add("home/sky", 0, 0);
        film.Land("harbour", -240, -20, 1.25f, "hills", "town", "sea");
        film.Veil(Night, 0.66f).Go(Dusk, 0.5f, fade: 0.8f).Go(LightAgain, 0.1f, fade: 0.62f);
        film.Add("courts/observatory/stars", 0, -40, fade: 0.7f);

        // The lamp turns once, and its two beams with it. A beam that points at the player is short and broad.
        foreach (var side in (ReadOnlySpan<int>)[1, -1])
            film.Add("clips/beam", 600, Lamp).Go(0, 0, turn: -6).Go(Dusk, 0.15f, fade: 0).Go(LightAgain, 0, fade: 1).Live(time =>
            {
                var angle = time < Dusk ? Easing.InOutQuad(Math.Clamp(time / 2, 0, 1)) * MathF.Tau : (time - LightAgain) * 0.12f;
                var wide = side * MathF.Cos(angle);
                return new(X: 60 * wide, Turn: side < 0 ? 10 : 0, Wide: wide - 1, High: 0.15f + 0.9f * (1 - MathF.Abs(wide)));
            });
        film.Add("clips/glow", 600, Lamp, 1.15f).Go(Dusk, 0.15f, fade: 0).Go(LightAgain, 0, fade: 1)
            .Live(static time => time < Dusk ? Nudge.Flat(0) with { Wide = Pass(time), High = Pass(time) } : default);
        film.Add("clips/rocks", 600, 1040, 1.1f);
        film.Add("clips/lighthouse", 600, 990, 0.86f).Squash(Dusk, 0.04f).Rock(Crash, 3);
        film.Hear(0, FilmSounds.Waves);

        // Each time that the lamp shines into his face, the gull jerks. In the end he puts a night cap over the lamp.
        var gull = film.Add("clips/gull-cross", 606, 280, 0.62f);
        foreach (var pass in (ReadOnlySpan<float>)[0.7f, 1.29f])
        {
            gull.Squash(pass, -0.3f, 0.4f).Rock(pass, -14, 0.45f);
            film.Hear(pass - 0.28f, FilmSounds.Beam);
            film.Hear(pass, EffectSounds.Squawk, 0.5f);
        }
        gull.Go(1.75f, 0.12f, high: 0.8f, wide: 1.1f).Go(1.87f, 0.1f, high: 1.1f, wide: 0.95f)
            .Go(1.87f, 0.28f, x: 610, y: 60, ease: Easing.OutQuad).Go(2.2f, 0.1f, high: 1, wide: 1)
            .Live(static time => time is > 1.87f and < 2.6f
                ? new(Turn: 5 * MathF.Sin(time * 40), High: 0.08f * MathF.Sin(time * 44))
                : default);
        film.Hear(1.85f, EffectSounds.Flap);
        film.Add("clips/night-cap", 600, -120).Go(2.05f, 0.3f, y: 465, ease: Easing.InQuad).Seen(2.05f, LightAgain)
            .Go(2.35f, 0.2f, x: 594, turn: -3).Squash(Dusk, 0.3f).Squash(2.72f, 0.14f);
        film.Hear(Dusk, FilmSounds.Flop);
        gull.Go(2.5f, 0.22f, x: 590, y: 225, ease: Easing.InQuad).Become(2.72f, "clips/gull-asleep").Squash(2.72f, 0.3f)
            .Live(static time => time is > 2.9f and < Crash ? Nudge.Flat(0.04f * MathF.Sin((time - 2.9f) * 3.6f)) : default);
        film.Hear(2.72f, FilmSounds.Flop, 0.5f);
        film.Hear(2.75f, EffectSounds.Snore, 0.8f);
        film.Sleep(2.85f, 3.3f, 400, 180);

        // In the dark, a ship crashes into the rocks. It becomes visible when the light is on again.
        var boat = film.Place("Boat", 930, 960, turn: -24).Seen(LightAgain)
            .Live(static time => new(Turn: 2.6f * MathF.Sin((time - LightAgain) * 2.6f), Y: 4 * MathF.Sin(time * 2.6f)));
        boat.Add("clips/boat", size: 1.02f);
        boat.Add("clips/night-cap", -20, -414, 0.6f).Rock(LightAgain, 16, 1.6f);
        var dark = film.Veil("#15144A", 0).Go(3.55f, 0.45f, fade: 0.92f).Go(LightAgain, 0.03f, fade: 0.2f)
            .Go(LightAgain + 0.1f, 0.03f, fade: 0.8f).Go(LightAgain + 0.24f, 0.04f, fade: 0);
        dark.Seen(3.5f, LightAgain + 0.4f);
        film.Hear(3.15f, FilmSounds.Horn);
        film.Hear(3.85f, FilmSounds.Horn);
        film.Add("clips/eyes", 538, 55, 0.86f).Seen(4, LightAgain).Go(0, 0, high: 0).Go(4, 0.08f, high: 1).Go(4.2f, 0.05f, high: 0.05f)
            .Go(4.25f, 0.05f, high: 1).Go(Crash, 0.08f, size: 1.25f, ease: Easing.OutBack);
        film.Add("effects/burst", 1020, 800, 0.6f, turn: -20).Seen(Crash, 5.02f).Go(Crash, 0.16f, size: 3.6f, turn: 8, ease: Easing.OutBack)
            .Go(4.86f, 0.16f, size: 0, ease: Easing.InBack);
        foreach (var (x, y, turn) in (ReadOnlySpan<(float, float, float)>)[(1290, 640, 30), (1330, 860, 80), (760, 600, -30)])
            film.Add("effects/shake-mark", x, y, 0.5f, turn).Seen(Crash + 0.05f, 4.95f)
                .Go(Crash + 0.05f, 0.15f, size: 1.4f, ease: Easing.OutBack);
        film.Shake(Crash, 46, 0.6f);
        film.Hear(Crash, FilmSounds.Bonk);

        // The light goes on again, and the gull sees the damage.
        film.Hear(LightAgain, FilmSounds.Click);
        film.Hear(LightAgain + 0.2f, FilmSounds.Click, 0.6f);
        gull.Become(LightAgain, "clips/gull").Go(LightAgain, 0, x: 592, y: 280).Squash(LightAgain + 0.25f, -0.2f, 0.5f)
            .Go(6.9f, 0.14f, turn: -9, ease: Easing.OutBack);
        film.Hear(5.75f, EffectSounds.CowBell, 0.5f);
        film.Title(6, 1330, 290);

        static float Pass(float time) => 0.9f * MathF.Max(0, 1 - 9 * MathF.Min(MathF.Abs(time - 0.7f), MathF.Abs(time - 1.29f)));
    }
}
