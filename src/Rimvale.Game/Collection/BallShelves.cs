namespace Rimvale.Game;

/// <summary>Three shelves with the game's balls. They scroll sideways together.</summary>
sealed class BallShelves(MainGameHandler game) : Component, IUIParent
{
    const int Rows = 3;
    const float Pitch = 201;
    const float RowHeight = 320;

    /// <summary>The y position of the top board's upper edge.</summary>
    const float FirstBoard = 156;

    /// <summary>The x position where the top board ends, to leave space for the tile that leads back to the cards.</summary>
    const float Door = 656;

    /// <summary>How many places in the top row are left free for the tile that leads back to the cards.</summary>
    const int DoorPlaces = 2;

    readonly List<BallItem> _balls = [];
    readonly List<Area> _boards = [];
    ScrollView _scroll = null!;
    Vector2 _window;

    /// <summary>Fills the shelves. The balls roll in one after the other.</summary>
    public void Appear()
    {
        Fill(BallItem.FindAll(game), isArriving: true);
        _scroll.NormalizedPosition = new(0, 1);
    }

    protected override void OnSwitchedOn()
    {
        Run(FollowSeasons());

        IEnumerator<Wait> FollowSeasons()
        {
            while (true)
            {
                yield return Wait.RealSeconds(1);
                var balls = BallItem.FindAll(game);
                if (!balls.Select(static ball => ball.BallID).SequenceEqual(_balls.Select(static ball => ball.ballInfo.BallID)))
                    Fill(balls, isArriving: false);
            }
        }
    }

    protected override void OnCreated()
    {
        for (var row = 0; row < Rows; row++) _boards.Add(this.Picture("collection/shelf").Object.Get<Area>());
        _scroll = this.SideScroll(View.Size.X, Rows * RowHeight).At(0, -60);
        _scroll.Margin = CardShelf.Begin;
        _scroll.OuterScrollView = Object.Parent!.FindAbove<ScrollView>();
        Fit();
    }

    protected override void OnLateFrame()
    {
        if (Host.View.Window != _window) Fit();
    }

    void Fill(List<BallModel> balls, bool isArriving)
    {
        foreach (var ball in _balls) ball.Object.Destroy();
        _balls.Clear();
        var columns = (balls.Count + DoorPlaces + Rows - 1) / Rows;
        for (var i = 0; i < balls.Count; i++)
        {
            var (row, column) = Math.DivRem(i < columns - DoorPlaces ? i : i + DoorPlaces, columns);
            var y = FirstBoard + 69 - RowHeight * row - _scroll.Object.Position.Y;
            var place = _scroll.Content.Part(balls[i].BallID, 196, 250).AtLeft(CardShelf.Begin + 2 + Pitch * column, y);
            var item = place.Object.Add(new BallItem(game, balls[i], Open, Open) { IsOnStand = true });
            item.ShowNew(game.gameSessionManager.IsBallOrCardUnlockedRecently(balls[i].BallID, isCard: false));
            if (isArriving) item.RollIn(0.03f * (column + row));
            _balls.Add(item);
        }
        _scroll.Content.Width = CardShelf.Begin + Pitch * columns + 40;
    }

    void Open(BallItem ball)
    {
        game.gameSessionManager.removeCardNotificationFromList(ball.ballInfo.BallID, isCard: false);
        ball.ShowNew(false);
        game.OpenPanel(new BallinfoPanel(ball.ballInfo, from: ball.Ball));
    }

    void Fit()
    {
        _window = Host.View.Window;
        var width = Math.Max(_window.X, View.Size.X);
        _scroll.Sized(width, Rows * RowHeight);
        for (var row = 0; row < Rows; row++)
        {
            var (from, to) = (150 - width / 2, row == 0 ? Door : width / 2 + 150);
            _boards[row].Sized(to - from, 72).At((from + to) / 2, FirstBoard - 36 - RowHeight * row);
        }
    }
}
