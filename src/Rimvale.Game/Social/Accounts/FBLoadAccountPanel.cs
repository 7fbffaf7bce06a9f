/*
 * Puts the two saved games side by side and carries out the player's choice. AddGame builds each
 * card, whose button leads through Confirm to KeepOwn or KeepOther. KeepOwn links the open game to
 * the account, and play goes on. KeepOther saves the key to the account's game and reloads,
 * because that game opens only at the next start. Both show a ResponseWait until the answer comes
 * and offer another try after a failure. Closing with the cross signs the player out, as the base
 * class defines.
 */
namespace Rimvale.Game;

/// <summary>
/// The panel that asks which saved game the player wants to keep with their account: the open one or the account's. Both may have begun on
/// this machine, and the open one may be another person's.
/// </summary>
/// <param name="other">The account's saved game.</param>
public sealed class FBLoadAccountPanel(AccountGame other) : AccountSheet
{
    const float SheetWidth = 544;
    const float SheetHeight = 692;
    const float SheetY = -78;
    const float RowWidth = 480;
    const float FaceSize = 135;
    const float FallSeconds = 0.35f;

    static readonly TextStyle NameStyle = TextStyles.Heading with { UpperCase = false };
    static readonly TextStyle PlaceStyle = TextStyles.Text with { Size = 26, Weight = FontWeight.SemiBold };
    static readonly TextStyle AmountStyle = TextStyles.Text with { Size = 36, Weight = FontWeight.Bold };

    /// <summary>
    /// Keeps the menu covered while the player chooses. Null if there is no menu.
    /// </summary>
    IDisposable? _cover;
    bool _isAbovePanels;
    SceneObject _goat = null!;

    /// <summary>Hides other panels behind the choice, but leaves the menu's valley visible.</summary>
    protected internal override float Darkness => _isAbovePanels ? 0.92f : 0.5f;

    /// <summary>
    /// The panel as a whole only fades, because the cards fall into place with their own tweens in
    /// AddGame.
    /// </summary>
    protected internal override PlayUiAnimation MakeMotion() => new FadeMotion();

    /// <summary>
    /// Builds its own layout instead of calling BuildSheet, so Sheet stays null and the base
    /// class's AddLine can't be used here.
    /// </summary>
    protected override void OnCreated()
    {
        if (MainCanvas.Find(Host) is { } menu) _cover = DisposeAtEnd(menu.Covered.Take());
        // Decided once, when the panel is created. Panels that are closing don't count, nor do
        // account panels, which also leaves out this one.
        _isAbovePanels = Object.Parent!.Children.Any(static child => child.Find<VaziRiza>() is { IsClosing: false } and not AccountSheet);
        this.Words("account_which_one", TextStyles.Heading with { Size = 60 }).Sized(600, 84).At(-430, 356).Align = Align.End;
        this.Words("account_do_you_keep", TextStyles.Heading with { Size = 60 }).Sized(600, 84).At(424, 356).Align = Align.Start;
        var (hud, session) = (game.gameSessionManager.HudInfo, game.gameSessionManager);
        var own = AddGame(-288, Palette.Gold, session.ProfileName, "account_open_now", (hud.trophies, hud.coins, hud.cash), () =>
            Confirm(new("account_keep_own", Parameter: session.ProfileName), KeepOwn));
        own.Text(game.Courts.Highest?.Name ?? "", PlaceStyle).Sized(290, 36).At(87, 176).Align = Align.Start;
        own.Part("Face").Object.Add(new PlayerFace(game, FaceSize)).At(-160, 242).ShowOwn();
        var others = AddGame(288, Palette.Sky, other.name, "account", (other.trophies, other.coins, other.gems), () =>
            Confirm("account_keep_other", KeepOther));
        others.Picture("portraits/plain", FaceSize, FaceSize).At(-160, 242).Color = Palette.Sky;
        var face = others.Portrait(Host.Art["portraits/ball"], FaceSize, hasFrame: false).At(-160, 242);
        // The picture arrives later, if at all. Until then, and if there is none, the ball remains
        // as the portrait.
        game.fbManager.GetProfilePic(game.fbManager.userID, OnceWhileAlive<Picture?>(picture => face.Picture = picture ?? face.Picture),
            IsSkipLoggedIn: false);
        _goat = this.Picture("home/goat").At(2, 377).Object;
        _goat.Scale = new(1.6f);
        others.RoundButton("icons/cross", "danger", OnClose).At(260, 340).IsCloseButton = true;
        this.Words("account_other_stays", TextStyles.TextOnDark with { Size = 34, Weight = FontWeight.Bold }).Sized(1600, 44).At(0, -462);
        this.Words("account_find_other", TextStyles.TextOnDark with { Weight = FontWeight.SemiBold }).Sized(1600, 40).At(0, -504);
    }

    protected override void OnStarted() => Run(Hesitate());

    /// <summary>
    /// Uncovers the menu as soon as the panel begins to close, not only when it has disappeared.
    /// </summary>
    protected override void OnLeaving() => Release(_cover);

