namespace Rimvale.Server;

/// <summary>The mail between players. It is kept until it was read.</summary>
static class Messages
{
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

    /// <param name="neighbours">The one who receives it.</param>
    [RestCall(RestCallAttribute.Game + "/messages/write.json", Changes = true)]
    static object Write(World world, string neighbours, int messageType, string message)
    {
        var (receiver, file) = (world.Players.Public.Get(neighbours), world.Players.File);
        if (file.Read("SELECT count(*) FROM mail WHERE player = $0", static row => row.GetInt32(0), receiver.id)[0] >= MostMail)
            throw new RequestException($"{receiver.name}'s letter box is full.", StatusCodes.Status409Conflict);
        if (message.Length > LongestMail) throw new RequestException($"A mail has at most {LongestMail} characters.");
        file.Execute(
            "INSERT INTO mail (player, id, message, message_type) VALUES ($0, $1, $2, $3)", receiver.id, Guid.NewGuid().ToString("N"), message, messageType);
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
}
