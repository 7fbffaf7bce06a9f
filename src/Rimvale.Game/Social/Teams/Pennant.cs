using System.Globalization;

namespace Rimvale.Game;

/// <summary>
/// A cloth pennant that hangs from its upper edge. It swings when it is moved, and a little in the breeze. Everything that is sewn on it
/// moves along.
/// </summary>
sealed class Pennant(MainGameHandler game) : Component, IUIParent
{
    // Points of the design sheet.
    public const float Width = 240;
    public const float Height = 448;

    // The cloth swings like a damped spring. Pull is the spring's strength and Drag the damping. When the pennant moves, the cloth trails
    // behind by Trail times the speed, at most by MaxTrail.
    const float Pull = 70;
    const float Drag = 5;
    const float Trail = 0.05f;
    const float MaxTrail = 70;

    const float BreezeWidth = 3;
    const float RollHeight = 44;
    const float UnrollSeconds = 0.35f;
    const float RollUpSeconds = 0.15f;

    /// <summary>The number of rows of the cloth's mesh. More rows bend more smoothly.</summary>
    const int Rows = 8;

    static readonly TextStyle NameStyle = TextStyles.Button with { LineSpacing = 1.17f };
    static readonly TextStyle FigureStyle = TextStyles.Button with { Size = 28, OutlineWidth = 5 };
    static readonly Color ShadowColor = Palette.Ink.WithAlpha(0.3f);

    readonly List<(SceneObject It, Vector2 Place)> _sewn = [];
    readonly List<(Mesh Cloth, Vector2 Pivot)> _cloths = [];
    Area _window = null!;
    Mesh _cloth = null!;
    Sprite _roll = null!;
    Sprite _badge = null!;
    PlayerFace? _face;
    Area _faceFrame = null!;
    Label _name = null!;
    Area _membersRow = null!;
    Label _members = null!;
    Area _trophiesRow = null!;
    Label _trophies = null!;
    float _lean;
    float _speed;
    float? _x;

    public static IEnumerable<string> Pictures =>
        ["teams/pennant", "teams/pennant-edge", "teams/roll", "teams/rope", "teams/peg", "icons/friends", "icons/trophy", "kit/pill"];

    /// <param name="hindrance">Why the player can't join the team yet; null if they can.</param>
    public void Show(ExistingClans team, bool isOwn = false, Wording? hindrance = null)
    {
        Show(TeamBadges.ColorOf(team.imageId), team.name, team.trophiesCnt, isOwn);
        _badge.Picture = Host.Art[TeamBadges.PictureOf(team.imageId)];
        _members.SetText($"{team.user_cnt}/{team.capacity}");
        (_badge.Object.IsOn, _faceFrame.Object.IsOn, _membersRow.Object.IsOn) = (true, false, true);
        Sew(_trophiesRow, 376);
        if (hindrance is null) return;
        // Show why the player can't join the team, on a label at the pennant's lower end.
        var tag = _window.Part("Hindrance", Width, 44);
        tag.Picture("kit/pill").Filling().Color = Palette.Paper;
        tag.Words(hindrance.Value, TextStyles.Small with { Fill = Palette.Berry, Weight = FontWeight.Bold }).Filling(14, 4, 14, 4);
        Sew(tag, Height + 14);
    }

    public void Show(User player, Color color, bool isOwn)
    {
        Show(color, player.name, Numbers.Read(player.trophies), isOwn);
        _face ??= _faceFrame.Part("Face").Object.Add(new PlayerFace(game, 140, hasEdge: true));
        _face.Show(player);
        (_badge.Object.IsOn, _faceFrame.Object.IsOn, _membersRow.Object.IsOn) = (false, true, false);
        Sew(_trophiesRow, 326);
    }

    /// <summary>Lets the pennant fall open from its roll.</summary>
    public void Unroll(float delay = 0)
    {
        Object.IsOn = true;
        _window.Object.StopTweens();
        Roll(0);
        _window.Object.TweenNumber(0, 1, UnrollSeconds, Roll).Ease(Easing.InQuad).Delay(delay).InRealTime().Then(() =>
        {
            // The end of the cloth snaps sideways.
            _speed += 260;
            SoundManager.Of(Host).Play(EffectSounds.Flap, 0.25f);
        });
    }

    public void RollUp(Action? then = null)
    {
        _window.Object.StopTweens();
        _window.Object.TweenNumber(1, 0, RollUpSeconds, Roll).InRealTime().Then(() =>
        {
            Object.IsOn = false;
            then?.Invoke();
        });
    }

    /// <summary>Makes the cloth swing.</summary>
    public void Stir(float speed) => _speed += speed;

