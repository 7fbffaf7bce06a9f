namespace Rimvale.Server;

// What teams talk about, and the cards that members give each other.
partial class Teams
{
    /// <summary>So many gifts are taken at once. The others wait for the next time.</summary>
    const int MostTaken = 100;

    /// <summary>What was said in the player's team, the oldest first.</summary>
    /// <param name="channel_name">The team's id.</param>
    [RestCall("/chat/public-chat", Access = Access.Players)]
    static object GetLines(World world, Caller caller, string channel_name) =>
        world.Players.Public.Teams.FindOf(caller.Id!) is { Team: var team } && team.key == channel_name
            ? new { status = "success", message = "Success", data = TeamLines.Read(world.Players, channel_name).Select(static line => line.Write()) }
            : throw Refuse("Only a team's members can read its chat.");

    /// <summary>Says something in the player's team: a text, or a <see cref="CardWish"/>.</summary>
    [RestCall(Folder + "say.json", Changes = true)]
    static object Say(World world, Player player, string clanId, int type, string message)
    {
        if (Team.Of(world.Players, player) is not { } team || team.key != clanId) throw Refuse("Only a team's members can write in its chat.");
        var text = Clean(message, TeamRules.LineLetters);
        switch ((ChatMessageType)type)
        {
            case ChatMessageType.GENERAL_CHAT: break;
            case ChatMessageType.REQUEST_CARD when CardWish.Read(text) is { } wish && Has(player, wish): break;
            case ChatMessageType.REQUEST_CARD: throw Refuse("One can only wish for a card or ball that one has.");
            default: throw Refuse("Only the server tells who joins and leaves.");
        }
        if (TeamLines.IsFlooding(world.Players.File, team, player, world.Now))
            throw new RequestException("Wait a moment, so that the others can follow.", StatusCodes.Status429TooManyRequests);
        return new { status = "success", number = TeamLines.Add(world.Players, team, player, (ChatMessageType)type, text, world.Now) };
    }

    /// <summary>Asks to be let into a team. Its leader and elders read so in its chat.</summary>
    [RestCall(Folder + "askToJoin.json", Changes = true)]
    static object AskToJoin(World world, Player player, string clanId)
    {
        var team = GetFor(world, player, clanId);
        if (team.type != TeamType.Invite) throw Refuse("This team doesn't let people in who ask.");
        if (player.profile.scores.trophies < team.joiningPoints) throw Refuse($"One needs {team.joiningPoints} trophies to join.");
        team.HearAsking(player.id);
        if (!TeamLines.Asks(world.Players.File, team, player, world.Now)) TeamLines.Announce(world.Players, team, player, ChatMessageType.JOIN_TEAM_REQUEST, world.Now);
        return Success;
    }

    /// <summary>Gives a copy of a card or ball to a member of the player's team who has wished for it.</summary>
    [RestCall(Folder + "addTrade.json", Access = Access.Players, Changes = true)]
    static object Give(World world, Caller caller, string sender_un, string receiver_un, string code, int quantity)
    {
        var (giver, receiver) = (world.Players.Get(sender_un), world.Players.Get(receiver_un));
        if (giver.id != caller.Id || giver.id == receiver.id || quantity != 1) throw Refuse("One can only give a copy of one's own to others.");
        if (Team.Of(world.Players, giver) is not { } team || team.Find(receiver.id) is null) throw Refuse($"{receiver.profile.name} isn't in your team.");
        if (TeamLines.Give(world.Players.File, team, giver, receiver, code) is not { } wish)
            throw Refuse($"{receiver.profile.name} has no such wish that you could still fulfil.");

        if (wish.isBall && giver.balls.Find(ball => ball.ball_id == code) is { balls_count: > 0 } ball) ball.balls_count--;
        else if (!wish.isBall && giver.cards.Find(card => card.card_id == code) is { cards_count: > 0 } card) card.cards_count--;
        else throw Refuse("You have no copy to give.");
        receiver.donations.Add(new(Guid.NewGuid().ToString("N"), quantity, code, wish.isBall));
        world.Players.File.WhenKept.Add(() => world.Players.Public.Teams.HasNews?.Invoke(receiver.id));
        return Success;
    }

    /// <summary>Lets the player have what members of their team gave.</summary>
    /// <param name="trades">The ids of the gifts, joined by ",".</param>
    /// <returns>Those among them that the player hadn't yet and has now.</returns>
    [RestCall(Folder + "updateTrade.json", Access = Access.Players, Changes = true)]
    static object Take(World world, Caller caller, string receiver_un, string trades)
    {
        var player = world.Players.Get(receiver_un);
        if (player.id != caller.Id) throw Refuse("This is another player's affair.");
        var ids = trades.Split(',');
        var taken = player.donations.Where(gift => ids.Contains(gift.tid)).Take(MostTaken).ToList();
        GivenCard.Sum(taken).GiveTo(player);
        player.donations.RemoveAll(taken.Contains);
        return new { status = "success", donatedCardsList = taken };
    }

    static bool Has(Player player, CardWish wish) => wish.isBall
        ? player.balls.Exists(ball => ball.ball_id == wish.id)
        : player.cards.Exists(card => card.card_id == wish.id);
}
