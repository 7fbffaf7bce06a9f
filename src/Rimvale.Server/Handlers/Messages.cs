namespace Rimvale.Server;

/// <summary>The mail between players. Each message is deleted once it has been read.</summary>
static class Messages
{
    /// <summary>
    /// The maximum number of messages of each type that a player can have. Types are counted separately, because messages that games don't
    /// show are never deleted, and would leave no room for invitations.
    /// </summary>
    const int MaxMail = 100;
    const int LongestMail = 1000;

    [RestCall]
    static MailAnswer Get(RequestContext context, Player player, MailRequest request) => new(context.Players.File.Read(
        "SELECT id, message, message_type FROM mail WHERE player = $0 ORDER BY number",
        static row => new EmailModel(row.GetString(0), row.GetString(1), (EMailMessageType)row.GetInt32(2)),
        player.id));

    [RestCall]
    static RestAnswer Write(RequestContext context, Player player, WriteMailRequest request)
    {
        var (receiver, file, type, message) =
            (context.Players.Public.Get(request.neighbours), context.Players.File, (int)request.messageType, request.message);
        if (request.messageType == EMailMessageType.TEAMJOIN)
        {
            // An invitation lets its reader join the team, so the server writes it itself.
            var team = Teams.Invite(context, player, receiver);
            message = WriteInvitation(team);
            // A new invitation replaces an earlier one to the same team.
            ForgetInvitation(file, receiver.id, team);
        }
        if (file.Read("SELECT count(*) FROM mail WHERE player = $0 AND message_type = $1", static row => row.GetInt32(0),
            receiver.id, type)[0] >= MaxMail)
            throw new RequestException($"{receiver.name}'s mailbox is full.", StatusCodes.Status409Conflict);
        if (message.Length > LongestMail) throw new RequestException($"A message can have at most {LongestMail} characters.");
        file.Execute(
            "INSERT INTO mail (player, id, message, message_type) VALUES ($0, $1, $2, $3)", receiver.id,
            Guid.NewGuid().ToString("N"), message, type);
        file.AfterCommit.Add(() => context.Players.Public.Teams.NotifyPlayer?.Invoke(receiver.id));
        return new();
    }

    [RestCall]
    static RestAnswer MarkRead(RequestContext context, Player player, MarkMailReadRequest request)
    {
        var read = request.messageId.ToHashSet();
        foreach (var id in context.Players.File.Read("SELECT id FROM mail WHERE player = $0", static row => row.GetString(0), player.id)
            .Where(read.Contains))
            context.Players.File.Execute("DELETE FROM mail WHERE player = $0 AND id = $1", player.id, id);
        return new();
    }

    /// <summary>Deletes a team's invitation, because the player has joined the team or gets a new invitation.</summary>
    public static void ForgetInvitation(DataFile file, string player, Team team) => file.Execute(
        "DELETE FROM mail WHERE player = $0 AND message_type = $1 AND message = $2", player,
        (int)EMailMessageType.TEAMJOIN, WriteInvitation(team));

    static string WriteInvitation(Team team) => $"{team.name}:{team.key}";
}
