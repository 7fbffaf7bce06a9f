namespace Rimvale.Rules;

// On the wire, teams are "clans".

/// <summary>Founds a team. It costs <see cref="TeamRules.Price"/> coins.</summary>
/// <param name="imageId">Its badge, from "01".</param>
/// <param name="joiningPoints">The trophies that one needs to join.</param>
[Post("clans/create", "createTeam")]
public sealed record CreateTeamRequest(
    string username, string name, string description, string imageId, long joiningPoints, TeamType type, int capacity = TeamRules.Capacity)
    : RestRequest<TeamPlace>;

/// <summary>Asks for teams that the player can join or ask, the best first.</summary>
[Get("clans/suggestions", "existingRoomClans")]
public sealed record SuggestTeamsRequest(string username, int limit, int page) : FindTeamsRequest(username, limit, page);

/// <summary>Asks for teams with these words in their name.</summary>
[Get("clans/suggestions", "searchClans")]
public record FindTeamsRequest(string username, int limit, int page, string name = "") : RestRequest<TeamList>;

/// <summary>Asks for the best teams.</summary>
[Get("clans/globalLB", "teamGlobalLeaderboard")]
public sealed record BestTeamsRequest(int limit, int page) : RestRequest<TeamList>;

public sealed record TeamList(IReadOnlyList<ExistingClans> clans) : RestAnswer;

/// <summary>Asks for a team and, if wanted, all who are in it.</summary>
[Get("clans/leaderboard", "clanUsers")]
public sealed record TeamRequest(string clanId, int limit = 10, int page = 1, bool usersInfo = false) : RestRequest<ClanUserInfoModel>;

/// <summary>
/// Lets somebody in: the player who asks, if the team is open to them or they are invited, or one who would like to join, if the player may do so.
/// </summary>
/// <param name="username">Who joins.</param>
[Post("clans/join", "joinUserIntoClan")]
public sealed record JoinTeamRequest(string username, string clanId, bool isInvited) : RestRequest<TeamPlace>;

/// <summary>Lets a team that is open to nobody know that the player would like to join.</summary>
[Post("clans/askToJoin", "askToJoinClan")]
public sealed record AskToJoinTeamRequest(string username, string clanId) : RestRequest;

/// <summary>Lets the server know that somebody who asks wasn't let in.</summary>
/// <param name="username">Who asks.</param>
[Post("clans/refuse", "refuseToJoinClan")]
public sealed record RefuseToJoinRequest(string username, string clanId) : RestRequest;

/// <param name="username">Who leaves: the player who asks, or one whom they remove.</param>
[Post("clans/leave", "leaveUserFromClan")]
public sealed record LeaveTeamRequest(string username, string clanId) : RestRequest;

/// <summary>Removes somebody who can't come back until they are invited.</summary>
[Post("clans/block", "blockUserFromClan")]
public sealed record BanFromTeamRequest(string username, string clanId) : RestRequest;

/// <param name="username">Whose role it is.</param>
[Post("clans/updatePrivilege", "updatePrivilege")]
public sealed record SetTeamRoleRequest(string username, TeamRole privilege) : RestRequest;

/// <summary>Tells that a link which the player shares invites somebody, so that the team lets them in.</summary>
[Post("clans/invite", "inviteToClan")]
public sealed record InviteToTeamRequest(string username, string invited) : RestRequest;

/// <summary>Asks which team the player is in by now, and what was given to them there.</summary>
[Get("game-info/latest-version", "getCurrentUserClanDetails")]
public sealed record OwnTeamRequest(string username) : RestRequest<OwnTeamPlace>;

/// <summary>Where a player is: their team and their role in it. All texts are empty for who has none.</summary>
/// <param name="clanId">Nothing when it goes without saying.</param>
/// <param name="clanImageId">The team's badge.</param>
/// <param name="role">The number of the <see cref="TeamRole"/>.</param>
public record TeamPlace(string? clanId = null, string clanName = "", string clanImageId = "", string role = "") : RestAnswer;

/// <param name="donatedCardsList">What others in the team have given to the player and the player hasn't yet.</param>
public sealed record OwnTeamPlace(string? clanId = null, string clanName = "", string clanImageId = "", string role = "",
    IReadOnlyList<GivenCard>? donatedCardsList = null)
    : TeamPlace(clanId, clanName, clanImageId, role);

/// <summary>Asks who of the player's team is at the chat.</summary>
[Get("clans/activeUsers", "getActiveOnlineUsers")]
public sealed record ActiveMembersRequest(string clanId) : RestRequest<ActiveMembers>;

public sealed record ActiveMembers(TeamMembersStatus data) : RestAnswer;

/// <param name="activeUsers">The ids of those who are there now.</param>
/// <param name="fbIdsdict">The members' accounts by the members' ids.</param>
public sealed record TeamMembersStatus(IReadOnlyList<string> activeUsers, IReadOnlyDictionary<string, string> fbIdsdict);

/// <summary>Asks for the last lines of the player's team, the oldest first.</summary>
/// <param name="channel_name">The team's id.</param>
[Get("/chat/public-chat", "getTeamChatHistory")]
public sealed record TeamLinesRequest(string channel_name) : RestRequest<TeamLinesAnswer>;

/// <param name="message">"Success", or what went wrong.</param>
/// <param name="data">Each a <see cref="MessagesDataInfo"/> as it travels.</param>
public sealed record TeamLinesAnswer(string message, IReadOnlyList<string> data) : RestAnswer;

/// <summary>Says something in the player's team: a text, or a <see cref="CardWish"/>.</summary>
[Post("clans/say", "sendGroupMessage")]
public sealed record SayRequest(string username, string clanId, ChatMessageType type, string message) : RestRequest<LineSaid>;

/// <param name="number">That of the new line.</param>
public sealed record LineSaid(long number) : RestAnswer;

/// <summary>Gives a copy of a card or ball to a member of the player's team who has wished for it.</summary>
/// <param name="quantity">Always 1.</param>
[Post("clans/addTrade", "donateCardToRequestedTeamMember")]
public sealed record GiveCardRequest(string sender_un, string receiver_un, string code, int quantity = 1) : RestRequest;

/// <summary>Lets the player have what members of their team gave.</summary>
/// <param name="trades">The ids of the gifts.</param>
[Post("clans/updateTrade", "updateTrade")]
public sealed record TakeCardsRequest(string receiver_un, List<string> trades) : RestRequest<CardsTaken>;

/// <param name="donatedCardsList">Those among them that the player hadn't yet and has now.</param>
public sealed record CardsTaken(IReadOnlyList<GivenCard> donatedCardsList) : RestAnswer;
