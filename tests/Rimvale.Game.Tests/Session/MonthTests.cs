using static Rimvale.Rules.QuestEventConditionType;
using static Rimvale.Rules.QuestEventType;

namespace Rimvale.Game.Tests;

/// <summary>A month in the life of a player, with days off, restarts of the server and a wrong clock.</summary>
public sealed class MonthTests : IDisposable
{
    readonly ServedGame _served = new();
    readonly Random _random = new(24);

    /// <summary>The calendar days whose rewards could be claimed, as the month and the day's number in the game's calendar.</summary>
    readonly List<(int Month, int Day)> _days = [];

    int _quests;
    int _prizes;

    MainGameHandler Root => _served.Root;

    public void Dispose() => _served.Dispose();

    [Fact]
    public void Each_day_gives_its_rewards_once()
    {
        var seconds = TimeSpan.FromSeconds(5);
        for (var date = 1; date <= 31; date++)
        {
            var evening = _served.Now.AddHours(3);
            SpendDay(date);
            // The server must have the same data as the game.
            if (date % 6 == 0) CompareWithServer();
            _served.Pass(evening - _served.Now);
            switch (date)
            {
                // The server's clock is set back for a while and then corrected.
                case 9:
                    _served.Pass(TimeSpan.FromHours(-30));
                    SpendDay(date: 0);
                    _served.Pass(TimeSpan.FromHours(30));
                    break;
                case 12 or 23:
                    _served.RestartServer();
                    break;
                // On these days the player leaves the game open overnight.
                case 3 or 5 or 10 or 15 or 16 or 25 or 27 or 29:
                    _served.Pass(TimeSpan.FromHours(21) + seconds);
                    _served.Game.RunUntil(() => Root.Calendar.Today.due > _served.Now.ToUnixTimeSeconds()
                        && Root.quests.DailyEnd > _served.Now.ToUnixTimeSeconds());
                    continue;
                // The player is away for three days.
                case 18:
                    _served.Leave();
                    _served.Pass(TimeSpan.FromDays(3));
                    date += 3;
                    break;
            }
            _served.Leave();
            _served.Pass(TimeSpan.FromHours(21) + seconds);
        }
        CompareWithServer();
        Assert.Equal(Enumerable.Range(1, CalendarInfo.Days).Select(static day => (1, day)), _days);
        // The player completes quests on most days.
        Assert.InRange(_quests, 40, 200);
        Assert.InRange(_prizes, 4, 31);
    }

    [Fact]
    public void A_calendar_reward_can_still_be_claimed_just_after_its_day_has_ended()
    {
        _served.Settle();
        var coins = _served.Game.Session.HudInfo.coins;
        _served.Pass(DateTimeOffset.FromUnixTimeSeconds(Root.Calendar.Today.day_end) - _served.Now);
        _served.Game.Ask<bool>(answered => Root.Calendar.Claim(isDoubled: false, answered));
        _served.Game.RunUntil(() => Root.OwedRewards.HasNews);
        Assert.True(_served.Game.Ask<bool>(Root.OwedRewards.Claim));
        Assert.True(_served.Game.Session.HudInfo.coins > coins);
    }

    void SpendDay(int date)
    {
        _served.Settle();
        if (Root.OwedRewards.Waiting is not []) ClaimTwice(Root.OwedRewards.Claim);
        var today = Root.Calendar.Today;
        if (today.CanClaim)
        {
            _days.Add((today.month, today.day));
            // Every fourth day the player forgets to claim the reward. It then waits for them.
            if (date % 4 != 0) ClaimTwice(answered => Root.Calendar.Claim(isDoubled: false, answered));
        }
        for (var match = _random.Next(1, 4); match > 0; match--)
        {
            _served.Play(_random.Next(4) > 0);
            if (Root.winStreak.Progress.CanRevive && _random.Next(2) == 0) Root.winStreak.Revive(areKept: true, static _ => { });
        }
        if (Root.winStreak.Prize is not null && _random.Next(3) > 0)
        {
            _prizes++;
            ClaimTwice(Root.winStreak.Claim);
        }
        Root.questTaskHandler.UpdateQuest(PLAY_CARD, CARDS, 20);
        while (Root.quests.GetLocalUserQuests().FirstOrDefault(static quest => quest.IsReadyToClaim) is { } quest)
        {
            _quests++;
            Assert.True(_served.Game.Ask<bool>(answered => Root.quests.Claim(quest, answered)));
            _served.ClosePanels();
        }
    }

    /// <summary>Claims something twice. The second claim must not change anything.</summary>
    void ClaimTwice(Action<Action<bool>> claim)
    {
        Assert.True(_served.Game.Ask(claim));
        _served.ClosePanels();
        var before = RewardBoxesTests.Describe(_served.Game);
        _served.Game.Ask(claim);
        Assert.Equal(before, RewardBoxesTests.Describe(_served.Game));
        _served.ClosePanels();
    }

    void CompareWithServer()
    {
        _served.Settle();
        var before = RewardBoxesTests.Describe(_served.Game);
        _served.Leave();
        _served.Settle();
        Assert.Equal(before, RewardBoxesTests.Describe(_served.Game));
    }
}
