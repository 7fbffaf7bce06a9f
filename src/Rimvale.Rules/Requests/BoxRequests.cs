namespace Rimvale.Rules;

/// <summary>A request to start the countdown of a box in a slot.</summary>
[Update(SERVER_UPDATE_REQUEST_TYPE.REWARDBOX_TIMER_UPDATE, "setRewardBoxTimer")]
public sealed record StartBoxRequest(int slot_id) : UpdateRequest<BoxStarted>;

/// <param name="startTime">When the countdown started, in seconds of the server's time.</param>
public sealed record BoxStarted(string startTime) : UpdateResult;

/// <summary>A request to open a box and get its contents, or to leave it behind.</summary>
/// <param name="slot_id">The box's slot, or the position of a special event's prize, from 1.</param>
/// <param name="reward_type">0 for a box in a slot, 1 for a free box, 2 for the prize of a win streak, 3 for a box that found no free slot,
/// 4 to leave that box behind, 6 for the prize of a special event, 11 for a league's box.</param>
/// <param name="gems">The price that the player saw and has paid.</param>
/// <param name="entity_id">The code of the special event that gives the prize.</param>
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
