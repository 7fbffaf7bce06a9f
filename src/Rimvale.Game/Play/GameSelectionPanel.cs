namespace Rimvale.Game;

/// <summary>The first screen after Play, where the player chooses a way to play, such as a duel or a match with friends.</summary>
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

    public bool OnKeyStroke(Stroke stroke) => _tiles.TryHandleKey(stroke);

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
        foreach (var poster in WaysToPlay.Of(game, Flow)) Add(poster);
        _tiles.MoveToParticularStage(_tiles.scrollItems.First(static tile => tile.Object.Name == WaysToPlay.Duel).stageNumber,
            isAtOnce: true);
        _tiles.StageChanged += () =>
        {
            _dots.Show(_tiles.numberOfStages, _tiles.currentStage);
            _paper.Turn(Write);
        };
        Write();
        _dots.Show(_tiles.numberOfStages, _tiles.currentStage);
        Run(Follow());
    }

    protected internal override RVAnalytics.PANEL_TYPE? CountedAs => RVAnalytics.PANEL_TYPE.ModeSelection;

    protected internal override void Arrive()
    {
        foreach (var tile in _tiles.scrollItems)
            tile.Object.Get<GameSelectionModeItem>().Rise(0.06f * Math.Abs(tile.stageNumber - _tiles.currentStage));
        _paper.Show(delay: 0.2f);
    }

    void Add(Poster poster)
    {
        if (poster.Now() is not { } news) return;
        GameSelectionModeItem tile = null!;
        tile = _tiles.Add(poster.Name, 720).Object.Add(new GameSelectionModeItem(game, poster, news, () => OnClickItem(tile)));
    }

    /// <summary>Updates the posters every second.</summary>
    IEnumerator<Wait> Follow()
    {
        while (true)
        {
            yield return Wait.RealSeconds(1);
            foreach (var place in _tiles.scrollItems.ToArray())
            {
                var tile = place.Object.Get<GameSelectionModeItem>();
                if (tile.Poster.Now() is not { } news)
                {
                    _tiles.Remove(place);
                    continue;
                }
                var before = tile.News;
                tile.Tell(news);
                if (tile == Current && news with { Clock = before.Clock } != before) Write();
            }
        }
    }

    void Write()
    {
        if (Current is not { News: var news }) return;
        _about.Object.Get<TextLocalizer>().Wording = news.About;
        _playWords.Wording = news.Button;
        _play.Look = _play.Look! with { Color = news.IsLocked ? ButtonLook.Disabled : news.IsOnlyToLook ? "secondary" : "main" };
    }

    void OnClickItem(GameSelectionModeItem? tile)
    {
        if (tile is null) return;
        Do(GoOn());

        IEnumerator<Wait> GoOn()
        {
            using var touches = game.Holds.TouchLock.Take();
            var next = tile.Poster.LoadNext?.Invoke();
            yield return Wait.RealSeconds(GoOnSeconds);
            if (next is not null) yield return Wait.For(next);
            tile.Poster.Play();
        }
    }
}
