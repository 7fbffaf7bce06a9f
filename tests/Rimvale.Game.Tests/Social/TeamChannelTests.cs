/*
 * Plays the life of a team through two connected games, and checks the loading of a chat channel
 * on its own. In the long test each step builds on the one before: Ann creates a team, Ben asks to
 * join, she accepts him, they chat, his connection breaks and returns, and he is promoted and
 * finally banned. The short test drives a TeamChannel by hand, with a queue in place of the
 * server. Nearly every change reaches the other game late, so RunUntil has to wait for it before
 * the asserts.
 */
namespace Rimvale.Game.Tests;

public sealed class TeamChannelTests : IDisposable
{
    readonly LiveGames _games = new();

    public void Dispose() => _games.Dispose();

    [Fact]
    public void Players_can_ask_to_join_a_team_and_all_members_see_the_same_chat_in_order()
    {
        var (ann, ben) = (_games.Players[0], _games.Players[1]);
        foreach (var (player, name) in new[] { (ann, "Ann"), (ben, "Ben") })
        {
            player.Root.fbManager.Login(name, "a password");
            _games.RunUntil(() => player.Root.chatServiceHelper.chatController.isChatConnected);
        }
        _games.Look(ann.Root.gameSessionManager.UserID, static player => player.profile.scores.coins = 1000);
        // The team is of the type Invite, which is why Ben's direct JoinUserToClan is refused
        // below and he has to send a request that Ann accepts.
        Assert.True(_games.Ask<bool>(answered => ann.Root.teamAPIHandler.CreateTeam("Goats", 0, "Never", TeamType.Invite, "01", answered)));
        var team = ann.Root.runTimeInfoHandler.currentUserClanId;

        using var annsRoom = Open(ann);
        Assert.False(_games.Ask<bool>(answered => ben.Root.teamAPIHandler.JoinUserToClan(team, answered)));
        Assert.True(_games.Ask<bool>(answered => ben.Root.chatServiceHelper.AskToJoin(team, answered)));
        // Players who have only asked to join can't read the chat.
        using (var outside = ben.Root.chatServiceHelper.SubscribeToChannel(team))
        {
            _games.RunUntil(() => outside.State == TeamChannelState.Failed);
            Assert.Empty(outside.Lines);
        }
        _games.RunUntil(() => annsRoom.Lines.Count == 1);
        // The request carries Ben's user id, which the later steps use to accept him, to find him
        // among the members and to change his role.
        var request = annsRoom.Lines[0];
        Assert.Equal(ChatMessageType.JOIN_TEAM_REQUEST, request.message_type);

        Assert.True(_games.Ask<bool>(answered => ann.Root.teamAPIHandler.JoinUserToClanByInvite(team, request.userId, answered)));
        Assert.Equal(TeamRole.Leader, ann.Root.teamAPIHandler.Role);
        // The server notifies Ann's and Ben's games that Ben is a member now.
        _games.RunUntil(() => ben.Root.teamAPIHandler.HasTeam && ann.Root.OwnTeam.Find(request.userId) is not null);
        var bensTeams = ben.Root.teamAPIHandler;
        using var bensRoom = Open(ben);
        var heard = new List<string>();
        // This listener is added after Ben has joined, so that the first line it hears is the one
        // he sends below.
        annsRoom.onMessageReceived.Add(line => heard.Add(line.message));

        Assert.Equal([2L, 1],
            [_games.Ask<IReadOnlyList<ExistingClans>?>(bensTeams.GlobalLeaderBoardTeamRanking)![0].user_cnt,
                _games.Ask<IReadOnlyList<ExistingClans>?>(answer => bensTeams.SearchClansWithString("goat", answer))!.Count]);
        Assert.Equal(2, _games.Ask<IReadOnlyList<User>?>(bensTeams.GlobalLeaderBoardPlayerRanking)!.Count);
        Assert.Equal(2, _games.Ask<ClanUserInfoModel?>(answer => bensTeams.selectedClanUsers(getUsers: true, team, answer))!.users.Count);
        Assert.Equal(2, _games.Ask<TeamMembersStatus?>(bensTeams.getOnlineTeammembers)!.activeUsers.Count);

        // One repetition has 11 UTF-16 units, as the goat takes two, so 120 of them make 1320. The
        // cut at 1000 falls after 90 whole repetitions and 10 more units, inside a closing tag and
        // not inside a goat. The text must arrive unchanged, with its tags and colons.
        var text = string.Concat(Enumerable.Repeat("<b>a:\U0001F410</b>", 120))[..1000];
        bensRoom.Send(ChatMessageType.GENERAL_CHAT, text);
        _games.RunUntil(() => heard.Count > 0 && bensRoom.Lines.Count == annsRoom.Lines.Count);
        Assert.Equal([text], heard);

        // When Ben is connected again, he receives the chat lines that he missed, in the order in which Ann wrote them.
        ben.Line.IsCut = true;
        for (var i = 0; i < 5; i++) annsRoom.Send(ChatMessageType.GENERAL_CHAT, $"{i}");
        // Ann has heard Ben's long text and her own five lines, which makes 6.
        _games.RunUntil(() => heard.Count == 6);
        // Ben's game must notice the loss before the line is restored, otherwise he would not have
        // to connect again and the test would prove nothing about missed lines.
        _games.RunUntil(() => !ben.Root.chatServiceHelper.chatController.isChatConnected);
        ben.Line.IsCut = false;
        _games.RunUntil(() => bensRoom.Lines.Count == annsRoom.Lines.Count);
        Assert.Equal(annsRoom.Lines, bensRoom.Lines);
        Assert.Equal(["0", "1", "2", "3", "4"], heard.Skip(1));

        // The chat doesn't announce a new role, but everybody sees it.
        Assert.True(_games.Ask<bool>(answered => ann.Root.teamAPIHandler.UpdateUserRole(request.userId, TeamRole.Elder, answered)));
        // Both sides are awaited: Ann sees the role in her list of members, Ben in his own state.
        _games.RunUntil(() => ann.Root.OwnTeam.Find(request.userId)?.Role == TeamRole.Elder && bensTeams.Role == TeamRole.Elder);

        Assert.True(
            _games.Ask<bool>(answered => ann.Root.teamAPIHandler.BanFromExistingClan(ben.Root.gameSessionManager.UserID, answered)));
        _games.RunUntil(() => !ben.Root.teamAPIHandler.HasTeam && annsRoom.Lines[^1].message_type == ChatMessageType.LEFT_TEAM);
        Assert.Equal(request.userId, annsRoom.Lines[^1].userId);
        Assert.False(_games.Ask<bool>(answered => ben.Root.chatServiceHelper.AskToJoin(team, answered)));
    }

