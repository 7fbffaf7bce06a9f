/*
 * Opens the configured login box and grants its contents to a player with a linked account who
 * hasn't claimed it yet.
 */
namespace Rimvale.Server;

/// <summary>The reward for linking the account to a social network.</summary>
static class LoginReward
{
    [GameStateQuery]
    static Granted Claim(RequestContext context, Player player, ClaimLoginRewardRequest request)
    {
        if (player.profile.facebook_id is "" || player.specialStats.fb_login_reward) return new("");

        var values = context.Game.RGMasterValues;
        var reward = MatchRewards.Open(values.socialLoginRewardBox, Codes.GetSecondPartOfCodeSeperatedByDash(values.spcialBoxType));
        // Once this is set, further claims get an empty answer.
        player.specialStats.fb_login_reward = true;
        return Rewards.Grant(player, reward);
    }
}
