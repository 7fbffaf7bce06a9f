using Rimvale.Engine;

namespace Rimvale;

/// <summary>Tells what the hands do, and plays a tone for each finger.</summary>
static class InputPage
{
    public static void Build(Scene scene) => scene.Root.Add("Input").Add(new Listener());

    sealed class Listener : Component
    {
        const int Rate = 44100;

        readonly Clip _tone = new([.. Enumerable.Range(0, Rate / 4).Select(i => MathF.Sin(i * MathF.Tau * 440 / Rate))], Rate);

        protected override void OnFrame()
        {
            foreach (var finger in Host.Input.Fingers)
            {
                if (finger.Phase == FingerPhase.Rest) continue;
                Log.Info($"{finger}");
                if (finger.Phase == FingerPhase.Start)
                    Host.Sound.Effects.Play(_tone, 0.5f, pan: finger.Position.X / View.Size.X * 2 - 1);
            }
            foreach (var stroke in Host.Input.Strokes) Log.Info($"{stroke}");
        }
    }
}
