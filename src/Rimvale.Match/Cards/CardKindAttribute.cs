using System.Reflection;

namespace Rimvale.Match;

/// <summary>The kind of card that a <see cref="CardFx"/> belongs to.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class CardKindAttribute(CARD_TYPE kind) : Attribute
{
    static readonly Dictionary<CARD_TYPE, Type> Effects = typeof(CardFx).Assembly.GetTypes()
        .Where(type => type.IsDefined(typeof(CardKindAttribute)))
        .ToDictionary(type => type.GetCustomAttribute<CardKindAttribute>()!.Kind);

    public CARD_TYPE Kind => kind;

    /// <summary>Creates the effect for a card that is played.</summary>
    public static CardFx MakeEffect(CARD_TYPE kind) =>
        Effects.TryGetValue(kind, out var effect)
            ? (CardFx)Activator.CreateInstance(effect)!
            : new CardFx();
}
