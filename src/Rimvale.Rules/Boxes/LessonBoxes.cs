namespace Rimvale.Rules;

/// <summary>The boxes of a new player's lessons. Everybody finds the same in them, so that game and server know it without asking.</summary>
public static class LessonBoxes
{
    /// <summary>Whether it is the box with which the player learns to open them. Its countdown is only shown, and its price was paid with the lesson.</summary>
    public static bool IsFirst(RGMasterValues game, BoxesSessionInfo box) => box.box_type == GetTypes(game)[0];

    /// <summary>Makes the box with which everybody begins.</summary>
    public static BoxesSessionInfo MakeFirst(RG_VDDataHolder game) => Make(game, 0);

    /// <summary>Makes the one that takes its place. By it a game sees that the first one was opened.</summary>
    public static BoxesSessionInfo MakeSecond(RG_VDDataHolder game) => Make(game, 1);

    /// <summary>Makes the one that the card lesson ends with. It is opened at once, and its card is one that nobody has yet.</summary>
    public static BoxesSessionInfo MakePowerCard(RG_VDDataHolder game) =>
        new() { box_type = GetTypes(game.RGMasterValues)[0], coins = 100, cards = "o302-3" };

    /// <summary>The gems that open the first box while the player learns how.</summary>
    public static int GetPrice(RGMasterValues game) => game.GetTutorialBox(TutorialBoxType.FirstOpponent).speedupCost;

    static string[] GetTypes(RGMasterValues game) => game.ftueBoxIds.Split(',');

    static BoxesSessionInfo Make(RG_VDDataHolder game, int number)
    {
        var content = game.RGMasterValues.GetTutorialBox(TutorialBoxType.FirstOpponent + number);
        return new()
        {
            entity_id = game.itemListInfo[0].ID,
            slot_number = "1",
            box_type = GetTypes(game.RGMasterValues)[number],
            unlock_duration = $"{content.unlockDuration}",
            coins = content.coinsStart,
            gems = content.gemsStart,
            cards = content.cards ?? "",
            balls = content.balls ?? "",
        };
    }
}
