namespace Rimvale.Rules;

/// <summary>Pays the entry of a challenge's match with a ticket or a video, or that of a special event with its gems.</summary>
/// <param name="ball">The ball to be played with.</param>
/// <param name="event_id">The code of the special event.</param>
/// <param name="unique_id">The run of the challenge.</param>
/// <param name="is_free_entry">Whether a video pays for the challenge.</param>
/// <param name="gems">The price of the special event that the player saw.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.EVENT_ENTRY, "onChallengeEntry")]
public sealed record EventEntryRequest(
    string ball, string? event_id = null, string? unique_id = null, int? challenge_id = null, bool? is_free_entry = null,
    [Since("1.1")] int? gems = null) : UpdateRequest<EventEntered>;

/// <param name="matchId">The id by which the match is ended.</param>
/// <param name="cost">What was paid in gems.</param>
public sealed record EventEntered(string matchId, int cost) : UpdateResult;

/// <summary>Tells that the match of a special event has come to its next prize.</summary>
[Update(SERVER_UPDATE_REQUEST_TYPE.UPDATE_EVENT_STREAK, "updateEventStreak")]
public sealed record EventStreakRequest(string match_id) : UpdateRequest;

/// <summary>Ends the match of a special event.</summary>
/// <param name="event_result">1 when all steps were made, otherwise 2.</param>
/// <param name="event_id">The code of the event.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.EVENT_STREAK_RESULT, "onEventEnd")]
public sealed record EventResultRequest(string match_id, int event_result, string event_id) : UpdateRequest
{
    public const int Won = 1;
    public const int Lost = 2;
}

/// <summary>Ends a match of a challenge.</summary>
/// <param name="unique_id">The run of the challenge.</param>
/// <param name="points">What the player made in it.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.CHALLENGE_END, "onChallengeEnd")]
public sealed record ChallengeEndRequest(string unique_id, int points) : UpdateRequest<ChallengeEnded>;

/// <param name="points">All that the player has by then.</param>
public sealed record ChallengeEnded(int points) : UpdateResult;

/// <summary>Takes a prize of a challenge for its points.</summary>
/// <param name="reward_index">Its place among the prizes, from 0.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.CHALLENGE_REWARD_CLAIM, "unlockChallenegReward")]
public sealed record ChallengePrizeRequest(int challenge_id, string unique_id, string reward_index) : UpdateRequest<Granted>;

/// <summary>Forgets a run of a challenge that is over.</summary>
[Update(SERVER_UPDATE_REQUEST_TYPE.DELETE_CHALLENGE, "deleteChallenge")]
public sealed record DeleteChallengeRequest(string unique_id) : UpdateRequest;
