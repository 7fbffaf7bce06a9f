namespace Rimvale.Server;

/// <summary>What a player is given, as the games show it. Cards and balls are codes with counts: "o5-2,o7-1".</summary>
sealed record Reward
{
    public int coins { get; init; }
    public int gems { get; init; }
    public string cards { get; init; } = "";
    public string balls { get; init; } = "";

    /// <summary>The box that it comes in.</summary>
    public string boxType { get; init; } = "";
    public string unlockDuration { get; init; } = "0";

    /// <summary>Draws what is in a box whose content is configured.</summary>
    public static Reward Open(TutorialBox box, string boxType) => new()
    {
        coins = Random.Shared.Next(box.coinsStart, box.coinsEnd + 1),
        gems = Random.Shared.Next(box.gemsStart, box.gemsEnd + 1),
        cards = box.cards ?? "",
        balls = box.balls ?? "",
        boxType = boxType,
    };

    /// <summary>What is in a box that was drawn before.</summary>
    public static Reward Of(BoxesSessionInfo box) => new()
    {
        coins = box.coins, gems = box.gems, cards = box.cards, balls = box.balls, boxType = box.box_type, unlockDuration = box.unlock_duration,
    };

    public void GiveTo(Player player)
    {
        player.profile.scores.coins += coins;
        player.profile.scores.cash += gems;
        foreach (var (id, count) in Codes.SplitItems(cards))
        {
            if (player.cards.Find(card => card.card_id == id) is { } owned) owned.cards_count += count;
            else player.cards.Add(new() { card_id = id, cards_count = count });
        }
        foreach (var (id, count) in Codes.SplitItems(balls))
        {
            if (player.balls.Find(ball => ball.ball_id == id) is { } owned) owned.balls_count += count;
            else player.balls.Add(new() { ball_id = id, balls_count = count, level = 1 });
        }
    }
}
