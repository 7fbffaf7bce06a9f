namespace Rimvale.Game;

/// <summary>
/// The panel with the other saved games on this machine. It shows their players' names, so that people who share the machine find their
/// own. It also shows the trophies, because somebody who has started again with their account has several games with the same name.
/// </summary>
/// <param name="others">The keys to the other games.</param>
/// <param name="isAtStart">
/// Whether the panel opens at the game's start and asks who is playing. It then lists the open game first, and the player has to
/// choose one.
/// </param>
public sealed class GamesSheet(IReadOnlyList<GameKey> others, bool isAtStart = false) : AccountSheet
{
    const float RowHeight = 92;

    static readonly TextStyle NameStyle = TextStyles.Text with { Size = 32, Weight = FontWeight.Bold };
    static readonly TextStyle TrophiesStyle = QuietStyle with { Size = 28 };

    protected override bool ClosesWithBack => !isAtStart;

    /// <summary>Closes only this panel. The player can still sign in with the panel below, so don't end the sign-in.</summary>
    public override void OnClose()
    {
        if (!IsClosing) Leave(goesOn: true);
    }

    protected override void OnCreated()
    {
        var (open, player) = (game.PlayerIdentity.Keys.Current, game.gameSessionManager.ProfileName);
        if (isAtStart) BuildSheet(Palette.Gold, "account_who", new("account_who_about", Parameter: player));
        else BuildSheet(Palette.Gold, "account_games", new("account_games_about", Parameter: player));
        AddLockers();
        List<GameKey> games = isAtStart ? [open with { Name = player }, .. others] : [.. others];
        var found = new Dictionary<string, AccountGame>();
        var list = Sheet.Scroll(ColumnWidth, 400).At(ColumnX, -4).List(RowHeight, gap: 12, row =>
        {
            row.Picture("kit/list-row").Filling();
            var name = row.Text("", NameStyle).Sized(224, 48).AtLeft(28, 2);
            name.Align = Align.Start;
            var progress = row.Part("Progress").Filling();
            progress.Picture("icons/trophy", 44, 44).AtLeft(268, 2);
            var trophies = progress.Text("", TrophiesStyle).Sized(100, 40).AtLeft(320, 2);
            trophies.Align = Align.Start;
            var shown = 0;
            row.ConfirmButton("play", () => Play(games[shown])).Sized(148, 72).AtRight(12, 2);
            return entry =>
            {
                shown = entry;
                var (key, current) = (games[entry], found.GetValueOrDefault(games[entry].Account));
                // Earlier versions didn't save the names. Then the server's response has the name.
                name.Text = ((string?[])[key.Name, current?.name]).FirstOrDefault(static known => known is { Length: > 0 })
                    ?? game.GetText("account_old_game");
                progress.Object.IsOn = current is not null;
                trophies.Text = $"{current?.trophies:N0}";
            };
        });
        list.Count = games.Count;
        foreach (var key in games)
            game.fbManager.FindGame(key.Account, OnceWhileAlive<AccountGame?>(answer =>
            {
                if (answer is not { isLogin: true }) return;
                found[key.Account] = answer;
                list.Refresh();
            }));
        Sheet.Part("New").SecondaryButton("account_new_game", game.facebookController.OnClickCreateAccount)
            .Sized(ColumnWidth, 88).At(ColumnX, -272).Face!.FindBelow<Label>()!.Size = 30;
    }

    void Play(GameKey chosen)
    {
        if (chosen.Account == game.PlayerIdentity.Account) OnClose();
        else game.facebookController.Open(chosen);
    }

    void AddLockers()
    {
        foreach (var (x, y) in ((float, float)[])[(-482, -226), (-268, -226), (-378, -306)])
        {
            var locker = Sheet.Picture("boxes/locker-large").Object;
            (locker.Position, locker.Scale) = (new(x, y), new(0.62f));
        }
        var goat = Sheet.Picture("home/goat").At(-366, 100).Object;
        goat.Scale = new(1.3f);
    }
}
