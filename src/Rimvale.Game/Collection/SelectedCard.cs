namespace Rimvale.Game;

/// <summary>A small card, as in a match: 132 × 172 points with its frame. It has no name, which would be too small to read.</summary>
public static class SelectedCard
{
    public static Area Build(IUIParent on, CardModel card, MainGameHandler game, bool hasMark = true)
    {
        var face = on.Part(card.CardID);
        // The card may be rotated, so its picture is cut out by a mask and not by a clipping rectangle.
        var hole = face.Part("Hole", 100, 140);
        hole.Object.Add(new Box { Color = Palette.Night });
        hole.Object.Add(new Mask { ShowsShape = true });
        if (game.commonCardResourceManager.GetCardImage(card.type) is { } picture) hole.Picture(picture).Sized(148, 148);
        face.Picture($"match/card-{CommonCardResourceManager.NameOf(card.cardTypeEnum)}");
        if (hasMark && card.cardbehaviour != Cardbehaviour.None)
            face.Picture($"match/mark-{card.cardbehaviour.ToString().ToLowerInvariant()}").Object.Position = Vector2.Zero;
        return face;
    }
}
