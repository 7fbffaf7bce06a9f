/*
 * Lays out one sheet for each group of controls on a single screen, and each method fills the
 * sheet it is given. The controls work on their own: handlers are local functions and lambdas that
 * capture the neighbouring controls they change. The alerts also get the whole screen, because
 * their dimming layers have to cover more than their sheet. The leaderboard is filled by
 * AddPlayer, which builds a row and returns the action that shows an entry in it.
 */
namespace Rimvale;

/// <summary>A page with the controls of the <see cref="Kit"/>, some of them in several states.</summary>
static class InterfacePage
{
    /// <summary>
    /// Names and faces repeat through the list by remainder. Their lengths differ, so entry 7 is
    /// Otto with the face of Mila.
    /// </summary>
    static readonly string[] Players = ["Gruff", "Wren", "Mila", "Tomo", "Bruno", "Nils", "Ada", "Otto", "Hedda", "Ida"];
    static readonly string[] Faces = ["gruff", "wren", "mila", "tomo", "bruno"];

    /// <summary>
    /// The sheets fill 1920 by 1080 units with gaps of 24. In the top row, 24 + 1224 + 24 = 1272 is
    /// where the second sheet starts, so a change of one size moves its neighbours.
    /// </summary>
    public static void Build(Scene scene)
    {
        scene.Root.Add("Camera").Add(new Camera { Background = Palette.Dusk });
        var screen = scene.Root.Screen("Controls");
        Buttons(Sheet(screen, 24, 24, 1224, 288, "Buttons: main, confirm, secondary, danger, disabled; below, longer texts"));
        Signs(Sheet(screen, 1272, 24, 624, 288, "With icon; small round; square"));
        Board(Sheet(screen, 24, 336, 640, 720, "Panel: ribbon, close, tab row, a list of 10,000 rows"));
        Values(Sheet(screen, 688, 336, 352, 392, "Switch, slider, progress"));
        Words(Sheet(screen, 1064, 336, 400, 392, "Text field, tooltip, toast"));
        Chips(Sheet(screen, 1488, 336, 408, 392, "Chips, badges, spinner; hold a portrait"));
        Pages(Sheet(screen, 688, 752, 776, 304, "Pages, each with its own list"));
        Alerts(Sheet(screen, 1488, 752, 408, 304, "Above a dimming layer"), screen);
    }

    /// <summary>
    /// Makes a titled sheet with its top left corner at the given point. The title reaches down to
    /// 14 + 32 = 46, so contents have to start below that.
    /// </summary>
    static Area Sheet(Area screen, float x, float y, float width, float height, string title)
    {
        var sheet = screen.Part(title, width, height).AtTopLeft(x, y);
        sheet.Picture("kit/tile-night").Filling();
        var label = sheet.Text(title, TextStyles.SmallOnDark).Sized(width - 48, 32).AtTopLeft(24, 14);
        label.Align = Align.Start;
        return sheet;
    }

    static void Buttons(Area sheet)
    {
        void Nothing() { }
        // One row of short words and one of longer ones, in the same order, to show how the
        // buttons fit their texts.
        string[][] words =
            [["Play", "Claim", "Cards", "Leave", "Locked"], ["Weiterspielen", "Recolher", "Sammelkarten", "Verlassen", "Bloqueado"]];
        for (var row = 0; row < 2; row++)
        {
            // Buttons with the same parent shrink their texts to the same size, so each row gets its own parent.
            var line = sheet.Part("Line", 1168, 96).AtTopLeft(28, 56 + 108 * row);
            Button[] buttons =
            [
                line.MainButton(Plain(words[row][0]), Nothing), line.ConfirmButton(Plain(words[row][1]), Nothing),
                line.SecondaryButton(Plain(words[row][2]), Nothing), line.DangerButton(Plain(words[row][3]), Nothing),
                line.SecondaryButton(Plain(words[row][4]), Nothing),
            ];
            // The fifth button looks like the third until it is disabled, which makes the two
            // states easy to compare.
            buttons[4].IsEnabled = false;
            for (var i = 0; i < buttons.Length; i++) buttons[i].AtLeft(238 * i);
        }
    }

    static void Signs(Area sheet)
    {
        void Nothing() { }
        sheet.ConfirmButton(Plain("Yes"), Nothing).WithIcon("icons/check").AtTopLeft(28, 56);
        sheet.SecondaryButton(Plain("Back"), Nothing).WithIcon("icons/chevron-left").AtTopLeft(28, 164);
        (string Icon, string Color)[] signs = [("cross", "danger"), ("info", "secondary"), ("plus", "confirm"), ("gear", "main")];
        // Shows each sign on a round and a square button, in columns 86 apart.
        for (var i = 0; i < signs.Length; i++)
        {
            sheet.RoundButton($"icons/{signs[i].Icon}", signs[i].Color, Nothing).AtTopLeft(268 + 86 * i, 60);
            sheet.SquareButton($"icons/{signs[i].Icon}", signs[i].Color, Nothing).AtTopLeft(272 + 86 * i, 172);
        }
    }

