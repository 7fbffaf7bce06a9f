namespace Rimvale.Rules;

/// <summary>
/// The boxes of a new player's lessons. Their contents are the same for everybody, so the game knows them without asking the server.
/// </summary>
public static class LessonBoxes
{
    /// <summary>
    /// Whether this is the box with which a new player learns to open boxes. The lesson charges the price for opening it, so the request to
    /// open it costs nothing.
    /// </summary>
    public static bool IsFirst(RGMasterValues game, BoxesSessionInfo box) => box.box_type == GetTypes(game)[0];

    /// <summary>Returns the box with which every player begins.</summary>
    public static BoxesSessionInfo MakeFirst(RG_VDDataHolder game) => Make(game, 0);

    /// <summary>
    /// Returns the box that players get after they have opened their first one. Players who have finished the card lesson don't get it.
    /// </summary>
    public static BoxesSessionInfo MakeSecond(RG_VDDataHolder game) => Make(game, 1);

    /// <summary>
    /// Returns the box at the end of the card lesson. It is opened at once, and contains a card that the other lesson boxes don't have.
    /// </summary>
    public static BoxesSessionInfo MakePowerCard(RG_VDDataHolder game) =>
        new() { box_type = GetTypes(game.RGMasterValues)[0], coins = 100, cards = "o302-3" };

    /// <summary>Returns the price in gems for opening the first box in its lesson.</summary>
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
