using System.Globalization;

namespace Rimvale.Game;

/// <summary>The results of a lost match: a parasol in the rain with the player's hits or win streak, and what the match cost.</summary>
/// <param name="openStreak">Opens the win streak panel. Null if no win streak is to be shown.</param>
sealed class LostResults(MainGameHandler game, MatchEnd end, ResultsStage stage, Action? openStreak) : Component
{
    static readonly Vector2 Purse = new(144, 367);

    Particles _rain = null!;
    Area? _fire;

    protected override void OnCreated()
    {
        var sky = stage.Object.Add("Rain");
        // Begin above the highest windows, and cover the widest ones.
        sky.Position = DesignSheet.OnScreen(1120, -260);
        _rain = sky.Add(new Particles
        {
            Pictures = [Host.Art["results/rain"]], IsInRealTime = true, Loops = true, Rate = 88, EmitterSize = new(2900, 10),
            Direction = 258, Speed = (1300, 1600),
            Life = (1.2f, 1.3f), Size = (0.6f, 1.2f),
        });
    }

    public IEnumerator<Wait> Show()
    {
        yield return stage.Pause(0.3f);
        stage.AddShadow(960, 746, 680);
        stage.Pop(stage.Picture("results/parasol").OnSheet(960, 748));
        yield return stage.Pause(ResultsStage.BetweenPrizes);
        var animal = stage.Picture(game.menuResourceManagement.GetAnimal(end.Court)).OnSheet(200, 752).Object;
        if (openStreak is not null && game.winStreak.Progress.CanRevive)
        {
            _fire = stage.Part("Streak");
            Listen(game.winStreak.OnChanged, ShowFire);
            ShowFire();
        }
        else
        {
            AddHits();
        }
        animal.Scale = new(-1.3f, 1.3f);
        stage.Move(animal.TweenPosition(DesignSheet.OnScreen(660, 752), 0.9f).Ease(Easing.OutQuad));
        AddLoss(hasVideo: game.gameSessionManager.TutorialFinished(TutorialType.ALL) && game.adManager.IsRewardVideoAvilable);
        // The opponent has won the pot, so show how its coins fly to them.
        stage.Picture("icons/coin", 52, 52).OnSheet(Purse.X, Purse.Y);
        var pot = stage.Text("+0", ResultsStage.Prize with { Size = 48 }).Sized(220, 64).OnSheet(290, Purse.Y);
        pot.Align = Align.Start;
        stage.SendCoins(new(304, 944), Purse);
        stage.Count(pot, end.Pot);
    }

    /// <summary>Shows the player's ball under the parasol with their hits, if there is no win streak to show.</summary>
    void AddHits()
    {
        BallPicture.Build(stage.Pop(stage.Part("Ball", 150, 150).OnSheet(850, 676)), end.Player.Ball, 150);
        if (end.Made == 0)
        {
            stage.Words("results_none_made", TextStyles.Heading with { Size = 44, Fill = Palette.Gold }).Sized(300, 130)
                .OnSheet(1130, 650).Wraps = true;
        }
        else
        {
            stage.Text($"{end.Made}/{end.Thrown}", TextStyles.Heading with { Size = 72, Fill = Palette.Gold })
                .Sized(300, 90).OnSheet(1130, 620);
            stage.Words("results_made", ResultsStage.Line).Sized(320, 40).OnSheet(1130, 680);
        }
    }

