namespace Rimvale;

/// <summary>A page with all that labels can show.</summary>
static class TextPage
{
    static readonly Color Ink = Color.FromHex("#14213D");
    static readonly TextStyle Button = TextStyles.Heading with { Size = 36 };
    static readonly TextStyle Small = TextStyle.Plain with { Size = 22, Fill = Color.FromHex("#C9BDF0") };

    public static void Build(Scene scene)
    {
        var art = scene.Root.Host.Art;
        scene.Root.Add("Camera").Add(new Camera { Background = Color.FromHex("#4B2E83") });

        Write(48, 61, new() { Text = "Headings, as on buttons and scores", Style = Small, Align = Align.Start });
        (string Button, string Text)[] buttons =
            [("main", "Play"), ("confirm", "Claim"), ("secondary", "Cards"), ("danger", "Leave"), ("disabled", "Locked")];
        for (var i = 0; i < buttons.Length; i++)
        {
            var (kind, text) = buttons[i];
            var button = scene.Root.Add(text);
            button.Position = Place(156 + 240 * i, 124);
            button.Add(new Sprite { Picture = art[$"kit/button-{kind}"] });
            var style = kind == "disabled" ? Button with { Fill = Color.FromHex("#E6ECF5"), Outline = Color.FromHex("#72829F") } : Button;
            var label = button.Add("Text").Add(new Label { Text = text, Style = style });
            label.Object.Position = new(0, 5);
        }
        Write(1330, 124, new() { Text = "14", Style = TextStyles.Heading with { Size = 96 } });
        Write(1560, 124, new() { Text = "+2 clean!", Style = TextStyles.Heading }).Object.Rotation = 8;
        Write(1790, 124, new() { Text = "pulse", Style = Button }).Object.Add(new Pulse());

        Write(48, 261, new() { Text = "Body text: wrapped, shrunk, shortened", Style = Small, Align = Align.Start });
        const string question = "The match counts as lost and you give up 30 trophies.";
        Sheet(264, 350, new(400, 96), new() { Text = question, Wraps = true });
        Sheet(692, 350, new(360, 64), new() { Text = question, Wraps = true, SmallestSize = 12 });
        Sheet(1080, 350, new(320, 96), new() { Text = question, Wraps = true, Shortens = true, Align = Align.Start });
        Sheet(1418, 350, new(260, 64), new() { Text = "Wolfeschlegelsteinhausen", Shortens = true });
        Sheet(1726, 350, new(260, 64), new() { Text = "Wolfeschlegelsteinhausen", SmallestSize = 12, Align = Align.End });

        Write(48, 481, new() { Text = "Rich text, and plain text with tags in it", Style = Small, Align = Align.Start });
        Write(48, 540, new()
        {
            Text = "<b>Bold</b>, <color=green>won</color>, <color=#FFC93C>gold</color>, <size=44>large</size>, "
                + "a box for 120 <sprite=0> or 1,500 <sprite=1>, and <link=https://rimvale.example><color=blue>a link</color></link>",
            IsRich = true,
            Pictures = [art["icons/gem"], art["icons/coin"]],
            Align = Align.Start,
        });
        Write(48, 600, new() { Text = "<b>Mila</b> <color=red>1236", Align = Align.Start });

        Write(48, 681, new() { Text = "All scripts", Style = Small, Align = Align.Start });
        Write(48, 740, new() { Text = "Žluťoučký kůň, Tiếng Việt, Привет, Γειά σου, AVATAR To Wa", Align = Align.Start });
        Write(48, 800, new() { Text = "你好，世界  こんにちは  안녕하세요  สวัสดี  नमस्ते  😀 🏀 👍🏽 ❤️", Align = Align.Start });
        Write(1872, 740, new() { Text = "مرحبا بالعالم 123 Rimvale", Align = Align.End });
        Write(1872, 800, new() { Text = "שלום, עולם!", Align = Align.End });

        Write(48, 881, new() { Text = "Changing numbers", Style = Small, Align = Align.Start });
        Write(248, 960, new() { Style = TextStyles.Heading with { TabularDigits = true } }).Object.Add(new Counter());
        Write(668, 960,
            new() { Text = "Smallest text stays even and sharp: illicit million, 1,284", Style = TextStyle.Plain with { Size = 22 } });
        Write(1300, 960, new() { Text = "half opaque", Style = TextStyles.Heading, Alpha = 0.5f });

        Label Write(float x, float y, Label label)
        {
            var it = scene.Root.Add(label.Text.Length == 0 ? "Text" : label.Text);
            it.Position = Place(x, y);
            return it.Add(label);
        }

        void Sheet(float x, float y, Vector2 size, Label label)
        {
            var sheet = scene.Root.Add("Sheet");
            sheet.Position = Place(x, y);
            sheet.Add(new Sprite { Picture = art["kit/list-row"], Size = size + new Vector2(32, 24) });
            label.Box = size;
            label.Color = Ink;
            sheet.Add("Text").Add(label);
        }
    }

    /// <summary>Converts a position in points from the upper left corner to one in the scene.</summary>
    static Vector2 Place(float x, float y) => new(x - View.Size.X / 2, View.Size.Y / 2 - y);

    sealed class Counter : Component
    {
        protected override void OnFrame() => Object.Get<Label>().SetText($"{(int)(Clock.Now * 997):N0}");
    }

    sealed class Pulse : Component
    {
        protected override void OnFrame() => Object.Scale = new(1 + 0.4f * MathF.Sin((float)Clock.Now * 3));
    }
}
