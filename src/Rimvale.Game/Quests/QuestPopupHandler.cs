namespace Rimvale.Game;

/// <summary>
/// The panel with all quests: the daily ones below a string of lights, and below them a row with all others. The free box is beside that
/// row.
/// </summary>
public sealed class QuestPopupHandler : VaziRiza
{
    // Positions from the middle of the screen, widths and distances, in points.
    const float Left = -676;
    const float DailyY = 56;
    const float PrizeX = 548;
    const float WireY = 272;
    const float Hook = 416;
    const float FirstCard = Left + 100;
    const float DailyRoom = 1080;
    const float DailyStep = 216;
    const float WideStep = 448;
    const float FreeBoxY = -312;

    /// <summary>The delay between two cards that turn over one after the other, or between two lights, in seconds.</summary>
    const float Step = 0.08f;

    static readonly TextStyle HeadingStyle = TextStyles.Text with { Size = 36, Weight = FontWeight.Bold };

    readonly Dictionary<string, (string Look, string Quest, QuestItem Card)> _cards = [];
    readonly List<(SceneObject Light, Sprite Glow)> _bulbs = [];
    Area _lights = null!;
    Area? _clock;
    long _end;
    ScrollView _row = null!;
    Label _allTime = null!;

    public override string panelName => RVConstants.Quest_Panel;

    public override bool dismissPopupWithoutsideTouch => true;

    /// <summary>The button of the first reward that can be claimed.</summary>
    public Button? FirstClaim =>
        _cards.Values.Select(static card => card.Card.ClaimButton).FirstOrDefault(static button => button.IsAlive());

    RVQuestDataManager Quests => game.quests;

    protected internal override PlayUiAnimation MakeMotion() => new HangingMotion(Hook);

    public override void OnClose()
    {
        if (IsClosing) return;
        base.OnClose();
        game.adManager.ShowInterstitialAd(AdPlacement.OnQuestClose, isPaced: true);
    }

    protected override void OnCreated()
    {
        var board = this.Part("Board", 1472, 920).At(0, -32);
        board.TakesTouches = true;
        board.Picture("kit/panel-shadow").Filling(0, 16, 0, -16);
        board.Picture("quests/board").Filling();
        this.Picture("quests/clip").At(0, Hook + 18);
        this.Words("quests", TextStyles.Heading).Sized(400, 70).At(-3, Hook + 1);
        this.RoundButton("icons/cross", "danger", OnClose).At(716, 404).IsCloseButton = true;

        this.Words("quests_today", HeadingStyle).Sized(500, 48).At(Left + 250, 328).Align = Align.Start;
        _allTime = this.Words("quests_all_time", HeadingStyle).Sized(500, 48).At(Left + 250, -184);
        _allTime.Align = Align.Start;
        _lights = this.Part("Lights");
        _row = this.SideScroll(1088, 200).At(-140, -312);
        AddFade();
        this.Part("FreeBox", 256, 184).At(PrizeX, FreeBoxY).Object.Add(new FreeBox(game, isSmall: true));

        Listen(Quests.OnQuestDataUpdated, Refresh);
        Show();
    }

    void Refresh()
    {
        var before = FindPinned();
        var pin = before?.Pin!.WorldPosition;
        Show();
        if (pin is { } place && FindPinned() is { } now && now != before) now.BringPin(place);
        // Close the panel when the rewards of all quests have been claimed.
        if (Quests.Daily.Concat(Quests.AllTime).All(static quest => quest.claim_status)) OnClose();
    }

    QuestItem? FindPinned() =>
        _cards.Values.Select(static card => card.Card).FirstOrDefault(static card => card.IsAlive() && card.Pin is not null);

    void Show()
    {
        var prize = Quests.Daily.FirstOrDefault(static quest => quest.Details.eventType == QuestEventType.COMPLETE_ALL);
        var daily = Quests.Daily.Where(quest => quest != prize).ToList();
        // First the quests that can be claimed, then those with a time limit, then the others, and at the end those that have been claimed.
        var wide = Quests.AllTime.OrderBy(static quest => quest.claim_status ? 3 : quest.IsFinished ? 0 : quest.end_time > 0 ? 1 : 2)
            .ToList();
        var main = daily.Append(prize).Concat(wide).FirstOrDefault(static quest => quest is { IsReadyToClaim: true });

        var step = Math.Min(DailyStep, DailyRoom / Math.Max(1, daily.Count));
        for (var i = 0; i < daily.Count; i++)
            Put(this, $"daily {i}", daily[i], QuestItem.Shape.Daily, daily[i] == main, new(FirstCard + step * i, DailyY), Step * i);
        if (prize is not null) Put(this, "prize", prize, QuestItem.Shape.Prize, prize == main, new(PrizeX, DailyY), Step * daily.Count);
        for (var i = 0; i < wide.Count; i++)
            Put(_row.Content, $"wide {i}", wide[i], QuestItem.Shape.Wide, wide[i] == main,
                new(8 + WideStep * i + QuestItem.SizeOf(QuestItem.Shape.Wide).X / 2, 0), Step * Math.Min(i, 3));
        _row.Content.Width = WideStep * wide.Count;
        _allTime.Object.IsOn = wide is not [];
        _allTime.Object.Get<TextLocalizer>().Wording = wide.Exists(static quest => quest is { end_time: > 0, claim_status: false })
            ? "quests_more"
            : "quests_all_time";
        Remove(key => key == "prize" && prize is null || IsBeyond(key, "daily ", daily.Count) || IsBeyond(key, "wide ", wide.Count));
        ShowLights([.. daily.Select(static quest => quest.IsFinished)], step, prize is not null);
        ShowClock();

        static bool IsBeyond(string key, string kind, int count) =>
            key.StartsWith(kind, StringComparison.Ordinal) && int.Parse(key.AsSpan(kind.Length), null) >= count;
    }

