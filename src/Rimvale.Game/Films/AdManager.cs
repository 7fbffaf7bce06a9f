namespace Rimvale.Game;

/// <summary>
/// The videos that the player can watch: a few per day for a reward, and others that play by themselves between two screens. The
/// configuration can disable all of them, or only the second kind.
/// </summary>
public sealed class AdManager(MainGameHandler game) : Component
{
    readonly RVAdMediation _adMediation = new(game);
    readonly LocalNotes<FilmNotes> _notes = new(game, "Films");
    readonly Dictionary<AdPlacement, int> _visitsLeft = [];
    Routine? _rewarded;

    /// <summary>
    /// Raised when another number of videos may be left to offer: when a video begins or ends, when none is available, and when a new day
    /// begins.
    /// </summary>
    public Signal<Action> OnChanged { get; } = new();

    /// <summary>Whether a rewarded video can be offered.</summary>
    public bool IsRewardVideoAvilable => Values.showVideoAds == 1 && (Play.avilableRewardVideoAds > 0 || IsNewDay);

    /// <summary>
    /// Whether the player can pay for something with a video. A video that they have already watched but not used counts too.
    /// </summary>
    public bool CanPayByVideo => IsRewardVideoAvilable || Values.showVideoAds == 1 && Stats.has_unused_video;

    RGMasterValues Values => game.rgVDDataHolder.RGMasterValues;

    RunTimeInfoHandler Play => game.runTimeInfoHandler;

    SpecialStats Stats => game.gameSessionManager.SpecialStats;

    /// <summary>Whether a new day has begun since the daily number of videos was last reset, so that new videos are available.</summary>
    bool IsNewDay => SecondsOfDay > Values.videoAdResetDuration;

    /// <summary>The seconds since the beginning of the day on which the number of videos was last reset.</summary>
    long SecondsOfDay => game.serverTimer.ServerTimeStamp - Numbers.Read(Stats.video_reward_start_time);

    /// <summary>The seconds until a new day brings new videos.</summary>
    long SecondsLeft
    {
        get
        {
            var day = Math.Max(1, Values.videoAdResetDuration);
            return day - Math.Max(0, SecondsOfDay) % day;
        }
    }

    /// <summary>
    /// Returns the reward for watching a video at this placement. NONE if the video has no reward of its own, for example because it pays
    /// for a match.
    /// </summary>
    public static VideoRewardTypeEnum GetRewardTypeEnum(AdPlacement placement) => placement switch
    {
        AdPlacement.MainMenu or AdPlacement.StoreCoins or AdPlacement.OnGameLost => VideoRewardTypeEnum.COINS,
        AdPlacement.StoreGems or AdPlacement.OfferWall => VideoRewardTypeEnum.GEMS,
        AdPlacement.ReduceBoxTime => VideoRewardTypeEnum.REWARDBOXTIME,
        _ => VideoRewardTypeEnum.NONE,
    };

    /// <summary>Shows a rewarded video if the server has one left for today. The pressed button stays locked meanwhile.</summary>
    /// <param name="ended">
    /// Called once, with whether the player gets the reward. By then, coins or gems have been added and shown, or the box's time has been
    /// shortened. Any other reward is up to the caller.
    /// </param>
    /// <param name="boxSlotID">The slot of the box whose time gets shorter.</param>
    public void ShowRewardVideo(AdPlacement placement, Action<bool> ended, int boxSlotID = 0)
    {
        // A video that the player has watched but not used still counts. They may have changed their mind, or closed the game.
        if (GetRewardTypeEnum(placement) == VideoRewardTypeEnum.NONE && Stats.has_unused_video)
        {
            ended(true);
            return;
        }
        // Only one video can play at a time.
        if (_rewarded is { IsDone: false })
        {
            ended(false);
            return;
        }
        _rewarded = Run(Steps());
        Host.CurrentAction?.Await(_rewarded);

        IEnumerator<Wait> Steps()
        {
            if (!IsRewardVideoAvilable || !_adMediation.IsRewardedVideoAdAvailable)
            {
                RefuseVideo();
                yield break;
            }
            bool? isAnswered = null;
            var hasLeft = false;
            using (new ResponseWait(game, () => hasLeft = true))
            {
                game.serverGameState.DownloadStartRewardVideo_UniqueID(answer => isAnswered = answer);
                yield return Wait.Until(() => isAnswered is not null || hasLeft);
            }
            if (hasLeft)
            {
                ended(false);
                yield break;
            }
            if (isAnswered is false)
            {
                game.AskToTryAgain(() => ShowRewardVideo(placement, ended, boxSlotID), () => ended(false), this);
                yield break;
            }
            if (IsNewDay) game.serverGameState.RefreshSpecialStats();
            if (Play.rewardVideoUniqueId is "")
            {
                RefuseVideo();
                yield break;
            }
            var screen = Begin(placement);
            yield return Wait.For(screen);
            if (screen.IsSeen) Claim(placement, boxSlotID);
            else Report(AD_STATUS.AD_SKIPPED, placement);
            ended(screen.IsSeen);
        }

        void RefuseVideo()
        {
            ShowNoAdsAvailableAlert(placement);
            ended(false);
        }
    }

