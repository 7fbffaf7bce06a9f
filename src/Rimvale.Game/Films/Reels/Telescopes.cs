namespace Rimvale.Game;

public sealed partial record Film
{
    /// <summary>Tells how an owl sees a monster on the moon, which turns out to be a moth on the telescope's lens.</summary>
    static void Telescopes(Stage film)
    {
        const float Looks = 1.3f;
        const float Flees = 2.8f;

        film.Land("observatory", 0, 0, 1, "sky").Live(static time => new(X: 60 * MathF.Sin(time * 0.8f)));
        film.Land("observatory", 0, 0, 1, "stars", "mountains", "ground", "domes", "floor");
        film.Shadow(1120, 1004, 1, 0.9f);
        film.Shadow(790, 1004, 0.85f, 0.9f).Go(Flees, 0.3f, x: 470, wide: 0.6f).Go(3.35f, 0.2f, x: 620, wide: 0.85f);
        film.Hear(0, FilmSounds.Wind);
        film.Tune(0.1f, FilmSounds.Starry, 0.6f);

        // The owl looks into the telescope, and looks closer. Then it flies backwards in fright.
        var owl = film.Add("clips/owl", 792, 1006, 1.08f, 4)
            .Live(static time => time < Looks ? Nudge.Flat(0.015f * MathF.Sin(time * 5)) : default)
            .Go(0.55f, 0.12f, high: 0.93f, wide: 1.04f).Go(0.7f, 0.2f, high: 1.04f, wide: 1, turn: 7, ease: Easing.OutBack)
            .Become(Flees, "clips/owl-scared").Go(Flees, 0.3f, x: 470, y: 840, turn: -16, ease: Easing.OutCubic).Squash(Flees, -0.25f)
            .Tremble(Flees, 3.3f, 6, 4)
            .Go(3.3f, 0.2f, x: 620, y: 1006, turn: 0, high: 1, ease: Easing.InQuad).Become(3.5f, "clips/owl").Squash(3.5f, 0.24f);
        film.Hear(0.65f, FilmSounds.Hoo);
        film.Hear(3.5f, FilmSounds.Flop, 0.6f);
        film.Add("clips/telescope-stand", 1120, 618);
        film.Add("clips/telescope", 1120, 610, 1.12f, -24)
            .Live(static time => time < Looks ? new(Turn: 1.5f * MathF.Sin(time * 2.5f)) : default)
            .Go(Flees, 0.08f, turn: -12).Rock(Flees, 13, 1).Go(3.5f, 0.5f, turn: -24, ease: Easing.OutBack).Rock(4.1f, 2.5f);
        for (var i = 0; i < 3; i++)
            film.Add("effects/shake-mark", 830 + 26 * i, 540 + 60 * i, 0.6f).Seen(Flees + 0.04f * i, Flees + 0.5f)
                .Go(Flees + 0.04f * i, 0.14f, size: 1.5f, ease: Easing.OutBack);
        for (var i = 0; i < 7; i++)
        {
            var wait = i;
            film.Add("effects/hen-feather", 700, 800, 1.8f + 0.25f * (i % 4)).Seen(Flees)
                .Go(Flees, 0.4f, x: 210 + 95 * i, y: 300 + 70 * (i * 3 % 4), ease: Easing.OutCubic)
                .Go(Flees + 0.4f, 2.2f + 0.2f * (i % 3), y: 1000, ease: Easing.Linear).Go(Flees + 2.3f, 0.5f, fade: 0)
                .Live(time => new(40 * MathF.Sin(time * 3.4f + wait), Turn: 55 * MathF.Sin(time * 3.4f + 1 + wait)));
        }
        film.Hear(Flees, EffectSounds.Screech);
        film.Hear(Flees + 0.1f, EffectSounds.Ratchet, 0.6f);
        film.Shake(Flees, 26, 0.4f);

        // The moth appears. It lives on the lens, and is glad of company.
        var moth = film.Add("clips/moth", 1496, 420, 1.25f, 8).Seen(4).Go(0, 0, high: 0, wide: 0.6f)
            .Go(4, 0.3f, high: 1, wide: 1, ease: Easing.OutBack);
        moth.Live(static time =>
            new(Y: 5 * MathF.Sin(time * 6), Turn: 5 * MathF.Sin(time * 3), Wide: -0.16f + 0.16f * MathF.Cos(time * 24)));
        film.Hear(4, EffectSounds.Pop, 0.5f);
        film.Hear(4.1f, FilmSounds.Flutter);
        film.Hear(5.5f, FilmSounds.Flutter);
        film.Tune(4.9f, FilmSounds.Shrug, 0.7f);
        // The owl only blinks.
        foreach (var blink in (ReadOnlySpan<float>)[4.4f, 5.6f, 5.85f])
            owl.Become(blink, "clips/owl-blink").Become(blink + 0.13f, "clips/owl");

        // This is what the owl sees through the telescope.
        var view = film.Place("View", 0, 0).Seen(Looks + 0.25f, Flees);
        var sky = view.Place("Sky", -500, 0, 1.5f);
        foreach (var layer in (ReadOnlySpan<string>)["sky", "stars", "mountains"]) sky.Add($"courts/observatory/{layer}");
        view.Add("clips/moon", 1010, 500, 1.6f).Go(Looks, 1.5f, size: 1.75f);
        view.Add("clips/moth-shadow", 980, 1150, 1.9f, -8).Go(1.75f, 0.5f, y: 560, x: 950, ease: Easing.OutBack)
            .Go(2.5f, 0.3f, size: 3.4f, y: 600, ease: Easing.InQuad)
            .Live(static time => new(Y: 22 * MathF.Sin(time * 16), Turn: 4 * MathF.Sin(time * 5), Wide: 0.13f * MathF.Sin(time * 32)));
        // The dark edge of the lens closes in from all sides.
        film.Add("clips/lens", 960, 540, 3.4f).Seen(Looks, Flees).Go(Looks, 0.3f, size: 1, ease: Easing.OutCubic)
            .Live(static time => new(7 * MathF.Sin(time * 2.7f), 5 * MathF.Sin(time * 3.9f)));
        film.Hear(Looks, EffectSounds.Whoosh, 0.5f);
        film.Hear(1.65f, FilmSounds.Drums);
        film.Title(4.6f);
    }
}
