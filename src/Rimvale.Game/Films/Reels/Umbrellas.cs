namespace Rimvale.Game;

public sealed partial record Film
{
    /// <summary>Tells how a duck, unhappy to stay dry under its umbrella, takes a bath in it.</summary>
    static void Umbrellas(Stage film)
    {
        const float Tips = 1.35f;
        const float Turns = 2.75f;
        const float Leaps = 3.3f;
        const float Lands = 4.05f;

        film.Land("mill", -120, -10, 1.12f, "sky", "clouds", "mountains", "hills", "mill", "ground", "floor");
        film.Veil("#3C4C7E", 0.42f).Go(Lands, 0.9f, fade: 0);
        foreach (var (x, y) in (ReadOnlySpan<(float, float)>)[(480, 60), (1470, 60), (480, 1050), (1470, 1050)])
            film.Add("clips/rain", x, y, 1.1f).Go(Lands - 0.1f, 0.7f, fade: 0)
                .Live(static time => new(-0.28f * (time * 1500 % 990), time * 1500 % 990 - 495));
        film.Hear(0, FilmSounds.Rain);
        film.Tune(0.1f, FilmSounds.Rainy, 0.6f);

        film.Shadow(980, 1000, 1.6f, 1.6f).Go(Tips, 0.5f, x: 840, wide: 1.2f).Go(Leaps, 0.2f, fade: 0);
        var pool = film.Shadow(1060, 1014, 1.65f, 1.65f);
        pool.Seen(Turns + 0.5f).Go(Lands + 0.1f, 0.9f, x: 1290, y: 1030, wide: 1.9f, high: 1.9f, ease: Easing.OutQuad);

        // A gust blows the umbrella away, and it ends up upside down.
        var umbrella = film.Add("clips/umbrella", 1030, 536, 1.12f, 5)
            .Live(static time => time < Tips ? new(Turn: 1.6f * MathF.Sin(time * 4)) : default)
            .Go(Tips - 0.2f, 0.2f, turn: -3).Go(Tips, 0.45f, x: 1370, y: 640, turn: 64, ease: Easing.InQuad).Rock(Tips + 0.45f, 9)
            .Go(Turns, 0.5f, x: 1060, y: 690, turn: 180, ease: Easing.InOutBack).Squash(Turns + 0.5f, 0.12f);
        film.Hear(Tips - 0.1f, EffectSounds.Whoosh, 0.7f);
        film.Hear(Tips + 0.45f, EffectSounds.Knock, 0.6f);
        film.Hear(Turns, EffectSounds.Whoosh, 0.5f);
        film.Hear(Turns + 0.5f, EffectSounds.HollowKnock, 0.6f);

        // In the tub, the water is drawn in front of the duck, and the tub in front of both.
        var duck = film.Place("Duck", 960, 1000, 1.15f);
        duck.Add("clips/duck");
        var head = duck.Add("clips/duck-head", -94, -148).Become(2.28f, "clips/duck-head-happy");
        duck.Live(static time => time < Tips ? Nudge.Flat(0.025f * MathF.Sin(time * 3)) : default).Go(Tips, 0.35f, x: 820);
        // The duck sighs.
        head.Go(0.55f, 0.3f, y: -134, turn: -7).Go(1.1f, 0.2f, y: -148, turn: 0);
        for (var i = 0; i < 3; i++)
        {
            var hit = 1.85f + 0.2f * i;
            film.Add("effects/drop", 690 + 40 * i, -60, 2).Seen(hit - 0.3f, hit).Go(hit - 0.3f, 0.3f, y: 730, ease: Easing.Linear);
            for (var splash = -1; splash < 2; splash += 2)
                film.Fling("effects/drop", hit, new(700 + 30 * i, 720), new(splash * 260, -420), 1010, 1.1f, spin: 0)
                    .Go(hit + 0.45f, 0.1f, fade: 0);
            head.Squash(hit, 0.22f, 0.3f);
            film.Hear(hit, FilmSounds.Plip);
        }
        head.Go(2.28f, 0.15f, turn: 14, ease: Easing.OutBack).Squash(2.28f, -0.2f).Go(2.7f, 0.2f, turn: 0);
        film.Hear(2.3f, FilmSounds.Quack);

        // The duck takes a run-up and jumps.
        duck.Go(Turns, 0.4f, x: 520).Go(Leaps - 0.18f, 0.14f, high: 0.7f, wide: 1.15f).Go(Leaps - 0.04f, 0.08f, high: 1.12f, wide: -0.95f)
            .Live(static time => time is > Turns and < Leaps - 0.18f
                ? new(Y: -26 * MathF.Abs(MathF.Sin((time - Turns) * 16)), Turn: 5 * MathF.Sin((time - Turns) * 16))
                : default)
            .Go(Leaps, Lands - Leaps, x: 1070, ease: Easing.Linear).Go(Leaps, 0.4f, y: 440, ease: Easing.OutQuad).Go(Leaps, 0.7f, turn: 24)
            .Go(Leaps + 0.4f, 0.35f, y: 810, ease: Easing.InQuad);
        film.Hear(Leaps - 0.05f, FilmSounds.Hop);

        var water = film.Add("clips/water", 1060, 678, 1.1f).Seen(Turns + 0.5f);
        var tub = film.Add("clips/tub", 1060, 690, 1.1f).Seen(Turns + 0.5f);
        // The duck lands in the tub, and the splash pushes both to the right.
        duck.Go(Lands, 0, wide: 1, high: 1, turn: 0);
        foreach (var (thing, x, y, size) in (ReadOnlySpan<(Actor, float, float, float)>)[(umbrella, 1290, 690, 1.12f),
            (duck, 1300, 820, 1.3f), (water, 1290, 688, 1.12f), (tub, 1290, 690, 1.12f)])
            thing.Go(Lands + 0.1f, 0.9f, x: x, y: y, size: size, ease: Easing.OutQuad).Live(static time => time < Lands
                ? default
                : new(Y: 5 * MathF.Sin((time - Lands) * 4), Turn: 9 * MathF.Exp(Lands - time) * MathF.Sin((time - Lands) * 5)));
        umbrella.Squash(Lands, 0.12f);
        tub.Squash(Lands, 0.12f);
        duck.Squash(Lands + 0.05f, 0.3f);
        water.Live(static time => time < Lands ? default : new(X: 16 * MathF.Sin(time * 6), Y: 6 * MathF.Cos(time * 6)));
        for (var i = 0; i < 12; i++)
            film.Fling("effects/drop", Lands, new(900 + 30 * i, 690), new(-820 + 150 * i, -900 - 110 * (i * 5 % 4)), 1060,
                1.4f + 0.3f * (i % 3), spin: 0).Go(Lands + 1, 0.15f, fade: 0);
        film.Shake(Lands, 16, 0.3f);
        film.Hear(Lands, FilmSounds.Splash);

        film.Add("clips/towel", 1162, -80, 0.9f, -30).Go(4.7f, 0.45f, y: 424, turn: -6, ease: Easing.InQuad).Squash(5.15f, 0.3f)
            .Live(static time => time < 5.15f ? default : new(Y: 5 * MathF.Sin((time - Lands) * 4)));
        head.Squash(5.15f, 0.12f, 0.4f);
        film.Hear(5.15f, FilmSounds.Flop, 0.4f);
        foreach (var (x, y, size, at) in (ReadOnlySpan<(float, float, float, float)>)[(830, 560, 1.6f, 4.5f), (1690, 480, 2, 4.7f),
            (1790, 590, 1.2f, 5), (760, 690, 1, 5.3f), (1500, 420, 1.3f, 5.9f), (900, 480, 1.1f, 6.4f)])
            film.Add("effects/soap-bubble", x < 1290 ? 1010 : 1580, 690, 0).Seen(at)
                .Go(at, 0.9f, x: x, y: y, size: size, ease: Easing.OutQuad)
                .Live(time => new(16 * MathF.Sin(time * 1.9f + x), 12 * MathF.Sin(time * 1.3f + y)));
        film.Tune(4.7f, FilmSounds.Sunny, 0.7f);
        film.Hear(5.6f, FilmSounds.Humming);
        film.Title(5, 620, 220);
    }
}
