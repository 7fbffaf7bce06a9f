using System.Text.Json;

namespace Rimvale.Game;

/// <summary>The panel with the player's recent and favourite matches, and a television that shows the selected one.</summary>
/// <param name="watched">The match that the player has just watched, or null if they come from elsewhere.</param>
public sealed class BattleLogPanel(WatchedPlace? watched = null) : WholeViewPanel
{
    const float Gap = 12;

    // Durations, in real seconds.
    const float ListSeconds = 0.3f;
    const float DropSeconds = 0.35f;
    const float LeaveSeconds = 0.2f;
    const float NearSeconds = 0.5f;
    const float FaceSeconds = 2;

    /// <summary>The television's scale at which its picture fills the view.</summary>
    const float Near = 1920 / MatchPicture.Width;

    // Sizes, positions and distances, in points of the design sheet.
    const float ListLeft = 80;
    const float FirstRow = 232;
    const float ListHeight = 810;
    const float ChosenEdge = 40;
    static readonly Vector2 ListWay = new(-860, 0);
    static readonly Vector2 SetWay = new(0, 1100);

    Area _list = null!;
    ToggleGroup _tabs = null!;
    Area _set = null!;
    Sprite _antenna = null!;
    ScrollView _scroll = null!;
    ListView _rows = null!;
    Area _gold = null!;
    BattleLogItem _goldRow = null!;
    MatchPicture _picture = null!;
    Button _keep = null!;
    Button _remove = null!;
    Button _watch = null!;
    List<RVMatchData> _matches = [];
    RVMatchData? _chosen;
    bool _showsFavourites;

    protected internal override float Darkness => 0.5f;

    /// <summary>Loads the images that the player sees first after watching a match.</summary>
    public static ArtLoad LoadArt(Host host) => host.Art.Load("replay");

    protected internal override PlayUiAnimation MakeMotion() => watched is null ? base.MakeMotion() : new FadeMotion(seconds: 0);

    public override void OnClose()
    {
        if (IsClosing) return;
        base.OnClose();
        Move(_list, ListWay, LeaveSeconds, Easing.InQuad);
        Move(_set, SetWay, LeaveSeconds, Easing.InQuad);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        _set = this.Part("Set", View.Size.X, View.Size.Y);
        AddSet();
        _list = this.Part("List", View.Size.X, View.Size.Y);
        AddList();
        (_list.Object.Position, _set.Object.Position) = (ListWay, SetWay);
        if (watched is not null) (_set.Object.Position, _set.Object.Scale) = (NearPlace, new(Near));
    }

    protected override void OnStarted()
    {
        var reading = game.BattleLogs.ReadDataFromFile();
        Run(Arrive());

        IEnumerator<Wait> Arrive()
        {
            yield return Wait.For(LoadPictures());
            if (IsClosing) yield break;
            if (watched is not null)
            {
                GoOn(watched);
                yield return Wait.For(_picture.Tuning!);
                yield return Wait.For(MoveSet(Vector2.Zero, 1));
                Move(_list, Vector2.Zero, ListSeconds, Easing.OutQuad);
                yield break;
            }
            Move(_list, Vector2.Zero, ListSeconds, Easing.OutQuad);
            Move(_set, Vector2.Zero, DropSeconds, Easing.OutBack);
            _antenna.Object.PunchRotation(7, 0.9f, 4).Delay(DropSeconds / 2).InRealTime();
            yield return Wait.For(reading);
            ShowTab();
        }
    }

    /// <summary>Moves the golden row along with the list, but not beyond the list's edges.</summary>
    protected override void OnLateFrame()
    {
        if (_chosen is null) return;
        var top = FirstRow + _matches.IndexOf(_chosen) * (BattleLogItem.Height + Gap) - _scroll.Above;
        _gold.AtTopLeft(ListLeft - ChosenEdge, Math.Clamp(top, FirstRow, FirstRow + ListHeight - BattleLogItem.Height - 10));
    }

    static void Move(Area it, Vector2 to, float seconds, Func<float, float> easing)
    {
        it.Object.StopTweens();
        it.Object.TweenPosition(to, seconds).Ease(easing).InRealTime();
    }

