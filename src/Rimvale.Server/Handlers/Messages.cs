namespace Rimvale.Server;

/// <summary>The players' mail. All of it is invitations to teams.</summary>
static class Messages
{
    /// <summary>The maximum number of invitations that a player can have.</summary>
    const int MaxMail = 100;

    /// <summary>The number of invitations to the same team that a player can decline in 24 hours. The team then has to wait.</summary>
    const int MaxDeclined = 3;

    [RestCall]
    static MailAnswer Get(RequestContext context, Player player, MailRequest request) => new(context.Players.File.Read(
        "SELECT id, message, message_type FROM mail WHERE player = $0 AND declined = 0 ORDER BY number",
        static row => new EmailModel(row.GetString(0), row.GetString(1), (EMailMessageType)row.GetInt32(2)),
        player.id));

    /// <summary>
    /// Invites a player to the sender's team. The server writes the message itself, because it lets its reader join the team.
    /// </summary>
    [RestCall]
    static RestAnswer Write(RequestContext context, Player player, WriteMailRequest request)
    {
        if (request.messageType != EMailMessageType.TEAMJOIN) throw new RequestException("Only invitations to a team can be sent.");
        var (receiver, file) = (context.Players.Public.Get(request.neighbours), context.Players.File);
        var invitation = WriteInvitation(Teams.Invite(context, player, receiver));
        file.Execute("DELETE FROM mail WHERE player = $0 AND declined BETWEEN 1 AND $1",
            receiver.id, context.Now.AddDays(-1).ToUnixTimeSeconds());
        var earlier = file.Read("SELECT declined FROM mail WHERE player = $0 AND message = $1", static row => row.GetInt64(0),
            receiver.id, invitation);
        // The player still has an invitation to this team. A new one would only call them to their mailbox again.
        if (earlier.Contains(0)) return new();
        if (earlier.Count >= MaxDeclined)
            throw new RequestException($"{receiver.name} has declined too many invitations to this team today.",
                StatusCodes.Status403Forbidden);
        if (file.Read("SELECT count(*) FROM mail WHERE player = $0 AND declined = 0", static row => row.GetInt32(0), receiver.id)[0]
            >= MaxMail)
            throw new RequestException($"{receiver.name}'s mailbox is full.", StatusCodes.Status409Conflict);
        file.Execute("INSERT INTO mail (player, id, message, message_type) VALUES ($0, $1, $2, $3)", receiver.id,
            Guid.NewGuid().ToString("N"), invitation, (int)request.messageType);
        file.AfterCommit.Add(() => context.Players.Public.Teams.NotifyPlayer?.Invoke(receiver.id));
        return new();
    }

    /// <summary>Marks invitations as declined, so that the player doesn't get them again.</summary>
    [RestCall]
    static RestAnswer MarkRead(RequestContext context, Player player, MarkMailReadRequest request)
    {
        var read = request.messageId.ToHashSet();
        foreach (var id in context.Players.File.Read("SELECT id FROM mail WHERE player = $0 AND declined = 0",
            static row => row.GetString(0), player.id).Where(read.Contains))
            context.Players.File.Execute("UPDATE mail SET declined = $2 WHERE player = $0 AND id = $1", player.id, id,
                context.Now.ToUnixTimeSeconds());
        return new();
    }

    /// <summary>Deletes a team's invitations to a player who has joined the team.</summary>
    public static void ForgetInvitations(DataFile file, Team team, string player) =>
        file.Execute("DELETE FROM mail WHERE player = $0 AND message = $1", player, WriteInvitation(team));

    /// <summary>Deletes all invitations of a team that no longer exists.</summary>
    public static void ForgetInvitations(DataFile file, Team team) =>
        file.Execute("DELETE FROM mail WHERE message = $0", WriteInvitation(team));

    static string WriteInvitation(Team team) => $"{team.name}:{team.key}";
}
