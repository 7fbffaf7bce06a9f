/*
 * Builds two scenes with the same grid of labels, one static and one whose texts change in every
 * frame, so that the difference shows the cost of changing text.
 */
using System.Numerics;
using Microsoft.Xna.Framework.Graphics;

namespace Rimvale.Bench;

static class TextBench
{
    const int Count = 500;

    public static IFrames RestingTexts(GraphicsDevice device) => new HostFrames(device, static scene => AddTexts(scene, areRunning: false));

    public static IFrames RunningNumbers(GraphicsDevice device) =>
        new HostFrames(device, static scene => AddTexts(scene, areRunning: true));

    /// <summary>Adds texts, half of them with an outline as on buttons.</summary>
    static void AddTexts(Scene scene, bool areRunning)
    {
        for (var i = 0; i < Count; i++)
        {
            var text = scene.Root.Add("Text");
            // Ten columns and 50 rows, centred across: x runs from -855 to 855, y from -515 to
            // 514.
            text.Position = new Vector2(i % 10 * 190 - 855, i / 10 * 21 - 515);
            var style = i % 2 == 0 ? TextStyle.Plain : TextStyles.Heading;
            text.Add(new Label { Text = $"Text number {i}", Style = style with { Size = 22 } });
            if (areRunning) text.Add(new Counter { Number = i });
        }
    }

    sealed class Counter : Component
    {
        public required int Number { get; set; }

        /// <summary>
        /// Text 499 shows "499 trophies" first and gains a group separator at 1,000.
        /// </summary>
        protected override void OnFrame() => Object.Get<Label>().SetText($"{Number++:N0} trophies");
    }
}
