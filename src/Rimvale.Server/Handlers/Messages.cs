namespace Rimvale.Server;

/// <summary>The mail between players. It is kept until it was read.</summary>
static class Messages
{
    /// <summary>Of each kind. What no game shows, and so nobody throws away, keeps no invitation out.</summary>
    const int MostMail = 100;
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
            // It lets its reader in, so it says only what is true.
            var team = Teams.Invite(context, player, receiver);
            message = WriteInvitation(team);
            // Whoever is invited twice has one letter.
            ForgetInvitation(file, receiver.id, team);
        }
        if (file.Read("SELECT count(*) FROM mail WHERE player = $0 AND message_type = $1", static row => row.GetInt32(0),
            receiver.id, type)[0] >= MostMail)
            throw new RequestException($"{receiver.name}'s letter box is full.", StatusCodes.Status409Conflict);
        if (message.Length > LongestMail) throw new RequestException($"A mail has at most {LongestMail} characters.");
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

    /// <summary>Throws a team's invitation away, for it has been answered, or another one comes.</summary>
    public static void ForgetInvitation(DataFile file, string player, Team team) => file.Execute(
        "DELETE FROM mail WHERE player = $0 AND message_type = $1 AND message = $2", player,
        (int)EMailMessageType.TEAMJOIN, WriteInvitation(team));

    static string WriteInvitation(Team team) => $"{team.name}:{team.key}";
}
