using System.Globalization;

namespace Rimvale.Game;

/// <summary>
/// The podium with the first three players of a league's group, each on the box for their rank. Players without points aren't shown, only
/// the boxes for their ranks.
/// </summary>
sealed class LeagueStage(MainGameHandler game) : Component, IUIParent
{
    public const float Width = 980;
    public const float Height = 232;

    /// <summary>How long a box or a player takes to land, in real seconds.</summary>
    const float LandSeconds = 0.3f;

    /// <summary>The space that is visible above the podium, in points. The first player's crown extends into it.</summary>
    const float CrownRoom = 24;

    /// <summary>For each rank: the x position and height of the box, and the colour of the number.</summary>
    static readonly (float X, float BoxHeight, Color Color)[] Places =
        [(458, 131, Palette.Gold), (98, 107, Color.FromHex("#D3DCEA")), (764, 90, Color.FromHex("#F0A877"))];

    readonly List<Winner> _winners = [];

    /// <summary>Shows the given players on the podium.</summary>
    /// <param name="prizes">The codes of the boxes of the first three places.</param>
    /// <param name="before">The ranks at which these players were last seen, by their ids.</param>
    public void Show(IReadOnlyList<User> users, IReadOnlyList<string> prizes, IReadOnlyDictionary<string, int> before)
    {
        for (var i = 0; i < _winners.Count; i++)
        {
            var user = users.ElementAtOrDefault(i);
            _winners[i].Show(user, prizes[i], user is null ? 0 : before.GetValueOrDefault(user.un));
        }
    }

    /// <summary>Lets the boxes and the players land on the podium, the third place first.</summary>
    public void Arrive()
    {
        for (var i = 0; i < _winners.Count; i++) _winners[i].Land((Places.Length - 1 - i) * LandSeconds / 2);
    }

    protected override void OnCreated()
    {
        this.Sized(Width, Height);
        var ground = this.Picture("leagues/podium");
        ground.Object.Position = new(0, -Height / 2);
        var view = this.Part("Window", Width, Height + CrownRoom).AtBottom();
        view.ClipsContent = true;
        foreach (var (place, (x, height, color)) in Places.Index())
            _winners.Add(view.Part($"Place {place + 1}", 300, Height).AtBottomLeft(x - 150).Object.Add(
                new Winner(game, place + 1, height, Width - x, color)));
    }

    /// <param name="room">The distance from the box's middle to the podium's right edge.</param>
    sealed class Winner(MainGameHandler game, int place, float boxHeight, float room, Color color) : Component, IUIParent
    {
        const float Face = 96;

        /// <summary>The y position of the box's lower edge, relative to the middle.</summary>
        const float Foot = 2 - Height / 2;

        static readonly TextStyle Name = TextStyles.TextOnDark with { Weight = FontWeight.Bold };

        Area _who = null!;
        Area _texts = null!;
        Sprite _shadow = null!;
        Sprite _light = null!;
        Sprite _box = null!;
        PlayerFace _face = null!;
        RankChange _change = null!;
        Label _name = null!;
        Area _points = null!;
        Label _pointsText = null!;
        string _prize = "";
        User? _user;

        float FaceY => Foot + boxHeight + 36;

        public void Show(User? user, string prize, int before)
        {
            _prize = prize;
            _box.Picture = game.CommonBoxTextureManager.GetRewardItemSprite(prize);
            PrizeBox.Fit(_box, boxHeight, maxWidth: 180);
            var width = _box.Picture!.Size.X * _box.Object.Scale.X;
            _shadow.Sized(width * 1.24f, 26);
            _texts.AtLeft(150 + width / 2 + 18);
            _name.Sized(Math.Min(180, room - width / 2 - 30), 48).AtLeft(0, -54);
            _light.Object.IsOn = false;
            _who.Object.IsOn = _change.Object.IsOn = _name.Object.IsOn = _points.Object.IsOn = user is not null;
            if (user is null) return;
            _user = user;
            _face.Show(user);
            _change.Show(before == 0 ? 0 : before - place);
            var isOwn = user.un == game.gameSessionManager.UserID;
            _name.ShowName(isOwn ? game.gameSessionManager.ProfileName : user.name);
            _name.Style = Name with { Fill = isOwn ? Palette.Gold : Name.Fill };
            _light.Object.IsOn = isOwn;
            _pointsText.Text = LeaderboardController.GetPoints(user).ToString("N0", CultureInfo.CurrentCulture);
        }

        public void Land(float delay)
        {
            Drop(_box.Object, Foot, delay);
            Drop(_who.Object, FaceY, delay + 0.1f);
            // Play the sound before the animation ends, because the player hits the ground first and then bounces.
            if (_who.Object.IsOn)
                After(delay + LandSeconds / 2, () => SoundManager.Of(Host).playSound(SoundId.SOUND_ID_CARD_ADD_SLOT, 0.5f));

            static void Drop(SceneObject it, float y, float after)
            {
                it.StopTweens();
                it.Position = new(0, y + Height + CrownRoom + 8);
                it.TweenPosition(new(0, y), LandSeconds).Ease(Easing.OutBounce).Delay(after).InRealTime();
            }
        }

        protected override void OnCreated()
        {
            _light = this.Picture("boxes/glow");
            (_light.Object.Position, _light.Object.Scale) = (new(0, Foot + boxHeight), new(0.9f));
            _shadow = this.Picture("match/ball-shadow", 100, 26);
            _shadow.Object.Position = new(0, Foot + 2);
            var stand = this.Part("Stand", 180, boxHeight).AtBottom();
            stand.MakeButton(() => PrizeBox.Show(game, _prize, _box.Object));
            _box = this.Picture("boxes/crate");
            _box.Object.Position = new(0, Foot);
            _who = this.Part("Who", Face, Face);
            _who.Object.Position = new(0, FaceY);
            _face = _who.Part("Face").Object.Add(new PlayerFace(game, Face, hasEdge: true));
            _who.MakeButton(() =>
            {
                if (_user!.un != game.gameSessionManager.UserID) game.OpenPanel(new MemberProfilePanel(_user, _face));
            });
            if (place == 1)
            {
                var crown = _who.Picture("icons/crown", 54, 54);
                (crown.Object.Position, crown.Object.Rotation) = (new(33, 50), -20);
            }

            _texts = this.Part("Texts", 190, 120);
            Left(_texts.Text($"{place}", TextStyles.Heading with { Size = 48, Fill = color }).Sized(40, 60), -11);
            _change = _texts.Part("Change", 48, 28).AtLeft(46, -11).Object.Add(new RankChange(isOnDark: true));
            _name = Left(_texts.Text("", Name).Sized(180, 48), -54);
            _name.SmallestSize = 18;
            _points = _texts.Part("Points", 180, 40).AtLeft(0, -91);
            _points.Picture("icons/star", 34, 34).AtLeft(-3);
            _pointsText = Left(_points.Text("", TextStyles.TextOnDark with { Size = 26, Weight = FontWeight.SemiBold }).Sized(140, 40),
                0, 36);

            static Label Left(Label label, float y, float x = 0)
            {
                label.Align = Align.Start;
                return label.AtLeft(x, y);
            }
        }
    }
}
