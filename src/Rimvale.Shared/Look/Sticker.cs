namespace Rimvale.Shared;

/// <summary>A label with a short text on an item, for instance to say that it is new.</summary>
public static class Sticker
{
    const float Height = 56;

    /// <param name="color">The colour in the name of the sticker's picture, such as "danger".</param>
    public static Area Build(IUIParent on, Wording words, string color)
    {
        var sticker = on.Part("Sticker", 0, Height);
        sticker.Object.Rotation = 5;
        sticker.Picture("kit/shadow").Filling(0, 8, 0, -8).Alpha = 0.8f;
        sticker.Picture($"kit/square-{color}").Filling();
        var label = sticker.Words(words, TextStyles.Button with { Size = 24, OutlineWidth = 5, ShadowDrop = 3 });
        sticker.Width = label.Measure().X + 40;
        label.Filling(8, 2, 8, 10);
        return sticker;
    }
}
