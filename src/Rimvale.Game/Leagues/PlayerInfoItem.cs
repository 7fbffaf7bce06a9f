using System.Globalization;

namespace Rimvale.Game;

/// <summary>
/// A row in the list of a league: a player's rank, name and points, and the box for that rank. The player's own row is larger.
/// </summary>
sealed class PlayerInfoItem(MainGameHandler game, bool isOwn) : Component, IUIParent
{
    public const float Height = 76;
    public const float OwnHeight = 108;

    // The height of the boxes, in other players' rows and in the player's own one.
    const float BoxHeight = 60;
    const float OwnBoxHeight = 76;

    Sprite? _background;
    Sprite? _warning;
    Label _place = null!;
    RankChange _change = null!;
    PlayerFace _face = null!;
    Label _name = null!;
    Label _points = null!;
    Area _box = null!;
    Sprite _boxPicture = null!;
    string? _prize;
    User _user = null!;

    /// <param name="before">The rank at which the player last saw this user, or 0 if there is none.</param>
    /// <param name="prize">The code of the box for this rank, or null.</param>
    public void InitPlayerInfo(User user, LeagueZones zones, int before, string? prize)
    {
        _user = user;
        var points = LeaderboardController.GetPoints(user);
        var (isUp, isDown) = (zones.MovesUp(user.rank, points), zones.MovesDown(user.rank));
        if (_background is not null)
            _background.Picture = Host.Art[isUp ? "kit/list-row-up" : isDown ? "kit/list-row-down" : "kit/list-row"];
        _warning?.Object.IsOn = isDown;
        _place.Text = user.rank.ToString(CultureInfo.InvariantCulture);
        if (!isOwn) _place.Style = _place.Style with { Fill = isUp ? Palette.DeepLeaf : isDown ? Palette.DeepBerry : Palette.DeepMist };
        _change.Show(before == 0 || points == 0 ? 0 : before - user.rank);
        _face.Show(user);
        _name.Text = isOwn ? game.gameSessionManager.ProfileName : user.name;
        _points.Text = points.ToString("N0", CultureInfo.CurrentCulture);
        _prize = prize;
        _box.Object.IsOn = prize is not null;
        if (prize is null) return;
        _boxPicture.Picture = game.CommonBoxTextureManager.GetRewardItemSprite(prize);
        PrizeBox.Fit(_boxPicture, isOwn ? OwnBoxHeight : BoxHeight);
    }

    /// <summary>Shows a rank that the row passes on the way to its own. Returns whether the row showed another one before.</summary>
    public bool ShowPlace(int place)
    {
        var text = place.ToString(CultureInfo.InvariantCulture);
        if (_place.Text == text) return false;
        _place.Text = text;
        return true;
    }

    protected override void OnCreated()
    {
        // A tap on another player's row opens their profile. The player's own row has no such button.
        if (isOwn) BuildOwn();
        else Build();
        _name.Align = Align.Start;
    }

    void Build()
    {
        _background = this.Picture("kit/list-row").Filling();
        Object.Get<Area>().MakeButton(() => game.OpenPanel(new MemberProfilePanel(_user, _face)));
        _place = this.Text("", TextStyles.Text with { Size = 34, Weight = FontWeight.Bold }).Sized(72, 44).AtLeft(12, 3);
        _change = this.Part("Change", 48, 28).AtLeft(82, 3).Object.Add(new RankChange(isOnDark: false));
        _face = this.Part("Face").AtLeft(184, 3).Object.Add(new PlayerFace(game, 56, hasEdge: true));
        _name = this.Text("", TextStyles.Text with { Weight = FontWeight.SemiBold }).Sized(420, 44).AtLeft(232, 3);
        this.Picture("icons/star", 44, 44).AtLeft(678, 3);
        _points = this.Text("", TextStyles.Text with { Weight = FontWeight.Bold }).Sized(72, 44).AtLeft(732, 3);
        _points.Align = Align.Start;
        AddBox(840, -30);
    }

    void BuildOwn()
    {
        this.Picture("kit/shadow").Filling(top: 10, bottom: -10);
        this.Picture("kit/list-row-own").Filling();
        _warning = this.Picture("kit/tile-berry", 100, 76).AtLeft(36, 3);
        _place = this.Text("", TextStyles.Heading with { Size = 48 }).Sized(96, 64).AtLeft(38, 3);
        _change = this.Part("Change", 48, 28).AtLeft(124, 3).Object.Add(new RankChange(isOnDark: false));
        _face = this.Part("Face").AtLeft(232, 3).Object.Add(new PlayerFace(game, 80, hasEdge: true));
        _name = this.Text("", TextStyles.Text with { Size = 34, Weight = FontWeight.Bold }).Sized(420, 52).AtLeft(296, 3);
        _points = this.Chip("icons/star", "", 164).AtLeft(738, 4).Label;
        AddBox(950, -38);
    }

    void AddBox(float x, float foot)
    {
        _box = this.Part("Box", 96, BoxHeight + 12).AtLeft(x - 48, 3);
        _box.MakeButton(() => PrizeBox.Show(game, _prize!, _boxPicture.Object));
        _boxPicture = _box.Picture("boxes/crate");
        _boxPicture.Object.Position = new(0, foot);
    }
}

/// <summary>An arrow and the number of ranks that a player has climbed or fallen since they were last seen.</summary>
sealed class RankChange(bool isOnDark) : Component, IUIParent
{
    static readonly Color UpOnDark = Color.FromHex("#7FE39C");
    static readonly Color DownOnDark = Color.FromHex("#FFB3C4");

    Sprite _arrow = null!;
    Label _number = null!;

    public void Show(int places)
    {
        Object.IsOn = places != 0;
        if (places == 0) return;
        _arrow.Picture = Host.Art[places > 0 ? "kit/rank-up" : "kit/rank-down"];
        _number.Text = Math.Abs(places).ToString(CultureInfo.InvariantCulture);
        _number.Style = _number.Style with
        {
            Fill = (places > 0, isOnDark) switch
            {
                (true, true) => UpOnDark,
                (true, _) => Palette.DeepLeaf,
                (_, true) => DownOnDark,
                _ => Palette.DeepBerry
            }
        };
    }

    protected override void OnCreated()
    {
        _arrow = this.Picture("kit/rank-up", 22, 18).AtLeft();
        _number = this.Text("", TextStyles.Small with { Weight = FontWeight.Bold }).Sized(28, 28).AtLeft(24);
        _number.Align = Align.Start;
    }
}

/// <summary>The box for a rank in the league. It is always one from the player's highest court.</summary>
static class PrizeBox
{
    /// <summary>Scales a box to this height, or to the maximum width if it would be wider.</summary>
    public static void Fit(Sprite box, float height, float maxWidth = 92)
    {
        var size = box.Picture!.Size;
        box.Object.Get<Area>().SetSize(size);
        box.Object.Get<Area>().Pivot = box.Picture.Pivot / size;
        box.Object.Scale = new(Math.Min(height / size.Y, maxWidth / size.X));
    }

    public static void Show(MainGameHandler game, string prize, SceneObject from) =>
        game.OpenPanel(new BoxInfoUIHandler(Codes.GetSecondPartOfCodeSeperatedByDash(prize),
            game.gameSessionManager.MaxUnlockedCourt?.ID ?? "", from));
}
