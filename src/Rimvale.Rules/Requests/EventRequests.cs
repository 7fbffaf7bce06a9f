namespace Rimvale.Rules;

/// <summary>A request to enter a challenge match, which costs a ticket or a video, or a special event, which costs gems.</summary>
/// <param name="ball">The ball that the player has chosen.</param>
/// <param name="event_id">The code of the special event, or null for a challenge.</param>
/// <param name="unique_id">
/// The id of the challenge's run. For a special event, the id of the last event match if the player has paid for it but it never began.
/// </param>
/// <param name="is_free_entry">Whether a watched video pays for the challenge match.</param>
/// <param name="gems">The price that the player saw for the special event.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.EVENT_ENTRY, "onChallengeEntry", MayBeRefused = true)]
public sealed record EventEntryRequest(
    string ball, string? event_id = null, string? unique_id = null, int? challenge_id = null, bool? is_free_entry = null,
    [Since("1.1")] int? gems = null) : UpdateRequest<EventEntered>;

/// <param name="matchId">The id that later requests about this match contain. Empty for an event against other players.</param>
/// <param name="cost">
/// The price that was paid, in gems. The fee of a match that never began is deducted, so the price can be negative.
/// </param>
public sealed record EventEntered(string matchId, int cost) : UpdateResult;

/// <summary>A request that reports that the player has reached the next prize in a special event match.</summary>
[Update(SERVER_UPDATE_REQUEST_TYPE.UPDATE_EVENT_STREAK, "updateEventStreak")]
public sealed record EventStreakRequest(string match_id) : UpdateRequest;

/// <summary>A request to end a special event match.</summary>
/// <param name="event_result">1 if the player completed all steps, otherwise 2.</param>
/// <param name="event_id">The code of the event.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.EVENT_STREAK_RESULT, "onEventEnd")]
public sealed record EventResultRequest(string match_id, int event_result, string event_id) : UpdateRequest
{
    public const int Won = 1;
    public const int Lost = 2;
}

/// <summary>A request to end a challenge match.</summary>
/// <param name="unique_id">The id of the challenge's run.</param>
/// <param name="points">The points that the player scored in the match.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.CHALLENGE_END, "onChallengeEnd")]
public sealed record ChallengeEndRequest(string unique_id, int points) : UpdateRequest<ChallengeEnded>;

/// <param name="points">All points of this run that the player can now spend.</param>
public sealed record ChallengeEnded(int points) : UpdateResult;

/// <summary>A request to exchange challenge points for a prize.</summary>
/// <param name="reward_index">The index of the prize, from 0.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.CHALLENGE_REWARD_CLAIM, "unlockChallenegReward")]
public sealed record ChallengePrizeRequest(int challenge_id, string unique_id, string reward_index) : UpdateRequest<Granted>;

/// <summary>A request to delete a challenge run that has ended.</summary>
[Update(SERVER_UPDATE_REQUEST_TYPE.DELETE_CHALLENGE, "deleteChallenge")]
public sealed record DeleteChallengeRequest(string unique_id) : UpdateRequest;
