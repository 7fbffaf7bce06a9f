namespace Rimvale.Game;

/// <summary>The results of a won match: coins, box, trophies and win streak, in front of turning rays.</summary>
/// <param name="openStreak">Opens the win streak panel. Null if no win streak is to be shown.</param>
sealed class WonResults(MainGameHandler game, MatchEnd end, ResultsStage stage, Action? openStreak) : Component
{
    const float Ground = 738;
    const float Pot = 548;
    const float Trophies = 1372;

    protected override void OnCreated()
    {
        var rays = stage.Picture("results/prize-rays").OnSheet(960, 560);
        rays.Object.TweenRotation(360, 60).Loop().InRealTime();
        stage.Pop(rays);
    }

    public IEnumerator<Wait> Show()
    {
        yield return stage.Pause(0.5f);
        stage.Object.FireConfetti(-900, (55, 80), [(0, 40), (0.5f, 30)], seconds: 1);
        stage.Object.FireConfetti(900, (100, 125), [(0, 40), (0.5f, 30)], seconds: 1);
        AddLateConfetti();
        AddPot();
        yield return stage.Pause(ResultsStage.BetweenPrizes);
        if (end.Box is { } box)
        {
            Object.Add(new WonBox(game, end, box, stage));
            yield return stage.Pause(ResultsStage.BetweenPrizes);
        }
        AddTrophies();
        yield return stage.Pause(ResultsStage.BetweenPrizes);
        if (openStreak is null || game.winStreak is not { Wins: > 0, IsOver: false }) yield break;
        var streak = stage.Part("Streak", MatchStreakTile.Width, MatchStreakTile.Height).OnSheet(304, 944);
        stage.Pop(streak).Object.Add(new MatchStreakTile(game, openStreak)).Light(0.3f);
        yield return stage.Pause(ResultsStage.BetweenPrizes);
    }

    /// <summary>Lets a little confetti fall for as long as the screen is open.</summary>
    void AddLateConfetti()
    {
        var sky = stage.Object.Add("LateConfetti");
        // Begin above the highest windows, and cover the widest ones.
        sky.Position = DesignSheet.OnScreen(960, -240);
        sky.Add(new Particles
        {
            Pictures = Confetti.PicturesOf(Host),
            IsInRealTime = true, Loops = true, Rate = 7, EmitterSize = new(2600, 10), Direction = 270, Speed = (110, 190), Life = (9, 11),
            Rotation = (0, 360), Spin = (-120, 120),
        });
    }

    void AddPot()
    {
        stage.AddShadow(Pot, Ground, 300);
        foreach (var (x, y, size) in new[] { (482, 682, 115f), (614, 682, 115), (548, 660, 162) })
            stage.Pop(stage.Picture("icons/coin", size, size).OnSheet(x, y));
        var coins = stage.Text("+0", ResultsStage.Prize);
        // Usually the player gains the opponent's fee and gets their own back. After a free entry, they gain the whole pot. A new
        // player's very first win brings even more, because it comes with a gift.
        stage.Caption(Pot, coins, stage.Words(
            end.Coins < end.Pot ? "results_fee_back" : end.Coins > end.Pot ? "results_pot_and_gift" : "results_pot", ResultsStage.Line));
        // Coins arrive from both sides, because usually both players have paid into the pot.
        stage.SendCoins(new(112, 176), new(Pot, 660));
        stage.SendCoins(new(1808, 176), new(Pot, 660));
        stage.Count(coins, end.Coins);
    }

    void AddTrophies()
    {
        var (icon, amount, line) = end switch
        {
            { Tournament: { } cup } => ("icons/cup", $"+{cup.Points}", Wording.Plain(cup.Name)),
            { Friendly: { } wins } =>
                ("icons/friends", $"{wins.Own}–{wins.Friend}", new("results_between_friends", Parameter: end.Opponent.Name)),
            { IsBetweenFriends: true } => ("icons/friends", "", end.CourtName),
            _ => ("icons/trophy", end.Trophies > 0 ? $"+{end.Trophies}" : null, end.CourtName),
        };
        stage.AddShadow(Trophies, Ground, 260);
        stage.Pop(stage.Picture(icon, 200, 200).OnSheet(Trophies, 648));
        stage.Caption(
            Trophies,
            amount is null
                ? stage.Words("results_mastered", TextStyles.Heading with { Size = 40 })
                : stage.Text(amount, ResultsStage.Prize),
            stage.Words(line, ResultsStage.Line));
    }
}
