namespace Rimvale.Game;

/// <summary>A small card, as it lies in a match: 120 × 160 points with its frame around.</summary>
public static class SelectedCard
{
    const float Share = 0.6f;

    public static void Draw(IPlace on, CardModel card, MainGameHandler game, bool hasMark = true)
    {
        var hole = on.Part("Hole", 100, 140);
        hole.IsWindow = true;
        if (game.commonCardResourceManager.GetCardImage(card.type) is { } picture) hole.Picture(picture).Sized(240 * Share, 240 * Share).At(0, 0);
        on.Picture(card.cardTypeEnum switch
        {
            CARD_BALL_TYPE.UNCOMMON => "match/card-uncommon",
            CARD_BALL_TYPE.RARE => "match/card-rare",
            CARD_BALL_TYPE.EPIC => "match/card-epic",
            CARD_BALL_TYPE.LEGENDRAY => "match/card-legendary",
            _ => "match/card-common",
        }).At(0, 0);
        if (hasMark && MarkOf(card.cardbehaviour) is { } mark) on.Picture(mark).Object.Position = Vector2.Zero;
    }

    static string? MarkOf(Cardbehaviour behaviour) => behaviour switch
    {
        Cardbehaviour.Attack => "match/mark-attack",
        Cardbehaviour.Booster => "match/mark-booster",
        Cardbehaviour.Modify => "match/mark-modify",
        Cardbehaviour.Risk => "match/mark-risk",
        _ => null,
    };
}
