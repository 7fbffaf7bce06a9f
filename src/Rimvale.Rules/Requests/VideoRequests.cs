namespace Rimvale.Rules;

/// <summary>The reward for watching a video.</summary>
public enum VideoRewardTypeEnum
{
    /// <summary>The video pays for the player's next action, such as entering a match. A later request reports that action.</summary>
    NONE = -1,
    COINS = 0,
    REWARDBOXTIME = 1,
    GEMS = 2,
}

/// <summary>A request to begin a rewarded video. The response contains the id that is needed to claim the reward.</summary>
[Question("startRewardVideoAd")]
public sealed record StartVideoQuestion : StateQuestion<VideoStarted>;

/// <param name="uniqueAdId">The id of the video. Empty if the player has no videos left today.</param>
/// <param name="availableVideoAds">The number of videos that the player has left today.</param>
public sealed record VideoStarted(string uniqueAdId, int availableVideoAds) : UpdateResult;

/// <summary>A request for the reward of a video that was watched to its end.</summary>
/// <param name="uniqueAdId">The id that the server gave the video when it began.</param>
/// <param name="video_ad_type">The kind of reward, as a <see cref="VideoRewardTypeEnum"/>.</param>
/// <param name="slot_id">The slot of the box whose countdown the video shortens.</param>
/// <param name="reward_amount">Always 0, because the server knows the reward.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.VIDEO_Ads_REWARDS, "processVideoAdRewards")]
public sealed record ClaimVideoRequest(string uniqueAdId, int video_ad_type, int slot_id, int reward_amount = 0) : UpdateRequest;
