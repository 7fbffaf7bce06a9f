namespace Rimvale.Game;

/// <summary>
/// What the store offers, at home: one bundle after the other slides in, stays for a while and leaves. While there is a video, every other one is
/// coins for it. Without bundles, the deals of the day have their place.
/// </summary>
public sealed class MainMenuStoreOffersController(MainGameHandler game, Action openStore) : Component, IUIParent
{
    // Real seconds.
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

    /// <summary>New players learn to play before they are offered anything.</summary>
    bool IsLearning => !game.gameSessionManager.TutorialFinished(TutorialType.POWER_CARD);

    bool HasVideo => !IsLearning && game.adManager.IsRewardVideoAvilable;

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
            // One alone comes once, and stands still from then on.
            _shown!.Object.Position = new(Away(), 0);
            _shown.Object.TweenPosition(Vector2.Zero, InSeconds).Ease(Easing.OutBack).InRealTime();
            var end = Clock.RealNow + InSeconds + game.rgVDDataHolder.RGMasterValues.cycleOfferItemDelay;
            var isAlone = IsAlone();
            // It doesn't leave while the player looks at something else.
            while (isAlone || Clock.RealNow < end || !game.AndroidNativeHandle.IsEmpty)
            {
                yield return Wait.NextFrame;
                if (!_isStale) continue;
                _isStale = false;
                if (!TryRefreshOffer()) break;
                isAlone = IsAlone();
            }
            _shown.IgnoresTouches = true;
            _shown.Object.TweenPosition(new(Away(), 0), OutSeconds).Ease(Easing.InQuad).InRealTime();
            yield return Wait.RealSeconds(OutSeconds);
            _shown.Object.Destroy();
            yield return Wait.RealSeconds(BetweenSeconds);
        }
    }

    /// <summary>Beyond the right edge of the window.</summary>
    float Away() => Math.Max(Host.View.Window.X, View.Size.X) / 2 - Object.Position.X + HomeOfferItem.Width / 2 + 40;

    bool IsAlone() => !HasVideo && GetBundles().Count <= 1;

    /// <summary>Whether what is shown can still be had. It is brought up to date.</summary>
    bool TryRefreshOffer()
    {
        var item = _shown!.Object.Find<HomeOfferItem>();
        if (item is null) return GetBundles().Count == 0 && _dealsEnd == Store.DealsEnd;
        if (item.Tile.NeedsVideo) return HasVideo;
        if (GetBundles().FirstOrDefault(bundle => bundle.Code == item.Tile.Code) is not { } now) return false;
        item.Show(now);
        return true;
    }

    /// <summary>Makes the next one.</summary>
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
        on.Pressable(openStore);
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
