using System.Globalization;
using Rimvale.Rules.Catalogue;
using Box = Rimvale.Rules.Catalogue.Box;
using Card = Rimvale.Rules.Catalogue.Card;

namespace Rimvale.Bench;

/// <summary>
/// A simulated year of a player, who plays matches, events and challenges, opens boxes, buys coins and upgrades cards. Matches, boxes and
/// upgrades use the game's own rules.
/// </summary>
sealed class SimulatedYear(GameCatalogue catalogue, RG_VDDataHolder game, Habits habits, int seed)
{
    public const int Days = 365;
    const long Day = 86_400;

    /// <summary>The duration of a match, including the menus before and after it, in seconds.</summary>
    const long MatchSeconds = 150;

    /// <summary>
    /// The player prefers courts whose fee they can pay this many times. When they upgrade cards, they keep this many fees of their highest
    /// court.
    /// </summary>
    const int Reserve = 5;

    // The usual contributions of a match to the progress of quests.
    const int CardsPlayed = 4;
    const int CardsBroken = 2;
    const int BasketsFromAZone = 6;

    /// <summary>The share of matches in which the player uses one of their better balls, if they have any.</summary>
    const double LikesBalls = 0.7;

    /// <summary>The gems that the player keeps for the next event when buying coins.</summary>
    const int KeptGems = 60;

    readonly Random _random = new(seed);
    readonly Stats _stats = new();
    readonly WinStreakProgress _streak = new();
    readonly HUDInfo _money = new() { coins = game.RGMasterValues.Coins, cash = game.RGMasterValues.Gems };
    readonly List<StageSessionInfo> _rooms = [new() { room_id = game.itemListInfo[0].ID }];
    readonly List<BoxesSessionInfo> _slots = [];
    readonly List<BoxesSessionInfo> _free = [];
    readonly List<RewardCycleDetails> _cycles = [];
    readonly Dictionary<string, CardsSessionInfo> _cards = game.RGMasterValues.defaultCards.ToDictionary(static card => card.card_id,
        static card => card with { });
    readonly Dictionary<string, int> _balls = [];

    /// <summary>The progress of each open quest.</summary>
    readonly Dictionary<Quest, long> _quests = [];
    readonly HashSet<Quest> _claimed = [];

    long _now = new DateTimeOffset(2027, 1, 1, 0, 0, 0, TimeSpan.Zero).ToUnixTimeSeconds();
    /// <summary>The time at which the player will stop playing and go offline.</summary>
    long _leavesAt;

    int _league;
    int _leaguePoints;
    int _videos;
    int _day;
    int _upgrades;
    readonly int[] _upgradesByDay = new int[Days];

    /// <summary>The event of matches against other players that the player has joined, or null.</summary>
    StreakEvent? _duels;

    /// <summary>The number of matches that the player has won in the event that they joined.</summary>
    int _duelsWon;

    /// <summary>The days on which the player unlocked the courts. The first day is 0.</summary>
    public List<int> CourtDays { get; } = [0];

    public int WonBoxes { get; private set; }

    /// <summary>The number of won boxes for which there was no free slot.</summary>
    public int LostBoxes { get; private set; }

    /// <summary>The maximum number of days in a row on which the player had to stop because they couldn't pay for any court.</summary>
    public int PoorDaysInRow { get; private set; }

    /// <summary>The number of days on which the player had all upgrades, so that coins were of no more use.</summary>
    public int AimlessDays { get; private set; }

    public int Matches { get; private set; }

    /// <summary>The number of matches in which the player used a better ball than the standard one.</summary>
    public int MatchesWithBall { get; private set; }

    public long Coins => _money.coins;

    public long Gems => _money.cash;

    /// <summary>Returns how many upgrades the player has made in the first days of the year.</summary>
    public int GetUpgrades(int days) => _upgradesByDay[days - 1];

    /// <summary>Returns the average number of upgrades per week in the four weeks before a day.</summary>
    public double GetUpgradesAWeek(int day) => (_upgradesByDay[day - 1] - _upgradesByDay[Math.Max(0, day - 29)]) / 4.0;

