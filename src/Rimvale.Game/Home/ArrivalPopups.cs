using System.Globalization;

namespace Rimvale.Game;

/// <summary>What greets the player in the menu. Each notice waits until the one before it has gone and the player is at home with nothing open.</summary>
/// <param name="panels">The game's panels by their names. A notice whose panel isn't there yet waits for a later version of the game.</param>
public sealed class ArrivalPopups(MainGameHandler game, MainMenuManager menu,
    IReadOnlyDictionary<string, Func<MainGameHandler, VaziRiza>> panels) : Component
{
    const string CalendarOpenDate = "CalendarOpenDate";

    /// <summary>Real seconds.</summary>
    const float Delay = 0.5f;

    /// <summary>In which the match's box lands in its slot.</summary>
    const float BeforeCourt = 0.7f;

    /// <summary>In which the player looks at what the new court changed.</summary>
    const float BeforeBundle = 1;

    /// <summary>In which others may add to a gift, and a server that doesn't answer has its rest.</summary>
    const float BetweenGifts = 10;

    bool _hasGreeted;
    bool _isEndingWeek;
    bool _hasNewCourt;

    /// <summary>Whether the calendar hasn't opened by itself for a day. If so, it is taken to open now.</summary>
    /// <param name="game">The folder of the game's files. Each game on a machine has its own calendar.</param>
    public static bool IsDayChanged(Settings settings, DateTimeOffset now, string game = "")
    {
        var date = CalendarOpenDate + game;
        // A date that lies ahead was written while the clock was wrong.
        if (DateTimeOffset.TryParse(settings.GetText(date), CultureInfo.InvariantCulture, out var last)
            && (now - last).Duration().TotalDays < 1)
            return false;
        settings.Set(date, now.ToString("O", CultureInfo.InvariantCulture));
        return true;
    }

    protected override void OnStarted()
    {
        Listen(game.LeaderboardController.OnChanged, OnLeagueRead);
        // The gallery shows the menu without a session.
        if (game.runTimeInfoHandler.launchOperationsCompleted) game.OwedRewards.Refresh();
        Run(Stay());
    }

    IEnumerator<Wait> Stay()
    {
        yield return Wait.For(Run(Greet()));
        // Who has just asked their team for a card doesn't go away to get it, and a day may end while the player is here.
        while (true)
        {
            // New players may be between two lessons for a day, and a panel would cover what the next one points at.
            yield return Wait.Until(() => (GivenCards.AreThere(game) || game.OwedRewards.HasNews)
                && game.gameSessionManager.TutorialFinished(TutorialType.POWER_CARD) && !game.IsInLesson && menu.IsIdleAtHome);
            if (game.OwedRewards.HasNews) yield return Wait.For(Run(GiveOwed()));
            yield return UntilHomeAfter(Run(new GivenCards(game).Show()));
            yield return Wait.RealSeconds(BetweenGifts);
        }
    }

    /// <summary>A week may also end while the player is here.</summary>
    void OnLeagueRead()
    {
        // Who looks at the league that they have left comes home, where that is shown.
        if (menu.CurrentScreen == MENU_SCREEN.LEAGUES && game.league.HasLeagueChanged) menu.GoToMenuScreen(MENU_SCREEN.HOME);
        if (_hasGreeted) Run(EndLeagueWeek());
    }

    IEnumerator<Wait> Greet()
    {
        if (!game.gameSessionManager.TutorialFinished(TutorialType.POWER_CARD)) yield break;
        yield return Wait.RealSeconds(Delay);
        // Who is just signing in settles it there.
        yield return Wait.Until(() => menu.IsIdleAtHome);
        yield return game.facebookController.GoOn();
        yield return Wait.Until(() => menu.IsIdleAtHome);
        while (game.MissedMatches.Next is { } missed) yield return UntilHomeAfter(game.OpenPanel(new MissedMatchPanel(missed)));
        // Whoever left the tournament for a match is back there.
        if (game.Tournament.TakeReturn()) TournamentNavigator.Enter(game);
        yield return Wait.For(Run(CelebrateCourt()));
        yield return Wait.For(Run(GiveOwed()));
        yield return UntilHomeAfter(Run(Show(GamePanels.Calendar, IsCalendarDue)));
        yield return UntilHomeAfter(Run(new GivenCards(game).Show()));
        // The game may have ended before the player decided, and the next match would take the box. Who goes for gems is asked again.
        while (game.rewardBoxes.BoxWithoutSlot is { } box)
            yield return UntilHomeAfter(BoxQuestion.Ask(game, this, box, static () => { }, canWait: false));
        yield return Wait.For(Run(ShowEvents()));
        // The lesson about quests goes before the league.
        if (game.rgVDDataHolder.CanShowQuestButton() && game.IsLessonPending(TutorialType.QUESTS))
        {
            if (game.quests.ReadyToClaim > 0) Object.Add(new QuestsLesson(game));
            yield break;
        }
        _hasGreeted = true;
        yield return Wait.For(Run(EndLeagueWeek()));
        yield return UntilHomeAfter(Run(RemindOfBundle()));
        if (game.IsLessonPending(TutorialType.WEEKLY_LEAGUES) && game.gameSessionManager.CanAllowTriggerWeeklyLeaguesTutorial)
        {
            Object.Add(new LeaguesLesson(game, menu.ButtonOf(MENU_SCREEN.LEAGUES)));
            yield break;
        }
        CheckLeaderBoardPositionStatus();
    }

    /// <summary>Tells the player what waited for them, and opens its boxes.</summary>
    IEnumerator<Wait> GiveOwed()
    {
        if (game.OwedRewards.Waiting is not []) yield return UntilHomeAfter(game.OwedRewards.Show());
        while (game.OwedRewards.OpenBox() is { } opening) yield return UntilHomeAfter(opening);
    }

    /// <summary>Waits until something is over and the player is at home, where the next notice may come.</summary>
    Wait UntilHomeAfter(IPending shown) => Wait.Until(() => shown.IsDone && menu.IsIdleAtHome);

    /// <summary>Shows what the end of a week has brought: another league, and a box.</summary>
    IEnumerator<Wait> EndLeagueWeek()
    {
        if (_isEndingWeek) yield break;
        _isEndingWeek = true;
        // The next one may end while the player is still looking.
        while (game.league.HasWeekEnded)
        {
            var group = game.league.currentLeagueUniqueId;
            game.LeagueRewards.Claim();
            var hasChanged = game.league.HasLeagueChanged;
            if (hasChanged)
            {
                yield return Wait.Until(() => menu.IsIdleAtHome);
                var change = game.OpenPanel(panels[GamePanels.LeagueChange](game));
                game.league.MarkLeagueSeen();
                yield return Wait.For(change);
            }
            yield return Wait.Until(() => !game.LeagueRewards.IsAsking && menu.IsIdleAtHome);
            // Who stays without a box would only wonder where their points are. Without points there is nothing to tell.
            if (!hasChanged && game.LeagueRewards.Next is null && game.league.EndedWeek is { } week)
                yield return UntilHomeAfter(TellOfNewWeek(week));
            while (game.LeagueRewards.Open() is { } opening) yield return UntilHomeAfter(opening);
            game.league.MarkWeekSeen(group);
        }
        _isEndingWeek = false;
    }

    AlertContainer TellOfNewWeek(LeagueWeek week)
    {
        var name = game.rgVDDataHolder.leaguesModel.Find(game.league.currentLeagueId)?.League_Name ?? "";
        var news = new AlertContainer(new("league_stayed_at", Parameter: new object[] { Ordinal.Write(Host, week.place), week.players }))
        {
            Title = Wording.Plain(name),
        };
        game.CreateAlert(news);
        return news;
    }

    /// <summary>Prizes of an event or a tournament that the player has left wait here, and then they learn of a new challenge.</summary>
    IEnumerator<Wait> ShowEvents()
    {
        if (game.specialEventsManager?.TakeReturn() is { } way) yield return UntilHomeAfter(way.Open(game));
        if (game.specialEventsManager?.MakeLeftPrizes() is { } prizes) yield return UntilHomeAfter(prizes.Open(game));
        // Whoever has a place in the cup sees it there, as long as it is shown.
        if (game.Tournament.TakePrizeNews()) yield return UntilHomeAfter(TournamentNavigator.Enter(game));
        if (game.sceneSwitcher.GetPreviousLevel == GameScene.Name && game.survey.TriggerSurvey())
            yield return Wait.Until(() => menu.IsIdleAtHome);
        if (game.Managers?.rvChallengeDataManager.TakeNews() is not { } challenge) yield break;
        var news = new ChallengeRewardsViewInfo(challenge);
        // The player may go elsewhere meanwhile.
        yield return UntilHomeAfter(news.Load(Host));
        yield return UntilHomeAfter(news.Open(game));
    }

    /// <summary>A court that the player has reached is celebrated once.</summary>
    IEnumerator<Wait> CelebrateCourt()
    {
        if (game.Courts.NewCourt is not { } court) yield break;
        _hasNewCourt = true;
        var art = NewCourtScreen.LoadArt(game, court);
        yield return Wait.RealSeconds(BeforeCourt);
        yield return UntilHomeAfter(art);
        // Who was faster saw it open on the way to a match.
        if (game.Courts.NewCourt != court) yield break;
        // The way to a match leads there now.
        game.runTimeInfoHandler.previousRoom = court.Index + 1;
        yield return Wait.For(game.OpenPanel(new NewCourtScreen(court)));
        var sounds = SoundManager.Of(Host);
        sounds.StopMusic();
        sounds.playMusic(SoundMusicId.SOUND_ID_RIMVALE_MENU_MUSIC, 0.7f);
        if (game.Managers!.storeManager.FindBundle(court) is null) yield break;
        yield return Wait.RealSeconds(BeforeBundle);
        yield return Wait.For(Run(OfferBundle(court, isNews: true)));
    }

    /// <summary>Who has played on a new court for the first time is offered its bundle once more.</summary>
    IEnumerator<Wait> RemindOfBundle()
    {
        var run = game.runTimeInfoHandler;
        var court = game.gameSessionManager.challengeInfo;
        // It was offered a moment ago.
        if (run.recentOpenedBundleCourtID is "" || _hasNewCourt) yield break;
        var isThere = court?.ID == run.recentOpenedBundleCourtID;
        run.recentOpenedBundleCourtID = "";
        if (isThere) yield return Wait.For(Run(OfferBundle(court!, isNews: false)));
    }

    IEnumerator<Wait> OfferBundle(WagerGateWayInfo court, bool isNews)
    {
        yield return Wait.Until(() => menu.IsIdleAtHome);
        if (game.Managers!.storeManager.FindBundle(court) is { } bundle)
            yield return Wait.For(game.OpenPanel(new StoreOfferBundleItemInfo(bundle) { IsNews = isNews }));
    }

    IEnumerator<Wait> Show(string panel, Func<bool> isDue)
    {
        if (!panels.TryGetValue(panel, out var make)) yield break;
        yield return Wait.Until(() => menu.IsIdleAtHome);
        if (isDue()) yield return Wait.For(game.OpenPanel(make(game)));
    }

    bool IsCalendarDue() => game.Calendar.Today.CanClaim && IsDayChanged(Host.Settings, Clock.UtcNow, game.PlayerIdentity.Folder);

    /// <summary>Shows a player who has a better place in their league the way there, or takes them along after a match.</summary>
    void CheckLeaderBoardPositionStatus()
    {
        var league = game.league;
        if (league.IsPlaceBetter && league.checkToShowLB) menu.GoToMenuScreen(MENU_SCREEN.LEAGUES);
        else if (league.IsPlaceBetter) menu.EnableLeaguesArrow();
        league.checkToShowLB = false;
    }
}
