namespace Rimvale.Match.Tests;

public class BotScoreTargeterTests
{
    const float Duration = 60;

    static readonly BotUserInfo Even = new() { avgScorePer = 100, minScore = -5, maxScore = 5 };

    [Fact]
    public void The_range_of_the_bots_score_depends_on_the_players_score()
    {
        Assert.Equal((25f, 35f, 35, 6.25f, 8.75f), Bracket(Even));
        Assert.Equal((24f, 36f, 36, 6f, 9f), Bracket(new()
        {
            usePercentageForScoreBracket = true,
            minScoreAsPercentage = -20,
            maxScoreAsPercentage = 20,
        }));
        Assert.Equal((28f, 32f, 32, 7f, 8f), Bracket(Even with { minBotScore = 28, maxBotScore = 32 }));
        // If the minimum is above the maximum, both become their average.
        Assert.Equal((30f, 30f, 30, 7.5f, 7.5f), Bracket(Even with { minScore = 5, maxScore = -5 }));

        static (float, float, int, float, float) Bracket(BotUserInfo bot)
        {
            var targeter = new BotScoreTargeter(new Random(1));
            targeter.Init(bot, playerScorePerSecond: 0.5f, Duration);
            Assert.InRange(targeter.targetScore, targeter.minScore, targeter.maxScore);
            return (targeter.minScore, targeter.maxScore, targeter.hardLimitBotScore, targeter.tieMinScore, targeter.tieMaxScore);
        }
    }

    [Theory]
    [InlineData(2, 30, 15, true, false, false)] // The bot is exactly on its target so far.
    [InlineData(2, 30, 16, false, true, false)] // The bot is ahead of its target.
    [InlineData(2, 30, 10, true, true, false)] // The bot is behind its target.
    [InlineData(3, 59, 28, false, true, false)] // The basket would exceed the bot's limit.
    [InlineData(2, 59, 28, true, false, true)] // The basket reaches the limit exactly, so it mustn't be a clean shot.
    public void The_bot_stays_close_to_its_target_score(int points, float playTime, int score, bool makes, bool straight, bool bank)
    {
        var targeter = new BotScoreTargeter(new Random(1));
        targeter.AimAt(30, Duration);
        Assert.Equal(new ShotGuidance(makes, straight, bank), targeter.GetShotGuidance(points, playTime, score, [], []));
    }

    [Fact]
    public void In_a_tie_round_the_bots_target_grows_from_its_score_over_the_length_of_that_round()
    {
        var targeter = new BotScoreTargeter(new Random(1));
        targeter.Init(Even, playerScorePerSecond: 0.5f, Duration);
        targeter.BeginTieRound(botScore: 31);
        Assert.True(targeter.GetShotGuidance(1, playTime: 0, botScore: 31, [], []).shouldMakeShot);
        Assert.False(targeter.GetShotGuidance(1, playTime: 0, botScore: 33, [], []).shouldMakeShot);
        // The target is between 6.25 and 8.75 more points.
        Assert.True(targeter.GetShotGuidance(1, playTime: 7.5f, botScore: 34, [], []).shouldMakeShot);
        Assert.False(targeter.GetShotGuidance(1, playTime: 7.5f, botScore: 36, [], []).shouldMakeShot);
        Assert.True(targeter.GetShotGuidance(1, playTime: 15, botScore: 37, [], []).shouldMakeShot);
    }

    [Fact]
    public void The_bot_adapts_to_a_player_whose_usual_score_is_not_known()
    {
        var targeter = new BotScoreTargeter(new Random(1));
        targeter.Init(Even, playerScorePerSecond: 0, Duration);
        targeter.AdaptToNewPlayer(playerScore: 45, playTime: 30);
        Assert.True(targeter.GetShotGuidance(2, playTime: 30, botScore: 36, [], []).shouldMakeShot);
        targeter.AdaptToNewPlayer(playerScore: 0, playTime: 30);
        Assert.False(targeter.GetShotGuidance(2, playTime: 30, botScore: 6, [], []).shouldMakeShot);
    }

    [Fact]
    public void The_bot_gets_weaker_on_a_players_bad_day_but_no_stronger_on_a_good_one()
    {
        var targeter = new BotScoreTargeter(new Random(1));
        targeter.Init(Even, playerScorePerSecond: 0.5f, Duration);
        var usual = targeter.targetScore;
        targeter.Follow(playerScore: 25, playTime: 30);
        Assert.Equal(usual, targeter.targetScore);
        targeter.Follow(playerScore: 0, playTime: 30);
        Assert.InRange(targeter.targetScore, 0, usual / 2);

        var shot = new ShotGuidance(shouldMakeShot: true, mustStraightShot: false, mustBankShot: false);
        Assert.False(targeter.Spare(shot, playersPart: 0.1f, playTime: 30).shouldMakeShot);
        Assert.True(targeter.Spare(shot, playersPart: 0.5f, playTime: 30).shouldMakeShot);
        Assert.True(targeter.Spare(shot, playersPart: 0.1f, playTime: 50).shouldMakeShot);
    }

    [Fact]
    public void A_weak_bot_stays_behind_unless_the_player_is_much_better_than_expected()
    {
        var weak = new BotUserInfo { usePercentageForScoreBracket = true, minScoreAsPercentage = -30, maxScoreAsPercentage = -30 };
        var targeter = new BotScoreTargeter(new Random(1));
        targeter.Init(weak, playerScorePerSecond: 0.6f, Duration);
        Assert.Equal(0.7f * 0.6f * Duration, targeter.targetScore, 0.01f);
        // Now a much better player takes over.
        targeter.Follow(playerScore: 75, playTime: 50);
        Assert.InRange(targeter.targetScore, 65, 75);
    }

    [Theory]
    [InlineData(10)]
    [InlineData(-10)]
    public void Points_from_cards_still_count_after_the_bot_has_adapted_to_the_player(int points)
    {
        var targeter = new BotScoreTargeter(new Random(1));
        targeter.Init(Even, playerScorePerSecond: 0.5f, Duration);
        var (target, limit) = (targeter.targetScore, targeter.hardLimitBotScore);
        targeter.AddPointsFromCards(points);
        targeter.Follow(playerScore: 25, playTime: 30);
        Assert.Equal((target + points, limit + points), (targeter.targetScore, targeter.hardLimitBotScore));
    }
}
