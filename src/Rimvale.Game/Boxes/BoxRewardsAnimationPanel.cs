namespace Rimvale.Game;

/// <summary>
/// The screen on which a box is opened: <c>BoxRewardsAnimationPanel.Open(game, new(boxType, rewards))</c>. The box falls on to the court
/// and rattles until the player taps. Each further tap brings the next reward, and at the end all of them are shown side by side. Taps
/// also cut animations short.
/// </summary>
public sealed partial class BoxRewardsAnimationPanel(BoxRewardsAnimationModel model) : RewardScreen, IPointerDown
{
    enum Phase { Falling, Waiting, Revealing, Over }

    // Durations, in real seconds.
    const float FallSeconds = 0.3f;
    const float LeapSeconds = 0.35f;
    const float LeaveSeconds = 0.15f;
    const float HintSeconds = 3;
    const float PatienceSeconds = 1.5f;

    const float MaxLoadSeconds = 1;

    /// <summary>The pause before the contents of a free box are requested again, in real seconds.</summary>
    const float BetweenRequests = 1;

    const float RevealScale = 1.34f;

    /// <summary>The minimum number of rewards after the current one for which there is a Skip button.</summary>
    const int WorthSkipping = 2;

    static readonly Vector2 Ground = Place(960, 1012);
    static readonly Vector2 Middle = Place(960, 396);

    static readonly string[] FirstPictures = ["opening/floor", "home/mountains", "home/town", "effects/puff", "icons/coin"];

    static readonly string[] RewardPictures =
    [
        "cards/back", "cards/shadow", "cards/level", "cards/copies-track", "cards/copies-fill",
        "cards/copies-fill-ready", "cards/copies-mark", "cards/copies-mark-ready", "cards/mark-attack", "cards/mark-booster",
        "cards/mark-modify", "cards/mark-risk", "kit/square-confirm", "home/price-cut",
    ];

    readonly List<SceneObject> _bats = [];
    IReadOnlyList<BoxRewardsInfo>? _rewards;
    Phase _phase;
    int _place = -1;
    SoundManager _sounds = null!;
    BoxModel _box = null!;
    SceneObject? _lid;
    SceneObject? _lidShadow;
    CountingBall? _ball;
    Button? _skip;
    Label _hint = null!;
    Tween? _fall;
    Reveal? _shown;
    double _lastTap;
    bool _isTapped;
    double _firstTap;
    Area? _patience;

    // While the box waits for its contents, the player can leave.
    protected override bool ClosesWithBack => _patience.IfAlive() is not null;

    /// <summary>Shows the opening of a box above the current screen.</summary>
    public static BoxRewardsAnimationPanel Open(MainGameHandler game, BoxRewardsAnimationModel model) =>
        RVPopupCanvas.Of(game.Host).InstantiateGameobject(new BoxRewardsAnimationPanel(model), enableBlackLayer: false);

    /// <summary>Opens one of the player's boxes, for gems if it isn't ready. Returns false if it can't be opened.</summary>
    /// <param name="price">The price that the player has agreed to, or null if they weren't asked.</param>
    public static bool Open(MainGameHandler game, BoxesSessionInfo box, int? price = null, Action? closed = null)
    {
        BoxRewardsAnimationPanel? screen = null;
        if (game.rewardBoxes.IsUnfilled(box))
        {
            if (game.rewardBoxes.GetStatus(box) != BOX_STATUS.OPEN) return false;
            screen = Open(game, new(box.box_type, null) { DestroyBoxAction = closed });
            screen.Run(screen.OpenWhenFilled(box));
            return true;
        }
        IReadOnlyList<BoxRewardsInfo>? rewards = null;
        if (!game.rewardBoxes.OpenBox(box, found =>
            {
                rewards = found;
                if (screen.IfAlive() is { IsClosing: false } waiting) waiting.Fill(found);
                // The player closed the screen before the contents arrived, so show them now.
                else if (screen is not null)
                    game.ShowAfterMatch(() => Open(game, new(box.box_type, found) { courtID = box.entity_id }));
            }, price))
            return false;
        screen = Open(game, new(box.box_type, rewards) { courtID = box.entity_id, DestroyBoxAction = closed });
        return true;
    }

