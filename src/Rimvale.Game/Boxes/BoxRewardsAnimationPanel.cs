using Rimvale.Rules.Cards;

namespace Rimvale.Game;

/// <summary>
/// Opens a box, wherever it comes from: <c>BoxRewardsAnimationPanel.Open(game, new(boxType, rewards))</c>. It falls on to the court and rattles until a
/// tap opens it. Each further tap brings the next reward, the rarest last, and in the end all of them lie side by side. Every tap counts at once,
/// whatever is still moving, and nothing here waits for anything but the player.
/// </summary>
public sealed class BoxRewardsAnimationPanel(BoxRewardsAnimationModel model) : RewardScreen, IPointerDown, IKeyStroke
{
    enum Phase { Falling, Waiting, Revealing, Over }

    // Real seconds.
    const float FallSeconds = 0.3f;
    const float LeapSeconds = 0.35f;
    const float LeaveSeconds = 0.15f;
    const float HintSeconds = 3;
    const float PatienceSeconds = 1.5f;

    const float MostLoadSeconds = 1;

    const float RevealScale = 1.34f;

    /// <summary>How many rewards there must be left for a way past them.</summary>
    const int WorthSkipping = 2;

    static readonly Vector2 Ground = Place(960, 1012);
    static readonly Vector2 Middle = Place(960, 396);

    static readonly string[] FirstPictures = ["opening/floor", "home/mountains", "home/town", "effects/puff", "icons/coin"];

