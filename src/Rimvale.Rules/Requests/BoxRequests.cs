namespace Rimvale.Rules;

/// <summary>Begins the countdown of a box in a slot.</summary>
[Update(SERVER_UPDATE_REQUEST_TYPE.REWARDBOX_TIMER_UPDATE, "setRewardBoxTimer")]
public sealed record StartBoxRequest(int slot_id) : UpdateRequest<BoxStarted>;

/// <param name="startTime">Seconds of the server's time.</param>
public sealed record BoxStarted(string startTime) : UpdateResult;

/// <summary>Opens a box and gives the player what is in it, or leaves it behind.</summary>
/// <param name="slot_id">Its slot, or its place on the way of a special event, from 1.</param>
/// <param name="reward_type">0 for a box in a slot, 1 for a free one, 2 for the prize of the win streak, 3 for one that found no slot, 4 to leave that behind, 6 for a special event's, 11 for one of a league.</param>
/// <param name="gems">The price that the player saw and has paid.</param>
/// <param name="entity_id">The special event whose prize it is.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.REWARD_UNLOCK, "onRewardClaim")]
public sealed record OpenBoxRequest(int slot_id, int reward_type, int? gems = null, string? entity_id = null) : UpdateRequest<Granted>
{
    public const int Regular = 0;
    public const int Free = 1;
    public const int WinStreak = 2;
    public const int WithoutSlot = 3;
    public const int LeftBehind = 4;
    public const int Event = 6;
    public const int League = 11;
}
