namespace Rimvale.Engine;

/// <summary>
/// The layout of rectangles on a square page. They are placed side by side on shelves of about their height, so that the space of a removed
/// rectangle can be reused for similar ones.
/// </summary>
sealed class ShelfPacker
{
    /// <summary>
    /// The heights of shelves are multiples of this, in pixels. Otherwise almost every glyph would get a shelf of its own.
    /// </summary>
    const int Step = 8;

    readonly List<Shelf> _shelves;

    public ShelfPacker(int size) => _shelves = [new Shelf(0, size, size)];

    public bool IsEmpty => _shelves is [{ IsEmpty: true }];

    /// <summary>Reserves space for a rectangle. Returns null if there is none.</summary>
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

    /// <summary>Packs all rectangles densely onto the given pages. Returns null if it finds no space for one of them.</summary>
    public static (int Page, int Left, int Top)[]? Pack((int Width, int Height)[] all, ShelfPacker[] pages)
    {
        var places = new (int, int, int)[all.Length];
        // Begin with the tallest ones, so that rectangles of similar heights are side by side.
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

    /// <summary>Frees the space of the rectangle at this position.</summary>
    public void Remove(int left, int top)
    {
        var at = _shelves.FindIndex(shelf => shelf.Top == top);
        _shelves[at].Release(left);
        if (!_shelves[at].IsEmpty) return;
        if (at + 1 < _shelves.Count && _shelves[at + 1].IsEmpty) Merge(at);
        if (at > 0 && _shelves[at - 1].IsEmpty) Merge(at - 1);
    }

    static bool Fits(Shelf shelf, int width, int height) => shelf.Height >= height && shelf.Widest >= width;

    /// <summary>
    /// Whether a shelf is better for this height than another one. Shelves of about that height come first, then empty ones, then much
    /// taller ones.
    /// </summary>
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
        // The used and free parts of the shelf, from left to right and without gaps.
        readonly List<(int Left, int Width, bool IsFree)> _places = [(0, width, true)];

        public int Top => top;

        public int Width { get; } = width;

        public int Height { get; set; } = height;

        public bool IsEmpty => _places is [{ IsFree: true }];

        /// <summary>The width of the widest free space.</summary>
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
