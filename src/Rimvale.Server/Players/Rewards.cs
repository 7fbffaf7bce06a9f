namespace Rimvale.Server;

/// <summary>Gives players what they are granted.</summary>
static class Rewards
{
    public static void GiveTo(this MatchRewards rewards, Player player)
    {
        player.profile.scores.coins += rewards.coins;
        player.profile.scores.cash += rewards.gems;
        foreach (var (id, count) in Codes.SplitItems(rewards.cards))
        {
            if (player.cards.Find(card => card.card_id == id) is { } owned) owned.cards_count += count;
            else player.cards.Add(new() { card_id = id, cards_count = count });
        }
        foreach (var (id, count) in Codes.SplitItems(rewards.balls))
        {
            if (player.balls.Find(ball => ball.ball_id == id) is { } owned) owned.balls_count += count;
            else player.balls.Add(new() { ball_id = id, balls_count = count, level = 1 });
        }
    }
}
