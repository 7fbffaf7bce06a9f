using System.Globalization;
using System.Text.Json.Serialization;

namespace Rimvale.Rules;

/// <summary>Copies of a card or ball that a member of the player's team gave.</summary>
/// <param name="tid">The gift's own id.</param>
/// <param name="qty">The number of copies.</param>
/// <param name="item">The code and the kind, such as "o5_Card" or "o6_Ball".</param>
/// <param name="giver">The name of the player who gave them. Older gifts don't have it.</param>
[method: JsonConstructor]
public sealed record GivenCard(string tid, int qty, string item, string giver = "")
{
    const char Separator = '_';
    const string Ball = "Ball";

    public GivenCard(string tid, int qty, string id, bool isBall, string giver = "")
        : this(tid, qty, $"{id}{Separator}{(isBall ? Ball : "Card")}", giver)
    {
    }

    [JsonIgnore]
    public string id => item.Split(Separator)[0];

    [JsonIgnore]
    public bool isBall => item.EndsWith($"{Separator}{Ball}", StringComparison.Ordinal);

    /// <summary>Returns the contents of several gifts together.</summary>
    public static MatchRewards Sum(IReadOnlyCollection<GivenCard> gifts)
    {
        return new() { cards = List(isBall: false), balls = List(isBall: true) };

        string List(bool isBall) => string.Join(',', gifts.Where(gift => gift.isBall == isBall)
            .Select(static gift => string.Create(CultureInfo.InvariantCulture, $"{gift.id}-{gift.qty}")));
    }
}
