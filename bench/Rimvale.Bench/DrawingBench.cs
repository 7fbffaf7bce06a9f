/*
 * Builds the workloads for measuring what drawing costs: scenes of balls that HostFrames runs, and
 * the same moving balls drawn directly with SpriteBatch. The factories take the device and return
 * an IFrames, which the caller must dispose. The scene factories pass a callback that fills the
 * scene, and the components added there change it in OnFrame. Flight derives a ball's place, step
 * and turn from its number alone, so the engine's moving sprites and the bare ones follow the same
 * paths and their times can be compared.
 */
using System.Numerics;
using Microsoft.Xna.Framework.Graphics;

namespace Rimvale.Bench;

static class DrawingBench
{
    const int Count = 2000;

    /// <summary>
    /// Adds nothing to the scene, so its time is the share of the host itself in the times of the
    /// other scenes.
    /// </summary>
    public static IFrames Empty(GraphicsDevice device) => new HostFrames(device, static _ => { });

    public static IFrames MovingSprites(GraphicsDevice device) =>
        new HostFrames(device, static scene => AddSprites(scene, areMoving: true));

    public static IFrames RestingSprites(GraphicsDevice device) =>
        new HostFrames(device, static scene => AddSprites(scene, areMoving: false));

    /// <summary>Switches sprites on and off in every frame, so that the drawing order must be rebuilt each time.</summary>
    public static IFrames SwitchedSprites(GraphicsDevice device) => new HostFrames(device, static scene =>
    {
        AddSprites(scene, areMoving: false);
        // The balls must exist before this line, because the first 60 children are copied into the
        // array once, here.
        scene.Root.Add("Switcher").Add(new Switcher { Balls = [.. scene.Root.Children.Take(60)] });
    });

    public static IFrames Effects(GraphicsDevice device) => new HostFrames(device, static scene =>
    {
        var art = scene.Root.Host.Art;
        for (var i = 0; i < 50; i++)
        {
            var ball = scene.Root.Add("Ball");
            // The numbers run from 0 to 1960, below Count, which spreads the 50 balls over the
            // same grid as the sprites.
            ball.Add(new Flyer { Number = i * 40 });
            ball.Add(new Trail { Width = 30, EndWidth = 0, Colors = new Gradient(Color.White, Color.Transparent) });
            ball.Add("Sparks").Add(new Particles { Pictures = [art["match/spark"]], Rate = 20, Loops = true, Speed = (50, 100) });
            ball.Add("Line")
                .Add(new Line { Points = [new(0, 0), new(50, 50), new(100, 0)], Width = 8, Widths = new Curve((0, 1), (1, 0)) });
            var mask = ball.Add("Mask");
            mask.Add(new Sprite { Picture = art["icons/star"] });
            mask.Add(new Mask());
            mask.Add("Masked").Add(new Sprite { Picture = art["balls/classic"] });
        }
    });

    public static IFrames BareSprites(GraphicsDevice device) => new SpriteBatchFrames(device);

    static void AddSprites(Scene scene, bool areMoving)
    {
        var picture = scene.Root.Host.Art["balls/classic"];
        for (var i = 0; i < Count; i++)
        {
            var ball = scene.Root.Add("Ball");
            ball.Position = Flight.Start(i);
            ball.Add(new Sprite { Picture = picture });
            if (areMoving) ball.Add(new Flyer { Number = i });
        }
    }

    static class Flight
    {
        /// <summary>
        /// Fills rows of 50: ball 1234 is in column 34 of row 24, so it starts at (324, 96).
        /// </summary>
        public static Vector2 Start(int number) => new(number % 50 * 36 - 900, number / 50 * 24 - 480);

        /// <summary>
        /// Gives -3 to 3 across and -2 to 2 upwards per frame. Some balls, such as 17, get (0, 0)
        /// and only turn.
        /// </summary>
        public static Vector2 Step(int number) => new(number % 7 - 3, number % 5 - 2);

        public static float Turn(int number) => number % 9 - 4;
    }

    sealed class Flyer : Component
    {
        int _frame;

        public required int Number { get; init; }

        protected override void OnFrame()
        {
            // The place is computed from the start and not added up, so a ball jumps back after 59
            // steps instead of leaving the view. Only the rotation accumulates.
            _frame = (_frame + 1) % 60;
            Object.Position = Flight.Start(Number) + Flight.Step(Number) * _frame;
            Object.Rotation += Flight.Turn(Number);
        }
    }

    sealed class Switcher : Component
    {
        public required SceneObject[] Balls { get; init; }

        protected override void OnFrame()
        {
            foreach (var ball in Balls) ball.IsOn = !ball.IsOn;
        }
    }

    /// <summary>As many balls as in <see cref="MovingSprites"/>, with the same movements, but drawn without the engine.</summary>
    sealed class SpriteBatchFrames(GraphicsDevice device) : IFrames
    {
        readonly SpriteBatch _batch = new(device);
        readonly Texture2D _ball = MakeBall(device);
        readonly float[] _rotations = new float[Count];
        int _frame;

        public bool IsReady => true;

        public void Frame()
        {
            _frame = (_frame + 1) % 60;
            device.Clear(Microsoft.Xna.Framework.Color.Black);
            _batch.Begin();
            var origin = new Microsoft.Xna.Framework.Vector2(_ball.Width / 2f, _ball.Height / 2f);
            for (var i = 0; i < Count; i++)
            {
                // Flight.Turn is in degrees, but SpriteBatch takes radians.
                _rotations[i] += float.DegreesToRadians(Flight.Turn(i));
                // Scales the scene's units to a window of 1280 by 720 with its centre at (640,
                // 360). SpriteBatch's y points down, so y and the rotation are negated below: a
                // ball at (-900, -480) lands on (40, 680).
                var place = (Flight.Start(i) + Flight.Step(i) * _frame) * (2 / 3f);
                _batch.Draw(
                    _ball, new(640 + place.X, 360 - place.Y), null, Microsoft.Xna.Framework.Color.White,
                    -_rotations[i], origin, 1, SpriteEffects.None, 0);
            }
            _batch.End();
        }

        /// <summary>
        /// The device stays alive, because it belongs to the caller.
        /// </summary>
        public void Dispose()
        {
            _batch.Dispose();
            _ball.Dispose();
        }

        static Texture2D MakeBall(GraphicsDevice device)
        {
            const int Size = 48;
            var pixels = new Microsoft.Xna.Framework.Color[Size * Size];
            // Measures from the centre of each pixel, hence the 0.5. Pixels outside the circle
            // keep the default colour, which is transparent.
            for (var i = 0; i < pixels.Length; i++)
                if (Vector2.Distance(new(i % Size + 0.5f, i / Size + 0.5f), new(Size / 2f)) < Size / 2f)
                    pixels[i] = Microsoft.Xna.Framework.Color.Orange;
            var ball = new Texture2D(device, Size, Size);
            ball.SetData(pixels);
            return ball;
        }
    }
}
