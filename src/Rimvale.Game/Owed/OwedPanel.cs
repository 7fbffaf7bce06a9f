namespace Rimvale.Game;

/// <summary>
/// The panel with the prizes that the player is owed, and what each is for. The player can only take all prizes together. If the player
/// closes the panel instead, the prizes are kept for later.
/// </summary>
public sealed class OwedPanel : VaziRiza
{
    const int MaxColumns = 5;
    const int RowsSeen = 2;
    const float TileWidth = 208;
    const float TileHeight = 272;
    const float Gap = 16;
    const float Margin = 48;
    const float Head = 128;
    const float Foot = 168;

    static readonly TextStyle NameStyle = TextStyles.Text with { Size = 26, Weight = FontWeight.SemiBold };

    Area _panel = null!;

    IReadOnlyList<OwedPrize> Prizes => game.OwedRewards.Waiting;

    protected override void OnCreated()
    {
        var columns = Math.Clamp(Prizes.Count, 3, MaxColumns);
        var rows = (Prizes.Count + MaxColumns - 1) / MaxColumns;
        var (width, height) = (columns * (TileWidth + Gap) - Gap, Math.Min(rows, RowsSeen) * (TileHeight + Gap) - Gap);
        _panel = this.Panel("owed", width + 2 * Margin, Head + height + Foot).At(0, -24);
        AddGoat();
        _panel.Words("owed_about", TextStyles.Text with { Weight = FontWeight.SemiBold, Fill = Palette.DeepGrape })
            .Sized(width, 40).AtTop(70);
        var tiles = rows > RowsSeen
            ? _panel.Scroll(width + 40, height).AtTop(Head, 20).Content
            : _panel.Part("Tiles", width, height).AtTop(Head);
        tiles.Height = rows * (TileHeight + Gap) - Gap;
        for (var i = 0; i < Prizes.Count; i++) AddTile(tiles, i);
        var button = _panel.MainButton("owed_take", Take).Sized(416, 112).AtBottom(28);
        button.Face!.FindBelow<Label>()!.Style = TextStyles.Heading;
        button.IsMain = true;
    }

    protected override void OnStarted() => SoundManager.Of(Host).playSound(SoundId.SOUND_ID_FEEDBACK_POSITIVE);

    /// <summary>Places the goat, which has guarded the prizes, on the panel's top edge.</summary>
    void AddGoat()
    {
        var (goat, panel) = (_panel.Picture("home/goat").Object, _panel.Size);
        goat.Get<Area>().MovePivot(new(0.5f, 0));
        // Keep the goat in the corner: the title can take up most of a narrow panel.
        goat.Position = new(panel.X / 2 - 64, panel.Y / 2 - 8);
    }

    void AddTile(Area on, int place)
    {
        var (row, column) = (place / MaxColumns, place % MaxColumns);
        var inRow = Math.Min(MaxColumns, Prizes.Count - row * MaxColumns);
        var tile = on.Part("Tile", TileWidth, TileHeight).AtTop(row * (TileHeight + Gap), (column - (inRow - 1) / 2f) * (TileWidth + Gap));
        tile.Picture("kit/list-row").Filling();
        // Two rewards side by side are wider than one, so they are drawn smaller.
        QuestRewardItem.Build(tile, game, Prizes[place].reward, Prizes[place].reward.Contains(',') ? 134 : 150,
            ChallengeOf(Prizes[place])?.challengeMode).At(0, 44);
        tile.Paragraph(NameOf(Prizes[place]), TileWidth - 24, 96, NameStyle).AtBottom(16);
        tile.Object.Scale = Vector2.Zero;
        tile.Object.TweenScale(1, 0.25f).Ease(Easing.OutBack).Delay(0.2f + 0.06f * place).InRealTime();
    }

    Wording NameOf(OwedPrize prize) => prize.reason switch
    {
        OwedFor.Day when game.rgVDDataHolder.dailyCalendarInfos.Find(month => month.code == prize.code) is { } month =>
            new("owed_day_of", Parameter: new object[] { prize.number, month.month }),
        OwedFor.Day => new("owed_day", Parameter: prize.number),
        OwedFor.WinStreak => new("owed_streak", Parameter: prize.number),
        OwedFor.Quest when game.rgVDDataHolder.questMainDetails.Find(quest => quest.QuestId == prize.code) is { } quest =>
            QuestItem.NameOf(quest, prize.number),
        OwedFor.Event when game.specialEventsManager?.Events.GetValueOrDefault(prize.code) is { } streak =>
            Wording.Plain(streak.titleText ?? ""),
        OwedFor.Challenge when ChallengeOf(prize) is { } challenge =>
            new("owed_challenge", Parameter: new object[] { prize.number, challenge.challengeName }),
        OwedFor.Cup => new("owed_cup", Parameter: prize.number),
        OwedFor.FriendsGift => "owed_gift",
        OwedFor.NewFriend => "owed_friend",
        // An older server didn't save the reason, or the quest, event or challenge is no longer in the configuration.
        _ => "owed_other",
    };

    ChallengeMainConfigInfo? ChallengeOf(OwedPrize prize) => prize.reason != OwedFor.Challenge ? null
        : game.rgVDDataHolder.challengeMainConfigDetails.Find(challenge => $"{challenge.objectId}" == prize.code);

    void Take()
    {
        List<SG_REWARD_TYPE> currencies =
        [
            .. Prizes.SelectMany(static prize => Codes.SplitRewards(prize.reward)).Select(static reward => reward.Type).Distinct()
                .Where(static type => type is SG_REWARD_TYPE.COINS or SG_REWARD_TYPE.CASH),
        ];
        game.OwedRewards.Claim(OnceWhileAlive<bool>(isTaken =>
        {
            if (isTaken && MainCanvas.Find(Host)?.OnCollected.Listeners is { } fly)
                currencies.ForEach(currency => fly(currency, _panel.Object.WorldPosition));
            OnClose();
        }));
    }
}