    void AddList()
    {
        _list.SquareButton("icons/chevron-left", "secondary", OnClose).AtTopLeft(56, 24).IsCloseButton = true;
        _list.Words("log_title", TextStyles.Heading).Sized(660, 72).AtTopLeft(156, 27).Align = Align.Start;
        var paper = _list.Part("Paper", 704, 848).AtTopLeft(56, 208);
        paper.TakesTouches = true;
        paper.Picture("kit/panel-shadow").Filling(0, 16, 0, -16);
        paper.Picture("kit/panel").Filling();
        _tabs = _list.Tabs(540, tab =>
        {
            _showsFavourites = tab == 1;
            ShowTab();
        }, "log_recent", "log_favourites").AtTopLeft(ListLeft, 138);
        // Hide the line below the tabs: the paper there has an edge of its own.
        _tabs.Object.Find("Line")!.IsOn = false;
        _scroll = _list.Scroll(BattleLogItem.Width, ListHeight, hasBar: false).AtTopLeft(ListLeft, FirstRow);
        _rows = _scroll.List(BattleLogItem.Height, Gap, row =>
        {
            row.Picture("kit/list-row").Filling();
            var item = row.Part("Match", BattleLogItem.Width, BattleLogItem.Height).Object.Add(new BattleLogItem(isChosen: false));
            row.MakeButton(() => Choose(item.Match!));
            return place => item.Show(_matches[place]);
        });
        _gold = _list.Part("Chosen", BattleLogItem.Width + 2 * ChosenEdge + 16, BattleLogItem.Height);
        _gold.Picture("kit/shadow").Filling(top: 10, bottom: -10);
        _gold.Picture("kit/list-row-own").Filling();
        _gold.Picture("replay/pointer").AtRight(-42, 4);
        _goldRow = _gold.Part("Match", BattleLogItem.Width, BattleLogItem.Height)
            .AtLeft(ChosenEdge).Object.Add(new BattleLogItem(isChosen: true));
        _gold.Object.IsOn = false;
    }

    void AddSet()
    {
        _set.Picture("boxes/shadow").Sized(900, 120).At(392, -440);
        _antenna = Put("replay/antenna", 1392, 182);
        Put("home/goat", 1080, 116).Object.Scale = new(0.95f);
        Put("replay/leg", 1000, 908);
        Put("replay/leg", 1704, 908).IsMirrored = true;
        var body = _set.Part("Body", 1024, 744).AtTopLeft(840, 176);
        body.TakesTouches = true;
        body.Picture("replay/set").Filling();
        _picture = _set.Part("Picture", MatchPicture.Width, MatchPicture.Height).AtTopLeft(872, 208).Object.Add(new MatchPicture(game));
        var left = _set.Part("Left", 352, 112).AtTopLeft(872, 772);
        _keep = left.SecondaryButton("log_keep", Keep).Filling();
        _remove = left.SecondaryButton("log_remove", Remove).Filling();
        _remove.IsCostlyOrFinal = true;
        // The texts of all buttons in one area shrink to the same size. This button has an area of its own, so that its text can be larger.
        _watch = _set.Part("Right", 576, 112).AtTopLeft(1256, 772).MainButton("watch", Watch).Filling();
        AddSign(_keep, "icons/star", 44);
        AddSign(_remove, "icons/star", 44);
        AddSign(_watch, "icons/play", 56);
        _remove.Object.IsOn = _keep.IsEnabled = _watch.IsEnabled = false;

        Sprite Put(string picture, float x, float y)
        {
            var it = _set.Picture(picture);
            it.Object.Position = Place(x, y);
            return it;
        }
    }

    /// <summary>Adds an icon before a button's text, and centres both.</summary>
    static void AddSign(Button button, string icon, float letters)
    {
        const float Sign = 60;
        const float Gap = 8;
        var face = button.Face!.Get<Area>();
        var label = face.Object.FindBelow<Label>()!;
        label.Size = letters;
        var room = button.Area.Parent!.Width - 40 - Sign - Gap;
        var width = Math.Min(label.Sized(0, 0).Measure().X + 4, room);
        var start = -(Sign + Gap + width) / 2;
        face.Picture(icon, Sign, Sign).At(start + Sign / 2, 4);
        label.Sized(width, 76).At(start + Sign + Gap + width / 2, 2);
    }

    void ShowTab()
    {
        // The matches may still be loading.
        if (game.BattleLogs.battleLogList is not { } logs) return;
        _scroll.NormalizedPosition = Vector2.UnitY;
        _matches = [.. Enumerable.Reverse(_showsFavourites ? logs.favourite : logs.recent)];
        _rows.Count = _matches.Count;
        if (_matches is [var first, ..])
        {
            Choose(first);
            return;
        }
        _chosen = null;
        _picture.ShowNothing(_showsFavourites ? "log_no_favourites" : "log_nothing");
        ShowChosen();
    }

