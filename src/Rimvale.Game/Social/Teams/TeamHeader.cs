using System.Globalization;

namespace Rimvale.Game;

/// <summary>The header of a panel about a team: its badge and name on the team's colour, the number of members, and the trophies.</summary>
/// <param name="isHung">Whether the panel hangs on two pegs.</param>
sealed class TeamHeader(bool isHung = false) : Component, IUIParent
{
    // Points of the design sheet.
    const float Width = 532;
    const float Height = 216;

    static readonly TextStyle Figure = TextStyles.Heading with { Size = 27, OutlineWidth = 4, ShadowDrop = 3 };

    Sprite _face = null!;
    Sprite _badge = null!;
    Label _name = null!;
    Label _members = null!;
    Label _trophies = null!;

    public static IEnumerable<string> Pictures => ["teams/head", "teams/head-rays", "icons/friends", "icons/trophy"];

    /// <summary>Adds a header at the upper edge of a panel.</summary>
    public static TeamHeader Build(IUIParent sheet, bool isHung = false) =>
        sheet.Part("Head", Width, Height).AtTopLeft(6, 6).Object.Add(new TeamHeader(isHung));

    /// <summary>Breaks a name at the space nearest to its middle. On two lines, the text can be larger.</summary>
    public static string Halve(string name)
    {
        var blanks = Enumerable.Range(0, name.Length).Where(place => name[place] == ' ').ToList();
        if (blanks is []) return name;
        var middle = blanks.MinBy(place => Math.Abs(2 * place + 1 - name.Length));
        return $"{name[..middle]}\n{name[(middle + 1)..]}";
    }

    public void Show(string badge, string name)
    {
        _face.Color = TeamBadges.ColorOf(badge);
        _badge.Picture = Host.Art[TeamBadges.PictureOf(badge)];
        _name.Text = Halve(name);
    }

    public void Show(ExistingClans team)
    {
        Show(team.imageId, team.name);
        _members.Text = string.Create(CultureInfo.InvariantCulture, $"{team.user_cnt}/{team.capacity}");
        _trophies.Text = team.trophiesCnt.ToString("N0", CultureInfo.CurrentCulture);
    }

    protected override void OnCreated()
    {
        _face = this.Picture("teams/head").Filling();
        this.Picture("teams/head-rays").Filling();
        if (isHung)
            foreach (var x in (float[])[42, 306])
                this.Picture("teams/peg").At(x - Width / 2, Height / 2 + 8);
        _badge = this.Picture("badges/goat").At(106 - Width / 2, Height / 2 - 66);
        _badge.Object.Scale = new(1.08f);
        _name = this.Text("", TextStyles.Heading with { Size = 40, LineSpacing = 1.15f }).Sized(310, 100).AtTopLeft(208, 22);
        (_name.Align, _name.Wraps) = (Align.Start, true);
        _members = AddFigure("icons/friends", 206, 100);
        _trophies = AddFigure("icons/trophy", 354, 128);
    }

    Label AddFigure(string icon, float x, float width)
    {
        this.Picture(icon, 44, 44).AtTopLeft(x, 122);
        var label = this.Text("", Figure).Sized(width, 40).AtTopLeft(x + 50, 124);
        label.Align = Align.Start;
        return label;
    }
}
