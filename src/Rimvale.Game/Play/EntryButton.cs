namespace Rimvale.Game;

/// <summary>The large button that leads to a match, with the price beside its text.</summary>
sealed class EntryButton(Button button) : Component
{
    const float Gap = 24;
    const float IconSize = 84;

    static readonly TextStyle Words = TextStyles.Heading with { Size = 64 };
    static readonly Color Short = Color.FromHex("#FF8FA6");

    Label _word = null!;
    TextLocalizer _text = null!;
    Sprite _icon = null!;
    Label _price = null!;

    public Button Button => button;

    public static EntryButton Build(IUIParent on, Action clicked)
    {
        var place = on.Part("Entry", 576, 136);
        place.Picture("kit/shadow").Filling(top: 8, bottom: -8).Alpha = 0.3f;
        var button = place.MainButton("play", clicked).Filling();
        (button.IsMain, button.IsCostlyOrFinal) = (true, true);
        return button.Object.Add(new EntryButton(button));
    }

    /// <param name="icon">The icon of what the player pays with, or null if the match is free.</param>
    /// <param name="isEnough">Whether the player can pay.</param>
    public void Write(Wording word, string? icon, int price, bool isEnough = true)
    {
        _text.Wording = word;
        (_icon.Object.IsOn, _price.Object.IsOn) = (icon is not null, icon is not null);
        var room = Object.Get<Area>().Size.X - 60;
        if (icon is null)
        {
            _word.Sized(room, 96).At(0, 6);
            return;
        }
        _icon.Picture = Host.Art[icon];
        _price.Text = Utilities.GetCoinsAndCashWithUSFormat(price);
        _price.Style = isEnough ? _word.Style : Words with { Fill = Short };
        var priceWidth = _price.Measure().X + 4;
        var wordWidth = MathF.Min(_word.Measure().X + 4, room - priceWidth - IconSize - 2 * Gap);
        var x = -(wordWidth + IconSize + priceWidth + 2 * Gap) / 2;
        _word.Sized(wordWidth, 96).At(x + wordWidth / 2, 6);
        _icon.At(x + wordWidth + Gap + IconSize / 2, 6);
        _price.Sized(priceWidth, 96).At(x + wordWidth + IconSize + 2 * Gap + priceWidth / 2, 6);
    }

    public void Enable(bool isOn) => button.IsEnabled = isOn;

    protected override void OnCreated()
    {
        var face = button.Face!.Get<Area>();
        _word = face.Object.FindBelow<Label>()!;
        _word.Style = Words;
        _text = _word.Object.Get<TextLocalizer>();
        _icon = face.Picture("icons/gem", IconSize, IconSize);
        _price = face.Text("", Words);
    }
}
