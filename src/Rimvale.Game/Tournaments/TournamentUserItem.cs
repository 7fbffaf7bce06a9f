using System.Globalization;

namespace Rimvale.Game;

/// <summary>A row in the tournament's ranking. A press opens the player's scores in each match.</summary>
sealed class TournamentUserItem(MainGameHandler game, bool isOwn) : Component, IUIParent
{
    static readonly TextStyle Name = TextStyles.Text with { Weight = FontWeight.SemiBold };
    static readonly TextStyle Figure = TextStyles.Text with { Size = 32, Weight = FontWeight.Bold };

    TournamentUser? _user;
    Sprite? _background;
    Medal? _medal;
    Label? _rank;
    Label _name = null!;
    Label _matches = null!;
    Label _points = null!;

    public void Show(TournamentUser user)
    {
        _user = user;
        // As in the leagues, the rows of players who advance are green. After the last round, nobody does.
        var goesOn = user.rank <= TournamentUsers.Best && game.Tournament.ShownRound < TournamentTimers.WeekendRound;
        _background?.Picture = Host.Art[goesOn ? "kit/list-row-up" : "kit/list-row"];
        _medal?.Show(user.rank);
        _rank?.Text = Write(user.rank);
        _name.Text = user.profileName;
        _matches.Text = Write(user.win_cnt + user.loss_cnt);
        _points.Text = Write(user.points);
    }

    protected override void OnCreated()
    {
        Object.Get<Area>().MakeButton(() => game.OpenPanel(new ScoreCard(_user!)));
        // The player's own row is wider than the others. The shift aligns its columns with theirs.
        var shift = isOwn ? 40 : 0;
        if (isOwn)
        {
            this.Picture("kit/shadow").Filling(0, 10, 0, -10);
            this.Picture("kit/tile-gold").Filling();
            _rank = this.Text("", TextStyles.Heading with { Size = 48 }).Sized(112, 64).AtLeft(34, 4);
        }
        else
        {
            _background = this.Picture("kit/list-row").Filling();
            _medal = Medal.Build(this);
        }
        _name = this.Text("", isOwn ? Name with { Size = 34, Weight = FontWeight.Bold } : Name).Sized(340, 48).AtLeft(112 + shift, 3);
        _name.Align = Align.Start;
        _matches = this.Text("", Name with { Size = isOwn ? 32 : 28, Fill = isOwn ? Color.FromHex("#8A6A1C") : Palette.DeepMist })
            .Sized(90, 44).AtLeft(495 + shift, 3);
        _points = this.Text("", isOwn ? TextStyles.Heading with { Size = 44 } : Figure).Sized(110, 60).AtLeft(625 + shift, 3);
    }

    static string Write(int number) => number.ToString(CultureInfo.CurrentCulture).Replace('-', '−');
}
