using System.Globalization;

namespace Rimvale.Game;

/// <summary>A row with the prize for a place in the tournament: the box, and the maximum number of coins and cards in it.</summary>
sealed class TournamentRewardCellItem(MainGameHandler game, TournamentData entry, bool hasName) : Component, IUIParent
{
    /// <summary>Amounts above this are shortened to thousands, such as "12K".</summary>
    const long ManyCoins = 10_000;

    /// <summary>The maximum height of the picture of a box.</summary>
    const float BoxHeight = 62;

    static readonly TextStyle Count = TextStyles.Text with { Size = 30, Weight = FontWeight.Bold };

    SceneObject _face = null!;
    Medal _medal = null!;
    Sprite _box = null!;
    Label? _name;
    Label _coins = null!;
    Label _cards = null!;

    /// <summary>Adds a list with the prizes for all places to a scroll view.</summary>
    public static void AddList(ScrollView view, MainGameHandler game, TournamentData entry, float rowHeight, bool hasName)
    {
        var rows = 0;
        view.List(rowHeight, 8, row =>
        {
            var cell = row.Object.Add(new TournamentRewardCellItem(game, entry, hasName));
            cell.Arrive(0.03f * rows++);
            return place => cell.Init(place + 1);
        }).Count = TournamentUsers.Places;
    }

    /// <summary>Shows the prize for a place, counted from 1.</summary>
    public void Init(int rank)
    {
        var type = entry.GetPrize(rank);
        var odds = game.rewardBoxes.GetOdds(type, game.gameSessionManager.MaxUnlockedCourt?.ID ?? "");
        _medal.Show(rank);
        _box.Picture = game.CommonBoxTextureManager.GetRewardItemSprite(type);
        PrizeBox.Fit(_box, BoxHeight, maxWidth: 72);
        _name?.Text = game.CommonBoxTextureManager.GetRewardBoxName(type);
        _coins.Text = Shorten(Numbers.Read(odds?.coinsEndRange));
        _cards.Text = $"x {odds?.cardsEndRange ?? "0"}";
    }

    /// <summary>Lets the row slide in from the right.</summary>
    void Arrive(float delay)
    {
        _face.Position = new(_face.Get<Area>().Width + 60, 0);
        _face.TweenPosition(Vector2.Zero, 0.25f).Ease(Easing.OutCubic).Delay(delay).InRealTime();
    }

    protected override void OnCreated()
    {
        var row = Object.Get<Area>();
        var face = this.Part("Face", row.Width, row.Height).At(0, 0);
        _face = face.Object;
        face.Picture("kit/list-row").Filling();
        _medal = Medal.Build(face);
        _box = face.Part("Box").AtLeft(138, -BoxHeight / 2 - 2).Picture("boxes/crate");
        _box.Object.Position = Vector2.Zero;
        if (hasName)
        {
            _name = face.Text("", TextStyles.Text with { Weight = FontWeight.SemiBold }).Sized(242, 40).AtLeft(206, 3);
            _name.Align = Align.Start;
        }
        var (coins, cards) = hasName ? (478, 630) : (292, 474);
        face.Picture("icons/coin", 42, 42).AtLeft(coins - 21, 3);
        _coins = face.Text("", Count).Sized(112, 40).AtLeft(coins + 32, 3);
        face.Picture("icons/copies", 44, 44).AtLeft(cards - 22, 3);
        _cards = face.Text("", Count).Sized(92, 40).AtLeft(cards + 32, 3);
        _coins.Align = _cards.Align = Align.Start;
    }

    static string Shorten(long coins) => coins > ManyCoins
        ? string.Create(CultureInfo.CurrentCulture, $"{coins / 1000}K")
        : coins.ToString("N0", CultureInfo.CurrentCulture);
}

/// <summary>The place of a row in a ranking. The first three places are shown as medals, and all others as numbers.</summary>
sealed class Medal : Component, IUIParent
{
    /// <summary>The medals of the first three places.</summary>
    public static readonly string[] Pictures = ["icons/medal-gold", "icons/medal-silver", "icons/medal-bronze"];

    readonly List<SceneObject> _medals = [];
    Label _number = null!;

    public static Medal Build(IUIParent on) => on.Part("Place", 72, 62).AtLeft(16, 2).Object.Add(new Medal());

    public void Show(int rank)
    {
        for (var i = 0; i < _medals.Count; i++) _medals[i].IsOn = i == rank - 1;
        _number.Text = rank > _medals.Count ? rank.ToString(CultureInfo.CurrentCulture) : "";
    }

    protected override void OnCreated()
    {
        foreach (var picture in Pictures) _medals.Add(this.Picture(picture, 62, 62).Object);
        _number = this.Text("", TextStyles.Text with { Size = 34, Weight = FontWeight.Bold, Fill = Palette.DeepMist }).Sized(72, 48);
    }
}