    /// <summary>Turns the goat back and forth between the two saved games, as if it couldn't decide.</summary>
    IEnumerator<Wait> Hesitate()
    {
        for (var side = -1; ; side = -side)
        {
            yield return Wait.RealSeconds(1.6f);
            // A negative horizontal scale mirrors the goat. The first pass, with side -1, goes to
            // 1.6, which the goat already has, so it first turns at the second pass, after 3.2
            // seconds. The loop doesn't wait for the tween, which is much shorter than the pause.
            _goat.TweenScale(new Vector2(1.6f * -side, 1.6f), 0.18f).Ease(Easing.InOutQuad).InRealTime();
        }
    }

    /// <summary>
    /// Returns the card so that OnCreated can add what differs between the two. Those parts fall
    /// with the card, because they are below it.
    /// </summary>
    Area AddGame(float x, Color color, string name, Wording place, (long Trophies, long Coins, long Gems) amounts, Action keep)
    {
        var sheet = this.Part("Game", SheetWidth, SheetHeight).At(x, SheetY);
        sheet.TakesTouches = true;
        sheet.Picture("kit/panel-shadow").Filling(0, 16, 0, -16);
        sheet.Picture("kit/panel").Filling();
        sheet.Picture("teams/head").At(0, 232).Color = color;
        sheet.Picture("teams/head-rays").At(0, 232);
        var frame = sheet.Picture("teams/portrait-frame").Object;
        (frame.Position, frame.Scale) = (new(-160, 242), new(0.44f));
        var title = sheet.Text(name, NameStyle).Sized(300, 72).At(92, 284);
        title.Align = Align.Start;
        sheet.Words(place, PlaceStyle).Sized(290, 36).At(87, 212).Align = Align.Start;
        // The rows are 96 points apart and 84 high, which leaves 12 points between them.
        AddAmount("icons/trophy", "profile_trophies", amounts.Trophies, 64);
        AddAmount("icons/coin", "bundle_coins", amounts.Coins, -32);
        AddAmount("icons/gem", "bundle_gems", amounts.Gems, -128);
        var button = sheet.ConfirmButton("account_keep", keep).Sized(RowWidth, 120).At(0, -258);
        button.Face!.FindBelow<Label>()!.Size = 48;

        // The resting place is read before the card is moved up by 1000 points. The left card
        // lands after 0.1 + 0.35 = 0.45 seconds and the right one after 0.55.
        var home = sheet.Object.Position;
        sheet.Object.Position = home + new Vector2(0, 1000);
        sheet.Object.TweenPosition(home, FallSeconds).Ease(Easing.OutBack).Delay(x < 0 ? 0.1f : 0.2f).InRealTime();
        return sheet;

        void AddAmount(string icon, string words, long amount, float y)
        {
            var row = sheet.Part("Row", RowWidth, 84).At(0, y);
            row.Picture("kit/list-row").Filling();
            row.Picture(icon, 60, 60).AtLeft(18, 2);
            // Groups the digits as the current culture does, so 12500 is "12,500" in English.
            row.Text($"{amount:N0}", AmountStyle).Sized(200, 48).AtLeft(96, 2).Align = Align.Start;
            row.Words(new(words, Parameter: amount), QuietStyle with { Size = 26 }).Sized(160, 40).AtRight(24, 2).Align = Align.End;
        }
    }

    void KeepOwn()
    {
        var waiting = DisposeAtEnd(new ResponseWait(game, OnClose));
        // Names the game that the player has agreed to give up, so that the choice applies to the
        // game shown on the card.
        game.facebookController.LinkOrChooseGame(OnceWhileAlive<bool>(isSettled =>
        {
            // Each try makes its own wait, so this one must go before the player is asked to try
            // again.
            Release(waiting);
            // The sign-in goes on without this panel. With false, the base class would end it when
            // the panel is destroyed.
            if (isSettled) Leave(goesOn: true);
            else AskToTryAgain(KeepOwn);
        }), replaced: other.vdUDID);
    }

    void KeepOther()
    {
        var waiting = DisposeAtEnd(new ResponseWait(game, OnClose));
        game.fbManager.TakeGame(OnceWhileAlive<string>(fault =>
        {
            Release(waiting);
            if (fault is not "")
            {
                // Passes on the reason from TakeGame, since a key that can't be saved needs
                // another alert than a missing connection.
                AskToTryAgain(KeepOther, fault);
                return;
            }
            // The reload discards all callbacks that wait for the sign-in, so they needn't be called.
            Leave(goesOn: true);
            game.ReloadGame();
        }));
    }

    /// <summary>Asks for confirmation. If the player says no, they can still choose either saved game.</summary>
    void Confirm(Wording question, Action keep) => game.CreateAlert(new(question, [RVConstants.No, RVConstants.Yes], answer =>
    {
        // The panel may have closed while the question was open. A late yes must not start a
        // request for a choice that is no longer offered.
        if (answer == RVConstants.Yes && !IsDestroyed && !IsClosing) keep();
    }));
}
