namespace Rimvale.Game;

/// <summary>The mail in which a player asks for help. It tells who they are and what they play on.</summary>
/// <param name="AccountName">The name of their account; empty without one.</param>
/// <param name="ServicesName">Their name at the platform's game services; empty for who isn't signed in there.</param>
public sealed record SupportMail(string UserId, string ProfileName, string AccountName, string ServicesName, RVNativeHelper Machine)
{
    const string Subject = "Rimvale Support";

    /// <summary>The link that begins the mail.</summary>
    public string GetMailtoLink(string address) =>
        // Mail programs look for the sign itself.
        $"mailto:{Uri.EscapeDataString(address).Replace("%40", "@", StringComparison.Ordinal)}?subject={Uri.EscapeDataString(Subject)}&body={Uri.EscapeDataString(Body)}";

    string Body => string.Join('\n', (IEnumerable<string>)
    [
        $"User ID: {UserId}",
        $"Profile name: {ProfileName}",
        .. AccountName is "" ? (string[])[] : [$"Account name: {AccountName}"],
        .. ServicesName is "" ? (string[])[] : [$"Game services nickname: {ServicesName}"],
        $"Client Version: {Machine.GameVersion}",
        $"Device model: {Machine.DeviceModel}",
        $"OS Version: {Machine.OSVersion}",
    ]);
}
