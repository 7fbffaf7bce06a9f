using System.Globalization;

namespace Rimvale.Game;

/// <summary>The panel with a card's details: what it does, what the next level adds, and the button to upgrade or buy it.</summary>
/// <param name="from">The card on the screen below, if it is visible there. It flies from there into the panel.</param>
public sealed class CardInfoPanel(CardModel card, SceneObject? from = null) : DetailsPanel(from)
{
    const float CardScale = 1.36f;
    const float Tilt = 2;
    const float ButtonY = -248;

    /// <summary>The minimum number of steps in a long countdown of copies. The maximum is twice as many.</summary>
    const int UsualSteps = 50;
    /// <summary>How long each step of the countdown takes, in real seconds.</summary>
    const float StepSeconds = 0.02f;

    /// <summary>A panel with at least this many lines places them closer together.</summary>
    const int Many = 4;

    readonly List<CardsStatsItem> _stats = [];
    WagerGateWayInfo? _court;
    Area _place = null!;
    CardPicture _picture = null!;
    Area? _spares;
    Area? _lines;
    Button? _button;
    Particles _confetti = null!;
    Particles _sparks = null!;
    bool _isCelebrating;

    /// <summary>The card's level in a challenge, whatever level the player's own card has. Null outside challenges.</summary>
    public int? ChallengeLevel { get; init; }

    /// <summary>The store's offer, if the panel was opened from the store.</summary>
    public StoreDeal? Deal { get; init; }

    public override string panelName => RVConstants.CardInfoPanel;

    protected override float HeroScale => CardScale;

    GameSessionManager Session => game.gameSessionManager;

    int Level =>
        ChallengeLevel is { } level ? Math.Clamp(level, 1, Math.Max(1, card.cardUpgradeModels.Count)) : Session.GetCardLevel(card.CardID);

    bool IsOwned => Session.IsBoosterCardUnlocked(card.CardID);

    CardUpgradeModel? Next => ChallengeLevel is null && IsOwned ? card.GetNextUpgrade(Level) : null;

    bool HasCopies => Next is { } next && Session.GetCardCount(card.CardID) >= next.cardCount;

    /// <summary>
    /// Returns the numbers that are shown one after the other while an upgrade uses up copies, down to those that are left.
    /// </summary>
    public static IEnumerable<int> CountDown(int left, int paid)
    {
        var step = Math.Max(1, paid / UsualSteps);
        for (var more = paid; more > 0; more -= step) yield return left + more;
        yield return left;
    }

    protected override void OnCreated()
    {
        BuildSheet(CommonCardResourceManager.GetcolorType(card.cardTypeEnum), -370, 8);
        AddTag($"rarity_{card.cardTypeEnum.ToString().ToLowerInvariant()}",
            CommonCardResourceManager.GetDarkColorTypeList(card.cardTypeEnum));
        if (card.cardbehaviour != Cardbehaviour.None)
            AddTag($"behaviour_{card.cardbehaviour.ToString().ToLowerInvariant()}", ColorOf(card.cardbehaviour));
        _court = Session.GetWagerGateWayInfo(Codes.GetSecondPartOfCodeSeperatedByDash(card.roomUnlock));
        AddTag(Wording.Plain($"{_court?.Name} +"), Palette.Dusk);
        AddDescription(card.Description);

        _place = Hero.Part("Card");
        (_place.Object.Scale, _place.Object.Rotation) = (new(CardScale), Tilt);
        DrawCard();
        Show();
        AddFeast();
        Listen(Session.onHudValuesChanged, Refresh);
        Listen(Session.OnCollectionChanged, Refresh);
        if (Deal is { } deal) Listen(deal.PurchaseUpdate, Refresh);
        // Epic and legendary frames have an ornament where the animal would sit, so the animal sits further left.
        var seat = card.cardTypeEnum is CARD_BALL_TYPE.EPIC or CARD_BALL_TYPE.LEGENDRAY ? -112 : -40;
        AddAnimal(game.menuResourceManagement.GetAnimal(_court), seat, CardPicture.Height / 2 * CardScale - 8);
    }

    protected override void OnArrived() => ShowSpares();

