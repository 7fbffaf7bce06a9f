namespace Rimvale.Server;

/// <summary>The reward for linking the account to a social network.</summary>
static class LoginReward
{
    /// <param name="rewardDetails">The <see cref="MatchRewards"/> as JSON; nothing when there was none to give.</param>
    sealed record Result(string? rewardDetails) : UpdateResult;

    [GameStateQuery("onFBLoginRewardClaim")]
    static Result Claim(World world, Player player)
    {
        if (player.profile.facebook_id is "" || player.specialStats.fb_login_reward) return new(rewardDetails: null);

        var values = world.Game.RGMasterValues;
        var reward = MatchRewards.Open(values.socialLoginRewardBox, Codes.GetSecondPartOfCodeSeperatedByDash(values.spcialBoxType));
        reward.GiveTo(player);
        player.specialStats.fb_login_reward = true;
        return new(Answer.JsonText(reward));
    }
}
