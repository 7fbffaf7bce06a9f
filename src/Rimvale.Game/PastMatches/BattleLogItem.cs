namespace Rimvale.Game;

/// <summary>A row in the list of past matches, with the opponent and the result.</summary>
/// <param name="isChosen">Whether this is the golden row that shows the selected match.</param>
sealed class BattleLogItem(bool isChosen) : Component, IUIParent
{
    public const float Width = 656;
    public const float Height = 116;

    const float Line = 120;

    static readonly TextStyle Big = TextStyles.Text with { Size = 32, Weight = FontWeight.Bold };
    static readonly TextStyle Score = Big with { Size = 38, TabularDigits = true };
    static readonly TextStyle Small = Big with { Size = 24 };

    readonly Color _pale = isChosen ? Color.FromHex("#8A6A1C") : Palette.DeepMist;
    Sprite _ball = null!;
    Label _name = null!;
    Label _result = null!;
    Sprite _cup = null!;
    Label _trophies = null!;
    Label _theirs = null!;
    Label _own = null!;
    Sprite _star = null!;

    public RVMatchData? Match { get; private set; }

    public void Show(RVMatchData match)
    {
        Match = match;
        var summary = match.battleMetaData;
        _ball.Picture = Host.Art[BallLook.Of(summary.ebId).Picture];
        _name.Text = summary.en;
        _result.Object.Get<TextLocalizer>().Wording = match.win ? "log_won" : "log_lost";
        _result.Style = _trophies.Style = Small with { Fill = match.win ? Palette.DeepLeaf : Palette.DeepBerry };
        var trophies = match.win ? summary.wtc : summary.ltc;
        // Some matches change no trophies.
        _cup.Object.IsOn = _trophies.Object.IsOn = trophies != 0;
        _trophies.Text = match.win ? $"+{trophies}" : $"−{trophies}";
        var end = Line + Math.Min(_result.Measure().X, 110);
        _cup.AtTopLeft(end + 14, 60);
        _trophies.AtTopLeft(end + 49, 59);
        (_theirs.Text, _own.Text) = (Numbers.Write(summary.eps), Numbers.Write(summary.lps));
        _theirs.Style = Score with { Fill = match.win ? _pale : Palette.Ink };
        _own.Style = Score with { Fill = match.win ? Palette.Ink : _pale };
        _star.Object.IsOn = match.isFavourite;
    }

    protected override void OnCreated()
    {
        _ball = BallPicture.Build(this.Part("Ball", 80, 80).AtTopLeft(20, 14), "", 80);
        _name = Write(Big, Line, 18, 184, 42);
        _result = this.Words("log_won", Small).Sized(110, 32).AtTopLeft(Line, 59);
        _result.Align = Align.Start;
        _cup = this.Picture("icons/trophy", 30, 30);
        _trophies = Write(Small, 0, 59, 80, 32);
        _theirs = Write(Score, 304, 28, 120, 50);
        _theirs.Align = Align.End;
        this.Text("–", Big with { Fill = _pale }).Sized(32, 50).AtTopLeft(424, 28);
        _own = Write(Score, 456, 28, 112, 50);
        _star = this.Picture("icons/star", 66, 66).AtTopLeft(572, 22);
        // A gold star on the golden row would look like an empty one, so make it orange.
        if (isChosen) _star.Color = Color.FromHex("#FF9966");
    }

    Label Write(TextStyle style, float left, float top, float width, float height)
    {
        var label = this.Text("", style).Sized(width, height).AtTopLeft(left, top);
        label.Align = Align.Start;
        return label;
    }
}
