namespace Rimvale.Game;

/// <summary>
/// The decoration of the alert for a lost connection: a radio mast behind the panel, and on top of it the goat that caused the trouble.
/// </summary>
static class GoatOnMast
{
    public static void Build(IUIParent on, Area panel)
    {
        // This is where the mast meets the upper edge of the panel.
        var scene = on.Part("Mast").At(168, panel.Height / 2);
        scene.Object.Order = 0;
        Put("alerts/mast", -8, 1.06f);
        Put("home/goat", 250, 0.98f, x: -8);
        var waves = Put("alerts/waves", 332, 1);
        waves.TweenAlpha(0.3f, 0.6f).Ease(Easing.InOutQuad).BackAndForth().InRealTime();

        Sprite Put(string picture, float y, float scale, float x = 0)
        {
            var sprite = scene.Picture(picture);
            sprite.Object.Position = new(x, y);
            sprite.Object.Scale = new(scale);
            return sprite;
        }
    }
}
