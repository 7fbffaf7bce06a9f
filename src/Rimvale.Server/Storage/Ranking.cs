namespace Rimvale.Server;

/// <summary>A list that is sorted by points, with the most points first. Entries with the same points are sorted by their ids.</summary>
sealed class Ranking<T>(Func<T, long> getPoints, Func<T, string> getId)
{
    readonly List<T> _all = [];
    readonly Comparer<T> _order = Comparer<T>.Create((left, right) =>
        getPoints(right).CompareTo(getPoints(left)) is var order and not 0 ? order : string.CompareOrdinal(getId(left), getId(right)));

    public IReadOnlyList<T> All => _all;

    public void Add(T one) => _all.Insert(~_all.BinarySearch(one, _order), one);

    public void Remove(T one) => _all.RemoveAt(_all.BinarySearch(one, _order));

    /// <summary>
    /// Returns the rank, from 1. An entry whose points have changed since it was added gets the rank that it would have now.
    /// </summary>
    public int GetRank(T one)
    {
        var place = _all.BinarySearch(one, _order);
        return 1 + (place >= 0 ? place : ~place);
    }

    public List<T> GetPage(int skip, int count) => skip >= _all.Count ? [] : _all.GetRange(skip, Math.Min(count, _all.Count - skip));
}
