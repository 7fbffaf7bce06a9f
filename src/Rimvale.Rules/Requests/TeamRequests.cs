namespace Rimvale.Rules;

// In everything that is sent, teams are called "clans".

/// <summary>A request to found a team, which costs <see cref="TeamRules.Price"/> coins.</summary>
/// <param name="imageId">The number of the team's badge, from "01".</param>
/// <param name="joiningPoints">The trophies that a player needs to join.</param>
[Post("clans/create", "createTeam")]
public sealed record CreateTeamRequest(
    string username, string name, string description, string imageId, long joiningPoints, TeamType type, int capacity = TeamRules.Capacity)
    : RestRequest<TeamPlace>;

/// <summary>A query for teams to join, the best first. Teams for which the player lacks trophies come last.</summary>
[Get("clans/suggestions", "existingRoomClans")]
public sealed record SuggestTeamsRequest(string username, int limit, int page) : FindTeamsRequest(username, limit, page);

/// <summary>A query for teams whose name contains a text.</summary>
[Get("clans/suggestions", "searchClans")]
public record FindTeamsRequest(string username, int limit, int page, string name = "") : RestRequest<TeamList>;

/// <summary>A query for the best teams.</summary>
[Get("clans/globalLB", "teamGlobalLeaderboard")]
public sealed record BestTeamsRequest(int limit, int page) : RestRequest<TeamList>;

public sealed record TeamList(IReadOnlyList<ExistingClans> clans) : RestAnswer;

/// <summary>A query for a team and, if <c>usersInfo</c> is set, all of its members.</summary>
[Get("clans/leaderboard", "clanUsers")]
public sealed record TeamRequest(string clanId, int limit = 10, int page = 1, bool usersInfo = false) : RestRequest<ClanUserInfoModel>;

/// <summary>
/// A request to add a player to a team. Players can add themselves if the team is open to them or has invited them. The team's leader and
/// elders can add a player who has asked to join.
/// </summary>
/// <param name="username">The id of the player who joins.</param>
[Post("clans/join", "joinUserIntoClan")]
public sealed record JoinTeamRequest(string username, string clanId, bool isInvited) : RestRequest<TeamPlace>;

/// <summary>A request that asks a team to let the player in. It is for teams of the type <see cref="TeamType.Invite"/>.</summary>
[Post("clans/askToJoin", "askToJoinClan")]
public sealed record AskToJoinTeamRequest(string username, string clanId) : RestRequest;

/// <summary>A request to turn down a player who has asked to join a team.</summary>
/// <param name="username">The id of the player who has asked to join.</param>
[Post("clans/refuse", "refuseToJoinClan")]
public sealed record RefuseToJoinRequest(string username, string clanId) : RestRequest;

/// <param name="username">The id of the player who leaves: the sender of the request, or a member whom the sender removes.</param>
[Post("clans/leave", "leaveUserFromClan")]
public sealed record LeaveTeamRequest(string username, string clanId) : RestRequest;

/// <summary>A request to remove a member, and to ban them from the team until they are invited again.</summary>
[Post("clans/block", "blockUserFromClan")]
public sealed record BanFromTeamRequest(string username, string clanId) : RestRequest;

/// <param name="username">The id of the member whose role changes.</param>
[Post("clans/updatePrivilege", "updatePrivilege")]
public sealed record SetTeamRoleRequest(string username, TeamRole privilege) : RestRequest;

/// <summary>A request that reports that the player shares an invitation link with somebody. The team then lets this person in.</summary>
[Post("clans/invite", "inviteToClan")]
public sealed record InviteToTeamRequest(string username, string invited) : RestRequest;

/// <summary>
/// A query for the player's present team, and for the cards and balls that the player still has to receive from team members.
/// </summary>
[Get("game-info/latest-version", "getCurrentUserClanDetails")]
public sealed record OwnTeamRequest(string username) : RestRequest<OwnTeamPlace>;

/// <summary>A player's team and their role in it. All texts are empty if the player isn't in a team.</summary>
/// <param name="clanImageId">The team's badge.</param>
/// <param name="role">The number of the <see cref="TeamRole"/>.</param>
public record TeamPlace(string? clanId = null, string clanName = "", string clanImageId = "", string role = "") : RestAnswer;

/// <param name="donatedCardsList">The cards and balls that the player still has to receive from team members.</param>
/// <param name="removedFrom">The id of the team from which another member has removed the player. Empty if the player has left their last
/// team themselves. Null if that isn't known, and on older servers.</param>
public sealed record OwnTeamPlace(string? clanId = null, string clanName = "", string clanImageId = "", string role = "",
    IReadOnlyList<GivenCard>? donatedCardsList = null, string? removedFrom = null)
    : TeamPlace(clanId, clanName, clanImageId, role);

/// <summary>A query for the members of the player's team who are online.</summary>
[Get("clans/activeUsers", "getActiveOnlineUsers")]
public sealed record ActiveMembersRequest(string clanId) : RestRequest<ActiveMembers>;

public sealed record ActiveMembers(TeamMembersStatus data) : RestAnswer;

/// <param name="activeUsers">The ids of the members who are online.</param>
/// <param name="fbIdsdict">The ids of the members' social accounts, by the ids of the members.</param>
public sealed record TeamMembersStatus(IReadOnlyList<string> activeUsers, IReadOnlyDictionary<string, string> fbIdsdict);

/// <summary>A query for the latest chat messages of the player's team, the oldest first.</summary>
/// <param name="channel_name">The team's id.</param>
[Get("/chat/public-chat", "getTeamChatHistory")]
public sealed record TeamLinesRequest(string channel_name) : RestRequest<TeamLinesAnswer>;

/// <param name="message">"Success". Games treat any other text as a failure.</param>
/// <param name="data">The messages, each a <see cref="MessagesDataInfo"/> in the form in which it is sent.</param>
public sealed record TeamLinesAnswer(string message, IReadOnlyList<string> data) : RestAnswer;

/// <summary>A request to write a message in the chat of the player's team: a text, or a <see cref="CardWish"/>.</summary>
[Post("clans/say", "sendGroupMessage")]
public sealed record SayRequest(string username, string clanId, ChatMessageType type, string message) : RestRequest<LineSaid>;

/// <param name="number">The number of the new message.</param>
public sealed record LineSaid(long number) : RestAnswer;

/// <summary>A request to give a copy of a card or ball to a member of the player's team who has wished for it.</summary>
/// <param name="quantity">Always 1.</param>
[Post("clans/addTrade", "donateCardToRequestedTeamMember")]
public sealed record GiveCardRequest(string sender_un, string receiver_un, string code, int quantity = 1) : RestRequest;

/// <summary>A request to receive the cards and balls that team members have given to the player.</summary>
/// <param name="trades">The ids of the gifts.</param>
[Post("clans/updateTrade", "updateTrade")]
public sealed record TakeCardsRequest(string receiver_un, List<string> trades) : RestRequest<CardsTaken>;

/// <param name="donatedCardsList">The gifts that the player has received with this request.</param>
public sealed record CardsTaken(IReadOnlyList<GivenCard> donatedCardsList) : RestAnswer;