    public WagerGateWayInfo Newest => game.itemListInfo[_rooms.Count - 1];

    public SimulatedYear Play()
    {
        var begin = _now;
        _free.AddRange(Enumerable.Range(0, game.RGMasterValues.specialBoxMaxCount).Select(_ => FreeBoxes.New(game)));
        FreeBoxes.Number(_free, begin);
        var poor = 0;
        for (_day = 0; _day < Days; _day++)
        {
            _now = begin + _day * Day;
            BeginDay();
            var isPoor = false;
            foreach (var (place, hour) in habits.Hours.Index())
            {
                _now = Math.Max(_now, begin + _day * Day + (long)(hour * 3600));
                var matches = habits.Matches / habits.Hours.Length + (place < habits.Matches % habits.Hours.Length ? 1 : 0);
                _leavesAt = _now + matches * MatchSeconds;
                UpdateBoxes();
                Spend();
                while (matches-- > 0)
                {
                    if (!PlayMatch())
                    {
                        isPoor = true;
                        break;
                    }
                    _now += MatchSeconds;
                    UpdateBoxes();
                }
                Claim();
                Spend();
            }
            // The videos that are left for the day bring gems.
            if (habits.SeesFilmsForGems)
                while (SeeVideo()) _money.cash += game.GetVideoReward(VideoRewardTypeEnum.GEMS, _rooms.Count).Gems;
            poor = isPoor ? poor + 1 : 0;
            PoorDaysInRow = Math.Max(PoorDaysInRow, poor);
            if (IsAimless()) AimlessDays++;
            _upgradesByDay[_day] = _upgrades;
        }
        return this;
    }

    /// <summary>Plays a match on the highest court that the player can easily afford and that still gives them trophies.</summary>
    /// <returns>Whether a match was played. If not, the player couldn't pay for any court.</returns>
    bool PlayMatch()
    {
        var open = game.itemListInfo.Take(_rooms.Count).Where(court => court.Cost[0].Coins <= _money.coins && HasTrophies(court)).ToList();
        if (open is [] && game.itemListInfo[0].Cost[0].Coins <= _money.coins) open.Add(game.itemListInfo[0]);
        var isFree = open is [] && SeeVideo();
        if (open is [] && !isFree) return false;
        var court = isFree ? game.itemListInfo[0] : open.FindLast(court => court.Cost[0].Coins * Reserve <= _money.coins) ?? open[0];

        var hasWon = _random.NextDouble() < habits.Wins;
        var match = new DecidedMatch(RGGameType.Regular, court, isFree, hasWon);
        _streak.ApplyDue(_now, game.winStreakListInfo);
        var (coins, trophies) = match.RecordResult(game, _stats, _streak, _rooms[court.Index]);
        _money.Change(coins, 0, trophies, isDeduction: !hasWon);
        Matches++;
        UseBall();
        if (match.DropBox(game, _cycles, _slots) is { } box) TakeWonBox(box, court);
        Count(QuestEventType.COMPLETE_GAMES, 1);
        Count(QuestEventType.PLAY_CARD, CardsPlayed);
        Count(QuestEventType.CARD_BREAKER, CardsBroken);
        Count(QuestEventType.SCORE_POINT, BasketsFromAZone);
        if (!hasWon) return true;
        _leaguePoints += (int)court.rewards[0].WinTrophys;
        Count(QuestEventType.WIN_GAME, 1);
        Count(QuestEventType.WIN_CURRENCY, coins);
        Count(QuestEventType.GET_CROWNS, trophies);
        while (WagerGateWayInfo.FindOpening(game.itemListInfo, _rooms, _money.trophies) is { } next)
        {
            _rooms.Add(new() { room_id = next.ID });
            CourtDays.Add(_day);
        }
        return true;

        bool HasTrophies(WagerGateWayInfo court) =>
            court.Index == _rooms.Count - 1 || _rooms[court.Index].EarnedTrophies < court.rewards[0].MaxTrophys;
    }

