using System.Globalization;

namespace Rimvale.Game;

/// <summary>
/// The screen for rewards that come without a box, such as from a quest, the calendar or a video. The player already has them.
/// </summary>
/// <param name="rewards">The rewards to show.</param>
/// <param name="isFromCalender">Whether this is a doubled reward of the calendar. The screen then says so.</param>
public sealed class RewardsViewManager(IReadOnlyList<BoxRewardsInfo> rewards, bool isFromCalender = false) : RewardScreen
{
    public override string panelName => RVConstants.QuestRewards_screen;

    protected override bool AreDoubled => isFromCalender;

    /// <summary>
    /// Reads a list such as "oc2-o1-100,oc1-o12-3": category, code and count of each reward. Invalid entries are left out.
    /// </summary>
    /// <param name="rewardDetails">The list.</param>
    /// <param name="newItems">The codes of the cards and balls that the player didn't have before, joined by ",".</param>
    public static IReadOnlyList<BoxRewardsInfo> Read(string rewardDetails, string newItems = "")
    {
        var isNew = newItems.Split(',').ToHashSet();
        var rewards = new List<BoxRewardsInfo>();
        foreach (var entry in rewardDetails.Split(',', StringSplitOptions.RemoveEmptyEntries))
        {
            var type = Codes.GetRewardTypeWithCode(entry);
            // Leave out boxes, because they have a screen of their own.
            if (type == SG_REWARD_TYPE.BOX) continue;
            if (type != SG_REWARD_TYPE.NONE
                && entry.Split('-') is [_, var code, var number]
                && long.TryParse(number, CultureInfo.InvariantCulture, out var count))
                rewards.Add(new(type, code, count) { IsNew = isNew.Contains(code) });
            else
                Log.Warning($"\"{entry}\" isn't a valid reward.");
        }
        return rewards;
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        SoundManager.Of(Host).Play(Sounds.AllRewards);
        if (AreDoubled) WriteTitle(game.GetText("calendar_doubled"), place: null);
        ShowAll(rewards);
    }
}
