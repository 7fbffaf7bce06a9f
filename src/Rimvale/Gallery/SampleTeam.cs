/*
 * Puts the sample player at the head of a team and gives that team a chat that works without a
 * server. Join writes the team into the game's run-time information and its own team data, and
 * registers the portraits. MakeChat keeps the messages in a list, which the channel reads and new
 * messages extend. Both build a person's ID with IdOf, so that members, faces and messages match.
 */
using Rimvale.Game;
using Rimvale.Rules;

namespace Rimvale;

/// <summary>The team that the sample player leads.</summary>
static class SampleTeam
{
    /// <summary>
    /// SampleTeams gives this ID to the same team in its ranking.
    /// </summary>
    public const string Id = "goats";

    /// <summary>
    /// The team's members in the order of their rank. The one without a name is the player. Row is the number of wins in a row.
    /// </summary>
    static readonly (string Name, TeamRole Role, int Trophies, int Won, int Lost, int Row, int Coins)[] Members =
    [
        ("Gruff", TeamRole.Elder, 2418, 402, 210, 7, 21_300), ("Wren", TeamRole.Elder, 1905, 318, 190, 2, 8_150),
        ("", TeamRole.Leader, 1236, 86, 61, 4, 12_450),
        ("Tomo", TeamRole.Member, 1180, 214, 136, 4, 3_420), ("Noor", TeamRole.Member, 1104, 171, 140, 0, 5_600),
        ("Bruno", TeamRole.Member, 974, 150, 151, 1, 940),
        ("Tuva", TeamRole.Member, 861, 96, 88, 3, 2_210), ("Rusk", TeamRole.Member, 702, 70, 92, 0, 660),
        ("Otto", TeamRole.Member, 515, 41, 50, 1, 1_020),
        ("Kofi", TeamRole.Member, 90, 0, 0, 0, 100),
    ];

    public static void Join(MainGameHandler game)
    {
        // The name and icon are set first, because the team data below reads them back from here.
        var run = game.runTimeInfoHandler;
        (run.currentUserClanId, run.currentClanName, run.currentClanIconId, run.currentUserRole) =
            (Id, "Stubborn Goats", "01", $"{(int)TeamRole.Leader}");
        // The size of 24 and the 18,640 trophies are also in SampleTeams.Best, so change them
        // together. Each rank is the position in Members plus 1, which makes the player third.
        game.OwnTeam.ApplyServerData(new(
            new(Id, run.currentClanName, run.currentClanIconId, "We lose loudly and win quietly. Snacks on Fridays.", (int)TeamType.Invite,
                24, trophiesCnt: 18_640, joiningPoints: 500),
            [.. Members.Select((member, place) => new clanUsersDataInfo(
                member.Name is "" ? game.gameSessionManager.UserID : IdOf(member.Name), member.Name is "" ? "Mila" : member.Name,
                (int)member.Role, place + 1, member.Trophies,
                member.Won, member.Lost, member.Coins, member.Row))]));
        // Pim isn't a member but asks to join in the chat, so a face is needed for him too. The
        // player has no entry in this list of friends' faces.
        foreach (var name in Members.Select(static member => member.Name).Append("Pim"))
            if (name is not "") game.OwnTeam.LearnFace(IdOf(name), game.Host.Art[$"portraits/{name.ToLowerInvariant()}"]);
    }

    /// <summary>Returns the team's chat. The player can write in it, although there is no server.</summary>
    public static TeamChannel MakeChat(MainGameHandler game)
    {
        // Say leaves the number out. It comes from the position here, from 1 to 69.
        List<MessagesDataInfo> lines = [.. MakeLines(game).Select(static (line, place) => line with { number = place + 1 })];
        // The callback for writing uses the channel, which exists only after the constructor
        // returns. It must not run before then.
        TeamChannel chat = null!;
        return chat = new(game, answered => answered(lines), (type, text, answered) =>
        {
            // Count is read before the line is added, so the first message written gets number 70.
            lines.Add(new(game.gameSessionManager.UserID, "Mila", text, type, TeamRole.Leader,
                game.serverTimer.ServerTimeStamp, lines.Count + 1));
            // The writer first learns the number of the new line, and then the channel hears the
            // line itself.
            answered(lines.Count);
            chat.Hear(lines[^1]);
        });
    }

    static IEnumerable<MessagesDataInfo> MakeLines(MainGameHandler game)
    {
        var freezer = game.rgVDDataHolder.cardModelInfo.Find(static card => card.type == Rules.Cards.CARD_TYPE.FREEZER)!.CardID;
        // Lines must stand from the oldest to the latest, since their numbers follow the order.
        // The first 60 are an hour apart, from 8940 to 5400 minutes ago, with each third one from
        // Tuva. The rest go on from 3100 minutes down to 4.
        return
        [
            .. Enumerable.Range(1, 60).Select(number =>
                Say(number % 3 == 0 ? "Tuva" : "Rusk", $"Basket number {number}, and the goat has seen them all.", 9000 - 60 * number)),
            Say("Otto", string.Join(' ', Enumerable.Repeat("The goat has eaten the net again, and nobody saw it.", 16)), 3100),
            Say("Otto",
                "HooooooooooooooooooooooooooooooooooooooooooooooooooooooooooooooOOOOOOOOOOOOOOOOOOOOOOP! 🏀🐐 <b>That</b> was close", 3000),
            Say("Kofi", "", 2900, ChatMessageType.LEFT_TEAM), Say("Noor", "", 70, ChatMessageType.JOIN_TEAM),
            Say("Gruff", "Who’s in for the Harbour tonight?", 64), Say("Wren", "Only if the loser feeds the goat.", 61),
            Say("", "I’m in!", 60),
            Say("Tomo", new CardWish("Anyone got a spare Freezer?", isBall: false, freezer).Write(), 22, ChatMessageType.REQUEST_CARD),
            Say("Pim", "", 4, ChatMessageType.JOIN_TEAM_REQUEST),
        ];

        // The role comes from Members, where the empty name finds the player's row. Somebody who
        // isn't there, like Pim, gets the enum's zero value.
        MessagesDataInfo Say(string name, string words, int minutes, ChatMessageType type = ChatMessageType.GENERAL_CHAT) => new(
            name is "" ? game.gameSessionManager.UserID : IdOf(name), name is "" ? "Mila" : name, words, type,
            Members.FirstOrDefault(member => member.Name == name).Role, game.serverTimer.ServerTimeStamp - 60 * minutes);
    }

    static string IdOf(string name) => $"friend-{name}";
}
