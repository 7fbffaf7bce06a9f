namespace Rimvale.Game;

/// <summary>
/// Shows films to the player: some a day for a reward, and others by themselves, between two screens. The configuration can switch off either.
/// </summary>
public sealed class AdManager(MainGameHandler game) : Component
{
    readonly RVAdMediation _adMediation = new(game);
    readonly LocalNotes<FilmNotes> _notes = new(game, "Films");
    readonly Dictionary<AdPlacement, int> _visitsLeft = [];
    Routine? _rewarded;

    /// <summary>A film began or ended, or there was none. There may be fewer to be offered now.</summary>
    public Signal<Action> OnChanged { get; } = new();

    /// <summary>Whether a video can be offered. Without one, its button isn't there.</summary>
    public bool IsRewardVideoAvilable => Values.showVideoAds == 1 && (Play.avilableRewardVideoAds > 0 || IsNewDay);

    /// <summary>Whether a video can pay for what the player does next. One that they saw before, and didn't use, counts too.</summary>
    public bool CanPayByVideo => IsRewardVideoAvilable || Values.showVideoAds == 1 && Stats.has_unused_video;

    RGMasterValues Values => game.rgVDDataHolder.RGMasterValues;

    RunTimeInfoHandler Play => game.runTimeInfoHandler;

    SpecialStats Stats => game.gameSessionManager.SpecialStats;

    /// <summary>Whether there are new videos since the last ones were counted.</summary>
    bool IsNewDay => SecondsOfDay > Values.videoAdResetDuration;

    /// <summary>The seconds since the day began whose videos are counted.</summary>
    long SecondsOfDay => game.serverTimer.ServerTimeStamp - Numbers.Read(Stats.video_reward_start_time);

    /// <summary>What a video pays at a place. Where it is nothing, the player does something for it there.</summary>
    public static VideoRewardTypeEnum GetRewardTypeEnum(AdPlacement placement) => placement switch
    {
        AdPlacement.MainMenu or AdPlacement.StoreCoins or AdPlacement.OnGameLost => VideoRewardTypeEnum.COINS,
        AdPlacement.StoreGems or AdPlacement.OfferWall => VideoRewardTypeEnum.GEMS,
        AdPlacement.ReduceBoxTime => VideoRewardTypeEnum.REWARDBOXTIME,
        _ => VideoRewardTypeEnum.NONE,
    };

    /// <summary>Shows a video for a reward, if the server has one left for today. The button that asked rests until it is over.</summary>
    /// <param name="ended">
    /// Hears once whether the reward is through. Coins, gems and a box's time are booked and shown by then; everything else begins here.
    /// </param>
    /// <param name="boxSlotID">The slot of the box whose time is cut.</param>
    public void ShowRewardVideo(AdPlacement placement, Action<bool> ended, int boxSlotID = 0)
    {
        // The player saw one before, and then changed their mind or lost the game.
        if (GetRewardTypeEnum(placement) == VideoRewardTypeEnum.NONE && Stats.has_unused_video)
        {
            ended(true);
            return;
        }
        // Who asks twice sees one.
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
            using (RVPopupCanvas.Of(Host).EnableLoadingSpinner())
            {
                game.serverGameState.DownloadStartRewardVideo_UniqueID(answer => isAnswered = answer);
                yield return Wait.Until(() => isAnswered is not null);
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
            if (screen.IsSeen) yield return Wait.For(Run(Claim(placement, ended, boxSlotID)));
            else
            {
                Report(AD_STATUS.AD_SKIPPED, placement);
                ended(false);
            }
        }

        void RefuseVideo()
        {
            ShowNoAdsAvailableAlert(placement);
            ended(false);
        }
    }

    /// <summary>Shows a film after a match that is lost, and after some that are won, if that is switched on.</summary>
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

    /// <summary>Shows a film between two screens, if that is switched on. Who leaves a scene waits for its end.</summary>
    /// <param name="isPaced">Whether it plays only now and then, for the player comes by often.</param>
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

    /// <summary>Tells that there is no video now, and when there are new ones.</summary>
    public void ShowNoAdsAvailableAlert(AdPlacement placement)
    {
        if (Values.showVideoAds != 1) return;
        Report(AD_STATUS.AD_NOT_AVAILABLE, placement);
        var day = Math.Max(1, Values.videoAdResetDuration);
        var left = day - Math.Max(0, SecondsOfDay) % day;
        game.CreateAlert(new(new Wording("no_ads_availabe", Parameter: game.timerManager.DisplayTimer(left))));
    }

    /// <summary>Takes what a video pays that was seen to its end.</summary>
    internal IEnumerator<Wait> Claim(AdPlacement placement, Action<bool> ended, int boxSlotID)
    {
        var kind = GetRewardTypeEnum(placement);
        var request = new ClaimVideoRequest(Play.rewardVideoUniqueId, (int)kind, boxSlotID);
        Play.rewardVideoUniqueId = "";
        Play.avilableRewardVideoAds--;
        if (kind == VideoRewardTypeEnum.NONE)
        {
            Stats.has_unused_video = true;
            game.serverGameState.UpdateGameState(request, isAwaited: false);
            Report(AD_STATUS.AD_ENDED, placement);
            ended(true);
            yield break;
        }

        bool? isPaid = null;
        using (RVPopupCanvas.Of(Host).EnableLoadingSpinner())
        {
            game.serverGameState.UpdateGameState(request, answer => isPaid = answer is not null);
            yield return Wait.Until(() => isPaid is not null);
        }
        if (isPaid is true) Book(placement, kind, boxSlotID);
        ended(isPaid is true);
    }

    void Book(AdPlacement placement, VideoRewardTypeEnum kind, int boxSlotID)
    {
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
        OnChanged.Tell?.Invoke();
    }
}

/// <summary>What <see cref="AdManager"/> counts.</summary>
public sealed record FilmNotes
{
    public int shown { get; set; }

    /// <summary>Those that were seen to their end.</summary>
    public int watchCount { get; set; }

    /// <summary>Matches won since a film played after one.</summary>
    public int winCount { get; set; }
}
