namespace Rimvale.Game;

/// <summary>The mail with which a player asks for help. It says who they are and which machine they use.</summary>
/// <param name="AccountName">The name of their account; empty without one.</param>
/// <param name="ServicesName">Their name at the platform's game services; empty if they aren't signed in there.</param>
public sealed record SupportMail(string UserId, string ProfileName, string AccountName, string ServicesName, RVNativeHelper Machine)
{
    const string Subject = "Rimvale Support";

    /// <summary>Returns a link that opens the mail in the player's mail program.</summary>
    public string GetMailtoLink(string address) =>
        // Mail programs expect an "@" that isn't escaped.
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
