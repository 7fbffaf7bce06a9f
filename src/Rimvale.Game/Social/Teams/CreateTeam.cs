/*
 * Collects the badge, name, motto, way of joining and trophy limit of a new team, and asks
 * teamAPIHandler to found it. The controls that OnCreated builds write to badge, teamType and
 * requiredTrophiesCount; the two texts stay in their fields until onCreateButtonClicked reads
 * them. OnAnswered then closes the panel, or tells why it failed and leaves it open. From
 * OnArrived to OnRvDestroy, the bird on the rope is hidden, and this panel's own gull flies in its
 * place.
 */
namespace Rimvale.Game;

/// <summary>The panel to create a team. It shows the team's badge, and the gull from the rope of teams comes to look.</summary>
/// <param name="badge">The index of the badge on the shelf.</param>
sealed class CreateTeam(int badge, BadgeShelf shelf, RopeGull gull) : DetailsPanel(shelf[badge])
{
    const int TrophiesStep = 10;
    const int MaxTrophies = 100_000;

    const float BadgeScale = 2.2f;
    const float GullScale = 1.2f;
    const float GullSeconds = 0.45f;

    /// <summary>The position of the badge in the panel of the new team.</summary>
    static readonly Vector2 NewPlace = new(472, 308);
    static readonly Vector2 GullPlace = new(-344, 252);

    static readonly TextStyle Caption = TextStyles.Text with { Size = 24, Fill = Palette.DeepGrape, Weight = FontWeight.SemiBold };
    static readonly TextStyle Typed = TextStyles.Text with { Size = 30, Weight = FontWeight.SemiBold };

    TextField nameInput = null!;
    TextField descriptionInput = null!;
    Label requiredTrophiesCountText = null!;
    Button _minus = null!;
    Sprite badgeIcon = null!;
    Gull _gull = null!;
    TeamType teamType = TeamType.Open;
    int requiredTrophiesCount;

    protected override float HeroScale => BadgeScale;

    /// <summary>A position outside the window, at its upper left corner.</summary>
    Vector2 Outside => new Vector2(-1200, 700) + new Vector2(-1, 1) * Host.View.Margin;

    public override void OnClose()
    {
        // A further call while the panel is closing must not start the flight again.
        if (!IsClosing) FlyBack();
        base.OnClose();
    }

    protected override void OnCreated()
    {
        BuildSheet(Palette.Grape, -362, 84);
        Sheet.Picture("match/ball-shadow", 300, 44).At(-362, -144);
        badgeIcon = Hero.Picture(TeamBadges.LargePictureOf(TeamBadges.IdOf(badge)));
        (badgeIcon.Object.Position, badgeIcon.Object.Scale, badgeIcon.Object.Rotation) = (Vector2.Zero, new(BadgeScale), -3);
        AddArrow("icons/chevron-left", -434, -1);
        AddArrow("icons/chevron-right", -306, 1);

        nameInput = AddField("create_team_name", 256, TeamRules.NameLetters);
        descriptionInput = AddField("create_team_motto", 128, TeamRules.MottoLetters);
        AddCaption("team_who_joins", 60);
        AddTypes();
        Sheet.Picture("icons/trophy", 60, 60).At(-28, -104);
        var words = Sheet.Words("team_trophies_to_join", TextStyles.Text with { Weight = FontWeight.SemiBold })
            .Sized(264, 44).At(148, -104);
        words.Align = Align.Start;
        _minus = AddStep("icons/minus", 326, -TrophiesStep);
        AddStep("icons/plus", 498, TrophiesStep);
        requiredTrophiesCountText = Sheet.Text("", TextStyles.Text with { Size = 34, Weight = FontWeight.Bold })
            .Sized(92, 48).At(412, -104);
        // Comes after the steps and the label, because it sets both the number and whether _minus
        // is enabled. At the start, the count of 0 turns _minus off.
        ShowTrophies();
        var create = AddCreateButton();
        nameInput.Ended += _ => GoOn(descriptionInput);
        descriptionInput.Ended += _ => GoOn(create);

        _gull = this.Part("Gull").Object.Add(new Gull());
        (_gull.Object.Scale, _gull.Object.Rotation) = (new(GullScale), 6);
        _gull.Object.IsOn = false;
    }

