using System.Text.Json;

namespace Rimvale.Game;

/// <summary>The player's last matches and those that they keep, and a television that shows the chosen one.</summary>
public sealed class BattleLogPanel : WholeViewPanel
{
    const float Gap = 12;

    // Real seconds.
    const float ListSeconds = 0.3f;
    const float DropSeconds = 0.35f;
    const float LeaveSeconds = 0.2f;
    const float NearSeconds = 0.5f;

    // Points of the design sheet.
    const float ListLeft = 80;
    const float FirstRow = 232;
    const float ListHeight = 810;
    const float ChosenEdge = 40;
    static readonly Vector2 ListWay = new(-860, 0);
    static readonly Vector2 SetWay = new(0, 1100);

    Area _list = null!;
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
    }

    protected override void OnStarted()
    {
        var reading = game.BattleLogs.ReadDataFromFile();
        Run(Arrive());

        IEnumerator<Wait> Arrive()
        {
            yield return Wait.For(LoadPictures());
            if (IsClosing) yield break;
            Move(_list, Vector2.Zero, ListSeconds, Easing.OutQuad);
            Move(_set, Vector2.Zero, DropSeconds, Easing.OutBack);
            _antenna.Object.PunchRotation(7, 0.9f, 4).Delay(DropSeconds / 2).InRealTime();
            yield return Wait.For(reading);
            ShowTab();
        }
    }

    /// <summary>The gold row goes along with the list, as far as its edges.</summary>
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
        _list.SquareButton("icons/chevron-left", "secondary", OnClose).AtTopLeft(56, 24).IsWayOut = true;
        _list.Words("log_title", TextStyles.Heading).Sized(660, 72).AtTopLeft(156, 27).Align = Align.Start;
        var paper = _list.Part("Paper", 704, 848).AtTopLeft(56, 208);
        paper.TakesTouches = true;
        paper.Picture("kit/panel-shadow").Filling(0, 16, 0, -16);
        paper.Picture("kit/panel").Filling();
        var tabs = _list.Tabs(540, tab =>
        {
            _showsFavourites = tab == 1;
            ShowTab();
        }, "log_recent", "log_favourites").AtTopLeft(ListLeft, 138);
        // The paper has its own edge.
        tabs.Object.Find("Line")!.IsOn = false;
        _scroll = _list.Scroll(BattleLogItem.Width, ListHeight, hasBar: false).AtTopLeft(ListLeft, FirstRow);
        _rows = _scroll.List(BattleLogItem.Height, Gap, row =>
        {
            row.Picture("kit/list-row").Filling();
            var item = row.Part("Match", BattleLogItem.Width, BattleLogItem.Height).Object.Add(new BattleLogItem(isChosen: false));
            row.Pressable(() => Choose(item.Match!));
            return place => item.Show(_matches[place]);
        });
        _gold = _list.Part("Chosen", BattleLogItem.Width + 2 * ChosenEdge + 16, BattleLogItem.Height);
        _gold.Picture("kit/shadow").Filling(top: 10, bottom: -10);
        _gold.Picture("kit/list-row-own").Filling();
        _gold.Picture("replay/pointer").AtRight(-42, 4);
        _goldRow = _gold.Part("Match", BattleLogItem.Width, BattleLogItem.Height).AtLeft(ChosenEdge).Object.Add(new BattleLogItem(isChosen: true));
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
        // Apart from the others, for its letters are larger.
        _watch = _set.Part("Right", 576, 112).AtTopLeft(1256, 772).MainButton("watch", Watch).Filling();
        AddSign(_keep, "icons/star", 44);
        AddSign(_watch, "icons/play", 56);
        _remove.Object.IsOn = _keep.IsEnabled = _watch.IsEnabled = false;

        Sprite Put(string picture, float x, float y)
        {
            var it = _set.Picture(picture);
            it.Object.Position = Place(x, y);
            return it;
        }
    }

    /// <summary>Puts a sign before the word of a button, and both in its middle.</summary>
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
        // It may still be read.
        if (game.BattleLogs.battleLogList is not { } logs) return;
        _scroll.Part = Vector2.UnitY;
        ShowMatches(logs, 0);
    }

    /// <param name="logs">All matches.</param>
    /// <param name="place">The place of the one that is chosen, if there are so many.</param>
    void ShowMatches(RVMatchesList logs, int place)
    {
        _matches = [.. Enumerable.Reverse(_showsFavourites ? logs.favourite : logs.recent)];
        _rows.Count = _matches.Count;
        if (_matches is not [])
        {
            Choose(_matches[Math.Min(place, _matches.Count - 1)]);
            return;
        }
        _chosen = null;
        _picture.ShowNothing(_showsFavourites ? "log_no_favourites" : "log_nothing");
        ShowChosen();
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
        _keep.IsEnabled = _watch.IsEnabled = _chosen is not null;
        _remove.Object.IsOn = _chosen is { isFavourite: true };
        _keep.Object.IsOn = !_remove.Object.IsOn;
    }

    void Keep()
    {
        game.BattleLogs.MakeReplayAsFavourite(_chosen!);
        _rows.Refresh();
        ShowChosen();
    }

    void Remove()
    {
        var place = _matches.IndexOf(_chosen!);
        game.BattleLogs.RemoveReplay(_chosen!);
        ShowMatches(game.BattleLogs.battleLogList!, place);
    }

    void Watch()
    {
        var match = _chosen!;
        Host.Errand?.Await(Run(Steps()));

        IEnumerator<Wait> Steps()
        {
            var connection = game.InternetValidator.FindConnection();
            yield return Wait.For(connection);
            if (!connection.Result)
            {
                game.CreateAlert(new(RVConstants.Alert_No_internet, ["ok"]));
                yield break;
            }
            // There may be megabytes of it.
            var reading = Task.Run(() => Read(match));
            yield return Wait.For(reading);
            if (reading.Result is not { } log)
            {
                game.CreateAlert(new("log_damaged", ["ok"]));
                yield break;
            }
            if (IsClosing) yield break;
            Keep(game.Holds.Touches.Take());
            Keep(game.Holds.lockBackBtnAction.Take());
            ComeNearer();
            yield return Wait.RealSeconds(NearSeconds);
            new MatchPreparation(game).Prepare(new(new GameStartParameters(game.gameSessionManager).InitForReplay(log)));
            // The television shows the court until the match does.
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

    /// <summary>The television comes nearer until its picture fills the view.</summary>
    void ComeNearer()
    {
        const float Scale = 1920 / MatchPicture.Width;
        var middle = _picture.Object.Position;
        Move(_list, ListWay, LeaveSeconds, Easing.InQuad);
        Move(_set, -Scale * middle, NearSeconds, Easing.InOutQuad);
        _set.Object.TweenScale(Scale, NearSeconds).Ease(Easing.InOutQuad).InRealTime();
    }
}
