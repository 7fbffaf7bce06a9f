using Rimvale.Rules;

namespace Rimvale;

/// <summary>The boxes, and how they open.</summary>
static class BoxScreens
{
    /// <summary>All boxes, closed and open.</summary>
    public static void OpenBoxes(Host host)
    {
        const float Scale = 0.7f;
        var game = SamplePlayer.Open(host);
        Show(host, scene =>
        {
            var sheet = scene.Root.Screen("Boxes");
            var boxes = game.rgVDDataHolder.rewardBoxTypes;
            for (var i = 0; i < BoxLook.All.Count; i++)
            {
                var x = -784 + 374 * i;
                var closed = BoxModel.Build(sheet, BoxLook.All[i]);
                (closed.Object.Position, closed.Object.Scale) = (new(x, 70), new(Scale));
                closed.Run(Strain(closed));
                sheet.Text(boxes[i].boxName, TextStyles.Button).At(x, 8);
                var open = BoxModel.Build(sheet, BoxLook.All[i], "6");
                (open.Object.Position, open.Object.Scale) = (new(x, -430), new(Scale));
                if (open.Open() is { } lid) lid.IsOn = false;
                open.ShowCards(4);
            }
        });

        static IEnumerator<Wait> Strain(BoxModel box)
        {
            while (true)
            {
                yield return Wait.RealSeconds(1);
                box.Rattle();
            }
        }
    }

    static void Show(Host host, Action<Scene> build)
    {
        host.Scenes.Add("Boxes", scene =>
        {
            scene.Root.Add("Camera").Add(new Camera { Background = Palette.Dusk });
            build(scene);
        });
        host.Scenes.Load("Boxes");
    }
}