    protected override void OnCreated()
    {
        var area = Object.Get<Area>();
        area.SetSize(new(Width, Height));
        area.Pivot = new(0.5f, 1);
        _window = this.Part("Cloth", Width + 120, Height + 60);
        _window.Pivot = new(0.5f, 1);
        _window.Object.Position = Vector2.Zero;
        AddCloth("teams/pennant", new(0, -14)).Color = ShadowColor;
        _cloth = AddCloth("teams/pennant", Vector2.Zero);
        AddCloth("teams/pennant-edge", Vector2.Zero);

        _badge = _window.Picture("badges/goat");
        _badge.Object.Scale = new(0.92f);
        _faceFrame = _window.Part("FaceFrame");
        _name = _window.Text("", NameStyle).Sized(Width - 44, 92);
        _name.Wraps = true;
        (_membersRow, _members) = AddFigure("icons/friends");
        (_trophiesRow, _trophies) = AddFigure("icons/trophy");
        Sew(_badge, 112);
        Sew(_faceFrame, 112);
        Sew(_name, 250);
        Sew(_membersRow, 326);
        Sew(_trophiesRow, 376);
        _roll = _window.Picture("teams/roll");
        Roll(1);
    }

    protected override void OnSwitchedOn() => _x = null;

    protected override void OnLateFrame()
    {
        var seconds = Math.Min(Clock.RealDelta, Clock.LongestFrame);
        var x = Object.WorldPosition.X;
        var speed = _x is { } before && seconds > 0 ? (x - before) / seconds : 0;
        _x = x;
        var rest = Math.Clamp(-speed * Trail, -MaxTrail, MaxTrail);
        // Longer steps would make the swing grow by itself.
        const float Step = 1 / 60f;
        for (var left = seconds; left > 0; left -= Step)
        {
            var step = Math.Min(left, Step);
            _speed += ((rest - _lean) * Pull - _speed * Drag) * step;
            _lean += _speed * step;
        }
        Hang();
    }

    void Show(Color color, string name, long trophies, bool isOwn)
    {
        _cloth.Color = _roll.Color = color;
        _name.Text = TeamHeader.Halve(name);
        _name.Style = NameStyle with { Fill = isOwn ? Palette.Gold : Palette.Paper };
        _trophies.SetText($"{trophies:N0}");
    }

    Mesh AddCloth(string picture, Vector2 place)
    {
        var it = _window.Object.Add(picture);
        it.Position = place;
        var sewn = Host.Art[picture];
        var cloth = it.Add(new Mesh { Picture = sewn, Corners = new Corner[3 * (Rows + 1)], Triangles = Cut() });
        _cloths.Add((cloth, sewn.Pivot));
        return cloth;
    }

    static int[] Cut() =>
    [
        .. from row in Enumerable.Range(0, Rows)
           from column in Enumerable.Range(0, 2)
           let first = 3 * row + column
           from corner in (int[])[first, first + 1, first + 4, first, first + 4, first + 3]
           select corner,
    ];

    (Area Row, Label Text) AddFigure(string icon)
    {
        var row = _window.Part(icon);
        row.Picture(icon, 44, 44).Object.Position = new(-56, 0);
        var text = row.Text("", FigureStyle).Sized(124, 44);
        text.Object.Position = new(38, 0);
        text.Align = Align.Start;
        return (row, text);
    }

    /// <summary>Attaches something to the cloth, this far below its upper edge.</summary>
    void Sew(Component it, float below)
    {
        _sewn.RemoveAll(other => other.It == it.Object);
        _sewn.Add((it.Object, new(0, -below)));
    }

    /// <summary>Bends the cloth, and moves everything that is sewn on it.</summary>
    void Hang()
    {
        foreach (var (cloth, pivot) in _cloths)
        {
            var size = cloth.Picture!.Size;
            for (var row = 0; row <= Rows; row++)
            {
                var part = (float)row / Rows;
                // A picture's pivot is measured from its lower left corner.
                var y = size.Y - pivot.Y - part * size.Y;
                var shift = GetShift(-y);
                for (var column = 0; column < 3; column++)
                    cloth.Corners[3 * row + column] = new(new(column * size.X / 2 - pivot.X + shift, y),
                        new(column / 2f, 1 - part), Color.White);
            }
        }
        foreach (var (it, place) in _sewn) it.Position = place + new Vector2(GetShift(-place.Y), 0);
    }

    /// <summary>Returns how far the cloth is shifted sideways, this far below its upper edge.</summary>
    float GetShift(float below)
    {
        var part = Math.Max(0, below / Height);
        // The order gives each pennant its own phase, so that they don't all move alike.
        var breeze = MathF.Sin((float)(Clock.RealNow * 1.3 % (2 * Math.PI)) - 2.4f * part + Object.Order * 1.7f);
        return part * part * _lean + part * BreezeWidth * breeze;
    }

    /// <summary>Shows the pennant partly unrolled, from 0 to 1.</summary>
    void Roll(float part)
    {
        var isOpen = part >= 1;
        // The more cloth is unrolled, the thinner the roll is.
        var thickness = 1 - 0.6f * part;
        // The open cloth may swing beyond the area, so don't clip it.
        _window.ClipsContent = !isOpen;
        _window.Height = isOpen ? Height + 60 : part * Height + RollHeight * (1 + thickness) / 2;
        _roll.Object.IsOn = !isOpen;
        _roll.Object.Scale = new(1, thickness);
        _roll.Object.Position = new(0, -RollHeight / 2 - part * Height);
    }
}