    /// <summary>Shows a quest's card at a place on the board. If another quest was there before, the card turns over.</summary>
    void Put(IUIParent on, string key, UserQuests quest, QuestItem.Shape shape, bool isMain, Vector2 place, float delay)
    {
        var look = $"{quest.end_time} {quest.progress} {quest.claim_status} {isMain} {Quests.Tracked == quest} {place}";
        var isKnown = _cards.TryGetValue(key, out var before);
        if (isKnown && before.Look == look && before.Quest == quest.quest_id) return;
        before.Card?.Object.Destroy();
        var size = QuestItem.SizeOf(shape);
        var area = on.Part(key, size.X, size.Y);
        if (shape == QuestItem.Shape.Wide) area.AtLeft(place.X - size.X / 2);
        else area.At(place.X, place.Y);
        var card = area.Object.Add(new QuestItem(game, quest, shape, isMain));
        if (isKnown
            && (before.Quest != quest.quest_id
                || !quest.claim_status && !before.Look.StartsWith($"{quest.end_time} ", StringComparison.Ordinal)))
            card.TurnOver(delay);
        _cards[key] = (look, quest.quest_id, card);
        // Keep the lights in front of the cards.
        _lights.Object.Order = Object.Children.Count;
    }

    void Remove(Func<string, bool> isGone)
    {
        foreach (var key in _cards.Keys.Where(isGone).ToList())
        {
            _cards[key].Card.Object.Destroy();
            _cards.Remove(key);
        }
    }

    void ShowClock()
    {
        if (_end == Quests.DailyEnd) return;
        _end = Quests.DailyEnd;
        _clock?.Object.Destroy();
        _clock = this.Part("Clock").At(-Left, 326);
        var time = TimeLeft.Build(_clock, game, _end, "quests_new_in", TextStyles.Text with { Weight = FontWeight.SemiBold });
        (time.Object.Get<Area>().Pivot, time.Object.Position) = (new(1, 0.5f), Vector2.Zero);
    }

    /// <summary>
    /// Updates the string of lights. Each daily quest has a light, which is on when the quest is done. The wire leads to the quest for
    /// finishing all of them.
    /// </summary>
    void ShowLights(IReadOnlyList<bool> areDone, float step, bool hasPrize)
    {
        if (_bulbs.Count != areDone.Count) HangLights(areDone.Count, step, hasPrize);
        for (var (i, order) = (0, 0); i < areDone.Count; i++)
        {
            var (light, glow) = _bulbs[i];
            if (light.IsOn == areDone[i]) continue;
            light.IsOn = areDone[i];
            glow.TweenAlpha(areDone[i] ? 1 : 0, 0.25f).Delay(0.3f + Step * order).InRealTime();
            if (!areDone[i]) continue;
            light.Scale = Vector2.Zero;
            light.TweenScale(1, 0.25f).Ease(Easing.OutBack).Delay(0.3f + Step * order++).InRealTime();
        }
    }

    void HangLights(int count, float step, bool hasPrize)
    {
        const float Sag = 11;
        _lights.Object.Destroy();
        _lights = this.Part("Lights");
        _bulbs.Clear();
        List<Vector2> hooks = [new(-710, WireY + 16), .. Enumerable.Range(0, count).Select(i => new Vector2(FirstCard + step * i, WireY))];
        if (hasPrize) hooks.Add(new(PrizeX - 124, WireY - 36));
        var glows = hooks.Skip(1).Take(count).Select(place => Hang("home/bulb-glow", place, 0.9f)).ToList();
        _lights.Part("Wire").Object.Add(new Line
        {
            Width = 6,
            Color = Palette.Ink,
            Points = [.. hooks.Zip(hooks.Skip(1))
                .SelectMany(static part => Enumerable.Range(0, 13).Select(point => Between(part.First, part.Second, point / 12f)))],
        });
        for (var i = 0; i < count; i++)
        {
            Hang("home/bulb", hooks[i + 1], 1);
            var light = Hang("home/bulb-lit", hooks[i + 1], 1).Object;
            (light.IsOn, glows[i].Alpha) = (false, 0);
            _bulbs.Add((light, glows[i]));
        }

        Sprite Hang(string picture, Vector2 place, float scale)
        {
            var it = _lights.Picture(picture);
            (it.Object.Position, it.Object.Scale) = (place, new(scale));
            return it;
        }

        static Vector2 Between(Vector2 from, Vector2 to, float part) =>
            Vector2.Lerp(from, to, part) - new Vector2(0, 4 * Sag * part * (1 - part));
    }

    /// <summary>Adds a gradient with which the cards of the row fade out next to the free box.</summary>
    void AddFade()
    {
        var fade = this.Part("Fade", 192, 56).At(376, FreeBoxY).Object;
        fade.Add(new Box { Color = Palette.Paper.WithAlpha(0.01f), LowerColor = Palette.Paper });
        fade.Rotation = 90;
        // While the panel swings, the row's cards are visible a little beyond its edge. Cover them there too.
        this.Part("Edge", 10, 192).At(407, FreeBoxY).Object.Add(new Box { Color = Palette.Paper });
    }
}