    protected override void OnArrived()
    {
        Host.Focus.Set(nameInput);
        // Start where the gull on the rope of teams sits, as if it were the same bird. If the rope is hidden, start outside the window.
        _gull.Object.Position = gull.IfAlive() is { IsActiveInHierarchy: true } ? Object.ToLocal(gull.Bird.WorldPosition) : Outside;
        _gull.Object.IsOn = true;
        gull.IfAlive()?.Bird.IsOn = false;
        _gull.Fly(static () => GullPlace, GullSeconds);
    }

    protected override void OnRvDestroy()
    {
        base.OnRvDestroy();
        // The rope's bird returns here and not in OnClose, which only starts the flight back;
        // otherwise two birds would be seen. If the rope is gone, nothing is left to show.
        gull.IfAlive()?.Bird.IsOn = true;
    }

    /// <summary>
    /// The goal is a function, so Fly gets the bird's place at the time it asks, not at the time of
    /// this call. If the rope is hidden or gone, the gull leaves the window.
    /// </summary>
    void FlyBack() =>
        _gull.Fly(() => gull.IfAlive() is { IsActiveInHierarchy: true } ? Object.ToLocal(gull.Bird.WorldPosition) : Outside,
            GullSeconds);

    void AddArrow(string icon, float x, int step)
    {
        // Reads badge at the press, so each press goes on from the badge chosen last.
        var arrow = Sheet.SecondaryButton(Wording.Plain(""), () => IconnButtonClick(badge + step)).Sized(104, 96).At(x, -260);
        arrow.Repeats = true;
        arrow.Face!.Get<Area>().Picture(icon, 48, 48);
    }

    void AddCaption(Wording words, float y) => Sheet.Words(words, Caption).Sized(PaperWidth, 34).At(PaperX, y).Align = Align.Start;

    TextField AddField(Wording words, float y, int letters)
    {
        AddCaption(words, y + 60);
        var field = Sheet.Field(PaperWidth, Wording.Plain(""), letters).At(PaperX, y);
        field.Label.Style = Typed;
        return field;
    }

    void AddTypes()
    {
        var group = Sheet.Part("Types", PaperWidth, 76).At(PaperX, 0);
        var toggles = group.Object.Add(new ToggleGroup());
        (TeamType Type, Wording Words)[] types =
            [(TeamType.Open, "team_open"), (TeamType.Invite, "create_team_asks"), (TeamType.Closed, "create_team_closed")];
        for (var i = 0; i < types.Length; i++)
        {
            // Declared inside the loop, so that each callback below keeps its own type.
            var (type, words) = types[i];
            var place = group.Part(words.Text, 192, 76).AtLeft(200 * i);
            place.TakesTouches = true;
            place.Object.Add(new Tint());
            var (current, other) = (place.Part("Current").Filling(), place.Part("Other").Filling());
            current.Picture("kit/tile-gold").Filling();
            current.Words(words, TextStyles.Text with { Weight = FontWeight.Bold }).Filling(12, 0, 12, 8);
            other.Picture("kit/list-row").Filling();
            other.Words(words, TextStyles.Text with { Fill = Palette.DeepGrape, Weight = FontWeight.SemiBold }).Filling(12, 0, 12, 8);
            var toggle = place.Object.Add(new Toggle { Checked = current.Object, Unchecked = other.Object, Group = toggles });
            if (type == teamType) toggle.SetQuietly(true);
            toggle.Changed += isChecked =>
            {
                // A toggle that is switched off must not overwrite the type just chosen with its
                // own.
                if (isChecked) teamType = type;
            };
        }
    }

    Button AddStep(string icon, float x, int step)
    {
        var button = Sheet.SquareButton(icon, "secondary", () => onRequiredTrophiesButtonClick(step)).Sized(76, 76).At(x, -104);
        button.Repeats = true;
        return button;
    }

