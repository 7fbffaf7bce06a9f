namespace Rimvale.Game;

/// <summary>A card as it lies in a player's hand, about 132 × 172 points, for places where its name would be too small.</summary>
static class HandCard
{
    public static Area Draw(IPlace on, MainGameHandler game, CardModel card)
    {
        var face = on.Part(card.CardID);
        var window = face.Part("Window", 100, 140);
        window.Object.Add(new Box { Color = Palette.Night });
        window.Object.Add(new Mask { ShowsShape = true });
        if (game.commonCardResourceManager.GetCardImage(card.type) is { } picture) window.Picture(picture).Sized(148, 148);
        face.Picture($"match/card-{CommonCardResourceManager.NameOf(card.cardTypeEnum)}");
        if (card.cardbehaviour != Cardbehaviour.None) face.Picture($"match/mark-{card.cardbehaviour.ToString().ToLowerInvariant()}").Object.Position = Vector2.Zero;
        return face;
    }
}
