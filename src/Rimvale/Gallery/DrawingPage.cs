using System.Numerics;
using Rimvale.Engine;

namespace Rimvale;

/// <summary>Everything that can be drawn.</summary>
static class DrawingPage
{
    public static void Build(Scene scene)
    {
        var art = scene.Root.Host.Art;
        scene.Root.Add("Camera").Add(new Camera { Background = Color.FromHex("#24215E") });
        var ball = scene.Root.Add("Ball");
        ball.Add(new Sprite { Picture = art["balls/classic"] });
        ball.Scale = new(3);
        ball.Rotation = 20;
        var button = scene.Root.Add("Button");
        button.Position = new Vector2(300, 200);
        button.Add(new Sprite { Picture = art["kit/button-main"] });
        var mask = scene.Root.Add("Mask");
        mask.Position = new(-500, 100);
        mask.Scale = new(3);
        mask.Add(new Sprite { Picture = art["icons/star"] });
        mask.Add(new Mask { IsInverse = false });
        mask.Add("Face").Add(new Sprite { Picture = art["portraits/otto"] });
        var sheet = scene.Root.Add("Sheet");
        sheet.Add(new Canvas());
        var text = sheet.Add("Text");
        text.Position = new(0, -400);
        text.Add(new Label { Text = "Hello, drawing", Style = TextStyle.Heading });
    }
}
