using System.Globalization;

namespace Rimvale.Game;

/// <summary>
/// The profile of another player, with the data from the list in which they appear. If the player's role in their team allows it, they can
/// invite the other player here.
/// </summary>
/// <param name="user">The other player.</param>
/// <param name="face">The other player's picture in the list, if it is visible there.</param>
public class MemberProfilePanel(User user, PlayerFace? face = null) : DetailsPanel(face?.Object)
{
    protected const float StageX = -368;

    const float Face = 306;

    /// <summary>
    /// The panel's height if it has no buttons. The portrait is then a little higher than its stage, and the facts are larger.
    /// </summary>
    protected const float LowSheet = 624;

    /// <summary>The duration of the animation in which the figures count up, in real seconds.</summary>
    const float CountSeconds = 0.5f;

    static readonly TextStyle Line = TextStyles.Small with { Fill = Palette.DeepGrape, Weight = FontWeight.SemiBold };

    static readonly Color[] Stages = [Palette.Berry, Palette.Sky, Palette.Grape, Palette.Leaf, Palette.Orange];

    readonly List<(Label Label, long Value, Func<long, string> Write)> _facts = [];
    ProgressBar _bar = null!;
    Label _percent = null!;

    public override string panelName => RVConstants.MemberProfilePanel;

    protected override float HeroScale => Face / (face?.Size ?? Face);

    protected virtual Color StageColor => Stages[user.colour % Stages.Length];

    /// <summary>The text below the name.</summary>
    protected virtual Wording Title => new("profile_level", Parameter: user.level);

    /// <summary>The icon and the caption of the other player's rank.</summary>
    protected virtual (string Icon, string Words) Place => ("icons/shield", "profile_place");

    /// <summary>The icon and the caption of the other player's points.</summary>
    protected virtual (string Icon, string Words) Points => ("icons/star", "profile_week");

    long Won => Numbers.Read(user.win_cnt);

    long Lost => Numbers.Read(user.loss_cnt);

    /// <summary>
    /// Whether the player can invite the other one to their team, who isn't in it yet. Bots can't be invited, because they don't read mail.
    /// </summary>
    bool CanInvite =>
        game.teamAPIHandler is { HasTeam: true } teams && TeamRules.MayInvite(teams.Role) && user.is_bot != "1" && user.un is not ""
        && user.un != game.gameSessionManager.UserID && game.OwnTeam.Find(user.un) is null;

    /// <summary>Whether the panel has buttons.</summary>
    protected virtual bool HasButtons => CanInvite;

    protected override void OnCreated()
    {
        var (isLow, lift) = HasButtons ? (false, 0f) : (true, 42f);
        if (isLow) BuildSheet(StageColor, StageX, 152, LowSheet);
        else BuildSheet(StageColor, StageX, 120);
        Hero.Picture("profile/portrait-frame");
        ShowFace(Hero.Part("Face").Object.Add(new PlayerFace(game, Face)));
        Sheet.Text(user.name, TextStyles.Heading with { Size = 68, UpperCase = false }).Sized(400, 96).At(StageX, lift - 152);
        var title = Sheet.Part("Title", 190, 56).At(StageX, lift - 232);
        title.Picture("kit/pill").Filling().Color = Palette.Dusk;
        title.Words(Title, TextStyles.TextOnDark with { Weight = FontWeight.SemiBold }).Filling(16, 4, 16, 4);

        var rise = isLow ? -50 : AddButtons();
        AddFact(0, ("icons/trophy", "profile_trophies"), Numbers.Read(user.trophies), rise, isLow);
        AddFact(1, Place, user.rank, rise, isLow, place => Ordinal.Write(Host, place));
        AddFact(2, ("icons/flame", "profile_wins_in_a_row"), Numbers.Read(user.streak_cnt), rise, isLow);
        AddFact(3, Points, Numbers.Read(user.coins), rise, isLow);
        // Move the line about the won matches a little further than the facts above it. If they move up, this narrows the gap between them.
        rise *= 1.2f;
        var matches = Sheet.Words(new("member_won", Parameter: new object[] { Won, Won + Lost }),
            TextStyles.Text with { Weight = FontWeight.SemiBold }).Sized(440, 44).AtLeft(528, rise - 100);
        matches.Align = Align.Start;
        _percent = Sheet.Text("0%", TextStyles.Text with { Size = 32, Weight = FontWeight.Bold }).Sized(120, 44).AtRight(48, rise - 100);
        _percent.Align = Align.End;
        _bar = Sheet.Bar(PaperWidth).At(PaperX, rise - 150);
        AddBesidePortrait();
    }

    protected override void OnArrived() => Object.TweenNumber(0, 1, CountSeconds, ShowNumbers).Ease(Easing.OutCubic).InRealTime();

    protected virtual void ShowFace(PlayerFace portrait) => portrait.Show(user);

    /// <summary>Adds what is beside the portrait, such as an animal.</summary>
    protected virtual void AddBesidePortrait() => AddAnimal("results/guest-cat", 90, 186);

    /// <summary>Adds the buttons, and returns how far everything above them must move up.</summary>
    protected virtual float AddButtons()
    {
        Sheet.MainButton("member_invite", Invite).Sized(288, 112).At(PaperX - 152, -262);
        Sheet.SecondaryButton("link", () => game.rVDeeplinkManager.ShareInviteTeamRequestWithPublicUrl(user.un, user.name))
            .Sized(288, 112).At(PaperX + 152, -262);
        return 64;
    }

    void Invite()
    {
        var run = game.runTimeInfoHandler;
        game.vdApiHandler.SendMail(user.un, EMailMessageType.TEAMJOIN, $"{run.currentClanName}:{run.currentUserClanId}",
            OnceWhileAlive<bool>(_ => OnClose()));
    }

    void AddFact(int place, (string Icon, string Words) about, long value, float rise, bool isLarge, Func<long, string>? write = null)
    {
        var (height, first, pitch, icon, size) = isLarge ? (156, 242, 172, 92, 48) : (108, 150, 124, 70, 36);
        var tile = Sheet.Part(about.Words, 288, height).At(PaperX + (place % 2 == 0 ? -152 : 152), rise + first - (place < 2 ? 0 : pitch));
        tile.Picture("kit/list-row").Filling();
        tile.Picture(about.Icon, icon, icon).AtLeft(14, 3);
        var left = icon + 20;
        var number = tile.Text("0", TextStyles.Text with { Size = size, Weight = FontWeight.Bold })
            .Sized(278 - left, size + 10).AtLeft(left, 20);
        var line = tile.Words(new(about.Words, Parameter: value), Line).Sized(280 - left, 32).AtLeft(left, 1 - size / 2);
        number.Align = line.Align = Align.Start;
        _facts.Add((number, value, write ?? (static value => value.ToString("N0", CultureInfo.CurrentCulture))));
    }

    /// <summary>Shows all numbers multiplied by a factor, which rises from 0 to 1 so that they count up.</summary>
    void ShowNumbers(float factor)
    {
        foreach (var (label, value, write) in _facts) label.Text = write((long)(value * factor));
        var share = Won + Lost == 0 ? 0 : factor * Won / (Won + Lost);
        _bar.Value = share;
        _percent.Text = $"{share * 100:0}%";
    }
}
