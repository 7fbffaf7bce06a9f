namespace Rimvale.Game;

/// <summary>
/// The store's offers on the home page. One bundle after the other slides in, stays for some seconds and leaves. If a rewarded video is
/// available, every second offer is coins for watching it. If there are no bundles, the deals of the day are shown instead.
/// </summary>
public sealed class MainMenuStoreOffersController(MainGameHandler game, Action openStore) : Component, IUIParent
{
    // Animation times, in real seconds.
    const float InSeconds = 0.6f;
    const float OutSeconds = 0.4f;
    const float BetweenSeconds = 0.2f;

    static readonly TextStyle TimeStyle = TextStyles.TextOnDark with { Size = 24, Weight = FontWeight.SemiBold };

    Area? _shown;
    int _next;
    bool _isVideoNext = true;
    bool _isStale;
    long _dealsEnd;

    StoreManager Store => game.Managers!.storeManager;

    /// <summary>Whether the player is still in the first lessons. Until these are finished, no bundles or videos are offered.</summary>
    bool IsLearning => !game.gameSessionManager.TutorialFinished(TutorialType.POWER_CARD);

    bool HasVideo => !IsLearning && game.adManager.IsRewardVideoAvilable;

    bool HasFocus => Host.Focus.Current?.Object.FindAbove<MainMenuStoreOffersController>() == this;

    protected override void OnCreated()
    {
        this.Sized(HomeOfferItem.Width, HomeOfferItem.Height);
        Listen(Store.OnChanged, () => _isStale = true);
        Listen(game.adManager.OnChanged, () => _isStale = true);
        Run(Cycle());
    }

    IReadOnlyList<StoreTile> GetBundles() => IsLearning ? [] : Store.GetBundles();

    IEnumerator<Wait> Cycle()
    {
        while (true)
        {
            Show();
            _isStale = false;
            _shown!.Object.Position = new(Away(), 0);
            _shown.Object.TweenPosition(Vector2.Zero, InSeconds).Ease(Easing.OutBack).InRealTime();
            var end = Clock.RealNow + InSeconds + game.rgVDDataHolder.RGMasterValues.cycleOfferItemDelay;
            var isAlone = IsAlone();
            // Keep a single offer. While something covers the menu, or the offer has the keyboard focus, keep any that is still available.
            while (isAlone || Clock.RealNow < end || !game.AndroidNativeHandle.IsEmpty || HasFocus)
            {
                yield return Wait.NextFrame;
                if (!_isStale) continue;
                _isStale = false;
                if (!TryRefreshOffer()) break;
                isAlone = IsAlone();
            }
            _shown.SubtreeIgnoresTouches = true;
            _shown.Object.TweenPosition(new(Away(), 0), OutSeconds).Ease(Easing.InQuad).InRealTime();
            yield return Wait.RealSeconds(OutSeconds);
            _shown.Object.Destroy();
            yield return Wait.RealSeconds(BetweenSeconds);
        }
    }

    /// <summary>Returns the horizontal position at which an offer is just beyond the right edge of the window.</summary>
    float Away() => Math.Max(Host.View.Window.X, View.Size.X) / 2 - Object.Position.X + HomeOfferItem.Width / 2 + 40;

    bool IsAlone() => !HasVideo && GetBundles().Count <= 1;

    /// <summary>Refreshes the visible offer. Returns false if it is no longer available.</summary>
    bool TryRefreshOffer()
    {
        var item = _shown!.Object.Find<HomeOfferItem>();
        if (item is null) return GetBundles().Count == 0 && _dealsEnd == Store.DealsEnd;
        if (item.Tile.NeedsVideo) return HasVideo;
        if (GetBundles().FirstOrDefault(bundle => bundle.Code == item.Tile.Code) is not { } now) return false;
        item.Show(now);
        return true;
    }

    /// <summary>Creates the next offer.</summary>
    void Show()
    {
        var place = _shown = this.Part("Offer", HomeOfferItem.Width, HomeOfferItem.Height);
        var isVideo = HasVideo && _isVideoNext;
        _isVideoNext = !isVideo;
        if (isVideo)
        {
            var coins = (int)game.rgVDDataHolder.GetVideoReward(VideoRewardTypeEnum.COINS, game.gameSessionManager.Rooms.Count).Coins;
            place.Object.Add(new HomeOfferItem(game,
                new() { Category = "", Code = "video", RewardType = SG_REWARD_TYPE.COINS, Amount = coins, NeedsVideo = true }));
        }
        else if (GetBundles() is { Count: > 0 } bundles)
        {
            place.Object.Add(new HomeOfferItem(game, bundles[_next++ % bundles.Count]));
        }
        else
        {
            DrawDeals(place);
        }
    }

    void DrawDeals(Area on)
    {
        on.MakeButton(openStore);
        on.Picture("kit/shadow").Filling(0, 10, 0, -10);
        on.Picture("kit/tile-dusk").Filling();
        Rays.Build(on, -8, 1, 0.3f);
        on.Picture("home/awning").At(0, 170);
        on.Picture("match/ball-shadow", 248, 40).At(0, -70).Alpha = 0.6f;
        StorePicture.DrawSample(on, game);
        on.Words("store_deals", TextStyles.Button).Sized(HomeOfferItem.Width - 24, 52).At(-2, -117);
        _dealsEnd = Store.DealsEnd;
        TimeLeft.Build(on, game, _dealsEnd, "", TimeStyle).At(0, -155);
    }
}
