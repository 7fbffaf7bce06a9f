namespace Rimvale.Game;

/// <summary>
/// The panel with the other saved games on this machine. It shows their players' names, so that people who share the machine find their
/// own.
/// </summary>
/// <param name="games">The keys to the other games.</param>
public sealed class GamesSheet(IReadOnlyList<GameKey> games) : AccountSheet
{
    const float RowHeight = 92;

    static readonly TextStyle NameStyle = TextStyles.Text with { Size = 32, Weight = FontWeight.Bold };

    /// <summary>Closes only this panel. The player can still sign in with the panel below, so don't end the sign-in.</summary>
    public override void OnClose()
    {
        if (!IsClosing) Leave(goesOn: true);
    }

    protected override void OnCreated()
    {
        BuildSheet(Palette.Gold, "account_games", new("account_games_about", Parameter: game.gameSessionManager.ProfileName));
        AddLockers();
        var names = games.ToDictionary(static key => key.Account, static key => key.Name);
        var list = Sheet.Scroll(ColumnWidth, 400).At(ColumnX, -4).List(RowHeight, gap: 12, row =>
        {
            row.Picture("kit/list-row").Filling();
            var name = row.Text("", NameStyle).Sized(340, 48).AtLeft(28, 2);
            name.Align = Align.Start;
            var shown = 0;
            row.ConfirmButton("play", () => game.facebookController.Open(games[shown])).Sized(148, 72).AtRight(12, 2);
            return entry =>
            {
                shown = entry;
                name.Text = names[games[entry].Account] is { Length: > 0 } known ? known : game.GetText("account_old_game");
            };
        });
        list.Count = games.Count;
        // Earlier versions didn't save the names, so request them.
        foreach (var account in names.Keys.Where(account => names[account] is "").ToArray())
            game.fbManager.FindGame(account, OnceWhileAlive<AccountGame?>(found =>
            {
                names[account] = found?.name ?? "";
                list.Refresh();
            }));
        Sheet.Part("New").SecondaryButton("account_new_game", game.facebookController.OnClickCreateAccount)
            .Sized(ColumnWidth, 88).At(ColumnX, -272).Face!.FindBelow<Label>()!.Size = 30;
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
