namespace Rimvale.Engine;

/// <summary>
/// Finds room for rectangles on a square page. They stand side by side on shelves that are about as high as they are, so that
/// what leaves makes room for others of its kind.
/// </summary>
sealed class ShelfPacker
{
    /// <summary>The heights of shelves are multiples of this, or there would be one for each letter.</summary>
    const int Step = 8;

    readonly List<Shelf> _shelves;

    public ShelfPacker(int size) => _shelves = [new Shelf(0, size, size)];

    public bool IsEmpty => _shelves is [{ IsEmpty: true }];

    /// <summary>Takes room for a rectangle, if there is any.</summary>
    public (int Left, int Top)? Add(int width, int height)
    {
        var best = -1;
        for (var i = 0; i < _shelves.Count; i++)
            if (Fits(_shelves[i], width, height) && (best < 0 || IsBetter(_shelves[i], _shelves[best], height)))
                best = i;
        if (best < 0) return null;

        var shelf = _shelves[best];
        var needed = (height + Step - 1) / Step * Step;
        if (shelf.IsEmpty && shelf.Height > needed)
        {
            _shelves.Insert(best + 1, new Shelf(shelf.Top + needed, shelf.Height - needed, shelf.Width));
            shelf.Height = needed;
        }
        return (shelf.Take(width), shelf.Top);
    }

    /// <summary>Finds room for all rectangles on some pages, as closely as possible. If there isn't enough, the answer is null.</summary>
    public static (int Page, int Left, int Top)[]? Pack((int Width, int Height)[] all, ShelfPacker[] pages)
    {
        var places = new (int, int, int)[all.Length];
        // The highest first, so that each lies beside its like.
        foreach (var i in Enumerable.Range(0, all.Length).OrderByDescending(i => all[i].Height).ThenByDescending(i => all[i].Width))
        {
            var page = 0;
            (int Left, int Top)? place;
            while ((place = pages[page].Add(all[i].Width, all[i].Height)) is null)
                if (++page == pages.Length)
                    return null;
            places[i] = (page, place.Value.Left, place.Value.Top);
        }
        return places;
    }

    /// <summary>Gives back the room of the rectangle that lies there.</summary>
    public void Remove(int left, int top)
    {
        var at = _shelves.FindIndex(shelf => shelf.Top == top);
        _shelves[at].Release(left);
        if (!_shelves[at].IsEmpty) return;
        if (at + 1 < _shelves.Count && _shelves[at + 1].IsEmpty) Merge(at);
        if (at > 0 && _shelves[at - 1].IsEmpty) Merge(at - 1);
    }

    static bool Fits(Shelf shelf, int width, int height) => shelf.Height >= height && shelf.Widest >= width;

    /// <summary>A shelf of the right height comes first, then empty room, and last what wastes much.</summary>
    static bool IsBetter(Shelf shelf, Shelf than, int height)
    {
        var (a, b) = (Rank(shelf), Rank(than));
        return a != b ? a < b : shelf.Height < than.Height;

        int Rank(Shelf it) => it.IsEmpty ? 1 : it.Height <= height * 5 / 4 + Step ? 0 : 2;
    }

    void Merge(int upper)
    {
        _shelves[upper].Height += _shelves[upper + 1].Height;
        _shelves.RemoveAt(upper + 1);
    }

    sealed class Shelf(int top, int height, int width)
    {
        // From left to right, without gaps.
        readonly List<(int Left, int Width, bool IsFree)> _places = [(0, width, true)];

        public int Top => top;

        public int Width { get; } = width;

        public int Height { get; set; } = height;

        public bool IsEmpty => _places is [{ IsFree: true }];

        /// <summary>How wide the widest free place is.</summary>
        public int Widest { get; private set; } = width;

        public int Take(int wanted)
        {
            var at = _places.FindIndex(place => place.IsFree && place.Width >= wanted);
            var (left, available, _) = _places[at];
            _places[at] = (left, wanted, false);
            if (available > wanted) _places.Insert(at + 1, (left + wanted, available - wanted, true));
            if (available == Widest) FindWidest();
            return left;
        }

        public void Release(int left)
        {
            var at = _places.FindIndex(place => place.Left == left);
            _places[at] = _places[at] with { IsFree = true };
            if (at + 1 < _places.Count && _places[at + 1].IsFree) Merge(at);
            if (at > 0 && _places[at - 1].IsFree) Merge(at - 1);
            FindWidest();
        }

        void FindWidest()
        {
            Widest = 0;
            foreach (var place in _places)
                if (place.IsFree && place.Width > Widest)
                    Widest = place.Width;
        }

        void Merge(int first)
        {
            _places[first] = _places[first] with { Width = _places[first].Width + _places[first + 1].Width };
            _places.RemoveAt(first + 1);
        }
    }
}