    static void Board(Area sheet)
    {
        const int Entries = 10_000;
        // The panel's close button has a handler of its own here, which shows a toast and leaves
        // the panel open.
        var panel = sheet.Panel(Plain("Leaderboard"), 584, 616, () => sheet.Toast(Plain("It stays open"), "icons/info")).AtBottom(24);
        var scroll = panel.Scroll(544, 428).AtBottom(28);
        // AddPlayer is passed as a method because the list calls it to make rows. The tabs come
        // after the list, since Turn uses both the list and its scroll area.
        var list = scroll.List(80, 6, AddPlayer);
        list.Count = Entries;
        panel.Tabs(536, Turn, Plain("Valley"), Plain("Friends"), Plain("World")).AtTop(76);

        // Gives each tab a different length: 10,000 entries for page 0, 12 for page 1 and 6 for
        // page 2. The position is set again afterwards, so that a short list doesn't keep the
        // place reached in a long one.
        void Turn(int page)
        {
            list.Count = page == 0 ? Entries : 12 / page;
            scroll.NormalizedPosition = new(0, 1);
        }
    }

    static void Values(Area sheet)
    {
        // Created before the switches and the slider, whose handlers capture them.
        var bars = new[] { sheet.Bar(304).AtTopLeft(24, 220), sheet.Bar(304, "gold").AtTopLeft(24, 268) };
        // The switch and the slider below both drive the first bar. Switched on, it goes to 0.6,
        // which is also the value set at the start, so switch, slider and bar agree when the page
        // opens. The second switch starts off, which matches 0.35.
        sheet.Switch(true, isOn => bars[0].TweenValue(isOn ? 0.6f : 0, 0.4f)).AtTopLeft(24, 64);
        sheet.Switch(false, isOn => bars[1].TweenValue(isOn ? 1 : 0.35f, 0.4f)).AtTopLeft(152, 64);
        sheet.Slider(304, 0.6f, value => bars[0].Value = value).AtTopLeft(24, 140);
        (bars[0].Value, bars[1].Value) = (0.6f, 0.35f);
        bars[0].Text("3/5", TextStyles.Button with { Size = 28 }).AtRight(36, 2);
        sheet.Switch(true, static _ => { }).AtTopLeft(24, 316).IsEnabled = false;
        sheet.Slider(168, 0.3f, static _ => { }).AtTopLeft(160, 308).IsEnabled = false;
    }

    static void Words(Area sheet)
    {
        var field = sheet.Field(352, Plain("Your name"), 24).AtTopLeft(24, 56);
        field.Text = "Mila";
        sheet.Field(352, Plain("Not now")).AtTopLeft(24, 148).IsEnabled = false;
        var about = sheet.SecondaryButton(Plain("Why?"), () => { }).AtTopLeft(24, 240);
        // Added after the button exists, because the handler needs the button itself to attach the
        // tooltip to.
        about.Clicked += () => about.Tooltip(Plain("Opens at 1,500 trophies"));
        // Reads the field when clicked, so the toast shows the current text and not the one set
        // above.
        sheet.ConfirmButton(Plain("Save"), () => sheet.Toast(Plain($"{field.Text} saved"))).Sized(140, 96).AtTopLeft(240, 240);
        field.Ended += text => sheet.Toast(Plain($"Hello, {text}"));
    }

    static void Chips(Area sheet)
    {
        var coins = 12_450;
        // Declared first because the handler in the next statement refers to the chip that the
        // statement creates. By the time of a press it is set; the first press shows 12,450 + 100.
        Chip? purse = null;
        purse = sheet.Chip("icons/coin", $"{coins:N0}", more: () => purse!.Text = $"{coins += 100:N0}").AtTopLeft(32, 56);
        sheet.Chip("icons/gem", "380", more: () => { }).AtTopLeft(32, 136);
        sheet.Chip("icons/trophy", "1,236").AtTopLeft(32, 216);
        sheet.Badge(3).AtTopRight(40, 62);
        sheet.Badge(12).AtTopRight(40, 142);
        sheet.Spinner().AtBottomRight(16, 8);
        string[] pictures = ["portraits/wren", "home/court-harbour"];
        for (var i = 0; i < pictures.Length; i++)
        {
            // A click and a hold give different texts: the click asks the user to hold, and Held
            // shows the longer one.
            var portrait = sheet.Portrait(sheet.Object.Host.Art[pictures[i]], 88).AtBottomLeft(32 + 108 * i, 20);
            portrait.Object.Get<Area>().MakeButton(() => portrait.Tooltip(Plain("Hold it!")));
            portrait.Object.Add(new Held { About = portrait });
        }
    }

