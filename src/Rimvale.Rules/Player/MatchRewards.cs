namespace Rimvale.Rules;

/// <summary>Rewards that a player receives together. Cards and balls are codes with counts, such as "o5-2,o7-1".</summary>
public sealed record MatchRewards
{
    public int coins { get; init; }
    public int gems { get; init; }

    /// <summary>Tickets for challenges.</summary>
    public int tickets { get; init; }
    public string cards { get; init; } = "";
    public string balls { get; init; } = "";

    /// <summary>The type of the box that contains the rewards.</summary>
    public string boxType { get; init; } = "";
    public string unlockDuration { get; init; } = "0";

    /// <summary>Returns the contents of a configured box. The coins and gems are picked at random from its ranges.</summary>
    public static MatchRewards Open(TutorialBox box, string boxType) => new()
    {
        coins = Random.Shared.Next(box.coinsStart, box.coinsEnd + 1),
        gems = Random.Shared.Next(box.gemsStart, box.gemsEnd + 1),
        cards = box.cards ?? "",
        balls = box.balls ?? "",
        boxType = boxType,
    };

    /// <summary>Returns the same rewards with all amounts doubled.</summary>
    public MatchRewards Doubled()
    {
        return this with { coins = 2 * coins, gems = 2 * gems, tickets = 2 * tickets, cards = Double(cards), balls = Double(balls) };

        static string Double(string items) =>
            string.Join(',', Codes.SplitItems(items).Select(static item => $"{item.Id}-{2 * item.Count}"));
    }

    /// <summary>Returns the contents that a box already has.</summary>
    public static MatchRewards Of(BoxesSessionInfo box) => new()
    {
        coins = box.coins, gems = box.gems, cards = box.cards, balls = box.balls, boxType = box.box_type,
        unlockDuration = box.unlock_duration,
    };
}
