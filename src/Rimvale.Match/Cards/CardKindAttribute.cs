using System.Reflection;

namespace Rimvale.Match;

/// <summary>Tells of which kind of card a <see cref="CardFx"/> is the effect.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class CardKindAttribute(CARD_TYPE kind) : Attribute
{
    static readonly Dictionary<CARD_TYPE, Type> Effects = typeof(CardFx).Assembly.GetTypes()
        .Where(type => type.IsDefined(typeof(CardKindAttribute)))
        .ToDictionary(type => type.GetCustomAttribute<CardKindAttribute>()!.Kind);

    public CARD_TYPE Kind => kind;

    /// <summary>Makes the effect of a card that begins to work.</summary>
    public static CardFx MakeEffect(CARD_TYPE kind) =>
        Effects.TryGetValue(kind, out var effect)
            ? (CardFx)Activator.CreateInstance(effect)!
            : new CardFx();
}
