namespace Rimvale.Shared;

/// <summary>The row of diamonds that shows how rare an item is.</summary>
public static class Diamonds
{
    /// <summary>Adds one diamond for a common item, up to five for a legendary one, and none for what every player has.</summary>
    /// <param name="size">The width and the height of each diamond, in points.</param>
    public static Stack Draw(IUIParent on, CARD_BALL_TYPE rarity, float size, float gap, Color? color = null)
    {
        var row = on.Row(gap).Sized(200, size);
        row.Along = Align.Center;
        for (var i = 0; i < CommonCardResourceManager.GetDiamonds(rarity); i++)
            row.Picture("collection/diamond", size, size).Color = color ?? Color.White;
        return row;
    }
}
