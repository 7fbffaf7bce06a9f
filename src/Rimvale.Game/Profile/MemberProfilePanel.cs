using System.Globalization;

namespace Rimvale.Game;

/// <summary>Another player, as the list tells of them in which they stand.</summary>
/// <param name="face">Their face there, if the player sees it.</param>
public sealed class MemberProfilePanel(User user, PlayerFace? face = null) : DetailsPanel(face?.Object)
{
    const float Face = 306;

    /// <summary>Real seconds.</summary>
    const float CountSeconds = 0.5f;

    static readonly TextStyle Line = TextStyles.Small with { Fill = Palette.DeepGrape, Weight = FontWeight.SemiBold };

    static readonly Color[] Stages = [Palette.Berry, Palette.Sky, Palette.Grape, Palette.Leaf, Palette.Orange];

    readonly List<(Label Label, long Value)> _facts = [];
    ProgressBar _bar = null!;
    Label _percent = null!;

    public override string panelName => RVConstants.MemberProfilePanel;

    protected override float HeroScale => Face / (face?.Size ?? Face);

    long Won => Numbers.Read(user.win_cnt);

    long Lost => Numbers.Read(user.loss_cnt);

    protected override void OnCreated()
    {
        BuildSheet(Stages[user.colour % Stages.Length], -368, 120);
        Hero.Picture("profile/portrait-frame");
        Hero.Part("Face").Object.Add(new PlayerFace(game, Face)).Show(user);
        AddAnimal("results/guest-cat", 90, 186);
        Sheet.Text(user.name, TextStyles.Heading with { Size = 68, UpperCase = false }).Sized(400, 96).At(-368, -152);
        var level = Sheet.Part("Level", 190, 56).At(-368, -232);
        level.Picture("kit/pill").Filling().Color = Palette.Dusk;
        level.Words(new("profile_level", Parameter: user.level), TextStyles.TextOnDark with { Weight = FontWeight.SemiBold }).Filling(16, 4, 16, 4);

        AddFact(0, "icons/trophy", Numbers.Read(user.trophies), "profile_trophies");
        AddFact(1, "icons/shield", user.rank, "profile_place");
        AddFact(2, "icons/flame", Numbers.Read(user.streak_cnt), "profile_wins_in_a_row");
        AddFact(3, "icons/star", Numbers.Read(user.coins), "profile_week");
        var matches = Sheet.Words(new("profile_won_lost", Parameter: new object[] { Won, Lost }), TextStyles.Text with { Weight = FontWeight.SemiBold }).Sized(440, 44).AtLeft(528, -100);
        matches.Align = Align.Start;
        _percent = Sheet.Text("0%", TextStyles.Text with { Size = 32, Weight = FontWeight.Bold }).Sized(120, 44).AtRight(48, -100);
        _percent.Align = Align.End;
        _bar = Sheet.Bar(PaperWidth).At(PaperX, -150);
    }

    protected override void OnArrived() => Object.TweenNumber(0, 1, CountSeconds, Count).Ease(Easing.OutCubic).InRealTime();

    void AddFact(int place, string icon, long value, string words)
    {
        var tile = Sheet.Part(words, 288, 108).At(PaperX + (place % 2 == 0 ? -152 : 152), place < 2 ? 150 : 26);
        tile.Picture("kit/list-row").Filling();
        tile.Picture(icon, 70, 70).AtLeft(18, 3);
        var number = tile.Text("0", TextStyles.Text with { Size = 36, Weight = FontWeight.Bold }).Sized(180, 46).AtLeft(100, 20);
        var line = tile.Words(words, Line).Sized(180, 32).AtLeft(100, -17);
        number.Align = line.Align = Align.Start;
        _facts.Add((number, value));
    }

    void Count(float part)
    {
        foreach (var (label, value) in _facts) label.Text = ((long)(value * part)).ToString("N0", CultureInfo.CurrentCulture);
        var share = Won + Lost == 0 ? 0 : part * Won / (Won + Lost);
        _bar.Value = share;
        _percent.Text = $"{share * 100:0}%";
    }
}
