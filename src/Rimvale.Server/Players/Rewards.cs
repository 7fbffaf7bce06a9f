/*
 * Turns reward codes into one MatchRewards and adds such rewards to a player. Unpack reads a list
 * and calls OpenBox for each box in it; both return contents without adding them to the player's
 * coins, cards or balls. That happens in GiveTo, which also records deeds for quests and passes
 * balls on to AddBall. Grant calls GiveTo and wraps the same rewards as an answer. GiveTo keeps no
 * note of what it has given, so a second call with the same rewards adds them again.
 */
namespace Rimvale.Server;

/// <summary>Methods that unpack rewards and give them to players.</summary>
static class Rewards
{
    /// <summary>
    /// Returns everything in a reward list such as "oc2-o1-100,oc23-o277-1". Boxes in it are opened, with random contents.
    /// </summary>
    /// <param name="difficulty">The difficulty of the challenge that gives the rewards, if one does.</param>
    public static MatchRewards Unpack(this Player player, RG_VDDataHolder game, string list,
        CHALLENGE_MODETYPE difficulty = CHALLENGE_MODETYPE.NONE)
    {
        // boxType stays empty if the list has no box; with several boxes, the last one opened sets
        // it.
        var (coins, gems, tickets, boxType) = (0, 0, 0, "");
        List<string> cards = [], balls = [];
        foreach (var (type, id, count) in Codes.SplitRewards(list))
        {
            // Types without a case here add nothing to the result.
            switch (type)
            {
                case SG_REWARD_TYPE.COINS:
                    coins += count;
                    break;
                case SG_REWARD_TYPE.CASH:
                    gems += count;
                    break;
                case SG_REWARD_TYPE.TICKET:
                    tickets += count;
                    break;
                case SG_REWARD_TYPE.CARD:
                    cards.Add($"{id}-{count}");
                    break;
                case SG_REWARD_TYPE.BALL:
                    balls.Add($"{id}-{count}");
                    break;
                case SG_REWARD_TYPE.BOX:
                    // Each box is drawn separately, so a count of 3 makes three draws whose
                    // contents are summed.
                    for (var i = 0; i < count; i++)
                    {
                        var box = player.OpenBox(game, id, difficulty);
                        (coins, gems, boxType) = (coins + box.coins, gems + box.gems, box.boxType);
                        // A box's cards may already be several items joined by commas, so one
                        // entry of this list can hold more than one card.
                        cards.Add(box.cards);
                        balls.Add(box.balls);
                    }
                    break;
            }
        }
        return new() { coins = coins, gems = gems, tickets = tickets, cards = Join(cards), balls = Join(balls), boxType = boxType };

        // Joins everything, splits it again into single items and sums the counts of equal ids:
        // "o5-2" and "o5-1,o7-1" become "o5-3,o7-1".
        static string Join(List<string> items) => string.Join(',', Codes.SplitItems(string.Join(',', items))
            .GroupBy(static item => item.Id, static item => item.Count)
            .Select(static copies => $"{copies.Key}-{copies.Sum()}"));
    }

    /// <summary>Returns the random contents of a new box for the player's highest court.</summary>
    public static MatchRewards OpenBox(this Player player, RG_VDDataHolder game, string type,
        CHALLENGE_MODETYPE difficulty = CHALLENGE_MODETYPE.NONE)
    {
        var box = new BoxesSessionInfo { box_type = Codes.GetSecondPartOfCodeSeperatedByDash(type) };
        // The last room is taken as the highest court. The player must have at least one, as the
        // index throws on an empty list.
        player.Fill(box, game, player.rooms[^1].room_id, difficulty);
        return MatchRewards.Of(box);
    }

    /// <summary>Gives the player the rewards, and returns the answer that lists them.</summary>
    public static Granted Grant(Player player, MatchRewards rewards)
    {
        rewards.GiveTo(player);
        return new(Answer.JsonText(rewards));
    }

    /// <summary>
    /// Counts every ball as collected, but records an unlocked item only when the id is new to the
    /// player, which then starts at level 1.
    /// </summary>
    public static void AddBall(this Player player, string id, int count)
    {
        player.deeds.Add(QuestEventType.COLLECT_BALL, count);
        if (player.balls.Find(ball => ball.ball_id == id) is { } owned)
        {
            owned.balls_count += count;
            return;
        }
        player.balls.Add(new() { ball_id = id, balls_count = count, level = 1 });
        player.deeds.Add(QuestEventType.UNLOCK_ITEM);
    }

    public static void GiveTo(this MatchRewards rewards, Player player)
    {
        // Rewards that came without a box have an empty boxType, and record no opening.
        if (rewards.boxType is not "") player.deeds.Add(QuestEventType.OPEN_BOX);
        player.profile.scores.coins += rewards.coins;
        // What rewards call gems is kept as cash in the player's scores.
        player.profile.scores.cash += rewards.gems;
        player.specialStats.challenge_tickets += rewards.tickets;
        foreach (var (id, count) in Codes.SplitItems(rewards.cards))
        {
            player.deeds.Add(QuestEventType.COLLECT_CARD, count);
            if (player.cards.Find(card => card.card_id == id) is { } owned)
            {
                owned.cards_count += count;
                // Skips the unlock deed below, which is only for cards that the player didn't
                // have.
                continue;
            }
            player.cards.Add(new() { card_id = id, cards_count = count });
            player.deeds.Add(QuestEventType.UNLOCK_ITEM);
        }
        foreach (var (id, count) in Codes.SplitItems(rewards.balls))
        {
            player.AddBall(id, count);
        }
    }
}
