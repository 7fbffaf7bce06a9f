namespace Rimvale.Game;

/// <summary>The first step after Play: against whom, or at what, the player plays.</summary>
public sealed class GameSelectionPanel : PlayStep, IKeyStroke
{
    const float Distance = 650;

    ScrollItemParent _tiles = null!;
    Paper _paper = null!;
    Label _about = null!;
    Button _play = null!;
    TextLocalizer _playWords = null!;
    PageDots _dots = null!;

    public override Wording Heading => "choose_game";

    GameSelectionModeItem? Current => _tiles.Current?.Object.Get<GameSelectionModeItem>();

    public bool OnKeyStroke(Stroke stroke) => _tiles.Take(stroke);

    public override void OnClose()
    {
        if (IsClosing) return;
        base.OnClose();
        game.adManager.ShowInterstitialAd(AdPlacement.OnModeSelectToHome, isPaced: true);
    }

    protected override void OnCreated()
    {
        AddGlow();
        _paper = Paper.Build(this, 544, way: 200);
        _about = _paper.Words("", TextStyles.Text).Sized(480, 40).At(0, -60);
        _tiles = this.Part("Tiles", View.Cover.X, 800).Object.Add(new ScrollItemParent(Distance));
        _tiles.Object.Get<Area>().TakesTouches = true;
        _play = AddPlay(() => OnClickItem(Current));
        _playWords = _play.Face!.FindBelow<TextLocalizer>()!;
        _dots = PageDots.Build(this).At(0, -476);
        foreach (var group in GroupChallenges()) Add(GAME_MODE.CHALLENGE, group);
        Add(GAME_MODE.ONE_VS_ONE);
        Add(GAME_MODE.PLAY_VS_FRIENDS);
        _tiles.MoveToParticularStage(_tiles.numberOfStages - 1, isAtOnce: true);
        _tiles.StageChanged += () =>
        {
            _dots.Show(_tiles.numberOfStages, _tiles.currentStage);
            _paper.Turn(Write);
        };
        Write();
        _dots.Show(_tiles.numberOfStages, _tiles.currentStage);
    }

    protected override void Init() => game.metaAnalyticsManager.TriggerPostFTUEGamePlayAnalytics(RVAnalytics.PANEL_TYPE.ModeSelection, onLaunch: false);

    protected internal override void Arrive()
    {
        foreach (var tile in _tiles.scrollItems)
            tile.Object.Get<GameSelectionModeItem>().Rise(0.06f * Math.Abs(tile.stageNumber - _tiles.currentStage));
        _paper.Show(delay: 0.2f);
    }

    /// <summary>Runs of one event share a tile. What is over has none.</summary>
    List<List<ActiveChallengeData>> GroupChallenges()
    {
        var groups = new List<List<ActiveChallengeData>>();
        if (!game.rgVDDataHolder.CanShowChallenges()) return groups;
        foreach (var challenge in game.managers!.rvChallengeDataManager.activeChallenges)
        {
            if (groups is [.., var last] && last[0].timersInfo.unique_id == challenge.timersInfo.unique_id) last.Add(challenge);
            else if (!IsOver(challenge)) groups.Add([challenge]);
        }
        return groups;
    }

    bool IsOver(ActiveChallengeData challenge) => challenge.ChallengeExpired || challenge.GetTime(game.serverTimer.ServerTimeStamp).Time == -2;

    void Add(GAME_MODE mode, List<ActiveChallengeData>? challenges = null)
    {
        var place = _tiles.Add($"{mode}", 720);
        var tile = place.Object.Add(new GameSelectionModeItem(game, mode, challenges ?? [], OnClickItem));
        if (challenges is null) return;
        Run(Follow());

        IEnumerator<Wait> Follow()
        {
            while (!IsOver(challenges[0]))
            {
                var before = tile.TimerType;
                tile.TimerUpdate(challenges[0].GetTime(game.serverTimer.ServerTimeStamp));
                if (tile.TimerType != before && tile == Current) Write();
                yield return Wait.RealSeconds(1);
            }
            _tiles.Remove(place);
        }
    }

    void Write()
    {
        if (Current is not { } tile) return;
        _about.Object.Get<TextLocalizer>().Wording = tile.About;
        var isToCome = tile.TimerType == QUEST_TIME.START_TIME;
        _playWords.Wording = isToCome ? "look" : "play";
        _play.Look = _play.Look! with { Color = isToCome ? "secondary" : "main" };
    }

    void OnClickItem(GameSelectionModeItem? tile)
    {
        if (tile is null) return;
        Do(GoOn());

        IEnumerator<Wait> GoOn()
        {
            using var touches = game.holds.touches.Take();
            // What comes next is made ready meanwhile.
            var next = tile.Mode == GAME_MODE.ONE_VS_ONE ? WagerGateWayPanel.LoadArt(game) : null;
            yield return Wait.RealSeconds(GoOnSeconds);
            if (next is not null) yield return Wait.For(next);
            switch (tile.Mode)
            {
                case GAME_MODE.ONE_VS_ONE: Flow.OnClickOneVsOne(); break;
                case GAME_MODE.PLAY_VS_FRIENDS: Flow.OnClickVsFriends(); break;
                case GAME_MODE.CHALLENGE: Flow.OnClickSpecialEventsPanel(tile.challengeItemInfoList); break;
            }
        }
    }
}
