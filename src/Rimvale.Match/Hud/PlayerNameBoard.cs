using System.Globalization;

namespace Rimvale.Match;

/// <summary>Who plays on one side: face, name and trophies.</summary>
public sealed class PlayerNameBoard : Component
{
    const float PortraitScale = 0.65f;

    static readonly TextStyle Name = new() { Size = 28, Weight = FontWeight.Bold, Fill = Color.FromHex("#FFF8EC") };
    static readonly TextStyle Trophies = new() { Size = 22, Fill = Color.FromHex("#E6D9F2") };

    Label _nameTag = null!;
    Label _trophies = null!;
    Sprite _portrait = null!;
    SceneObject _trophy = null!;

    public required bool isEnemy { get; init; }

    public void Show(string name, long trophies, Picture portrait)
    {
        _nameTag.Text = name;
        _trophies.Text = trophies.ToString("N0", CultureInfo.InvariantCulture);
        _portrait.Picture = portrait;
        // The cup stands before the number, however long that is.
        if (!isEnemy) _trophy.Position = _trophies.Object.Position - new Vector2(_trophies.Measure().X + 16 * DesignSheet.UnitsPerPoint, 0);
    }

    public void Hide() => Object.IsOn = false;

    protected override void OnCreated()
    {
        var (face, text) = isEnemy ? (76, 140) : (1844, 1780);
        var plate = DesignSheet.Add(Object, isEnemy ? "match/name-plate-opponent" : "match/name-plate-own", face, 74);
        _portrait = DesignSheet.Add(plate.Object, "portraits/otto", face, 74);
        _portrait.Object.Scale = new(isEnemy ? -PortraitScale : PortraitScale, PortraitScale);
        _nameTag = AddText("Name", text, 58, Name);
        _trophies = AddText("Trophies", isEnemy ? 172 : text, 89, Trophies);
        _trophy = DesignSheet.Add(plate.Object, "icons/trophy", 152, 89).Object;
        _trophy.Scale = new(0.26f);

        Label AddText(string name, float x, float y, TextStyle style)
        {
            var label = ScoreBoard.AddLabel(plate.Object, name, x, y, style);
            label.Align = isEnemy ? Align.Start : Align.End;
            return label;
        }
    }
}
