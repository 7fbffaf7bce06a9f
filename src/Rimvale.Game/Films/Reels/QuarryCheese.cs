namespace Rimvale.Game;

public sealed partial record Film
{
    /// <summary>Tells how a fine cheese falls into a quarry, with moles at work inside.</summary>
    static void QuarryCheese(Stage film)
    {
        film.Land("quarry", 0, 0, 1, "sky", "clouds", "mountains", "terraces-back").Add("courts/quarry/dumper", 980, 656, 0.9f)
            .Live(static time => new(X: time * 6, Y: MathF.Sin(time * 31)));
        film.Land("quarry", 0, 0, 1, "crane", "terraces", "floor");
        film.Shadow(960, 998, 0.6f, 0.8f).Go(0, 0.42f, wide: 2.7f, high: 2, ease: Easing.InQuad).Go(4.5f, 0.4f, y: 1028);

        var cheese = film.Place("Cheese", 960, -60, 1.14f).Go(0, 0.42f, y: 1000, ease: Easing.InQuad)
            .Go(4.5f, 0.4f, y: 1030, ease: Easing.OutBack);
        cheese.Live(static time => time < 0.42f ? Nudge.Flat(-0.12f) : default).Squash(0.42f, 0.26f, 0.9f).Rock(0.5f, 2.4f);
        cheese.Add("clips/cheese-back");
        film.Hear(0.4f, EffectSounds.Thud);
        film.Shake(0.42f, 12, 0.3f);
        film.Sparkle(0.65f, 420, 420, 1.2f);
        film.Sparkle(0.8f, 1500, 330, 1.5f);
        film.Sparkle(0.95f, 1330, 640, 0.8f);
        film.Hear(0.62f, EffectSounds.Harp, 0.8f);

        // Three knocks from inside, each harder.
        ReadOnlySpan<float> knocks = [1.45f, 1.8f, 2.15f];
        for (var i = 0; i < knocks.Length; i++)
        {
            var at = knocks[i];
            cheese.Rock(at, i % 2 == 0 ? -3.4f - i : 3.4f + i, 0.4f).Squash(at, -0.05f - 0.02f * i, 0.4f);
            film.Hear(at, FilmSounds.Pick, 0.7f + 0.15f * i);
            foreach (var side in (ReadOnlySpan<int>)[-1, 1])
                film.Add("effects/shake-mark", 965 + side * 615, 640, 0, flip: side > 0).Seen(at, at + 0.26f)
                    .Go(at, 0.12f, size: 1.5f, ease: Easing.OutBack);
            for (var crumb = 0; crumb < 3; crumb++)
                film.Fling("clips/crumb", at, new(740 + 210 * crumb, 640 - 50 * crumb % 80),
                    new(-420 + 380 * crumb + 90 * i, -900 - 130 * ((crumb + i) % 3)), 968 + 8 * crumb, 0.7f + 0.15f * ((crumb + i) % 3));
        }

        // Eyes appear in the dark hole. They look left, right and at the player.
        cheese.Add("clips/eyes", 50, -154, 0.8f).Seen(1.62f, 2.72f).Go(0, 0, high: 0).Go(1.62f, 0.1f, high: 1)
            .Go(1.95f, 0.08f, x: 34).Go(2.25f, 0.08f, x: 66).Go(2.5f, 0.08f, x: 50).Go(2.58f, 0.05f, high: 0.05f).Go(2.63f, 0.05f, high: 1);

        AddMole(50, -20, 0.747f, 2.78f, 5.05f);
        AddMole(-220, -123, 0.613f, 3.75f, 4.4f);
        AddMole(290, -180, 0.52f, 4, 4.62f);
        cheese.Add("clips/cheese");
        // The first mole's lamp goes on a moment after he appears.
        cheese.Add("clips/glow", 50, -258, 0).Seen(3.3f, 4.1f).Go(3.3f, 0.12f, size: 0.55f, ease: Easing.OutBack).Go(3.6f, 0.5f, fade: 0);
        film.Hear(3.28f, FilmSounds.Click);
        film.Tune(3.4f, FilmSounds.Miners, 0.8f);
        for (var (bite, i) = (4.5f, 0); bite < 6.9f; bite += 0.25f, i++) film.Hear(bite, FilmSounds.Munch, 0.7f);
        film.Title(5);

        void AddMole(float x, float y, float size, float comes, float isHappy)
        {
            cheese.Add("clips/mole", x, y, size).Seen(comes).Become(isHappy, "clips/mole-happy")
                .Go(0, 0, high: 0.2f, wide: 1.15f).Go(comes, 0.28f, high: 1, wide: 1, ease: Easing.OutBack)
                .Live(time => time < 4.5f ? default : Nudge.Flat(0.05f + 0.05f * MathF.Cos((time - 4.5f) * 4 * MathF.Tau)));
            film.Hear(comes, EffectSounds.Pop);
        }
    }
}
