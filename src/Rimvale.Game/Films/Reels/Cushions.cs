namespace Rimvale.Game;

public sealed partial record Film
{
    /// <summary>Tells how a cat tests a new cushion thoroughly.</summary>
    static void Cushions(Stage film)
    {
        const float Sits = 2.85f;
        const float Night = 4.9f;

        film.Land("meadow", 0, 0, 1, "sky", "clouds", "mountains", "hills", "farm", "floor");
        film.Veil("#1F1D62", 0).Go(Night, 1, fade: 0.6f);
        film.Add("clips/moon", 1600, 620, 0.6f, fade: 0).Go(Night + 0.2f, 0.5f, fade: 1)
            .Go(Night + 0.2f, 1.2f, y: 250, ease: Easing.OutCubic);
        film.Shadow(960, 1010, 1, 0.9f).Go(0, 0.4f, wide: 2.5f, high: 1.8f, ease: Easing.InQuad);

        // The cat looks over the cushion's edge: left, right, at the player. At first only its ears are visible.
        film.Add("clips/cat-head", 870, 834, 1.6f).Seen(1.35f, 2.66f).Go(0, 0, high: 0.26f)
            .Go(1.4f, 0.16f, high: 0.5f, ease: Easing.OutBack).Go(1.68f, 0.2f, high: 1, ease: Easing.OutBack)
            .Go(1.92f, 0.12f, x: 830, turn: -9, ease: Easing.OutBack).Go(2.16f, 0.12f, x: 925, turn: 8, ease: Easing.OutBack)
            .Go(2.38f, 0.12f, x: 870, turn: 0, ease: Easing.OutBack)
            .Go(2.55f, 0.1f, high: 0.24f, ease: Easing.InQuad);
        film.Hear(1.4f, EffectSounds.Pop, 0.4f);
        film.Hear(2.38f, EffectSounds.Squeak, 0.6f);

        var cushion = film.Add("clips/cushion", 960, -60, 1.15f);
        // The cushion falls and bounces twice, each time lower.
        cushion.Go(0, 0.4f, y: 1000, ease: Easing.InQuad).Go(0.4f, 0.17f, y: 880, ease: Easing.OutQuad)
            .Go(0.57f, 0.17f, y: 1000, ease: Easing.InQuad)
            .Go(0.74f, 0.1f, y: 960, ease: Easing.OutQuad).Go(0.84f, 0.1f, y: 1000, ease: Easing.InQuad)
            .Squash(0.4f, 0.34f, 0.34f).Squash(0.74f, 0.2f, 0.3f).Squash(0.94f, 0.12f, 0.5f).Rock(0.4f, 4);
        film.Hear(0.38f, FilmSounds.Poff);
        film.Hear(0.72f, FilmSounds.Poff, 0.5f);
        film.Sparkle(0.85f, 470, 600, 1.2f);
        film.Sparkle(0.98f, 1440, 560, 1.5f);
        film.Sparkle(1.1f, 1200, 480, 0.8f);
        film.Tune(0.75f, FilmSounds.Show, 0.6f);

        // The cat is asleep before it lands on the cushion.
        cushion.Go(Sits, 0.1f, y: 1010, size: 1.2f, high: 0.72f, ease: Easing.OutQuad).Squash(Sits, 0.4f, 0.8f).Live(Breathe(-0.03f));
        film.Add("clips/cat-asleep", 950, -140, 1.12f).Seen(2.6f).Go(2.62f, 0.25f, y: 912, ease: Easing.InQuad)
            .Go(Sits + 0.04f, 0.3f, y: 898, ease: Easing.OutBack)
            .Live(static time => time < Sits ? Nudge.Flat(-0.16f) : default).Squash(Sits, 0.3f, 0.8f).Live(Breathe(0.03f));
        for (var i = 0; i < 8; i++)
        {
            var (side, wait) = (i % 2 == 0 ? -1 : 1, i);
            film.Add("effects/hen-feather", 960 + side * 380, 900, 1.4f + 0.2f * (i % 3)).Seen(Sits, Sits + 2.2f)
                .Go(Sits, 0.35f, x: 960 + side * (480 + 55 * i), y: 640 - 40 * (i * 3 % 5), ease: Easing.OutCubic)
                .Go(Sits + 0.35f, 1.8f, y: 1000, ease: Easing.Linear).Go(Sits + 1.8f, 0.4f, fade: 0)
                .Live(time => new(34 * MathF.Sin(time * 4 + wait), Turn: 50 * MathF.Sin(time * 4 + 1 + wait)));
        }
        film.Shake(Sits, 14, 0.3f);
        film.Hear(Sits, FilmSounds.Poff);
        film.Hear(3.2f, FilmSounds.Purr);
        film.Tune(3.3f, FilmSounds.Lullaby, 0.6f);
        film.Sleep(3.3f, 7.3f, 660, 610);
        film.Veil("#1F1D62", 0).Go(Night, 1, fade: 0.12f);
        film.Hear(Night + 0.3f, FilmSounds.Crickets);
        film.Title(5.6f);

        static Func<float, Nudge> Breathe(float by) =>
            time => time < Sits + 0.5f ? default : Nudge.Flat(by * MathF.Sin((time - Sits - 0.5f) * 2.73f));
    }
}
