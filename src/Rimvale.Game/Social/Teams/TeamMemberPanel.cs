using System.Globalization;

namespace Rimvale.Game;

/// <summary>The profile of a member of the player's team, with the decisions that the player can make about them.</summary>
public sealed class TeamMemberPanel(clanUsersDataInfo member, PlayerFace? face = null) : MemberProfilePanel(Describe(member), face)
{
    protected override Color StageColor => TeamBadges.ColorOf(game.runTimeInfoHandler.currentClanIconId);

    protected override Wording Title => OwnTeam.NameOf(member.Role);

    protected override (string Icon, string Words) Place => ("icons/cup", "member_place");

    protected override (string Icon, string Words) Points => ("icons/coin", "member_coins");

    protected override bool HasButtons => TeamRules.MayRemove(game.teamAPIHandler.Role, member.Role);

    protected override void ShowFace(PlayerFace portrait)
    {
        Listen(game.OwnTeam.OnChanged, Show);
        Show();

        void Show() => game.OwnTeam.ShowFace(portrait, member.un);
    }

    protected override void AddBesidePortrait()
    {
        var badge = Hero.Picture(TeamBadges.PictureOf(game.runTimeInfoHandler.currentClanIconId)).At(142, -118).Object;
        (badge.Scale, badge.Rotation) = (new(0.88f), -6);
        var row = Sheet.Row(8).Sized(400, 48).At(StageX, HasButtons ? -298 : -254);
        row.Along = Align.Center;
        var words = row.Words("member_team", TextStyles.TextOnDark with { Weight = FontWeight.SemiBold });
        words.Sized(words.Measure().X, 40);
        row.Picture("icons/trophy", 44, 44);
        var trophies = row.Text((game.OwnTeam.Known?.clanInfo.trophiesCnt ?? 0).ToString("N0", CultureInfo.CurrentCulture),
            TextStyles.TextOnDark with { Weight = FontWeight.Bold });
        trophies.Sized(trophies.Measure().X, 40);
        Sheet.Part("Cat").At(330, Sheet.Height / 2 - 4).Object.Add(new SleepingCat(SleepingCat.Ginger)).Land(0.35f);
    }

    protected override float AddButtons()
    {
        var (teams, own) = (game.teamAPIHandler, game.teamAPIHandler.Role);
        var hasRole = true;
        if (TeamRules.MayPromote(own, member.Role)) AddRole("member_make_elder", "icons/arrow-up", TeamRole.Elder);
        else if (TeamRules.MayDemote(own, member.Role)) AddRole("member_make_member", "icons/arrow-down", TeamRole.Member);
        else hasRole = false;
        AddEnd("member_remove", -152, () => Decide(answered => teams.LeaveUserFromExistingClan(member.un, answered)));
        AddEnd("member_ban", 152, AskToBan);
        return hasRole ? 128 : 64;

        void AddRole(Wording words, string icon, TeamRole role)
        {
            // This button needs a parent of its own: the texts of buttons with the same parent all get the same size.
            var place = Sheet.Part("Role", PaperWidth, 120).At(PaperX, -108);
            var button = place.MainButton(words, () => Decide(answered => teams.UpdateUserRole(member.un, role, answered))).Filling();
            button.IsCostlyOrFinal = true;
            button.JoinWord(button.Face!.Get<Area>().Picture(icon, 64, 64).Object.Get<Area>(), gap: 12, PaperWidth, isBefore: true);
        }

        void AddEnd(Wording words, float x, Action clicked) =>
            Sheet.DangerButton(words, clicked).Sized(288, 100).At(PaperX + x, -256).IsCostlyOrFinal = true;
    }

    /// <summary>Asks the player to confirm a ban: unlike removed players, banned ones can't simply come back.</summary>
    void AskToBan() =>
        game.CreateAlert(new(new("member_ban_question", Parameter: member.profileName), [RVConstants.No, RVConstants.Yes],
            OnceWhileAlive<string>(answer =>
            {
                if (answer == RVConstants.Yes) Decide(answered => game.teamAPIHandler.BanFromExistingClan(member.un, answered));
            }))
        { Title = "member_ban" });

    /// <summary>Sends a decision, and closes the panel at once. The team is reloaded after the response.</summary>
    void Decide(Action<Action<bool>> ask)
    {
        // This panel will be closed when the response arrives, so don't use its game property in the callback.
        var owner = game;
        ask(isDone =>
        {
            if (!isDone) owner.CreateAlertAfterMatch(new(owner.teamAPIHandler.WhyNot));
            owner.OwnTeam.Load();
        });
        OnClose();
    }

    static User Describe(clanUsersDataInfo member) => new()
    {
        un = member.un, name = member.profileName, rank = member.rank, colour = member.colour, trophies = Numbers.Write(member.trophies),
        coins = Numbers.Write(member.goldCoins),
        win_cnt = Numbers.Write(member.win_cnt), loss_cnt = Numbers.Write(member.loss_cnt), streak_cnt = Numbers.Write(member.winStreak),
    };
}
