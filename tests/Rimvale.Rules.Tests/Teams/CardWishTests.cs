namespace Rimvale.Rules.Tests;

public sealed class CardWishTests
{
    [Theory]
    [InlineData("Anyone got a spare UFO?_Card_o59", "Anyone got a spare UFO? o59")]
    [InlineData("_Ball_o85", "ball  o85")]
    [InlineData("Requesting Cards!", "")]
    [InlineData("a_Card_", "")]
    [InlineData("a_b_Card_o59", "")]
    public void A_chat_line_is_a_card_request_if_it_has_exactly_three_parts(string message, string expected)
    {
        var wish = CardWish.Read(message);
        Assert.Equal(expected, wish is null ? "" : $"{(wish.isBall ? "ball " : "")}{wish.text} {wish.id}");
        if (wish is not null) Assert.Equal(message, wish.Write());
    }

    [Fact]
    public void Underscores_in_the_text_of_a_card_request_become_spaces() =>
        Assert.Equal("a b", CardWish.Read(new CardWish("a_b", isBall: false, "o59").Write())!.text);
}