    public void OnPointerDown(Pointer pointer) => Tap();

    public override bool OnKeyStroke(Stroke stroke)
    {
        if (_phase == Phase.Over) return base.OnKeyStroke(stroke);
        if (stroke.Key is not (Key.Enter or Key.Space)) return false;
        Tap();
        return true;
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        _sounds = SoundManager.Of(Host);
        var boxes = game.CommonBoxTextureManager;
        // Show no court for the boxes of the first lessons.
        var court = CommonBoxTextureManager.IsTutorialBox(model.boxType)
            ? null
            : game.gameSessionManager.GetWagerGateWayInfo(model.courtID);
        WriteTitle(boxes.GetRewardBoxName(model.boxType),
            model.Reason
            ?? (court is null ? default(Wording?) : new("menu_court", Parameter: new object[] { court.Index + 1, court.Name })));
        _box = BoxModel.Build(Stage, boxes.GetBoxMaterialInfo(model.boxType), court is null ? "" : $"{court.Index + 1}");
        if (model.rewards is { } rewards) Fill(rewards);
        _hint = this.Words("box_tap", TextStyles.Heading).Sized(400, 70);
        _hint.Object.Position = Place(960, 500);
        _hint.Alpha = 0;
        _box.Object.Position = Ground + new Vector2(0, 1250);
        _sounds.playSound(SoundId.SOUND_ID_TAP_GATCHA_BOX, 0.5f);
        Run(Fall());
    }

    protected override void OnFrame()
    {
        if (_isTapped && _rewards is null && _patience is null && Clock.RealNow - _firstTap > PatienceSeconds) _patience = AddPatience();
        if (_phase != Phase.Over) Host.Sound.Music.GiveWay();
        // Show the hint to players who haven't tapped the box yet, and during the rewards of a lesson's box.
        var isWaiting = _phase == Phase.Waiting && !_isTapped
            || _phase == Phase.Revealing && CommonBoxTextureManager.IsTutorialBox(model.boxType);
        var isIdle = isWaiting && Clock.RealNow - _lastTap > HintSeconds;
        if (_ball is not null) _hint.Object.Position = Place(1704, 1044);
        var wanted = isIdle ? 0.75f + 0.25f * MathF.Sin((float)Clock.RealNow * 5) : 0;
        _hint.Alpha += (wanted - _hint.Alpha) * Math.Min(1, Clock.RealDelta * 8);
    }

    protected override void OnCloseButtonAction() => model.DestroyBoxAction?.Invoke();

    static int KindOf(BoxRewardsInfo reward) => reward.rewardType switch
    {
        SG_REWARD_TYPE.COINS => 0,
        SG_REWARD_TYPE.CASH => 1,
        SG_REWARD_TYPE.BALL => 2,
        _ => 3,
    };

    CARD_BALL_TYPE BestRarity => _rewards!.Where(static reward => reward.rewardType is SG_REWARD_TYPE.CARD or SG_REWARD_TYPE.BALL)
        .Select(reward => RewardItem.RarityOf(game, reward)).DefaultIfEmpty(CARD_BALL_TYPE.COMMON).MaxBy(RankOf);

    /// <summary>Sets the contents of the box. If the player has already tapped it, it opens now.</summary>
    public void Fill(IReadOnlyList<BoxRewardsInfo> rewards)
    {
        // Sort the rewards by kind. Within a kind, the rarest comes last.
        _rewards = [.. rewards.OrderBy(KindOf).ThenBy(reward => RankOf(RewardItem.RarityOf(game, reward)))];
        // Load the images now, so that they are ready even if the player taps quickly.
        var pictures = _rewards.SelectMany(reward => RewardItem.PicturesOf(game, reward))
            .Concat(RewardPictures.Select(name => Host.Art[name]));
        Host.Art.Load(pictures.Distinct(), RevealScale);
        // The light below the lid hints at the best rarity in the box.
        _box.Light = Color.Mix(CommonCardResourceManager.GetcolorType(BestRarity), Color.White, 0.35f);
        if (_isTapped && _phase == Phase.Waiting) Spring();
        _patience?.Object.Destroy();
    }

