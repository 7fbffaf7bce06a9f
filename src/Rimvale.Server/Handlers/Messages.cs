namespace Rimvale.Server;

/// <summary>The mail between players. It is kept until it was read.</summary>
static class Messages
{
    const int MostMail = 100;
    const int LongestMail = 1000;

    static readonly object Success = new { status = "success" };

    [RestCall(RestCallAttribute.Game + "/messages/get.json")]
    static object Get(Player player) => new { status = "success", messages = player.mail };

    [RestCall(RestCallAttribute.Game + "/messages/write.json")]
    static object Write(World world, Player player, string neighbours, int messageType, string message)
    {
        var receiver = world.Players.Get(neighbours);
        if (receiver.mail.Count >= MostMail) throw new RequestException($"{receiver.profile.name}'s letter box is full.", StatusCodes.Status409Conflict);
        if (message.Length > LongestMail) throw new RequestException($"A mail has at most {LongestMail} characters.");
        receiver.mail.Add(new(Guid.NewGuid().ToString("N"), message, messageType));
        return Success;
    }

    [RestCall(RestCallAttribute.Game + "/messages/mark-read.json")]
    static object MarkRead(Player player, string messageId)
    {
        player.mail.RemoveAll(mail => messageId.Split(',').Contains(mail.id));
        return Success;
    }
}