    static Color ColorOf(Cardbehaviour behaviour) => behaviour switch
    {
        Cardbehaviour.Attack => Color.FromHex("#D93560"),
        Cardbehaviour.Booster => Color.FromHex("#1F9E4B"),
        Cardbehaviour.Risk => Color.FromHex("#D9520A"),
        _ => Color.FromHex("#1D7FC4"),
    };

    void Refresh()
    {
        // The upgrade animation updates everything step by step.
        if (_isCelebrating) return;
        DrawCard();
        Show();
    }

    void DrawCard()
    {
        _place.Object.Find(card.CardID)?.Destroy();
        _picture = CardPicture.Build(_place, game, card);
        if (ChallengeLevel is not null) _picture.WithLevel(Level);
        else _picture.WithState();
    }

    /// <summary>Rebuilds the lines and the button.</summary>
    void Show()
    {
        _lines?.Object.Destroy();
        _stats.Clear();
        _lines = Sheet.Part("Lines");
        var stats = CardStat.Of(card, Level, HasCopies, game.rgVDDataHolder.RGMasterValues, LocalizationManager.Of(Host));
        var step = stats.Count < Many ? 80f : 56f;
        var first = step * (stats.Count - 1) / 2;
        for (var i = 0; i < stats.Count; i++)
        {
            var y = first - step * i;
            _stats.Add(_lines.Part(stats[i].Key, PaperWidth, step).At(PaperX, y).Object.Add(new CardsStatsItem(game, stats[i])));
            if (i > 0)
                _lines.Part("Line", PaperWidth - 8, 3)
                    .At(PaperX, y + step / 2).Object.Add(new Box { Color = Palette.Ink.WithAlpha(0.12f) });
        }
        ShowButton();
    }

    void ShowButton()
    {
        var last = _button;
        _button = null;
        if (Deal is { } deal) _button = AddDealButton(Sheet, deal).At(PaperX, ButtonY);
        else if (Next is { } next) _button = AddUpgrade(next);
        else if (ChallengeLevel is null && IsOwned) Say("highest_level", LineStyle with { Size = 36 });
        else if (ChallengeLevel is null)
            Say(new("card_found", Parameter: (_court?.Index ?? 0) + 1), LineStyle with { Fill = Palette.DeepMist });
        last?.Object.Destroy();

        void Say(Wording words, TextStyle style) => _lines!.Words(words, style).Sized(PaperWidth, 56).At(PaperX, ButtonY);
    }

    Button AddUpgrade(CardUpgradeModel next)
    {
        var button = AddPriceButton(Sheet, new("upgrade_to", Parameter: Level + 1), SG_COST_TYPE.COINS, next.coinsCost, Upgrade)
            .At(PaperX, ButtonY);
        if (!HasCopies) button.Look = button.Look! with { Color = ButtonLook.Disabled };
        return button;
    }

    void Upgrade()
    {
        if (Next is not { } next) return;
        if (!HasCopies)
        {
            SoundManager.Of(Host).playSound(SoundId.SOUND_ID_FEEDBACK_NAGATIVE);
            _button!.Tooltip("tip_collect_more");
            return;
        }
        // The upgrade changes the session at once. Meanwhile Refresh must do nothing, because the animation shows the changes.
        _isCelebrating = true;
        var isDone = false;
        try
        {
            game.CardUpgrades.UpgradeCard(card.CardID, status => isDone = status == CardUpgradeEvent.OnUpgradeSuccess);
        }
        finally
        {
            _isCelebrating = isDone;
        }
        if (!isDone) return;
        var feast = Run(Celebrate(next.cardCount));
        // Keep the button locked until the animation ends.
        Host.CurrentAction?.Await(feast);
    }