    void Tap()
    {
        _lastTap = Clock.RealNow;
        if (_phase == Phase.Over || IsClosing) return;
        _sounds.PlayHaptic(_sounds.hapticsManager.GetConfigModel().gachaBoxOpening);
        _fall?.Finish();
        if (_phase <= Phase.Waiting)
        {
            if (!_isTapped) (_isTapped, _firstTap) = (true, Clock.RealNow);
            if (_phase == Phase.Falling) return;
            if (_rewards is not null) Spring();
            else _box.Rattle();
        }
        else if (_shown is not { } shown || !shown.Hurry()) Next();
    }

    /// <summary>
    /// Opens a free box as soon as the server has sent its contents. Until then, the player can leave, and finds the box where it was.
    /// </summary>
    IEnumerator<Wait> OpenWhenFilled(BoxesSessionInfo box)
    {
        var boxes = game.rewardBoxes;
        while (boxes.IsUnfilled(box))
        {
            var isAnswered = false;
            // End the action at once, so that the player can press the box again while the request is still running.
            Host.RunPlayerAction(() => game.serverGameState.DownloadSpecialBoxesInfo(_ => isAnswered = true)).End();
            yield return Wait.Until(() => isAnswered || !boxes.IsUnfilled(box));
            if (boxes.IsUnfilled(box)) yield return Wait.RealSeconds(BetweenRequests);
        }
        if (!IsClosing && !boxes.OpenBox(box, Fill)) OnClose();
    }

    /// <summary>Drops the box when its images are loaded, but at the latest after <see cref="MaxLoadSeconds"/>.</summary>
    IEnumerator<Wait> Fall()
    {
        var pictures = Host.Art.Load(_box.Look.Pictures.Concat(FirstPictures).Select(name => Host.Art[name]));
        var last = Clock.RealNow + MaxLoadSeconds;
        yield return Wait.Until(() => pictures.IsDone || Clock.RealNow > last);
        _fall = _box.Object.TweenPosition(Ground, FallSeconds).Ease(Easing.InQuad).InRealTime().Then(Land);
        // If the player has already tapped, the box lands at once.
        if (_isTapped) _fall.Finish();
    }

    void Land()
    {
        _phase = Phase.Waiting;
        _lastTap = Clock.RealNow;
        _box.Squash(5.5f);
        Stage.Object.ShakePosition(new(0, 12), 0.3f).InRealTime();
        _sounds.Play(Sounds.BoxLands);
        Puff(Ground, 14);
        if (_isTapped && _rewards is not null)
        {
            Spring();
            return;
        }
        Run(Rattle());

        IEnumerator<Wait> Rattle()
        {
            // The box rattles more and more strongly, with shorter pauses.
            for (var round = 0; _phase == Phase.Waiting; round++)
            {
                yield return Wait.RealSeconds(Math.Max(0.55f, 0.9f - 0.1f * round));
                if (_phase != Phase.Waiting) yield break;
                _box.Rattle(Math.Min(1, 0.5f + 0.12f * round));
                _sounds.Play(Sounds.BoxRattles, 0.6f);
            }
        }
    }

    /// <summary>Springs the box open and shows the first reward.</summary>
    void Spring()
    {
        _phase = Phase.Revealing;
        _sounds.Play(Sounds.BoxSprings);
        if (_box.Open() is { } lid) Throw(lid);
        Flash(BestRarity);
        Puff(_box.Mouth, 10);
        if (_box.Look.StepsAside) _box.Object.TweenPosition(Place(450, 1012), 0.35f).Ease(Easing.OutCubic).InRealTime();
        if (_rewards is null or [])
        {
            // There is nothing to show, so close the screen.
            _phase = Phase.Over;
            OnClose();
            return;
        }
        _ball = CountingBall.Build(Stage);
        _ball.Object.Position = Place(1704, 984);
        _ball.Object.Scale = Vector2.Zero;
        _ball.Object.TweenScale(1, 0.25f).Ease(Easing.OutBack).InRealTime();
        if (_rewards.Count > WorthSkipping) AddSkip();
        Next();
    }

