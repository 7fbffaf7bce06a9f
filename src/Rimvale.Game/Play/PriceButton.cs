namespace Rimvale.Game;

/// <summary>The button that leads to the next step, with the price on it.</summary>
sealed class PriceButton(Button button) : Component
{
    const float Gap = 26;
    const float Coin = 80;

    /// <summary>The space on the plate on either side of the price.</summary>
    const float Margin = 18;

    static readonly Color OnOrange = Color.FromHex("#D9520A");
    static readonly Color Short = Color.FromHex("#FF8FA6");

    TextLocalizer _words = null!;
    Label _wordLabel = null!;
    Sprite _plate = null!;
    Sprite _coin = null!;
    Label _price = null!;

    public static PriceButton Build(Button button) => button.Object.Add(new PriceButton(button));

    /// <param name="words">The key of the button's text.</param>
    /// <param name="price">The price, in coins, or null to show none.</param>
    /// <param name="isOpen">Whether the court is open. If not, the button looks disabled, but can still be clicked.</param>
    /// <param name="isEnough">Whether the player can pay.</param>
    public void Write(string words, int? price, bool isOpen, bool isEnough)
    {
        _words.Wording = words;
        _wordLabel.Size = isOpen ? 64 : 44;
        // Remove the limits that the last texts have left. Otherwise, these couldn't be larger.
        _wordLabel.LargestSize = 0;
        var room = Object.Get<Area>().Width - 72;
        _wordLabel.Sized(room, 82).At(0, 4);
        _price.Sized(0, 0);
        button.Look = button.Look! with { Color = isOpen ? "main" : ButtonLook.Disabled };
        _plate.Object.IsOn = _coin.Object.IsOn = _price.Object.IsOn = price is not null;
        if (price is not { } coins) return;
        _price.Text = Utilities.GetCoinsAndCashWithUSFormat(coins);
        _plate.Color = isOpen && isEnough ? OnOrange : Palette.DeepMist;
        _price.Color = isEnough || !isOpen ? Color.White : Short;

        var priceWidth = _price.Measure().X + 4;
        // The right half of the coin covers the left end of the plate.
        var plateWidth = Coin / 2 + priceWidth + 2 * Margin;
        var wordWidth = MathF.Min(_wordLabel.Measure().X + 4, room - Gap - Coin / 2 - plateWidth);
        var x = -(wordWidth + Gap + Coin / 2 + plateWidth) / 2;
        _wordLabel.Sized(wordWidth, 82).At(x + wordWidth / 2, 4);
        x += wordWidth + Gap + Coin / 2;
        _coin.At(x, 4);
        _plate.Sized(plateWidth, 58).At(x + plateWidth / 2, 4);
        _price.Sized(priceWidth, 58).At(x + Coin / 2 + Margin + priceWidth / 2, 4);
    }

    protected override void OnCreated()
    {
        var face = button.Face!.Get<Area>();
        _wordLabel = face.Object.FindBelow<Label>()!;
        _words = _wordLabel.Object.Get<TextLocalizer>();
        _plate = face.Picture("kit/pill");
        _coin = face.Picture("icons/coin", Coin, Coin);
        _price = face.Text("", TextStyles.Button with { Size = 44 });
    }
}