    /// <summary>
    /// Shows the interrupted win streak, with a button to keep it. If the player has kept it already, there is no button, and the rain on
    /// the screen stops.
    /// </summary>
    void ShowFire()
    {
        var streak = game.winStreak;
        var isSaved = streak.Wins > 0;
        foreach (var old in _fire!.Object.Children.ToArray()) old.Destroy();
        if (isSaved) _rain.Stop();
        // The streak can't be kept any more, for example because the player has given it up.
        else if (!streak.Progress.CanRevive)
        {
            AddHits();
            return;
        }
        var flame = _fire.Part("Flame", 150, 200).OnSheet(842, 648);
        flame.MakeButton(openStreak!);
        flame.Picture("icons/flame").At(0, 0).Object.Scale = new(2.25f);
        flame.Text(streak.Progress.main_win_streak_progress.ToString(CultureInfo.CurrentCulture), TextStyles.Heading with { Size = 64 })
            .Sized(140, 80).At(0, -42);
        stage.Pop(flame);
        _fire.Words("streak", TextStyles.Heading with { Size = 38 }).Sized(300, 56).OnSheet(1144, 582);
        if (isSaved)
        {
            _fire.Words("results_streak_saved", TextStyles.Heading with { Size = 44, Fill = Palette.Gold })
                .Sized(220, 60).OnSheet(1120, 668);
            stage.Pop(_fire.Picture("kit/done", 64, 64).OnSheet(1262, 668));
            return;
        }
        var keep = _fire.Part("Keep", 272, 104).OnSheet(1144, 672).ConfirmButton("streak_keep_it", openStreak!).Sized(272, 104);
        keep.Object.FindBelow<Label>()!.Style = TextStyles.Button with { Size = 42 };
        stage.Pop(keep);
    }

    /// <summary>
    /// Adds the tile that shows what the match cost, leaving out amounts of 0. If a rewarded video is available, the tile has a button for
    /// it.
    /// </summary>
    void AddLoss(bool hasVideo)
    {
        var lost = new[] { ("icons/trophy", end.Trophies), ("icons/coin", end.Coins), ("icons/cup", end.Tournament?.Points ?? 0) }.Where(
            static what => what.Item2 > 0).ToArray();
        if (lost is [] && !hasVideo) return;
        var isLow = lost.Length < 2 && !hasVideo;
        var loss = stage.Part("Loss", 512, isLow ? 104 : 176).OnSheet(304, 944);
        loss.Picture("kit/tile-dusk").Filling();
        foreach (var (place, (icon, amount)) in lost.Index())
        {
            var (x, y) = isLow ? (32, 2) : hasVideo ? (32 + 230 * place, 44) : (32, 36 - 72 * place);
            loss.Picture(icon, 56, 56).AtLeft(x, y);
            loss.Text($"−{ResultsStage.Write(amount)}", TextStyles.Heading with { Size = 40, Fill = Color.FromHex("#FF9DB4") })
                .Sized(150, 56).AtLeft(x + 72, y).Align = Align.Start;
        }
        if (lost.Length < 2 || !hasVideo)
            loss.Words(end.CourtName, ResultsStage.Line).Sized(240, 40).AtRight(24, isLow ? 2 : hasVideo ? 44 : 36).Align = Align.End;
        if (hasVideo) AddVideo(loss);
        stage.Pop(loss);
    }

    /// <summary>
    /// Adds a button for a rewarded video that pays some coins. It disappears after one use, even if the player stopped the video.
    /// </summary>
    void AddVideo(Area loss)
    {
        var button = loss.SecondaryButton("watch", () => game.adManager.ShowRewardVideo(AdPlacement.OnGameLost, OnceWhileAlive<bool>(_ =>
        {
            loss.Object.Destroy();
            AddLoss(hasVideo: false);
        }))).Sized(448, 76).At(0, -34);
        var face = button.Face!.Get<Area>();
        var words = button.Face!.FindBelow<Label>()!.Filling(84, 8, 196, 14);
        words.Style = TextStyles.Button with { Size = 36 };
        face.Picture("icons/video", 56, 56).At(-169, 2);
        face.Picture("icons/coin", 56, 56).At(72, 2);
        var pay = game.rgVDDataHolder.GetVideoReward(VideoRewardTypeEnum.COINS, game.gameSessionManager.Rooms.Count).Coins;
        face.Text($"+{ResultsStage.Write(pay)}", TextStyles.Button with { Size = 36 }).Sized(110, 52).At(158, 2);
    }
}
