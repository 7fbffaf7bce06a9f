namespace Rimvale.Game;

/// <summary>
/// The base of screens that show a court at dusk and lead to a match there. They have a title, small plates at the upper edge and one large
/// button. Positions are points of the design sheet.
/// </summary>
/// <param name="scenery">The name of the court's scenery.</param>
public abstract class CourtPanel(string scenery) : WholeViewPanel
{
    static readonly Color Dusk = Color.FromHex("#24215E");
    static readonly TextStyle Rules = TextStyles.TextOnDark with { Size = 28, Weight = FontWeight.SemiBold };

    EntryButton? _entry;

    /// <summary>The position of the large button.</summary>
    protected static Vector2 EntryPlace => Place(1576, 956);

    /// <summary>
    /// Whether the panel covers the scene of a match that has ended. That scene has nothing left to show, so closing the panel leads to the
    /// main menu.
    /// </summary>
    protected bool IsAfterMatch => game.serverGameState.IsInMatch;

    /// <summary>Whether no other panel is open above this one.</summary>
    protected bool IsOnTop => game.runTimeInfoHandler.currentScreenPanel == panelName;

    /// <summary>The names of the panel's other large images, which are loaded together with the court's scenery.</summary>
    protected virtual IEnumerable<string> Art => [];

    /// <summary>Loads the panel's images.</summary>
    public ArtLoad Load(Host host) =>
        host.Art.Load(Scenery.PicturesOf(host, Scenery.FolderOf(host, scenery)).Concat(Art.Select(name => host.Art[name])));

    /// <summary>
    /// Opens the panel as soon as its images are loaded. If the player pressed a button to open the panel, that button is busy until then.
    /// The routine ends when the panel has closed.
    /// </summary>
    public Routine Open(MainGameHandler game)
    {
        var art = Load(game.Host);
        game.Host.CurrentAction?.Await(art);
        return game.Run(Steps());

        IEnumerator<Wait> Steps()
        {
            yield return Wait.For(art);
            yield return Wait.For(game.OpenPanel(this));
        }
    }

    public override void OnClose()
    {
        if (IsClosing) return;
        if (IsAfterMatch) game.LoadScene(RVConstants.SCENE.MAINMENU);
        else base.OnClose();
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        var ground = this.Part("Ground", View.Cover.X, View.Cover.Y);
        ground.TakesTouches = true;
        Scenery.DrawLand(ground, Scenery.FolderOf(Host, scenery), hasPeople: true);
        this.Part("Dusk", View.Cover.X, View.Cover.Y).Object.Add(new Box
        {
            Color = Dusk.WithAlpha(0.42f), LowerColor = Dusk.WithAlpha(0.66f)
        });
    }

    protected override void OnStarted()
    {
        if (_entry is not null && Host.Focus.Current?.Object.FindAbove<CourtPanel>() == this) Host.Focus.Begin(_entry.Button);
    }

    /// <summary>Adds the large button, where navigation with the keyboard starts.</summary>
    private protected EntryButton AddEntry(Action clicked)
    {
        _entry = EntryButton.Build(this, clicked);
        _entry.Object.Parent!.Position = EntryPlace;
        return _entry;
    }

    protected void AddHeading(Wording title, string rules)
    {
        this.SquareButton("icons/chevron-left", "secondary", OnClose).AtTopLeft(56, 24).IsCloseButton = true;
        var heading = this.Words(title, TextStyles.Heading).Sized(980, 72).AtTopLeft(158, 27);
        heading.Align = Align.Start;
        if (rules is "") return;
        var text = this.Paragraph(Wording.Plain(rules), 900, 90, Rules).AtTopLeft(158, 104);
        (text.Align, text.VerticalAlign) = (Align.Start, Align.Start);
    }

    /// <summary>Adds a plate with an icon and a text at the upper edge.</summary>
    protected Chip AddChip(string icon, float width, float right)
    {
        var chip = this.Chip(icon, "", width).AtTopRight(right, 32);
        chip.Label.Style = TextStyles.Button with { UpperCase = false };
        return chip;
    }

    /// <summary>Adds a plate with a countdown. The panel closes at its end.</summary>
    /// <param name="end">The end of the countdown, in seconds of the server's time.</param>
    protected void AddClock(long end)
    {
        var clock = AddChip("icons/clock", 224, 56);
        Run(Follow());

        IEnumerator<Wait> Follow()
        {
            while (game.serverTimer.RemainingTime(end) is > 0 and var left)
            {
                clock.Text = game.timerManager.DisplayTimer(left);
                yield return Wait.RealSeconds(1);
            }
            OnClose();
        }
    }

    /// <summary>Adds an image at a point of the design sheet.</summary>
    protected Sprite Put(string picture, float x, float y, float scale = 1) => Put(Host.Art[picture], x, y, scale);

    protected Sprite Put(Picture picture, float x, float y, float scale = 1)
    {
        var it = this.Picture(picture);
        (it.Object.Position, it.Object.Scale) = (Place(x, y), new(scale));
        return it;
    }
}
