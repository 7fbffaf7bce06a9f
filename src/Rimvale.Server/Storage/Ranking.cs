namespace Rimvale.Server;

/// <summary>A list from the one with the most points to the last. Who has as many as another comes in the order of the ids.</summary>
sealed class Ranking<T>(Func<T, long> getPoints, Func<T, string> getId)
{
    readonly List<T> _all = [];
    readonly Comparer<T> _order = Comparer<T>.Create((left, right) =>
        getPoints(right).CompareTo(getPoints(left)) is var order and not 0 ? order : string.CompareOrdinal(getId(left), getId(right)));

    public IReadOnlyList<T> All => _all;

    public void Add(T one) => _all.Insert(~_all.BinarySearch(one, _order), one);

    public void Remove(T one) => _all.RemoveAt(_all.BinarySearch(one, _order));

    /// <summary>The place, from 1. Who has changed meanwhile has the one that they would have.</summary>
    public int GetRank(T one)
    {
        var place = _all.BinarySearch(one, _order);
        return 1 + (place >= 0 ? place : ~place);
    }

    public List<T> GetPage(int skip, int count) => skip >= _all.Count ? [] : _all.GetRange(skip, Math.Min(count, _all.Count - skip));
}