    void GoOn(IFocusable next)
    {
        // If the edit ended without Enter, the focus is left alone.
        if (Host.Input.WasPressed(Key.Enter)) Host.Focus.Show(next);
    }

    Button AddCreateButton()
    {
        // This button needs a parent of its own: the texts of buttons with the same parent all get the same size.
        var button = Sheet.Part("Create", PaperWidth, 120).At(PaperX, -264).MainButton("create_team", onCreateButtonClicked).Filling();
        button.JoinWord(AddPrice(button.Face!.Get<Area>(), SG_COST_TYPE.COINS, TeamRules.Price, size: 48), gap: 32, PaperWidth);
        return button;
    }

    /// <summary>Shows another badge. The first one follows after the last.</summary>
    void IconnButtonClick(int place)
    {
        // Adding Count keeps the remainder from being negative: from badge 0, the left arrow gives
        // -1, which becomes Count - 1. From the last badge, the right arrow gives Count, which
        // becomes 0. The new value counts at once, even while the old picture is still shrinking.
        badge = (place + TeamBadges.Count) % TeamBadges.Count;
        var it = badgeIcon.Object;
        it.StopTweens();
        it.TweenScale(0, 0.15f).Ease(Easing.InQuad).InRealTime().Then(() =>
        {
            // Swapped while the scale is 0, so the change isn't seen. The badge is read only now,
            // so after quick presses the latest one appears.
            badgeIcon.Picture = Host.Art[TeamBadges.LargePictureOf(TeamBadges.IdOf(badge))];
            it.TweenScale(BadgeScale, 0.25f).Ease(Easing.OutBack).InRealTime();
        });
        _gull.Hop();
        // Without the shelf, the choice still counts, but there is no new place for the badge to
        // return to.
        if (shelf.IfAlive() is null) return;
        shelf.Reveal(badge);
        MoveHome(shelf[badge]);
    }

    void onRequiredTrophiesButtonClick(int step)
    {
        // At 0, a step of -10 stays at 0; at 100,000, a step of 10 stays there. Both limits are
        // multiples of the step, so the count is too.
        requiredTrophiesCount = Math.Clamp(requiredTrophiesCount + step, 0, MaxTrophies);
        ShowTrophies();
    }

    void ShowTrophies()
    {
        requiredTrophiesCountText.SetText($"{requiredTrophiesCount:N0}");
        _minus.IsEnabled = requiredTrophiesCount > 0;
    }

    void onCreateButtonClicked()
    {
        // Above 0 if the player has too few coins: a price of 500 with 380 coins would give 120,
        // which the alert names. Only the first failed check is reported: coins, then name, then
        // motto. Trimming makes a text of spaces count as empty.
        var missing = TeamRules.Price - game.gameSessionManager.HudInfo.coins;
        var (name, motto) = (nameInput.Text.Trim(), descriptionInput.Text.Trim());
        if (missing > 0) Tell(new("create_team_need_coins", Parameter: missing), "Alert_Not_Enough_Coins");
        else if (name is "") Tell(RVConstants.Alert_EnterName, RVConstants.Alert_EnterName);
        else if (motto is "") Tell(RVConstants.Alert_EnterDescription, RVConstants.Alert_EnterDescription);
        else
            game.teamAPIHandler.CreateTeam(name, requiredTrophiesCount, motto, teamType, TeamBadges.IdOf(badge),
                OnceWhileAlive<bool>(OnAnswered));

        void Tell(Wording words, string id) => game.CreateAlert(new(words) { AnalyticsId = id });
    }

    /// <summary>
    /// On failure the panel keeps its entries, so the player can change them and try again.
    /// </summary>
    void OnAnswered(bool isFounded)
    {
        if (!isFounded)
        {
            game.CreateAlert(new(game.teamAPIHandler.WhyNot));
            return;
        }
        // The badge falls to its place in the new team's panel.
        var goal = this.Part("Goal").At(NewPlace.X, NewPlace.Y);
        goal.Object.Scale = new(1.08f);
        // Must come before OnClose, so that the badge heads for this goal and not for its place on
        // the shelf.
        MoveHome(goal.Object);
        OnClose();
    }
}
