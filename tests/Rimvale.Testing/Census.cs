using System.Reflection;
using System.Runtime.CompilerServices;

namespace Rimvale.Testing;

/// <summary>
/// A count of what a game keeps in memory, by type: objects, subscriptions, countdowns, routines. Comparing the counts before and after an
/// action shows what it left behind.
/// </summary>
public sealed class Census
{
    readonly Dictionary<string, int> _counts = [];

    public Census(Host host)
    {
        var known = new HashSet<object>(ReferenceEqualityComparer.Instance);
        var open = new Stack<object>([host]);
        while (open.TryPop(out var it))
        {
            if (!known.Add(it)) continue;
            var type = it.GetType();
            if (IsOurs(type)) _counts[type.ToString()] = _counts.GetValueOrDefault(type.ToString()) + 1;
            if (it is Array array)
            {
                if (!type.GetElementType()!.IsPrimitive)
                    foreach (var item in array)
                        Visit(item);
                continue;
            }
            for (var at = type; at is not null; at = at.BaseType)
                foreach (var field in at.GetFields(
                    BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
                    if (!field.FieldType.IsPrimitive && !field.FieldType.IsPointer && !field.FieldType.IsByRefLike)
                        Visit(field.GetValue(it));
        }

        void Visit(object? it)
        {
            if (it is null or string or MemberInfo) return;
            var type = it.GetType();
            if (IsOurs(type) || it is Array or Delegate
                || type.Namespace?.StartsWith("System.Collections", StringComparison.Ordinal) == true || type.IsGenericType && it is ITuple)
                open.Push(it);
        }
    }

    /// <summary>Returns the types with a higher count than before, and by how much, as in "3 Rimvale.Engine.Tween".</summary>
    public IReadOnlyList<string> Since(Census before) =>
        [.. _counts.Where(kind => kind.Value > before._counts.GetValueOrDefault(kind.Key))
            .Select(kind => $"{kind.Value - before._counts.GetValueOrDefault(kind.Key)} {kind.Key}").Order()];

    static bool IsOurs(Type type) => type.Assembly.GetName().Name!.StartsWith("Rimvale", StringComparison.Ordinal);
}