    /// <summary>Shows the list as the player left it, with the keyboard focus on Watch.</summary>
    void GoOn(WatchedPlace place)
    {
        if (place.IsFavourites) _tabs.Object.Find("log_favourites")!.Get<Toggle>().IsChecked = true;
        _matches = place.Matches;
        _rows.Count = _matches.Count;
        _scroll.NormalizedPosition = place.Scrolled;
        Choose(place.Match);
        if (Host.Focus.IsIn(Object)) Host.Focus.Set(_watch);
    }

    void Choose(RVMatchData match)
    {
        _chosen = match;
        _picture.Show(match);
        ShowChosen();
    }

    void ShowChosen()
    {
        _gold.Object.IsOn = _chosen is not null;
        if (_chosen is not null) _goldRow.Show(_chosen);
        _keep.IsEnabled = _chosen is not null;
        _watch.IsEnabled = _chosen is { replayLog: not "" };
        _remove.Object.IsOn = _chosen is { isFavourite: true };
        _keep.Object.IsOn = !_remove.Object.IsOn;
    }

    void Keep()
    {
        game.BattleLogs.MakeReplayAsFavourite(_chosen!);
        _rows.Refresh();
        ShowChosen();
    }

    /// <summary>
    /// Removes the match from the favourites. It stays in the visible list until the player opens another tab, so that an accidental click
    /// can be undone.
    /// </summary>
    void Remove()
    {
        game.BattleLogs.RemoveReplay(_chosen!);
        _rows.Refresh();
        ShowChosen();
    }

    void Watch()
    {
        var match = _chosen!;
        Host.CurrentAction?.Await(Run(Steps()));

        IEnumerator<Wait> Steps()
        {
            var connection = game.InternetValidator.FindConnection();
            yield return Wait.For(connection);
            if (!connection.Result)
            {
                game.CreateAlert(new(RVConstants.Alert_No_internet, ["ok"]));
                yield break;
            }
            // Parse the recording on another thread, because it is long enough to delay a frame.
            var reading = Task.Run(() => Read(match));
            yield return Wait.For(reading);
            if (reading.Result is not { } log)
            {
                game.CreateAlert(new("log_damaged", ["ok"]));
                yield break;
            }
            var parameters = new GameStartParameters(game.gameSessionManager).InitForReplay(log);
            yield return FindFaces(parameters, log.data.generalData);
            if (IsClosing) yield break;
            DisposeAtEnd(game.Holds.TouchLock.Take());
            DisposeAtEnd(game.Holds.lockBackBtnAction.Take());
            Move(_list, ListWay, LeaveSeconds, Easing.InQuad);
            yield return Wait.For(MoveSet(NearPlace, Near));
            game.BattleLogs.Watched = new(_showsFavourites, _matches, match, _scroll.NormalizedPosition);
            new MatchPreparation(game).Prepare(new(parameters));
            DisposeAtEnd(RVPopupCanvas.Of(Host).EnableLoadingSpinner());
            // Load without the usual transition: this panel's television shows the court until the match's scene opens.
            game.LoadScene(RVConstants.SCENE.GAMEPLAY, showAnim: false);
        }
    }

    static MultiplayerMatchLog? Read(RVMatchData match)
    {
        try
        {
            return MultiplayerMatchLog.FromJson(match.replayLog);
        }
        catch (JsonException error)
        {
            Log.Error($"The match \"{match.matchId}\" can't be read: {error.Message}");
            return null;
        }
    }

    /// <summary>Loads the profile pictures of both players. If the opponent's can't be found in time, a ball takes its place.</summary>
    Wait FindFaces(GameStartParameters parameters, MatchGeneralData match)
    {
        parameters.EnemyPicture = Host.Art["portraits/ball"];
        var (own, others) = (Run(Find(match.localPlayerPicture, face => parameters.LocalPicture = face)),
            Run(Find(match.enemyPlayerPicture, face => parameters.EnemyPicture = face)));
        var last = Clock.RealNow + FaceSeconds;
        return Wait.Until(() => own.IsDone && others.IsDone || Clock.RealNow > last);

        IEnumerator<Wait> Find(string name, Action<Picture> found)
        {
            if (Host.Art.Has(name)) found(Host.Art[name]);
            else yield return Wait.For(Run(new PlayerPictures(game).Find(name, found)));
        }
    }

    /// <summary>The television's position while its picture fills the view.</summary>
    Vector2 NearPlace => -Near * _picture.Object.Position;

    /// <summary>Animates the television while it comes nearer or goes back to its place.</summary>
    Tween MoveSet(Vector2 to, float scale)
    {
        Move(_set, to, NearSeconds, Easing.InOutQuad);
        return _set.Object.TweenScale(scale, NearSeconds).Ease(Easing.InOutQuad).InRealTime();
    }
}
