/*
 * Scripts the nine-second "cable-car" film as two scenes: the ride up the valley until Summit,
 * then the arrival at the top. The calls only record actors, motions and sounds, which the stage
 * later shows by time. The second scene hangs from one parent that stays hidden until the cut, and
 * covers the valley because it is added later. Some times derive from Passes and Summit, but
 * others are plain numbers that must be moved by hand with them.
 */
namespace Rimvale.Game;

public sealed partial record Film
{
    /// <summary>Tells how a marmot rides up the mountain in a cable car, and a snail gets there first.</summary>
    static void CableCar(Stage film)
    {
        // The moment the snail is below the car: by then the car has reached x 755 and the snail
        // about 764.
        const float Passes = 3.25f;
        const float Summit = 5.2f;

        film.Land("station", -120, -80, 1.12f, "sky", "clouds", "mountains", "forest", "station", "floor")
            .Live(static time => new(X: -5 * time));
        film.Add("clips/cable", 960, 230, turn: -8);
        // Climbs 96 points over 680, the 8 degrees of the cable, so the car's origin stays on it
        // and the car swings around that point.
        var car = film.Place("Car", 330, 319, 0.98f).Go(0, Summit, x: 1010, y: 223, ease: Easing.Linear)
            .Live(static time => new(Turn: 1.7f * MathF.Sin(time * 2.3f)));
        AddCar(car).Become(Passes, "clips/marmot-stare").Squash(Passes, -0.12f, 0.5f);
        // The marmot waves until he sees the snail.
        car.Add("clips/paw", 130, 300, 0.8f).Seen(0, Passes + 0.75f)
            .Live(static time => new(Turn: time < Passes ? 5 + 17 * MathF.Sin(time * 9) : 0))
            .Go(Passes + 0.2f, 0.5f, turn: 105, y: 345, ease: Easing.InQuad)
            .Go(Passes + 0.55f, 0.15f, fade: 0);
        film.Tune(0, FilmSounds.Accordion, 0.9f);
        film.Hear(0.7f, EffectSounds.Creak, 0.35f);

        // The snail crawls along, and then it crawls very fast.
        film.Shadow(-260, 1034, 1, 0.8f).Go(1.3f, 1.3f, x: 560).Go(2.6f, 1.9f, x: 2300, ease: Easing.InQuad);
        film.Add("clips/snail", -260, 1040, 1.25f, flip: true).Go(1.3f, 1.3f, x: 560).Go(2.6f, 1.9f, x: 2300, ease: Easing.InQuad)
            .Live(static time => Nudge.Flat(0.06f * MathF.Sin(time * 17)) with { Turn = time > 2.6f ? -4 : 0 }).Squash(2.4f, 0.2f);
        // The streaks move 1740 points with the snail's timing and easing, so they stay 290 or 350
        // points behind it.
        for (var i = 0; i < 3; i++)
            film.Add("clips/speed", 270 - 60 * (i % 2), 900 + 55 * i, 0.9f + 0.2f * (i % 2)).Seen(3.1f, 4.6f)
                .Go(2.6f, 1.9f, x: 2010 - 60 * (i % 2), ease: Easing.InQuad).Live(time => new(Wide: 0.35f * MathF.Sin(time * 40 + i)));
        film.Hear(2.5f, FilmSounds.Racer);
        film.Hear(4.6f, EffectSounds.Creak, 0.5f);

        // At the summit, the snail is already waiting when the cable car arrives.
        var summit = film.Place("Summit", 0, 0).Seen(Summit);
        // Built by hand because Land would add it to the stage itself, where it would not be
        // hidden with the summit.
        var land = summit.Place("Land", -240, -120, 1.25f);
        foreach (var layer in (ReadOnlySpan<string>)["sky", "clouds", "peaks-far", "cloud-sea", "snow", "floor"])
            land.Add($"courts/summit/{layer}");
        summit.Add("clips/cable", 960, 420, turn: -8);
        // Become at 0 replaces the picture from AddCar at once, since the later entry wins.
        AddCar(summit.Place("Car", 300, 513, 0.5f).Go(Summit, 3.5f, x: 420, y: 496, ease: Easing.Linear).Live(
            static time => new(Turn: 2.4f * MathF.Sin(time * 2.3f)))).Become(0, "clips/marmot-stare");
        summit.Add("clips/shadow", 1400, 1004, fade: 0.35f).Go(0, 0, wide: 1.35f, high: 1.1f);
        summit.Add("clips/shadow", 1000, 1004, fade: 0.35f).Go(0, 0, wide: 0.55f, high: 0.7f);
        summit.Add("clips/snail", 1400, 1010, 1.4f, flip: true).Live(static time => Nudge.Flat(0.035f * MathF.Sin(time * 5)));
        var cup = summit.Add("tournament/cup", 1000, 620).Go(Summit + 0.15f, 0.3f, y: 1010, ease: Easing.InQuad)
            .Squash(Summit + 0.45f, 0.25f);
        // Hops must stay in order and not overlap, because each Go starts from the height at its
        // own beginning.
        foreach (var hop in (ReadOnlySpan<float>)[7.4f, 7.75f])
            cup.Go(hop, 0.15f, y: 960, ease: Easing.OutQuad).Go(hop + 0.15f, 0.15f, y: 1010, ease: Easing.InQuad)
                .Squash(hop + 0.3f, 0.12f, 0.3f);
        film.Hear(Summit + 0.43f, EffectSounds.TinHit, 0.5f);
        film.Hear(Summit + 0.5f, Sounds.Applause, 0.6f);
        film.Hear(7.9f, EffectSounds.Creak, 0.6f);
        film.Title(6.5f);

        // The marmot sits between the back and front of the car, and is returned so that callers
        // can animate it alone.
        static Actor AddCar(Actor car)
        {
            car.Add("clips/car-back");
            var marmot = car.Add("clips/marmot", -100, 476, 0.92f, flip: true);
            car.Add("clips/car");
            return marmot;
        }
    }
}
