namespace Rimvale.Server;

// The chat of teams, and the cards and balls that members give each other.
partial class Teams
{
    /// <summary>The maximum number of gifts that one request takes. The others stay for the next request.</summary>
    const int MaxTaken = 100;

    [RestCall(Access = Access.Players)]
    static TeamLinesAnswer GetLines(RequestContext context, Caller caller, TeamLinesRequest request) =>
        context.Players.Public.Teams.FindOf(caller.Id!) is { Team: var team } && team.key == request.channel_name
            ? new("Success", [.. TeamLines.Read(context.Players, team.key).Select(static line => line.Write())])
            : throw Refuse("Only a team's members can read its chat.");

    [RestCall]
    static LineSaid Say(RequestContext context, Player player, SayRequest request)
    {
        if (Team.Of(context.Players, player) is not { } team || team.key != request.clanId)
            throw Refuse("Only a team's members can write in its chat.");
        var text = Clean(request.message, TeamRules.LineLetters);
        switch (request.type)
        {
            case ChatMessageType.GENERAL_CHAT: break;
            case ChatMessageType.REQUEST_CARD when CardWish.Read(text) is { } wish && Has(player, wish): break;
            case ChatMessageType.REQUEST_CARD: throw Refuse("Players can only ask for cards and balls that they have.");
            default: throw Refuse("Players can't send messages of this type.");
        }
        if (TeamLines.IsFlooding(context.Players.File, team, player, context.Now))
            throw new RequestException("Too many messages. Try again in a moment.", StatusCodes.Status429TooManyRequests);
        return new(TeamLines.Add(context.Players, team, player, request.type, text, context.Now));
    }

    /// <summary>Asks to join a team. The request appears in the team's chat, where its leader and elders can answer it.</summary>
    [RestCall]
    static RestAnswer AskToJoin(RequestContext context, Player player, AskToJoinTeamRequest request)
    {
        var team = GetFor(context, player, request.clanId);
        if (team.type != TeamType.Invite) throw Refuse("This team doesn't accept requests to join.");
        if (player.profile.scores.trophies < team.joiningPoints) throw Refuse($"Players need {team.joiningPoints} trophies to join.");
        if (IsAsking(context, team, player.id)) return new();
        if (TeamLines.HasAskedTooOften(context.Players.File, team, player, context.Now))
            throw Refuse("The player has asked this team too often today.");
        team.AddJoinRequest(player.id);
        TeamLines.Announce(context.Players, team, player, ChatMessageType.JOIN_TEAM_REQUEST, context.Now);
        return new();
    }

    /// <summary>Whether a player's request to join still waits for an answer. After a day, the player can ask again.</summary>
    static bool IsAsking(RequestContext context, Team team, string player) =>
        team.asking.Contains(player) && !team.refused.Contains(player) && TeamLines.Asks(context.Players.File, team, player, context.Now);

    /// <summary>Refuses a player who asks to join. They can ask again, and the team then gets a new request.</summary>
    [RestCall(Access = Access.Players)]
    static RestAnswer RefuseToJoin(RequestContext context, Caller caller, Player player, RefuseToJoinRequest request)
    {
        var team = FindAsHost(context, caller, request.clanId)
            ?? throw Refuse("Only the team's leader and elders can refuse requests to join.");
        if (!team.asking.Contains(player.id)) return new();
        team.Refuse(player.id);
        // Notify the player's game. It then reloads the team, so that the player can ask to join again.
        context.Players.File.AfterCommit.Add(() => context.Players.Public.Teams.NotifyPlayer?.Invoke(player.id));
        return new();
    }

    [RestCall(Access = Access.Players)]
    static RestAnswer Give(RequestContext context, Caller caller, GiveCardRequest request)
    {
        var (giver, receiver, code) = (context.Players.Get(request.sender_un), context.Players.Get(request.receiver_un), request.code);
        if (giver.id != caller.Id || giver.id == receiver.id || request.quantity != 1)
            throw Refuse("Players can only give others one copy of their own at a time.");
        if (Team.Of(context.Players, giver) is not { } team || team.Find(receiver.id) is null)
            throw Refuse($"{receiver.profile.name} isn't in your team.");
        if (TeamLines.Give(context.Players.File, team, giver, receiver, code) is not { } wish)
            throw Refuse($"{receiver.profile.name} hasn't asked for this, or already has a copy from you.");

        if (wish.isBall && giver.balls.Find(ball => ball.ball_id == code) is { balls_count: > 0 } ball) ball.balls_count--;
        else if (!wish.isBall && giver.cards.Find(card => card.card_id == code) is { cards_count: > 0 } card) card.cards_count--;
        else throw Refuse("You have no copy to give.");
        receiver.donations.Add(new(Guid.NewGuid().ToString("N"), request.quantity, code, wish.isBall, giver.profile.name));
        context.Players.File.AfterCommit.Add(() => context.Players.Public.Teams.NotifyPlayer?.Invoke(receiver.id));
        return new();
    }

    [RestCall(Access = Access.Players)]
    static CardsTaken Take(RequestContext context, Caller caller, TakeCardsRequest request)
    {
        var player = context.Players.Get(request.receiver_un);
        if (player.id != caller.Id) throw Refuse("Players can only take their own gifts.");
        var taken = player.donations.Where(gift => request.trades.Contains(gift.tid)).Take(MaxTaken).ToList();
        GivenCard.Sum(taken).GiveTo(player);
        player.donations.RemoveAll(taken.Contains);
        return new(taken);
    }

    static bool Has(Player player, CardWish wish) => wish.isBall
        ? player.balls.Exists(ball => ball.ball_id == wish.id)
        : player.cards.Exists(card => card.card_id == wish.id);
}