    /// <summary>
    /// Shows a video without a reward after a lost match, and after some of the won ones, if the configuration enables that.
    /// </summary>
    public void ShowRewardedVideoAd(bool hasWon)
    {
        if (Values.adOnGameOver == 0) return;
        if (hasWon)
        {
            var isDue = ++_notes.Known.winCount >= Values.adOnGameWinCount;
            if (isDue) _notes.Known.winCount = 0;
            _notes.Save();
            if (!isDue) return;
        }
        Run(ShowUnrewarded(AdPlacement.OnGameOver));
    }

    /// <summary>
    /// Shows a video between two screens, if the configuration enables that. A caller that leaves the scene waits for the returned routine
    /// first.
    /// </summary>
    /// <param name="isPaced">Whether the video plays only on some visits, because players visit this screen often.</param>
    public Routine ShowInterstitialAd(AdPlacement placement, bool isPaced = false)
    {
        return Run(Values.showAdOnScreenTransitions != 0 && (!isPaced || IsDue()) ? ShowUnrewarded(placement) : Nothing());

        bool IsDue()
        {
            var left = _visitsLeft.GetValueOrDefault(placement);
            _visitsLeft[placement] = left > 0
                ? left - 1
                : Host.Random.Next(Values.minVisitCount, Math.Max(Values.minVisitCount, Values.maxVisitCount));
            return left <= 0;
        }

        static IEnumerator<Wait> Nothing()
        {
            yield break;
        }
    }

    /// <summary>Tells the player that no video is available, and when there will be new ones.</summary>
    public void ShowNoAdsAvailableAlert(AdPlacement placement)
    {
        if (Values.showVideoAds != 1) return;
        Report(AD_STATUS.AD_NOT_AVAILABLE, placement);
        game.CreateAlert(new(new Wording("no_ads_availabe", Parameter: game.timerManager.DisplayTimer(SecondsLeft))));
    }

    protected override void OnCreated() => Listen(game.OnInitializeGlobalNotifications, FollowDays);

    void FollowDays() => game.timerManager.AddTimer(
        // The day only counts as new when its first second has passed.
        game.serverTimer.ServerTimeStamp, SecondsLeft + 1, () =>
        {
            OnChanged.Listeners?.Invoke();
            FollowDays();
        },
        static (_, _) => { }, this);

    /// <summary>
    /// Gives the player the reward for a video that they have watched to its end. It is known without the server, so the player gets it at
    /// once, and also without a connection.
    /// </summary>
    void Claim(AdPlacement placement, int boxSlotID)
    {
        var kind = GetRewardTypeEnum(placement);
        game.serverGameState.UpdateGameState(new ClaimVideoRequest(Play.rewardVideoUniqueId, (int)kind, boxSlotID));
        Play.rewardVideoUniqueId = "";
        Play.avilableRewardVideoAds--;
        if (kind == VideoRewardTypeEnum.NONE)
        {
            Stats.has_unused_video = true;
            Report(AD_STATUS.AD_ENDED, placement);
            return;
        }
        var (coins, gems) = game.rgVDDataHolder.GetVideoReward(kind, game.gameSessionManager.Rooms.Count);
        Report(AD_STATUS.AD_ENDED, placement, ("rewardAmount", coins + gems));
        if (kind == VideoRewardTypeEnum.REWARDBOXTIME)
        {
            game.rewardBoxes.CutTime(boxSlotID);
            return;
        }
        game.gameSessionManager.UpdateHUDValues(
            coins, gems, 0, isDeduction: false, gems > 0 ? $"cash_{gems}" : $"coins_{coins}", "videoAds", isNotRequiredToUpdateUI: true);
        game.ShowRewards(gems > 0 ? $"{VDConstants.purpleCoins}-{gems}" : $"{VDConstants.GoldCoins}-{coins}");
    }

    IEnumerator<Wait> ShowUnrewarded(AdPlacement placement)
    {
        if (Values.showVideoAds != 1 || !_adMediation.IsRewardedVideoAdAvailable) yield break;
        yield return Wait.For(Begin(placement));
        Report(AD_STATUS.AD_ENDED, placement);
    }

    FilmScreen Begin(AdPlacement placement)
    {
        var turn = _notes.Known.shown++;
        Report(AD_STATUS.AS_STARTED, placement);
        return _adMediation.ShowRewardedVideoAd(turn);
    }

    void Report(AD_STATUS status, AdPlacement placement, params ReadOnlySpan<(string, object?)> more)
    {
        if (status == AD_STATUS.AD_ENDED) _notes.Known.watchCount++;
        _notes.Save();
        game.RVAnalytics.LogEvent(
            RVAnalytics.Event.VideoAd,
            [
                ("adStatus", status), ("adNetwork", "AD_MEDIATION"), ("adPlacement", placement),
                ("rewardType", GetRewardTypeEnum(placement)),
                ("adsWatched", _notes.Known.watchCount), .. more,
            ]);
        OnChanged.Listeners?.Invoke();
    }
}

/// <summary>The counts that <see cref="AdManager"/> saves on this machine.</summary>
public sealed record FilmNotes
{
    public int shown { get; set; }

    /// <summary>
    /// The number of videos that the player has watched to the end. Videos without a reward also count if they were closed early.
    /// </summary>
    public int watchCount { get; set; }

    /// <summary>The number of wins since a video was last shown after a win.</summary>
    public int winCount { get; set; }
}
