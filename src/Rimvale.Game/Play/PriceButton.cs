namespace Rimvale.Game;

/// <summary>The button that leads on, with what it costs on it.</summary>
sealed class PriceButton(Button button) : Component
{
    static readonly Color OnOrange = Color.FromHex("#D9520A");
    static readonly Color Short = Color.FromHex("#FF8FA6");

    TextLocalizer _words = null!;
    Label _wordLabel = null!;
    Sprite _plate = null!;
    Label _price = null!;

    public static PriceButton Build(Button button) => button.Object.Add(new PriceButton(button));

    /// <param name="words">What the button says.</param>
    /// <param name="price">In coins.</param>
    /// <param name="isOpen">Whether it leads anywhere. It can be pressed in any case, to find out why not.</param>
    /// <param name="isEnough">Whether the player can pay.</param>
    public void Write(string words, int price, bool isOpen, bool isEnough)
    {
        _words.Wording = words;
        _wordLabel.Size = isOpen ? 64 : 44;
        _price.Text = Utilities.GetCoinsAndCashWithUSFormat(price);
        button.Look = button.Look! with { Color = isOpen ? "main" : ButtonLook.Disabled };
        _plate.Color = isOpen && isEnough ? OnOrange : Palette.DeepMist;
        _price.Color = isEnough || !isOpen ? Color.White : Short;
    }

    protected override void OnCreated()
    {
        var face = button.Face!.Get<Area>();
        _wordLabel = face.Object.FindBelow<Label>()!;
        _wordLabel.Filling(28, 18, 254, 16);
        _words = _wordLabel.Object.Get<TextLocalizer>();
        _plate = face.Picture("kit/pill", 192, 58).At(120, 4);
        face.Picture("icons/coin", 80, 80).At(44, 4);
        _price = face.Text("", TextStyles.Button with { Size = 44 }).Sized(118, 58).At(148, 4);
    }
}