    static void Pages(Area sheet)
    {
        var book = sheet.SideScroll(728, 208).AtTop(52);
        var row = book.Row(0);
        string[] pictures = ["home/court-harbour", "portraits/otto", "portraits/mila"];
        for (var i = 0; i < pictures.Length; i++)
        {
            // As wide as the visible part of the book, so one page fills it at a time.
            var page = row.Part($"Page {i}", 728, 208);
            page.Picture("kit/tile-dusk").Filling(8, 0, 8, 0);
            var list = page.Scroll(680, 168);
            // Tells the inner list which scroll area it lies in, since a drag on a page could be
            // meant for either of them.
            list.OuterScrollView = book;
            var column = list.Column(8);
            // Eight lines of 56 are 448 high, more than the visible 168, so each list has
            // something to scroll.
            for (var entry = 1; entry <= 8; entry++)
            {
                var line = column.Part($"Line {entry}", 620, 56);
                line.Picture("kit/list-row").Filling();
                line.Text($"Page {i + 1}, line {entry}").Filling(24, 0, 24, 4);
            }
        }
        sheet.Dots(book.Object.Add(new PageView(book))).AtBottom(16);
    }

    static void Alerts(Area sheet, Area screen)
    {
        sheet.DangerButton(Plain("Leave"), Ask).AtTop(64);
        var lifted = sheet.SecondaryButton(Plain("Lift"), () => { }).AtBottom(36);
        // Null while the button isn't lifted. Lift uses it to tell the first click from the
        // second.
        Area? layer = null;
        lifted.Clicked += Lift;

        // Shows how a tutorial highlights a button: a canvas of its own lifts the button above the dimming layer. The next click removes
        // both.
        void Lift()
        {
            if (layer is null)
            {
                layer = screen.Object.Screen("Tutorial", 10);
                layer.Dimming();
                // The order has to be above the 10 of the dimming layer, or the button would stay
                // beneath it.
                lifted.Object.Add(new Canvas { Order = 11 });
                lifted.Object.Add(new TouchReceiver());
                return;
            }
            // Undoes all of the first click: the layer goes, and so do the two components added to
            // the button. Leaving them would add a second pair at the next lift.
            layer.Object.Destroy();
            layer = null;
            lifted.Object.Get<Canvas>().Destroy();
            lifted.Object.Get<TouchReceiver>().Destroy();
        }

        void Ask()
        {
            var alert = screen.Object.Screen("Alert", 10);
            var holes = alert.Dimming();
            holes.Add(sheet);
            var panel = alert.Panel(Plain("Leave?"), 696, 400);
            panel.Paragraph(Plain("The match counts as lost and you give up 30 trophies."), 600, 120).At(0, 48);
            // Both answers just remove the alert, and its panel goes with it. The buttons are 288
            // wide and 320 apart, which leaves a gap of 32.
            panel.SecondaryButton(Plain("Stay"), alert.Object.Destroy).Sized(288, 96).AtBottom(40, -160);
            panel.DangerButton(Plain("Leave"), alert.Object.Destroy).Sized(288, 96).AtBottom(40, 160);
            // Starts small and grows to full size; the easing goes slightly beyond 1 before it
            // settles.
            panel.Object.Scale = new(0.6f);
            panel.Object.TweenScale(1, 0.3f).Ease(Easing.OutBack);
        }
    }

    sealed class Held : Component, IPointerHold
    {
        public required Portrait About { get; init; }

        public void OnPointerHold(Pointer pointer) =>
            About.Tooltip(Plain("Thank you! This is a longer text about a small portrait at the edge."));
    }

    /// <summary>
    /// Builds the parts of a row once and returns an action that fills them. The action can run
    /// again for another entry, so it has to set everything that differs between entries.
    /// </summary>
    static Action<int> AddPlayer(Area row)
    {
        const int OwnEntry = 2;
        // Both backgrounds exist in every row and the action switches one of them on, so a row can
        // change between the player's own entry and another.
        var (plain, own) = (row.Picture("kit/list-row").Filling(), row.Picture("kit/list-row-own").Filling());
        var rank = row.Text("", TextStyles.Text with { Size = 32, Weight = FontWeight.Bold }).Sized(96, 60).AtLeft(8, 4);
        var face = row.Portrait(row.Object.Host.Art["portraits/gruff"], 64).AtLeft(104, 3);
        var name = row.Text("").Sized(150, 60).AtLeft(188, 4);
        var score = row.Text("", TextStyles.Text with { Weight = FontWeight.Bold }).Sized(104, 60).AtRight(16, 4);
        (name.Align, score.Align) = (Align.Start, Align.End);
        row.Picture("icons/trophy", 52, 52).AtRight(124, 4);
        return entry =>
        {
            (plain.IsOn, own.IsOn) = (entry != OwnEntry, entry == OwnEntry);
            rank.SetText($"{entry + 1}");
            face.Picture = row.Object.Host.Art[$"portraits/{Faces[entry % Faces.Length]}"];
            name.Text = Players[entry % Players.Length];
            // Falls slowly as the entry rises, so the list looks sorted: entry 0 has 24,180,000 /
            // 10,000 = 2,418, the last of the 10,000 has 1,209.
            score.SetText($"{24_180_000 / (entry + 10_000):N0}");
        };
    }
}