    void Next()
    {
        _shown?.Leave();
        _shown = null;
        foreach (var bat in _bats) bat.Destroy();
        _bats.Clear();
        if (++_place >= _rewards!.Count)
        {
            Finish();
            return;
        }
        var left = _rewards.Count - _place - 1;
        _ball!.ShowCount(left);
        _box.Rattle(0.7f);
        _box.ShowCards(left);
        if (left < WorthSkipping) _skip?.Object.Destroy();
        _shown = new Reveal(this, _rewards[_place], _place);
    }

    /// <summary>Removes the box and the counting ball, and shows all rewards side by side.</summary>
    void Finish()
    {
        if (_phase == Phase.Over) return;
        _phase = Phase.Over;
        _shown?.Leave();
        _shown = null;
        _skip?.Object.Destroy();
        _ball?.Leave();
        var way = new Vector2(0, 620 + Host.View.Margin.Y);
        foreach (var it in (SceneObject?[])[_box.Object, _lid, _lidShadow])
            it?.TweenPosition(it.Position - way, 0.3f).Ease(Easing.InBack).InRealTime().Then(it.Destroy);
        _sounds.Play(Sounds.AllRewards);
        ShowAll(_rewards!);
    }

    void AddSkip()
    {
        var skip = this.Part("Skip", 200, 72).At(Place(1800, 0).X, Place(0, 84).Y);
        var word = skip.Words("box_skip", TextStyles.TextOnDark).Sized(130, 44).At(-18, 0);
        word.Align = Align.End;
        skip.Picture("icons/chevron-right", 36, 36).At(72, 0);
        _skip = skip.MakeButton(Finish);
        // The focus never moves here by itself, because Enter should bring the next reward.
        _skip.IsCostlyOrFinal = true;
    }

    /// <summary>
    /// Adds a notice that the server is slow to send the contents. The player can leave, and gets the rewards all the same.
    /// </summary>
    Area AddPatience()
    {
        var sheet = this.Part("Patience").At(0, 210);
        sheet.Words("box_waits", TextStyles.Heading with { Size = 40 }).Sized(1100, 60);
        sheet.SecondaryButton("box_later", OnClose).Sized(320, 96).At(0, -110);
        return sheet;
    }

    /// <summary>Lets the lid fly off, turn over in the air and land beside the box.</summary>
    void Throw(SceneObject lid)
    {
        const float Seconds = 0.55f;
        const float Height = 420;
        const float LastTurn = -12;
        _lid = lid;
        lid.SetParent(Stage.Object);
        // Draw the lid behind the box.
        lid.Order = _box.Object.Order;
        var shadow = _lidShadow = Stage.Picture("boxes/shadow").Object;
        shadow.Order = lid.Order;
        var to = Ground + _box.Look.LidPlace;
        (shadow.Position, shadow.Scale) = (to with { Y = Ground.Y + 2 }, Vector2.Zero);
        shadow.TweenScale(2.05f, Seconds).Ease(Easing.InQuad).InRealTime();
        var from = lid.Position;
        var turn = lid.Rotation;
        lid.TweenNumber(0, 1, Seconds, part =>
        {
            lid.Position = Vector2.Lerp(from, to, part) + new Vector2(0, 4 * Height * part * (1 - part));
            lid.Rotation = float.Lerp(turn, 360 + LastTurn, part);
        }).InRealTime().Then(() =>
        {
            if (lid.IsDestroyed) return;
            lid.PunchPosition(new(0, 22), 0.3f, 2).InRealTime();
            _sounds.Play(Sounds.LidLands, 0.7f);
            Puff(to with { Y = Ground.Y }, 8);
        });
    }
}