    [Fact]
    public void The_chat_is_loaded_again_if_a_line_arrives_before_the_first_request_fails()
    {
        // Each load that the channel asks for puts its callback here, so the test decides when and
        // how it is answered. Null stands for a failed request. The second Dequeue throws if the
        // channel has not asked again.
        var requests = new Queue<Action<IReadOnlyList<MessagesDataInfo>?>>();
        using var channel = new TeamChannel(_games.Players[0].Root, requests.Enqueue, static (_, _, _) => { });
        var line = new MessagesDataInfo("ann", "Ann", "Hello!", ChatMessageType.GENERAL_CHAT, TeamRole.Leader, 0, 1);
        channel.Hear(line);

        requests.Dequeue()(null);
        requests.Dequeue()([line]);

        Assert.Equal(TeamChannelState.Ready, channel.State);
        // The line was heard directly and is also in the loaded list, but must be there only once.
        Assert.Equal([line], channel.Lines);
    }

    /// <summary>
    /// Opens the chat of the player's own team, so the player has to be a member already. A failed
    /// load also ends the wait, and the assert then reports it.
    /// </summary>
    TeamChannel Open(LiveGames.Player player)
    {
        var channel = player.Root.chatServiceHelper.SubscribeToChannel();
        _games.RunUntil(() => channel.State != TeamChannelState.Loading);
        Assert.Equal(TeamChannelState.Ready, channel.State);
        return channel;
    }
}
