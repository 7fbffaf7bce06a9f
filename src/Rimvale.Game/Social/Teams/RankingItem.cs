using System.Globalization;

namespace Rimvale.Game;

/// <summary>A row in a ranking: rank, picture, name and trophies. The row of the player or their team is gold.</summary>
abstract class RankingItem : Component, IUIParent
{
    // Points of the design sheet, from the row's left edge.
    protected const float NameLeft = 142;

    static readonly TextStyle Bold = TextStyles.Text with { Weight = FontWeight.Bold };

    SceneObject _paper = null!;
    SceneObject _gold = null!;
    Label _place = null!;
    Label _trophies = null!;

    protected Label UserName { get; private set; } = null!;

    protected override void OnCreated()
    {
        _paper = this.Picture("kit/list-row").Filling().Object;
        _gold = this.Picture("kit/tile-gold").Filling().Object;
        _place = this.Text("", Bold with { Size = 32 }).Sized(60, 44).AtLeft(2, 3);
        UserName = this.Text("", Bold).Sized(232, 44).AtLeft(NameLeft, 3);
        UserName.Align = Align.Start;
        this.Picture("icons/trophy", 42, 42).AtLeft(527, 3);
        _trophies = this.Text("", Bold).Sized(110, 44).AtRight(24, 3);
        _trophies.Align = Align.End;
    }

    protected void Show(int place, string name, long trophies, bool isOwn)
    {
        (_gold.IsOn, _paper.IsOn) = (isOwn, !isOwn);
        _place.Text = place.ToString(CultureInfo.InvariantCulture);
        _place.Style = _place.Style with { Fill = isOwn ? Palette.Ink : Palette.DeepGrape };
        UserName.Text = name;
        _trophies.SetText($"{trophies:N0}");
    }
}

sealed class TeamRankingItem(MainGameHandler game) : RankingItem
{
    Sprite _badge = null!;
    Label _members = null!;

    public void Show(ExistingClans team)
    {
        Show(team.rank, team.name, team.trophiesCnt, team.clanId == game.runTimeInfoHandler.currentUserClanId);
        _badge.Picture = Host.Art[TeamBadges.PictureOf(team.imageId)];
        _members.SetText($"{team.user_cnt}/{team.capacity}");
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        _badge = this.Picture("badges/goat").AtLeft(94 - 80, 3);
        _badge.Object.Scale = new(0.46f);
        this.Picture("icons/friends", 42, 42).AtLeft(383, 3);
        _members = this.Text("", TextStyles.Text with { Size = 26, Weight = FontWeight.SemiBold }).Sized(90, 40).AtLeft(430, 3);
        _members.Align = Align.Start;
    }
}

/// <summary>
/// The row of a player in the ranking. Friends also have their status, and a button to challenge them while they are online. Both are
/// hidden while nobody is signed in.
/// </summary>
sealed class PlayerRankingItem(MainGameHandler game) : RankingItem
{
    // Points of the design sheet.
    const float NameWidth = 370;
    const float ButtonWidth = 172;

    User? _player;
    PlayerFace _face = null!;
    Sprite _presence = null!;
    Label _status = null!;
    Button _challenge = null!;

    PlayVsFriendsController Duels => game.playVsFriendsController;

    VdFriendInfo? Friend => _player is null ? null : game.FriendRecords.FindPlayer(_player.un);

    /// <summary>The player's present user id. The ranking may have been loaded before a friend signed in for the first time.</summary>
    string? UserId => Friend?.username ?? _player?.un;

    public void Show(User player)
    {
        _player = player;
        Show(player.rank, player.name, Numbers.Read(player.trophies), player.un == game.gameSessionManager.UserID);
        _face.Show(player);
        ShowPresence();
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        _face = this.Part("Face").AtLeft(94, 3).Object.Add(new PlayerFace(game, 64, hasEdge: true));
        _presence = this.Picture("kit/presence-offline").AtLeft(102, -20);
        _status = this.Words("ranking_away", TextStyles.Small with { Fill = Palette.DeepGrape, Weight = FontWeight.SemiBold })
            .Sized(NameWidth, 30).AtLeft(NameLeft, -18);
        _status.Align = Align.Start;
        _challenge = this.SecondaryButton("ranking_challenge", () => Duels.ChallengeFriend(_player!.un, _player.name))
            .Sized(ButtonWidth, 72).AtLeft(NameLeft + NameWidth - ButtonWidth, 3);
        _challenge.Face!.FindBelow<Label>()!.Filling(14, 14, 14, 14).Size = 26;
        Listen(Duels.friendsManager.OnChanged, friend =>
        {
            if (friend == UserId) ShowPresence();
        });
        Listen(Duels.OnChallengesChanged, ShowPresence);
        Listen(game.FriendRecords.OnChanged, ShowPresence);
        Listen(game.fbManager.OnLoginChanged, ShowPresence);
    }

    void ShowPresence()
    {
        if (_player is null) return;
        // The status of team members is known, too, but they can only receive challenges if they are friends.
        var friend = game.fbManager.IsLoggedIn ? Friend : null;
        var isFriend = friend is not null;
        var status = game.friendsList.GetStatus(UserId!);
        var isChallenged = isFriend && Duels.Pending?.userId == friend!.Id;
        _presence.Object.IsOn = isFriend;
        _presence.Picture = Host.Art[FriendVsFriendItem.PictureOf(status)];
        _challenge.Object.IsOn = isFriend && (isChallenged || status == PlayerStatus.Online);
        _challenge.Look = _challenge.Look! with { Color = isChallenged ? ButtonLook.Disabled : "secondary" };
        _challenge.Face!.FindBelow<TextLocalizer>()!.Wording = isChallenged ? "friend_challenged" : "ranking_challenge";
        _status.Object.IsOn = isFriend && !_challenge.Object.IsOn;
        _status.Object.Get<TextLocalizer>().Wording = status == PlayerStatus.Playing ? "ranking_in_match" : "ranking_away";
        UserName.Sized(_challenge.Object.IsOn ? NameWidth - ButtonWidth - 12 : NameWidth, 44)
            .AtLeft(NameLeft, _status.Object.IsOn ? 16 : 3);
    }
}
