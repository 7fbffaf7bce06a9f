namespace Rimvale.Game;

// What the teams' chat asks of the server.
partial class TeamAPIHandler
{
    /// <summary>Asks for the last lines of the player's team; the oldest comes first.</summary>
    /// <param name="answered">Hears them, or nothing when they can't be had.</param>
    public void GetTeamChatHistory(string teamId, Action<IReadOnlyList<MessagesDataInfo>?> answered) => Ask(
        new TeamLinesRequest(teamId), lines =>
            answered(lines is { message: "Success" } ? [.. lines.data.Select(MessagesDataInfo.Read).OfType<MessagesDataInfo>()] : null));

    /// <summary>Says something in the player's team.</summary>
    /// <param name="answered">Hears the new line's number, or nothing when it wasn't taken.</param>
    internal void Say(string teamId, ChatMessageType type, string message, Action<long?> answered)
    {
        long? number = null;
        Change(new SayRequest(Own, teamId, type, message), line => number = line.number, _ => answered(number));
    }

    /// <summary>Lets a team know that the player would like to join.</summary>
    internal void AskToJoin(string teamId, Action<bool> answered) =>
        Change(new AskToJoinTeamRequest(Own, teamId), static _ => { }, answered);

    /// <summary>Lets the server know that somebody isn't let into the player's team, so that they are heard when they ask again.</summary>
    internal void RefuseToJoin(string username, Action<bool> answered) =>
        Change(new RefuseToJoinRequest(username, Run.currentUserClanId), static _ => { }, answered);
}
