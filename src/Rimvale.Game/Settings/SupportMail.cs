namespace Rimvale.Game;

/// <summary>The mail in which a player asks for help. It tells who they are and what they play on.</summary>
/// <param name="SocialName">Their name at the platform; empty without one.</param>
public sealed record SupportMail(string UserId, string ProfileName, string SocialName, RVNativeHelper Machine)
{
    const string Subject = "Rimvale Support";

    /// <summary>The link that begins the mail.</summary>
    public string WriteTo(string address) =>
        // Mail programs look for the sign itself.
        $"mailto:{Uri.EscapeDataString(address).Replace("%40", "@", StringComparison.Ordinal)}?subject={Uri.EscapeDataString(Subject)}&body={Uri.EscapeDataString(Body)}";

    string Body => string.Join('\n', (IEnumerable<string>)
    [
        $"User ID: {UserId}",
        $"Profile name: {ProfileName}",
        .. SocialName is "" ? (string[])[] : [$"Google Play Games nickname: {SocialName}"],
        $"Client Version: {Machine.GameVersion}",
        $"Device model: {Machine.DeviceModel}",
        $"OS Version: {Machine.OSVersion}",
    ]);
}
