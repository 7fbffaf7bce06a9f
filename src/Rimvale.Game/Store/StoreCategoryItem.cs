namespace Rimvale.Game;

/// <summary>
/// A shelf of the store with its things in columns of two. One that is left over is as high as both; bundles and the largest heap of coins take
/// more room.
/// </summary>
public sealed class StoreCategoryItem(MainGameHandler game) : Component, IUIParent
{
    const float Gap = 16;
    const float Pitch = SmallStoreItem.Height + 24;

    /// <summary>How far small things lie below the upper edge of large ones. Between them the heading is.</summary>
    const float HeadingHeight = LargeStoreItem.Height - SmallStoreItem.Height - Pitch;

    readonly List<StoreItem> _items = [];

    /// <summary>What lies on it, in its order.</summary>
    public IReadOnlyList<StoreItem> Items => _items;

    public float Width => Object.Get<Area>().Width;

    /// <summary>How wide the part is that has room for a name above it.</summary>
    public float NameWidth { get; private set; }

    public static StoreCategoryItem Build(IUIParent on, MainGameHandler game, StoreRow row)
    {
        var place = on.Part(row.Category, 0, LargeStoreItem.Height);
        // It gets longer and shorter at its end.
        place.Pivot = new(0, 1);
        var shelf = place.Object.Add(new StoreCategoryItem(game));
        shelf.Show(row);
        return shelf;
    }

    /// <summary>Shows what lies on it now. What was there stays, and moves up where something has gone.</summary>
    /// <param name="keepsOrder">
    /// Whether the same things stay in their places. Prices rise with each purchase, and somebody who buys several mustn't meet something else there.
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
