using System.Globalization;
using Rimvale.Rules.Catalogue;
using Box = Rimvale.Rules.Catalogue.Box;
using Card = Rimvale.Rules.Catalogue.Card;

namespace Rimvale.Bench;

/// <summary>
/// A player's year: what they win, lose, open, buy and upgrade, and how they do in events and challenges. Matches, boxes and upgrades go by the
/// game's own rules.
/// </summary>
sealed class SimulatedYear(GameCatalogue catalogue, RG_VDDataHolder game, Habits habits, int seed)
{
    public const int Days = 365;
    const long Day = 86_400;

    /// <summary>How long a match takes with all around it, in seconds.</summary>
    const long MatchSeconds = 150;

    /// <summary>Somebody moves to a court when they have its fee so many times, and keeps that when they upgrade cards.</summary>
    const int Reserve = 5;

    /// <summary>What a match usually brings forward in quests.</summary>
    const int CardsPlayed = 4;
    const int CardsBroken = 2;
    const int BasketsFromAZone = 6;

    /// <summary>The share of the matches for which somebody takes one of their better balls.</summary>
    const double LikesBalls = 0.7;

    /// <summary>Gems that somebody keeps for the next event when they buy coins.</summary>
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

    /// <summary>How far the open quests are, and which are claimed.</summary>
    readonly Dictionary<Quest, long> _quests = [];
    readonly HashSet<Quest> _claimed = [];

    long _now = new DateTimeOffset(2027, 1, 1, 0, 0, 0, TimeSpan.Zero).ToUnixTimeSeconds();
    /// <summary>When the player puts the game away.</summary>
    long _leavesAt;

    int _league;
    int _leaguePoints;
    int _videos;
    int _day;
    int _upgrades;
    readonly int[] _upgradesByDay = new int[Days];

    /// <summary>The event against others that the player is in, and what they have won there.</summary>
    StreakEvent? _duels;
    int _duelsWon;

    /// <summary>The days on which the courts opened.</summary>
    public List<int> CourtDays { get; } = [0];

    public int WonBoxes { get; private set; }

    /// <summary>Won boxes for which there was no place.</summary>
    public int LostBoxes { get; private set; }

    /// <summary>The most days in a row on which the player had to stop because no court could be paid.</summary>
    public int PoorDaysInRow { get; private set; }

    /// <summary>Days on which coins had no use any more.</summary>
    public int AimlessDays { get; private set; }

    public int Matches { get; private set; }

    /// <summary>The matches with a better ball than the one that everybody has.</summary>
    public int MatchesWithBall { get; private set; }

    public long Coins => _money.coins;

    public long Gems => _money.cash;

    /// <summary>How many upgrades the player has made after so many days.</summary>
    public int GetUpgrades(int days) => _upgradesByDay[days - 1];

    /// <summary>Upgrades a week, over the four weeks before a day.</summary>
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
                LookAtBoxes();
                Spend();
                while (matches-- > 0)
                {
                    if (!PlayMatch())
                    {
                        isPoor = true;
                        break;
                    }
                    _now += MatchSeconds;
                    LookAtBoxes();
                }
                Claim();
                Spend();
            }
            // What is left of the day's films brings gems.
            if (habits.SeesFilmsForGems)
                while (SeeVideo()) _money.cash += game.GetVideoReward(VideoRewardTypeEnum.GEMS, _rooms.Count).Gems;
            poor = isPoor ? poor + 1 : 0;
            PoorDaysInRow = Math.Max(PoorDaysInRow, poor);
            if (IsAimless()) AimlessDays++;
            _upgradesByDay[_day] = _upgrades;
        }
        return this;
    }

    /// <summary>Plays on the highest court that the player can well afford and that still has trophies for them.</summary>
    /// <returns>Whether any court could be paid.</returns>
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

    /// <summary>Takes the best ball that the player has copies of, and uses one up.</summary>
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
        // It can be opened at once, which only the rich do.
        var price = RewardBoxHelper.GetPrice(game.rewardBoxTypes, box, _now);
        if (_money.cash < 5 * price) return;
        _money.cash -= price;
        Open(box);
    }

    /// <summary>Opens what is ready, and lets the next box begin its countdown.</summary>
    void LookAtBoxes()
    {
        foreach (var box in _slots.FindAll(box => box.GetStatus(_now) == BOX_STATUS.OPEN))
        {
            _slots.Remove(box);
            Open(box);
        }
        // What opens while one plays goes first. What takes hours does so while one is away.
        if (!_slots.Exists(box => box.GetStatus(_now) == BOX_STATUS.TIMER_RUNNING)
            && (_slots.Find(box => box.GetSecondsLeft(_now) <= _leavesAt - _now)
                ?? _slots.MaxBy(box => box.GetSecondsLeft(_now))) is { } next)
            next.start_time = _now.ToString(CultureInfo.InvariantCulture);
        // A film spares some of the wait.
        if (_slots.Find(box => box.GetStatus(_now) == BOX_STATUS.TIMER_RUNNING
            && box.GetSecondsLeft(_now) > game.RGMasterValues.videoRewardBoxTime) is { } waiting && SeeVideo())
            waiting.Hurry(game.RGMasterValues.videoRewardBoxTime);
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

    /// <summary>How much better than an ordinary player somebody is; an expert has 1.</summary>
    double Skill => (habits.Wins - 0.5) / 0.2;

    /// <summary>Tries each event on its first and its third day. One against others goes on until it is over or won.</summary>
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
            // An ordinary player reaches the first prize in three of four tries, and the last one hardly ever; an expert does in every second one.
            var chances = new[] { 0.75 + 0.2 * Skill, 0.55 + 0.25 * Skill, 0.15 + 0.5 * Skill };
            foreach (var (prize, chance) in streak.Steps.Where(static step => step.Milestone).Zip(chances))
                if (_random.NextDouble() < chance) Give(prize.Reward!.Value, 1);
                else break;
        }
        if (_duels is not { } duels) return;
        for (var match = 0; match < Math.Max(1, habits.Matches / 3) && _duelsWon < duels.Steps.Count; match++)
            if (_random.NextDouble() < habits.Wins && duels.Steps[_duelsWon++].Reward is { } reward) Give(reward.Value, 1);
    }

    /// <summary>Plays a challenge with its free tickets and two films. An ordinary player needs four rounds for all of its prizes.</summary>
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

    /// <summary>Players take what waits for them at home.</summary>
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

    /// <summary>Places the player among the league's simulated rivals, by the points that these are led to.</summary>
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

    /// <summary>Upgrades what can be paid, the cheapest first, and keeps enough to go on playing. Coins that are missing are bought with gems.</summary>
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
