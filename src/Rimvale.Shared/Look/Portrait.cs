namespace Rimvale.Shared;

/// <summary>A round frame that shows the middle of a picture of any shape, such as a player's photo.</summary>
public sealed class Portrait : Component, IUIParent
{
    public required Sprite Sprite { get; init; }

    public Picture? Picture
    {
        get => Sprite.Picture;
        set
        {
            Sprite.Picture = value;
            if (value is null) return;
            var room = Sprite.Object.Parent!.Get<Area>().Size;
            Sprite.Object.Get<Area>().SetSize(value.Size * Math.Max(room.X / value.Size.X, room.Y / value.Size.Y));
            Sprite.At(0, 0);
        }
    }
}
