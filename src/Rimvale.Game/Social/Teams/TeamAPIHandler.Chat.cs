namespace Rimvale.Game;

// The requests of the team chat.
partial class TeamAPIHandler
{
    /// <summary>Requests the last lines of the team's chat, the oldest first.</summary>
    /// <param name="answered">Called with the lines, or with null if the request fails.</param>
    public void GetTeamChatHistory(string teamId, Action<IReadOnlyList<MessagesDataInfo>?> answered) => Ask(
        new TeamLinesRequest(teamId), lines =>
            answered(lines is { message: "Success" } ? [.. lines.data.Select(MessagesDataInfo.Read).OfType<MessagesDataInfo>()] : null));

    /// <summary>Sends a line to the chat of the player's team.</summary>
    /// <param name="answered">Called with the new line's number, or with null if the server didn't accept it.</param>
    internal void Say(string teamId, ChatMessageType type, string message, Action<long?> answered)
    {
        long? number = null;
        Change(new SayRequest(Own, teamId, type, message), line => number = line.number, _ => answered(number));
    }

    /// <summary>Asks a team to accept the player.</summary>
    internal void AskToJoin(string teamId, Action<bool> answered) =>
        Change(new AskToJoinTeamRequest(Own, teamId), static _ => { }, answered);

    /// <summary>Refuses a player who has asked to join the player's team. They can ask again afterwards.</summary>
    internal void RefuseToJoin(string username, Action<bool> answered) =>
        Change(new RefuseToJoinRequest(username, Run.currentUserClanId), static _ => { }, answered);
}