    IReadOnlyList<WinStreakStep> Steps => catalogue.WinStreaks[0].Steps;

    /// <summary>In most matches, uses up a copy of the best ball that the player has.</summary>
    void UseBall()
    {
        if (_random.NextDouble() > LikesBalls) return;
        if (game.ballsListInfo.FindLast(ball => _balls.GetValueOrDefault(ball.BallID) > 0) is not { } ball) return;
        _balls[ball.BallID]--;
        MatchesWithBall++;
    }

    void TakeWonBox(BoxesSessionInfo box, WagerGateWayInfo court)
    {
        WonBoxes++;
        Fill(box, court);
        if (box.slot_number != BoxesSessionInfo.NoSlot) return;
        LostBoxes++;
        // Without a slot, the box can only be opened at once, for gems. The player does that if they have at least five times the price.
        var price = RewardBoxHelper.GetPrice(game.rewardBoxTypes, box, _now);
        if (_money.cash < 5 * price) return;
        _money.cash -= price;
        Open(box);
    }

    /// <summary>Opens all boxes that are ready, and starts the countdown of the next one.</summary>
    void UpdateBoxes()
    {
        foreach (var box in _slots.FindAll(box => box.GetStatus(_now) == BOX_STATUS.OPEN))
        {
            _slots.Remove(box);
            Open(box);
        }
        // Start a box that will open while the player is still playing. If there is none, start the slowest one, which can open while they
        // are away.
        if (!_slots.Exists(box => box.GetStatus(_now) == BOX_STATUS.TIMER_RUNNING)
            && (_slots.Find(box => box.GetSecondsLeft(_now) <= _leavesAt - _now)
                ?? _slots.MaxBy(box => box.GetSecondsLeft(_now))) is { } next)
            next.start_time = _now.ToString(CultureInfo.InvariantCulture);
        // A video shortens the wait.
        if (_slots.Find(box => box.GetStatus(_now) == BOX_STATUS.TIMER_RUNNING
            && box.GetSecondsLeft(_now) > game.RGMasterValues.videoRewardBoxTime) is { } waiting && SeeVideo())
            waiting.ShortenCountdown(game.RGMasterValues.videoRewardBoxTime);
        while (FreeBoxes.GetEnd(_free, 0) <= _now)
        {
            var box = _free[0];
            Fill(box, Newest);
            FreeBoxes.Replace(_free, 0, FreeBoxes.New(game), _now);
            Open(box);
        }
    }

    void Fill(BoxesSessionInfo box, WagerGateWayInfo court) =>
        BoxTable.Find(game, box.box_type, court.ID, game.leaguesModel.GetBoxBonus(game.leaguesModel.leaguesInfo[_league].League_Id))!
            .Fill(box, _random);

    void Open(BoxesSessionInfo box)
    {
        _money.Change(box.coins, box.gems, 0, isDeduction: false);
        foreach (var (id, count) in Codes.SplitItems(box.cards))
        {
            AddCard(id, count);
            Count(QuestEventType.COLLECT_CARD, count);
        }
        foreach (var (id, count) in Codes.SplitItems(box.balls)) _balls[id] = _balls.GetValueOrDefault(id) + count;
        Count(QuestEventType.OPEN_BOX, 1);
    }

    void AddCard(string id, int count)
    {
        if (_cards.TryGetValue(id, out var card)) card.cards_count += count;
        else _cards[id] = new() { card_id = id, cards_count = count - 1 };
    }

    void Give(ItemCount reward) => Give(reward.Item.Value, reward.Count);

    void Give(Item item, int count)
    {
        switch (item)
        {
            case Currency:
                _money.Change(item.Id == "coins" ? count : 0, item.Id == "gems" ? count : 0, 0, isDeduction: false);
                break;
            case Card:
                AddCard(item.Code, count);
                break;
            case Ball:
                _balls[item.Code] = _balls.GetValueOrDefault(item.Code) + count;
                break;
            case Box:
                for (; count > 0; count--)
                {
                    var box = new BoxesSessionInfo { box_type = item.Code };
                    Fill(box, Newest);
                    Open(box);
                }
                break;
        }
    }