    static readonly string[] RewardPictures =
    [
        "cards/back", "cards/shadow", "cards/level", "cards/copies-track", "cards/copies-fill", "cards/copies-fill-ready", "cards/copies-mark",
        "cards/copies-mark-ready", "cards/mark-attack", "cards/mark-booster", "cards/mark-modify", "cards/mark-risk", "kit/square-confirm", "home/price-cut",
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

    /// <summary>The opening that goes on, above everything else.</summary>
    public static BoxRewardsAnimationPanel Open(MainGameHandler game, BoxRewardsAnimationModel model) =>
        RVPopupCanvas.Of(game.Host).InstantiateGameobject(new BoxRewardsAnimationPanel(model), enableBlackLayer: false);

    /// <summary>Opens one of the player's own boxes, for gems if it isn't ready. Answers whether it can be.</summary>
    /// <param name="price">What the player said yes to, if they were asked.</param>
    public static bool Open(MainGameHandler game, BoxesSessionInfo box, int? price = null, Action? closed = null)
    {
        BoxRewardsAnimationPanel? screen = null;
        IReadOnlyList<BoxRewardsInfo>? rewards = null;
        if (!game.rewardBoxes.OpenBox(box, found =>
            {
                rewards = found;
                if (screen.IfAlive() is { IsClosing: false } waiting) waiting.Fill(found);
                // The player didn't want to wait for the server. They see at home what it brought.
                else if (screen is not null) game.gameSessionManager.UpdateHUDUI();
            }, price))
            return false;
        screen = Open(game, new(box.box_type, rewards) { courtID = box.entity_id, DestroyBoxAction = closed });
        return true;
    }

    public void OnPointerDown(Pointer pointer) => Tap();

    public bool OnKeyStroke(Stroke stroke)
    {
        if (_phase == Phase.Over || stroke.Key is not (Key.Enter or Key.Space)) return false;
        Tap();
        return true;
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        _sounds = SoundManager.Of(Host);
        var boxes = game.commonBoxTextureManager;
        // The boxes of the first lessons come from no court.
        var court = CommonBoxTextureManager.IsTutorialBox(model.boxType) ? null : game.gameSessionManager.GetWagerGateWayInfo(model.courtID);
        WriteTitle(boxes.GetRewardBoxName(model.boxType), court is null ? null : new("menu_court", Parameter: new object[] { court.Index + 1, court.Name }));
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
        // Those who don't know yet are told.
        var isWaiting = _phase == Phase.Waiting && !_isTapped || _phase == Phase.Revealing && CommonBoxTextureManager.IsTutorialBox(model.boxType);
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

    /// <summary>The box knows what is in it. If the player wants it open, it opens now.</summary>
    public void Fill(IReadOnlyList<BoxRewardsInfo> rewards)
    {
        // Within its kind, the rarest comes last.
        _rewards = [.. rewards.OrderBy(KindOf).ThenBy(reward => RankOf(RewardItem.RarityOf(game, reward)))];
        // Whoever taps fast mustn't be faster than the pictures.
        var pictures = _rewards.SelectMany(reward => RewardItem.PicturesOf(game, reward)).Concat(RewardPictures.Select(name => Host.Art[name]));
        Host.Art.Load(pictures.Distinct(), RevealScale);
        // Who looks closely sees it in the light below the lid.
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

    /// <summary>It falls when it can be seen, and in any case soon.</summary>
    IEnumerator<Wait> Fall()
    {
        var pictures = Host.Art.Load(_box.Look.Pictures.Concat(FirstPictures).Select(name => Host.Art[name]));
        var last = Clock.RealNow + MostLoadSeconds;
        yield return Wait.Until(() => pictures.IsDone || Clock.RealNow > last);
        _fall = _box.Object.TweenPosition(Ground, FallSeconds).Ease(Easing.InQuad).InRealTime().Then(Land);
        // Who can't wait needn't.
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
            // It gets more and more impatient.
            for (var round = 0; _phase == Phase.Waiting; round++)
            {
                yield return Wait.RealSeconds(Math.Max(0.55f, 0.9f - 0.1f * round));
                if (_phase != Phase.Waiting) yield break;
                _box.Rattle(Math.Min(1, 0.5f + 0.12f * round));
                _sounds.Play(Sounds.BoxRattles, 0.6f);
            }
        }
    }

    /// <summary>The lid flies, light streams out, and the first reward is on its way.</summary>
    void Spring()
    {
        _phase = Phase.Revealing;
        _sounds.Play(Sounds.BoxSprings);
        if (_box.Open() is { } lid) Throw(lid);
        Flash(BestRarity);
        Puff(_box.Mouth, 10);
        if (_box.Look.StepsAside) _box.Object.TweenPosition(Place(540, 1012), 0.35f).Ease(Easing.OutCubic).InRealTime();
        if (_rewards is null or [])
        {
            // Nothing to see, and nothing to wait for.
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
        _ball!.Count(left);
        _box.Rattle(0.7f);
        _box.ShowCards(left);
        if (left < WorthSkipping) _skip?.Object.Destroy();
        _shown = new Reveal(this, _rewards[_place], _place);
    }

    /// <summary>Box and ball go, and everything lies side by side.</summary>
    void Finish()
    {
        if (_phase == Phase.Over) return;
        _phase = Phase.Over;
        _shown?.Leave();
        _shown = null;
        _skip?.Object.Destroy();
        _ball?.Leave();
        foreach (var it in (SceneObject?[])[_box.Object, _lid, _lidShadow])
            it?.TweenPosition(it.Position - new Vector2(0, 620), 0.3f).Ease(Easing.InBack).InRealTime().Then(it.Destroy);
        _sounds.Play(Sounds.AllRewards);
        ShowAll(_rewards!);
    }

    void AddSkip()
    {
        var skip = this.Part("Skip", 200, 72).At(Place(1800, 0).X, Place(0, 84).Y);
        var word = skip.Words("box_skip", TextStyles.TextOnDark).Sized(130, 44).At(-18, 0);
        word.Align = Align.End;
        skip.Picture("icons/chevron-right", 36, 36).At(72, 0);
        _skip = skip.Pressable(Finish);
    }

    /// <summary>Without the server nobody knows what is in it. The player needn't wait for that: it will be theirs anyway.</summary>
    Area AddPatience()
    {
        var sheet = this.Part("Patience").At(0, 210);
        sheet.Words("box_waits", TextStyles.Heading with { Size = 40 }).Sized(1100, 60);
        sheet.SecondaryButton("box_later", OnClose).Sized(320, 96).At(0, -110);
        return sheet;
    }

    /// <summary>The lid turns over in the air and lands beside the box.</summary>
    void Throw(SceneObject lid)
    {
        const float Seconds = 0.55f;
        const float Height = 420;
        const float LastTurn = -12;
        _lid = lid;
        lid.MoveBelow(Stage.Object);
        // It lands behind the box.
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

    void Puff(Vector2 at, int count)
    {
        var dust = Stage.Object.Add("Dust");
        dust.Position = at;
        dust.Add(new Particles
        {
            Pictures = [Host.Art["effects/puff"]], Bursts = [(0, count)], Duration = 0.1f, IsInRealTime = true, Room = new(320, 10), Direction = (10, 170),
            Speed = (80, 420), Drag = 4, Life = (0.35f, 0.7f), Size = (0.12f, 0.34f), Sizes = new((0, 0.6f), (1, 1.5f)),
            Colors = new((0, Color.White.WithAlpha(0.5f)), (1, Color.Transparent)), Rotation = (0, 360), Spin = (-60, 60),
        });
        After(dust, 1);
    }

    void After(SceneObject it, float seconds) => it.TweenNumber(0, 1, seconds, static _ => { }).InRealTime().Then(it.Destroy);

    /// <summary>More of them than the heap can hold.</summary>
    void Shower(Picture picture)
    {
        var shower = Stage.Object.Add("Shower");
        shower.Position = Middle;
        shower.Add(new Particles
        {
            Pictures = [picture], Bursts = [(0, 14)], Duration = 0.1f, IsInRealTime = true, Radius = 90, Direction = (35, 145), Speed = (700, 1300),
            Gravity = new(0, -2800), Life = (1, 1.3f), Size = (0.4f, 0.75f), Rotation = (0, 360), Spin = (-300, 300),
        });
        After(shower, 1.6f);
    }

    void Celebrate(CARD_BALL_TYPE rarity)
    {
        var isLegendary = rarity == CARD_BALL_TYPE.LEGENDRAY;
        var confetti = Stage.Object.Add("Confetti");
        confetti.Position = Middle;
        confetti.Add(new Particles
        {
            Pictures = [.. Enumerable.Range(1, 7).Select(number => Host.Art[$"match/confetti-{number}"])],
            Bursts = isLegendary ? [(0, 90), (0.35f, 50)] : [(0, 50)], Duration = 0.4f, IsInRealTime = true, Radius = 60, Direction = (0, 360),
            Speed = (300, 1500), Gravity = new(0, -620), Drag = 1.5f, Life = (2, 3.6f), Size = (0.9f, 1.5f), Rotation = (0, 360), Spin = (-320, 320),
        });
        After(confetti, 4.5f);
    }

    /// <summary>Two flights of bats come along with the vampire.</summary>
    void LetBatsOut()
    {
        ReadOnlySpan<(Vector2 At, float Scale)> flights = [(Place(664, 250), 1.5f), (Place(1300, 560), 1.1f)];
        foreach (var (at, scale) in flights)
        {
            var bats = Put("courts/castle/bats", 960, 420).Object;
            bats.Scale = Vector2.Zero;
            bats.TweenScale(new Vector2(at.X < 0 ? scale : -scale, scale), 0.5f).Ease(Easing.OutBack).InRealTime();
            bats.TweenPosition(at, 0.6f).Ease(Easing.OutCubic).InRealTime()
                .Then(() => bats.TweenPosition(at + new Vector2(0, 26), 0.9f).Ease(Easing.InOutQuad).BackAndForth().InRealTime());
            _bats.Add(bats);
        }
    }

    /// <summary>A reward on its way out of the box. What is rare lies face down first, and makes the player wait a little.</summary>
    sealed class Reveal
    {
        readonly BoxRewardsAnimationPanel _screen;
        readonly BoxRewardsInfo _info;
        readonly int _number;
        readonly CARD_BALL_TYPE _rarity;
        readonly SceneObject _holder;
        readonly SceneObject? _back;
        readonly RewardItem _item;
        Tween? _suspense;
        Voice? _rise;

        public Reveal(BoxRewardsAnimationPanel screen, BoxRewardsInfo info, int number)
        {
            (_screen, _info, _number) = (screen, info, number);
            _rarity = info.rewardType == SG_REWARD_TYPE.COINS ? CARD_BALL_TYPE.LEGENDRAY : RewardItem.RarityOf(screen.game, info);
            var sheet = screen.Part("Reveal");
            _holder = sheet.Object;
            _holder.WorldPosition = screen._box.Mouth;
            _holder.Scale = new(0.3f);
            _item = RewardItem.Build(sheet, screen.game, info, isTile: false);
            if (info.rewardType == SG_REWARD_TYPE.CARD)
            {
                _back = sheet.Picture("cards/back").Object;
                _back.Position = Vector2.Zero;
                _item.Object.IsOn = false;
            }
            _holder.TweenPosition(Middle, LeapSeconds).Ease(Easing.OutBack).InRealTime();
            _holder.TweenScale(RevealScale, LeapSeconds).Ease(Easing.OutBack).InRealTime();
            if (Wait is var seconds and > 0) BeginSuspense(seconds);
            else Turn(0.08f);
        }

        /// <summary>How long it lies face down.</summary>
        float Wait => _back is null ? 0 : _rarity switch
        {
            CARD_BALL_TYPE.EPIC => 0.8f,
            CARD_BALL_TYPE.LEGENDRAY => 1.3f,
            _ => 0,
        };

        /// <summary>Ends the waiting. Answers whether there was any.</summary>
        public bool Hurry()
        {
            if (_suspense is not { IsDone: false }) return false;
            _suspense.Finish();
            return true;
        }

        public void Leave()
        {
            _suspense?.Stop();
            _rise?.Stop(0.05f);
            _holder.StopTweens();
            _holder.TweenRotation(24, LeaveSeconds).InRealTime();
            _holder.TweenScale(0.3f, LeaveSeconds).Ease(Easing.InQuad).InRealTime();
            _holder.TweenPosition(Place(-160, -120), LeaveSeconds).Ease(Easing.InQuad).InRealTime().Then(_holder.Destroy);
        }

        void BeginSuspense(float seconds)
        {
            _screen.Darken();
            _rise = _screen._sounds.Play(Sounds.Suspenseful[_rarity == CARD_BALL_TYPE.LEGENDRAY ? 1 : 0]);
            _suspense = _back!.TweenNumber(0, 1, seconds, part =>
            {
                _back!.Rotation = 5 * part * MathF.Sin(part * seconds * 60);
                _back.Scale = new(1 + 0.08f * part * part);
            }).Delay(LeapSeconds * 0.6f).InRealTime().Then(() => Turn(0));
            _screen.Shine(_rarity, 0.5f);
        }

        /// <summary>Turns over, and is what it is.</summary>
        void Turn(float delay)
        {
            const float Seconds = 0.22f;
            _rise?.Stop(0.05f);
            if (_back is null)
            {
                _holder.Rotation = -14;
                _holder.TweenRotation(0, LeapSeconds).Ease(Easing.OutBack).InRealTime();
                _holder.TweenNumber(0, 1, 0.12f, static _ => { }).InRealTime().Then(Tell);
                return;
            }
            var isTold = false;
            _back.Rotation = 0;
            _item.Object.Rotation = 3;
            _back.TweenNumber(0, 1, Seconds, part =>
            {
                var width = Math.Max(0.02f, MathF.Abs(MathF.Cos(part * MathF.PI)));
                _back.Scale = _item.Object.Scale = new(width, 1);
                _back.IsOn = part < 0.5f;
                _item.Object.IsOn = part >= 0.5f;
                if (part < 0.5f || isTold) return;
                isTold = true;
                Tell();
            }).Delay(delay).InRealTime();
        }

        /// <summary>Light, sound and everything else that a reward deserves.</summary>
        void Tell()
        {
            var sounds = _screen._sounds;
            _item.Announce();
            _screen.Shine(_rarity);
            sounds.playSound(_info.rewardType switch
            {
                SG_REWARD_TYPE.COINS => SoundId.SOUND_ID_BOX_OPEN_COINS,
                SG_REWARD_TYPE.CASH => SoundId.SOUND_ID_BOX_OPEN_GEMS,
                SG_REWARD_TYPE.BALL => SoundId.SOUND_ID_BOX_OPEN_BALL,
                _ => SoundId.SOUND_ID_BOX_OPEN_CARD,
            }, 0.7f);
            if (_info.rewardType is SG_REWARD_TYPE.COINS or SG_REWARD_TYPE.CASH)
                _screen.Shower(_screen.game.commonCardResourceManager.GetCoinOrGemIcon(_info.rewardType)!);
            if (_info.rewardType is SG_REWARD_TYPE.COINS or SG_REWARD_TYPE.CASH || RankOf(_rarity) < RankOf(CARD_BALL_TYPE.EPIC))
            {
                // Each reward is a step higher than the one before.
                sounds.Play(Sounds.RewardSteps[Math.Min(_number, Sounds.RewardSteps.Count - 1)], 0.8f);
                return;
            }
            _screen.Flash(_rarity);
            _screen.Celebrate(_rarity);
            _screen.Stage.Object.ShakePosition(new(10, 14), 0.4f).InRealTime();
            sounds.Play(_rarity == CARD_BALL_TYPE.LEGENDRAY ? Sounds.LegendaryReward : Sounds.EpicReward);
            if (_screen.game.gameSessionManager.GetCard(_info.id)?.type == CARD_TYPE.VAMPIRE_BUCKETS) _screen.LetBatsOut();
        }
    }
}