    /// <summary>
    /// Animates an upgrade: the card turns over to its new level, the copies count down, each gain jumps into its value, and the card leaps
    /// at the player.
    /// </summary>
    IEnumerator<Wait> Celebrate(int paid)
    {
        const float BetweenGains = 0.5f;
        var sounds = SoundManager.Of(Host);
        try
        {
            CollectSpares();
            yield return Wait.For(_place.Object.TweenScale(new Vector2(0, CardScale * 1.06f), 0.14f).Ease(Easing.InQuad).InRealTime());
            var left = Session.GetCardCount(card.CardID);
            DrawCard();
            _picture.ShowCopies(left + paid);
            sounds.playSound(SoundId.SOUND_ID_SFX_RIMVALE_SELECT_CARD);
            yield return Wait.For(_place.Object.TweenScale(CardScale, 0.22f).Ease(Easing.OutBack).InRealTime());

            if (Next is not null) yield return Wait.For(Run(CountCopies(CountDown(left, paid).ToArray())));

            yield return Wait.RealSeconds(0.3f);
            var note = SoundId.SOUND_ID_RIMVALE_STAR_1;
            foreach (var stat in _stats.Where(static stat => stat.HasGain).ToArray())
            {
                yield return Wait.For(stat.Run(stat.StartAnimation()));
                sounds.playSound(note);
                if (note < SoundId.SOUND_ID_RIMVALE_STAR_3) note++;
                yield return Wait.RealSeconds(BetweenGains);
            }

            Hero.Object.Order = Object.Children.Count;
            sounds.playSound(SoundId.SOUND_ID_REWARDS_CLAIM);
            _sparks.Burst(26);
            _confetti.Burst(60);
            yield return Wait.For(Hero.Object.TweenScale(1.28f, 0.2f).Ease(Easing.OutQuad).InRealTime());
            yield return Wait.For(Hero.Object.TweenScale(1, 0.3f).Ease(Easing.OutBack).InRealTime());
        }
        finally
        {
            AfterCompletingAllAnims();
        }
    }

    IEnumerator<Wait> CountCopies(int[] numbers)
    {
        var (begin, seen) = (Clock.RealNow, -1);
        while (seen < numbers.Length - 1)
        {
            var place = Math.Min((int)((Clock.RealNow - begin) / StepSeconds), numbers.Length - 1);
            // Play a click for every fourth number.
            if (place / 4 != seen / 4) SoundManager.Of(Host).playSound(SoundId.SOUND_ID_TIMETICK, 0.5f);
            if (place != seen) _picture.ShowCopies(numbers[place]);
            seen = place;
            yield return Wait.NextFrame;
        }
    }

    /// <summary>Updates the panel once the upgrade animation has ended.</summary>
    void AfterCompletingAllAnims()
    {
        _isCelebrating = false;
        if (!IsActiveInHierarchy || IsClosing) return;
        Refresh();
        ShowSpares();
    }

    /// <summary>Fans out two copies behind the card if the player has enough for the next level.</summary>
    void ShowSpares()
    {
        if (_spares is not null || !HasCopies || Deal is not null) return;
        _spares = Hero.Part("Spares").At(0, -260);
        _spares.Object.Order = 0;
        foreach (var turn in (float[])[10, -8])
        {
            var arm = _spares.Part("Spare").Object;
            var spare = CardPicture.Build(arm.Get<Area>(), game, card).At(0, 260);
            spare.Object.Scale = new(CardScale * 0.97f);
            arm.Rotation = Tilt;
            arm.TweenRotation(turn, 0.3f).Ease(Easing.OutBack).InRealTime();
        }
    }

    /// <summary>Folds the two copies back behind the card and removes them, because the upgrade uses them up.</summary>
    void CollectSpares()
    {
        if (_spares is not { } spares) return;
        _spares = null;
        foreach (var arm in spares.Object.Children) arm.TweenRotation(Tilt, 0.14f).Ease(Easing.InQuad).InRealTime();
        spares.After(0.14f, spares.Object.Destroy);
    }

    void AddFeast()
    {
        _sparks = Hero.Object.Add("Sparks").Add(new Particles
        {
            Pictures = [Host.Art["match/spark"]], PlaysAtOnce = false, IsInRealTime = true, Radius = 150, Speed = (300, 900),
            Drag = 2.5f, Life = (0.5f, 0.9f),
            Size = (0.8f, 1.8f), Sizes = new Curve((0, 0.2f), (0.15f, 1), (1, 0)), Spin = (-90, 90),
        });
        _confetti = Hero.Object.Add("Confetti").Add(new Particles
        {
            Pictures = Confetti.PicturesOf(Host), PlaysAtOnce = false, IsInRealTime = true,
            Radius = 120, Direction = (30, 150), Speed = (500, 1400), Gravity = new(0, -900), Drag = 1.4f, Life = (1.6f, 2.6f),
            Rotation = (0, 360), Spin = (-300, 300),
        });
    }
}
