namespace Rimvale.Server;

/// <summary>The mail between players. It is kept until it was read.</summary>
static class Messages
{
    /// <summary>Of each kind. What no game shows, and so nobody throws away, keeps no invitation out.</summary>
    const int MostMail = 100;
    const int LongestMail = 1000;

    static readonly object Success = new { status = "success" };

    [RestCall(RestCallAttribute.Game + "/messages/get.json")]
    static object Get(World world, Player player) => new
    {
        status = "success",
        messages = world.Players.File.Read(
            "SELECT id, message, message_type FROM mail WHERE player = $0 ORDER BY number",
            static row => new { id = row.GetString(0), message = row.GetString(1), message_type = row.GetInt32(2) },
            player.id),
    };

    /// <summary>Writes a letter. One that invites to a team lets its reader in, so it says only what is true.</summary>
    /// <param name="neighbours">The one who receives it.</param>
    [RestCall(RestCallAttribute.Game + "/messages/write.json", Changes = true)]
    static object Write(World world, Player player, string neighbours, int messageType, string message)
    {
        if (!Enum.IsDefined((EMailMessageType)messageType)) throw new RequestException($"There is no mail of the kind {messageType}.");
        var (receiver, file) = (world.Players.Public.Get(neighbours), world.Players.File);
        if ((EMailMessageType)messageType == EMailMessageType.TEAMJOIN)
        {
            var team = Teams.Invite(world, player, receiver);
            message = WriteInvitation(team);
            // Whoever is invited twice has one letter.
            ForgetInvitation(file, receiver.id, team);
        }
        if (file.Read("SELECT count(*) FROM mail WHERE player = $0 AND message_type = $1", static row => row.GetInt32(0), receiver.id, messageType)[0] >= MostMail)
            throw new RequestException($"{receiver.name}'s letter box is full.", StatusCodes.Status409Conflict);
        if (message.Length > LongestMail) throw new RequestException($"A mail has at most {LongestMail} characters.");
        file.Execute(
            "INSERT INTO mail (player, id, message, message_type) VALUES ($0, $1, $2, $3)", receiver.id, Guid.NewGuid().ToString("N"), message, messageType);
        file.WhenKept.Add(() => world.Players.Public.Teams.HasNews?.Invoke(receiver.id));
        return Success;
    }

    [RestCall(RestCallAttribute.Game + "/messages/mark-read.json", Changes = true)]
    static object MarkRead(World world, Player player, string messageId)
    {
        var read = messageId.Split(',').ToHashSet();
        foreach (var id in world.Players.File.Read("SELECT id FROM mail WHERE player = $0", static row => row.GetString(0), player.id).Where(read.Contains))
            world.Players.File.Execute("DELETE FROM mail WHERE player = $0 AND id = $1", player.id, id);
        return Success;
    }

    /// <summary>Throws a team's invitation away, for it has been answered, or another one comes.</summary>
    public static void ForgetInvitation(DataFile file, string player, Team team) => file.Execute(
        "DELETE FROM mail WHERE player = $0 AND message_type = $1 AND message = $2", player, (int)EMailMessageType.TEAMJOIN, WriteInvitation(team));

    static string WriteInvitation(Team team) => $"{team.name}:{team.key}";
}