    void BeginDay()
    {
        var date = DateTimeOffset.FromUnixTimeSeconds(_now);
        _videos = game.RGMasterValues.maxAdsPerDay;
        if (catalogue.Calendar[date.Month - 1].Rewards.ElementAtOrDefault(date.Day - 1) is { } reward) Give(reward);
        foreach (var quest in catalogue.Quests.Where(static quest => !IsForever(quest)))
        {
            _quests.Remove(quest);
            _claimed.Remove(quest);
        }
        if (date.DayOfWeek == System.DayOfWeek.Monday && _day > 0) EndWeek();
        var today = catalogue.At(date);
        TakePart(today.StreakEvents, DateOnly.FromDateTime(date.UtcDateTime));
        if (_rooms.Exists(room => room.room_id == ChallengesFrom))
            foreach (var challenge in today.Challenges)
                if (challenge.Start.Date == date.Date) TakePart(challenge);
    }

    string ChallengesFrom => catalogue.MasterValues.ChallengesFrom?.Value.Code ?? "";

    /// <summary>How good the player is: 0 is an ordinary player, 1 an expert.</summary>
    double Skill => (habits.Wins - 0.5) / 0.2;

    /// <summary>
    /// Plays each solo event on its first and third day. Events against other players are joined only once, on their first day, and go on
    /// until they end or all of their steps are won.
    /// </summary>
    void TakePart(IEnumerable<StreakEvent> events, DateOnly today)
    {
        if (today > _duels?.LastDay) _duels = null;
        foreach (var streak in events)
        {
            if (today != streak.FirstDay && (today != streak.FirstDay.AddDays(2) || streak.Kind == StreakEventKind.PvpStreak)
                || _money.cash < streak.Gems)
                continue;
            _money.cash -= streak.Gems;
            if (streak.Kind == StreakEventKind.PvpStreak)
            {
                (_duels, _duelsWon) = (streak, 0);
                continue;
            }
            // An ordinary player wins the first prize in three of four tries, but hardly ever the last one. An expert wins the last one in
            // every second try.
            var chances = new[] { 0.75 + 0.2 * Skill, 0.55 + 0.25 * Skill, 0.15 + 0.5 * Skill };
            foreach (var (prize, chance) in streak.Steps.Where(static step => step.Milestone).Zip(chances))
                if (_random.NextDouble() < chance) Give(prize.Reward!.Value, 1);
                else break;
        }
        if (_duels is not { } duels) return;
        for (var match = 0; match < Math.Max(1, habits.Matches / 3) && _duelsWon < duels.Steps.Count; match++)
            if (_random.NextDouble() < habits.Wins && duels.Steps[_duelsWon++].Reward is { } reward) Give(reward.Value, 1);
    }

    /// <summary>
    /// Plays a round of a challenge with each free ticket, and up to two more rounds for watching videos. An ordinary player needs four
    /// rounds to win all prizes.
    /// </summary>
    void TakePart(Challenge challenge)
    {
        var rounds = challenge.FreeTickets + (SeeVideo() ? 1 : 0) + (SeeVideo() ? 1 : 0);
        var points = rounds * (0.25 + 0.12 * Skill) * challenge.Milestones.Sum(static prize => prize.Points);
        foreach (var prize in challenge.Milestones.TakeWhile(prize => (points -= prize.Points) >= 0))
            foreach (var reward in prize.Rewards) Give(reward);
    }

    static bool IsForever(Quest quest) => quest.Bucket.Value.Category == QuestCatagory.ACHIEVEMENT;

    bool IsOpen(Quest quest)
    {
        if (_claimed.Contains(quest) || quest.After is { } after && !_claimed.Contains(after.Value)) return false;
        return quest.Bucket.Value.Schedule.Value.Days is not { } days || days.Contains(DateTimeOffset.FromUnixTimeSeconds(_now).DayOfWeek);
    }

