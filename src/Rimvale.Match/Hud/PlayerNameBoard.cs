using System.Globalization;

namespace Rimvale.Match;

/// <summary>
/// The name board of one side: portrait, name and trophies. The portrait reacts to the match, the opponent's more strongly than the
/// player's.
/// </summary>
public sealed class PlayerNameBoard : Component
{
    const float PortraitScale = 0.65f;

    /// <summary>The maximum width of the name, in points.</summary>
    const float NameWidth = 136;

    static readonly TextStyle Name = new() { Size = 28, Weight = FontWeight.Bold, Fill = Color.FromHex("#FFF8EC") };
    static readonly TextStyle Trophies = new() { Size = 22, Fill = Color.FromHex("#E6D9F2") };

    Label _nameTag = null!;
    Label _trophies = null!;
    LivelyPortrait _portrait = null!;
    SceneObject _plate = null!;
    GameManager? _gameManager;
    SceneObject _trophy = null!;

    public required MatchSide Side { get; init; }

    /// <summary>The mood that the portrait shows.</summary>
    public Mood Mood => _portrait.Mood;

    /// <param name="trophies">The trophies, or null if they aren't known. Then the name is shown without them.</param>
    public void Show(string name, long? trophies, Picture portrait)
    {
        _nameTag.Text = name;
        _trophies.Text = trophies?.ToString("N0", CultureInfo.CurrentCulture) ?? "";
        _portrait.Show(portrait);
        if (trophies is null)
        {
            _trophies.Object.IsOn = _trophy.IsOn = false;
            _nameTag.Object.Position -= new Vector2(0, 16 * DesignSheet.UnitsPerPoint);
            return;
        }
        // Put the trophy icon directly in front of the number, whose width varies.
        if (Side.IsOwn)
            _trophy.Position = _trophies.Object.Position - new Vector2(_trophies.Measure().X + 16 * DesignSheet.UnitsPerPoint, 0);
    }

    public void Hide() => Object.IsOn = false;

    /// <summary>Lets the portrait react to a match.</summary>
    public void Follow(GameManager gameManager)
    {
        _gameManager = gameManager;
        Listen(gameManager.ShotTeller.ShotFinished, React);
    }

    protected override void OnCreated()
    {
        var (face, text) = Side.IsOwn ? (1844, 1780) : (76, 140);
        var plate = DesignSheet.Add(Object, Side.IsOwn ? "match/name-plate-own" : "match/name-plate-opponent", face, 74);
        _plate = plate.Object;
        var portrait = DesignSheet.Add(_plate, Side.IsOwn ? "portraits/ball" : "portraits/otto", face, 74).Object;
        portrait.Scale = new(PortraitScale * Side.Direction, PortraitScale);
        _portrait = portrait.Add(new LivelyPortrait { Board = _plate });
        _nameTag = AddText("Name", text + -Side.Direction * NameWidth / 2, 58, Name);
        (_nameTag.Box, _nameTag.SmallestSize, _nameTag.Shortens) = (new Vector2(NameWidth, 0) * DesignSheet.UnitsPerPoint, 20, true);
        _trophies = AddText("Trophies", Side.IsOwn ? text : 172, 89, Trophies);
        _trophy = DesignSheet.Add(plate.Object, "icons/trophy", 152, 89).Object;
        _trophy.Scale = new(0.26f);

        Label AddText(string name, float x, float y, TextStyle style)
        {
            var label = ScoreBoard.AddLabel(plate.Object, name, x, y, style);
            label.Align = Side.IsOwn ? Align.End : Align.Start;
            return label;
        }
    }

    protected override void OnFrame()
    {
        if (_gameManager is not { gsm: var state } match) return;
        var hasLost = state.gameResult == (Side.IsOwn ? GameResult.Lost : GameResult.Won);
        _portrait.AtRest = state.DidGameEnd() ? (hasLost ? Mood.Wince : Mood.Cheer) : Suspense.IsIn(match) ? Mood.Worry : Mood.Calm;
    }

    void React(ShotStory shot)
    {
        var isMine = shot.IsOpponents != Side.IsOwn;
        // The player is watching the ball, so their own portrait reacts only to their own shots.
        if (!isMine && Side.IsOwn) return;
        var strength = Side.IsOwn ? 0.6f : 1;
        var isGreat = shot.Kind == ShotKind.Clean || shot.StreakStep > 0;
        if (isMine && shot.IsBasket) _portrait.Feel(Mood.Cheer, isGreat ? 1.6f : 1.1f, new Vector2(0, isGreat ? 20 : 12) * strength);
        else if (isMine) _portrait.Feel(Mood.Wince, 1, new Vector2(6, 0) * strength);
        else if (shot.IsBasket) _portrait.Feel(Mood.Worry, isGreat ? 1.6f : 0.9f, new(isGreat ? 4 : 0, 0));
        else _portrait.Feel(Mood.Cheer, 0.8f, Vector2.Zero);
        if (!isMine || !shot.IsBasket) return;
        _plate.StopTweens();
        _plate.Scale = Vector2.One;
        _plate.PunchScale(new(0.1f * strength), 0.4f * RimvaleConstants.timeScaleCorrection, swings: 1);
    }
}
