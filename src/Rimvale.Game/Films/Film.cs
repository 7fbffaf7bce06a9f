namespace Rimvale.Game;

/// <summary>A short animated film, which is the game's own kind of video ad. Its script runs once, before the film begins.</summary>
/// <param name="Name">The name in the gallery, which is also part of the keys of the film's texts.</param>
/// <param name="Seconds">The length.</param>
/// <param name="Script">Adds the actors, their animations and the sounds to the stage.</param>
public sealed partial record Film(string Name, float Seconds, Action<Film.Stage> Script)
{
    /// <summary>All films, in the order in which they are shown.</summary>
    public static IReadOnlyList<Film> All { get; } =
    [
        new("cheese", 7, QuarryCheese),
        new("umbrellas", 8, Umbrellas),
        new("lighthouse", 8, Lighthouse),
        new("cushions", 8, Cushions),
        new("cable-car", 9, CableCar),
        new("telescopes", 7, Telescopes),
    ];

    /// <summary>The actors and sounds of a film while it is shown.</summary>
    public sealed class Stage
    {
        readonly List<Actor> _actors = [];
        readonly List<(float At, ClipVariations Sound, float Volume, bool IsMusic)> _sounds = [];
        readonly Actor _all;
        int _heard;

        public Stage(Area sheet, Film film)
        {
            Film = film;
            _all = Keep(new(sheet.Object.Add("Stage"), this, -View.Size.X / 2, -View.Size.Y / 2, 1, 0, 1));
            film.Script(this);
            _sounds.Sort(static (one, other) => one.At.CompareTo(other.At));
        }

        public Film Film { get; }

        /// <summary>All pictures of the film.</summary>
        internal IEnumerable<Picture> Pictures => _actors.SelectMany(static actor => actor.Pictures).Distinct();

        /// <summary>Generates all sounds in advance, because that takes a moment.</summary>
        internal void Rehearse()
        {
            foreach (var clip in _sounds.SelectMany(static entry => entry.Sound)) _ = clip.Seconds;
        }

        public Actor Add(string picture, float x, float y, float size = 1, float turn = 0, float fade = 1, bool flip = false) =>
            _all.Add(picture, x, y, size, turn, fade, flip);

        /// <summary>Adds an actor without a picture, to which other actors can be added.</summary>
        public Actor Place(string name, float x, float y, float size = 1, float turn = 0) => _all.Place(name, x, y, size, turn);

        /// <summary>Adds layers of a court, without its crowd.</summary>
        public Actor Land(string court, float x, float y, float size, params ReadOnlySpan<string> layers)
        {
            var land = Place(court, x, y, size);
            foreach (var layer in layers) land.Add($"courts/{court}/{layer}");
            return land;
        }

        /// <summary>Adds a layer of one colour that covers all actors added before.</summary>
        public Actor Veil(string color, float fade)
        {
            var veil = _all.Place("Veil", View.Size.X / 2, View.Size.Y / 2, fade: fade);
            veil.Cover(Color.FromHex(color));
            return veil;
        }

        /// <summary>Adds a shadow on the floor.</summary>
        public Actor Shadow(float x, float y, float wide, float high) =>
            Add("clips/shadow", x, y, fade: 0.35f).Go(0, 0, wide: wide, high: high);

        /// <summary>Adds a thing that is thrown, falls, and stays where it hits the floor.</summary>
        public Actor Fling(string picture, float at, Vector2 from, Vector2 speed, float floor, float size = 1,
            float spin = 300, float gravity = 2600)
        {
            var landing = (-speed.Y + MathF.Sqrt(speed.Y * speed.Y + 2 * gravity * Math.Max(0, floor - from.Y))) / gravity;
            return Add(picture, from.X, from.Y, size).Seen(at).Live(time =>
            {
                var flown = Math.Clamp(time - at, 0, landing);
                return new(speed.X * flown, speed.Y * flown + gravity / 2 * flown * flown, spin * flown);
            });
        }