    void Count(QuestEventType what, long times)
    {
        foreach (var quest in catalogue.Quests)
            if (quest.Event == what && IsOpen(quest))
                _quests[quest] = _quests.GetValueOrDefault(quest) + times;
    }

    /// <summary>Claims the prize of the win streak and the rewards of all finished quests.</summary>
    void Claim()
    {
        if (_streak.FindPrize(game.winStreakListInfo) is not null)
        {
            Give(Steps[Math.Min(_streak.main_win_streak_progress, Steps.Count) - 1].Reward!);
            _streak.Claim(Steps.Count);
        }
        foreach (var quest in catalogue.Quests)
        {
            if (!IsOpen(quest)
                || (quest.Event == QuestEventType.UNLOCK_COURT ? _rooms.Count - 1 : _quests.GetValueOrDefault(quest))
                    < quest.Goals.ElementAt(_rooms.Count - 1))
                continue;
            _claimed.Add(quest);
            Give(quest.Rewards.ElementAt(_rooms.Count - 1));
            if (catalogue.Quests.FirstOrDefault(all => all.Event == QuestEventType.COMPLETE_ALL && IsOpen(all)
                && all.Bucket.Value.Category == quest.Bucket.Value.Category) is { } all)
                _quests[all] = _quests.GetValueOrDefault(all) + 1;
        }
    }

    /// <summary>
    /// Ranks the player among the league's bots, by the points that the configuration sets for them. Gives the prize, and moves the player
    /// up or down.
    /// </summary>
    void EndWeek()
    {
        var league = catalogue.Leagues[_league];
        var others = league.Players - 1;
        var better = league.BestBots.Count(points => points > _leaguePoints)
            + (others - 3)
                * Math.Clamp((league.BotPoints.High - _leaguePoints) / (double)Math.Max(1, league.BotPoints.High - league.BotPoints.Low),
                    0, 1);
        var rank = 1 + (int)better;
        var zones = game.leaguesModel.GetZones(game.leaguesModel.leaguesInfo[_league]);
        if (zones.BringsPrize(rank, _leaguePoints)) Give(league.Prizes[rank - 1].Value, 1);
        if (zones.MovesUp(rank, _leaguePoints)) _league++;
        else if (zones.MovesDown(rank)) _league--;
        _leaguePoints = 0;
    }

    bool SeeVideo()
    {
        if (!habits.SeesVideos || _videos == 0) return false;
        _videos--;
        return true;
    }

    /// <summary>Upgrades cards, the cheapest first, but keeps enough coins to go on playing. Missing coins are bought with gems.</summary>
    void Spend()
    {
        while (true)
        {
            var next = game.cardModelInfo
                .Where(card => _cards.TryGetValue(card.CardID, out var owned)
                    && card.CheckUpgrade(owned.level, owned.cards_count, long.MaxValue) == CardUpgradeState.Ready)
                .MinBy(card => card.GetNextUpgrade(_cards[card.CardID].level)!.coinsCost);
            if (next is null) return;
            var owned = _cards[next.CardID];
            var upgrade = next.GetNextUpgrade(owned.level)!;
            while (upgrade.coinsCost > _money.coins - Reserve * Newest.Cost[0].Coins)
            {
                if (catalogue.StoreItems.Where(item => item is { Shelf: Shelf.Coins, Gems: > 0 } && item.Gems + KeptGems <= _money.cash)
                    .MaxBy(static item => item.Gems) is not { } coins)
                    return;
                _money.Change(game.GrowCoins(coins.Amount, _rooms.Count), -coins.Gems, 0, isDeduction: false);
            }
            _money.coins -= upgrade.coinsCost;
            _upgrades++;
            owned.cards_count -= upgrade.cardCount;
            owned.level++;
            Count(QuestEventType.UPGRADE_CARD, 1);
        }
    }

    bool IsAimless() =>
        !game.cardModelInfo.Exists(card => !_cards.TryGetValue(card.CardID, out var owned) || card.GetNextUpgrade(owned.level) is not null);
}
