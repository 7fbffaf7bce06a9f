namespace Rimvale.Rules;

/// <summary>What a watched video is good for.</summary>
public enum VideoRewardTypeEnum
{
    /// <summary>Something that the player does next, which another request tells.</summary>
    NONE = -1,
    COINS = 0,
    REWARDBOXTIME = 1,
    GEMS = 2,
}

/// <summary>Tells that a video begins. Only with its id the reward can be claimed.</summary>
[Question("startRewardVideoAd")]
public sealed record StartVideoQuestion : StateQuestion<VideoStarted>;

/// <param name="uniqueAdId">Empty when none is left today.</param>
/// <param name="availableVideoAds">How many there are today.</param>
public sealed record VideoStarted(string uniqueAdId, int availableVideoAds) : UpdateResult;

/// <summary>Claims what a video is good for that was watched to its end.</summary>
/// <param name="uniqueAdId">The id that the server gave it when it began.</param>
/// <param name="video_ad_type">The <see cref="VideoRewardTypeEnum"/>.</param>
/// <param name="slot_id">The slot of the box whose time is cut.</param>
/// <param name="reward_amount">Always 0, for the server knows what a video pays.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.VIDEO_Ads_REWARDS, "processVideoAdRewards")]
public sealed record ClaimVideoRequest(string uniqueAdId, int video_ad_type, int slot_id, int reward_amount = 0) : UpdateRequest;