        /// <summary>Adds a sparkle that grows and disappears again.</summary>
        public void Sparkle(float at, float x, float y, float size) =>
            Add("icons/sparkle", x, y, 0, turn: -40).Seen(at, at + 0.7f)
                .Go(at, 0.25f, size: size, ease: Easing.OutBack).Go(at + 0.35f, 0.35f, size: 0).Live(time => new(Turn: 90 * (time - at)));

        /// <summary>Adds the letters "z" that rise from a sleeping animal.</summary>
        public void Sleep(float from, float to, float x, float y, Actor? on = null)
        {
            const float Life = 1.9f;
            for (var (at, i) = (from, 0); at < to; at += 0.75f, i++)
            {
                var (begin, side) = (at, i % 2 == 0 ? 1 : -1);
                (on ?? _all).Add("clips/z", x, y, 0.3f, fade: 0).Go(begin, 0.2f, fade: 1)
                    .Go(begin, Life, x: x - 110, y: y - 190, size: 1.5f, ease: Easing.Linear)
                    .Go(begin + Life - 0.4f, 0.4f, fade: 0)
                    .Live(time => new(14 * MathF.Sin(time * 3), Turn: side * 9 * MathF.Sin(time * 2.4f)));
            }
        }

        /// <summary>Shakes the whole picture.</summary>
        public void Shake(float at, float by, float seconds = 0.5f) => _all.Live(time =>
        {
            var left = 1 - (time - at) / seconds;
            return left is < 0 or > 1 ? default : new(by * left * MathF.Sin(time * 83), by * left * MathF.Sin(time * 67));
        });

        /// <summary>Shows the film's title with a pop, and then a line of text below it with a bell.</summary>
        public void Title(float at, float x = 960, float y = 140)
        {
            var (name, line) = ($"film_{Film.Name.Replace('-', '_')}", $"film_{Film.Name.Replace('-', '_')}_line");
            Write(name, TextStyles.Heading with { Size = 128, OutlineWidth = 13, ShadowDrop = 9 }, x, y)
                .Go(at, 0.3f, size: 1, ease: Easing.OutBack);
            Write(line,
                TextStyles.Heading with { Size = 64, OutlineWidth = 7, ShadowDrop = 5, Fill = Palette.Gold, UpperCase = false }, x, y + 106)
                .Go(at + 0.4f, 0.25f, size: 1, ease: Easing.OutBack);
            Hear(at, EffectSounds.Pop, 0.6f);
            Hear(at + 0.4f, EffectSounds.Ding, 0.5f);
        }

        /// <summary>Plays a sound at this moment of the film.</summary>
        public void Hear(float at, ClipVariations sound, float volume = 1) => _sounds.Add((at, sound, volume, false));

        public void Tune(float at, ClipVariations tune, float volume = 1) => _sounds.Add((at, tune, volume, true));

        /// <summary>Shows the film at a moment, and plays the sounds since the last call.</summary>
        /// <param name="play">Called for each sound, with its volume and whether it is music.</param>
        internal void Play(float time, Action<Clip, float, bool> play)
        {
            Show(time);
            for (; _heard < _sounds.Count && _sounds[_heard].At <= time; _heard++)
                play(_sounds[_heard].Sound.Next, _sounds[_heard].Volume, _sounds[_heard].IsMusic);
        }

        /// <summary>Shows the film at a moment, without sounds.</summary>
        public void Show(float time)
        {
            foreach (var actor in _actors) actor.Show(time);
        }

        internal Actor Keep(Actor actor)
        {
            _actors.Add(actor);
            return actor;
        }

        Actor Write(string words, TextStyle style, float x, float y)
        {
            var line = _all.Place(words, x, y, size: 0);
            line.Write(words, style, Math.Min(x, View.Size.X - x) * 2 - 60);
            return line;
        }
    }
}
