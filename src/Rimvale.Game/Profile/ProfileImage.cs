namespace Rimvale.Game;

/// <summary>The face of a player. Without a picture of their own they are a ball on a disc of their colour.</summary>
public static class ProfileImage
{
    /// <summary>Draws a face as large as what it lies on, and answers the disc in the player's colour, if there is one.</summary>
    public static Sprite? Draw(IPlace on, Picture? picture, Color color)
    {
        var size = on.Object.Get<Area>().Width;
        if (picture is not null)
        {
            on.Portrait(picture, size, hasFrame: false);
            return null;
        }
        var disc = on.Picture("portraits/plain", size, size);
        disc.Color = color;
        on.Picture("portraits/ball", size, size);
        return disc;
    }
}
