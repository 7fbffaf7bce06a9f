namespace Rimvale.Game;

/// <summary>
/// A shelf of the store, with its items in columns of two. If the last column has only one item, the item fills it. Bundles, and the
/// largest pack of coins or gems, have larger tiles.
/// </summary>
public sealed class StoreCategoryItem(MainGameHandler game) : Component, IUIParent
{
    const float Gap = 16;
    const float Pitch = SmallStoreItem.Height + 24;

    /// <summary>The height of the shelf's heading. It is above the small tiles; large tiles have no heading above them.</summary>
    const float HeadingHeight = LargeStoreItem.Height - SmallStoreItem.Height - Pitch;

    readonly List<StoreItem> _items = [];

    /// <summary>The shelf's items, in order.</summary>
    public IReadOnlyList<StoreItem> Items => _items;

    public float Width => Object.Get<Area>().Width;

    /// <summary>The width of the part with small tiles, above which the shelf's heading is placed.</summary>
    public float NameWidth { get; private set; }

    public static StoreCategoryItem Build(IUIParent on, MainGameHandler game, StoreRow row)
    {
        var place = on.Part(row.Category, 0, LargeStoreItem.Height);
        // The shelf's left end stays in place when its width changes.
        place.Pivot = new(0, 1);
        var shelf = place.Object.Add(new StoreCategoryItem(game));
        shelf.Show(row);
        return shelf;
    }

    /// <summary>Updates the shelf. Items that were on it before keep their tiles, unless the size of the tile changes.</summary>
    /// <param name="keepsOrder">
    /// Whether items keep their places while none is added or removed. The deals are sorted by price, and their prices rise with each
    /// purchase. A player who taps several times must not buy another item by accident.
    /// </param>
    public void Show(StoreRow row, bool keepsOrder = false)
    {
        var before = _items.ToList();
        if (keepsOrder && row.Tiles.Count == before.Count && row.Tiles.All(tile => PlaceOf(tile) >= 0))
            row = row with { Tiles = [.. row.Tiles.OrderBy(PlaceOf)] };
        _items.Clear();
        var largest = row.Category == VDConstants.STORE_GEMS_CATEGORY
            ? row.Tiles.Where(static tile => tile.Price > 0).MaxBy(static tile => tile.Amount)
            : null;
        var small = row.Tiles.Where(tile => !IsLarge(tile)).ToList();
        var x = 0f;
        for (var i = 0; i < small.Count; i++)
        {
            var isLeftOver = i == small.Count - 1 && i % 2 == 0;
            Place(small[i], SmallStoreItem.Width, isLeftOver ? SmallStoreItem.Height + Pitch : SmallStoreItem.Height,
                HeadingHeight + i % 2 * Pitch);
            if (i % 2 == 1 || isLeftOver) x += SmallStoreItem.Width + Gap;
        }
        NameWidth = x - Gap;
        foreach (var tile in row.Tiles.Where(IsLarge))
        {
            Place(tile, LargeStoreItem.Width, LargeStoreItem.Height, 0);
            x += LargeStoreItem.Width + Gap;
        }
        foreach (var item in before.Except(_items)) item.Object.Destroy();
        Object.Get<Area>().Width = x - Gap;

        int PlaceOf(StoreTile tile) => before.FindIndex(item => (item.Tile.Category, item.Tile.Code) == (tile.Category, tile.Code));

        bool IsLarge(StoreTile tile) => row.Category == VDConstants.STORE_OFFERS_CATEGORY || tile == largest;

        void Place(StoreTile tile, float width, float height, float top)
        {
            var item = before.ElementAtOrDefault(PlaceOf(tile));
            if (item?.Object.Get<Area>().Size == new Vector2(width, height)) item.Show(tile);
            else
                item = this.Part(tile.Code, width, height).Object.Add<StoreItem>(IsLarge(tile)
                    ? new LargeStoreItem(game, tile)
                    : new SmallStoreItem(game, tile));
            _items.Add(item.AtTopLeft(x, top));
        }
    }
}
