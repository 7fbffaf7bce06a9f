namespace Rimvale.Game;

/// <summary>
/// The pictures of the store's items. <see cref="Build"/> places them so that they stand on (0, 0), and returns the object that flies into
/// the item's details: cards, balls and boxes have the size that their details panels expect, and bundles a size of their own.
/// </summary>
static class StorePicture
{
    /// <summary>The size of boxes in the store, relative to their size in the slots of the home page.</summary>
    const float BoxScale = 1.2f;

    /// <summary>The size of the small cards of a match, relative to a full card.</summary>
    const float CardScale = 0.45f;

    /// <summary>
    /// The pictures for packs of coins, the smallest first: the number of coins from which each is used, its name and its scale.
    /// </summary>
    static readonly (int From, string Picture, float Scale)[] Heaps =
        [(0, "store/coins", 1.1f), (400, "store/purse", 0.82f), (2000, "store/milk-can", 0.86f), (10_000, "store/wheelbarrow", 0.86f)];

    /// <summary>The positions, sizes and rotations of the cards and balls around a bundle's box.</summary>
    static readonly (float X, float Y, float Size, float Turn)[] Around = [(-130, 194, 112, 12), (134, 228, 112, -10), (122, 50, 104, -14)];

    /// <summary>The names of the store's own pictures on the tiles.</summary>
    public static IEnumerable<string> All =>
        [.. Heaps.Select(static heap => heap.Picture), "store/gems", "store/bundle", "store/bundle-edge"];

    /// <summary>Adds the picture of a tile's item. If a downloaded art pack has a special picture for the item, uses that.</summary>
    public static SceneObject Build(IUIParent on, MainGameHandler game, StoreTile tile)
    {
        if (tile.Contents.Count > 0) return DrawBundle(on, game, tile);
        if (FindOwn(game, tile) is { } own) return Stand(on, own, 1);
        return tile.RewardType switch
        {
            SG_REWARD_TYPE.CARD => DrawCard(on, game, tile.ItemId, new(0, 98), 1, 4),
            SG_REWARD_TYPE.BALL => DrawBall(on, tile.ItemId, new(0, 80), 146, 10),
            SG_REWARD_TYPE.BOX => DrawBox(on, game, tile.ItemId),
            SG_REWARD_TYPE.CASH => Stand(on, "store/gems", 1.05f),
            _ => DrawCoins(on, tile.FirstAmount),
        };
    }

    /// <summary>Adds a small picture of an item, centred on (0, 0).</summary>
    public static void DrawSmall(IUIParent on, MainGameHandler game, BoxRewardsInfo thing)
    {
        switch (thing.rewardType)
        {
            case SG_REWARD_TYPE.CARD:
                DrawCard(on, game, thing.id, Vector2.Zero, 0.46f, 0);
                break;
            case SG_REWARD_TYPE.BALL:
                DrawBall(on, thing.id, Vector2.Zero, 66, 10);
                break;
            case SG_REWARD_TYPE.BOX:
                var box = DrawBox(on, game, thing.id);
                (box.Position, box.Scale) = (new(0, -32), box.Scale * 0.4f);
                break;
            default:
                on.Picture(game.commonCardResourceManager.GetCoinOrGemIcon(thing.rewardType)!).Sized(68, 68).At(0, 0);
                break;
        }
    }

    /// <summary>Adds examples of what the daily deals may contain: a card, a ball and gems.</summary>
    public static void DrawSample(IUIParent on, MainGameHandler game)
    {
        DrawCard(on, game, game.rgVDDataHolder.cardModelInfo[0].CardID, new(-58, 24), 1, 8);
        DrawBall(on, "o82", new(62, 40), 112, -12);
        Stand(on, "store/gems", 0.74f).Position = new(52, -72);
    }

    static string? FindOwn(MainGameHandler game, StoreTile tile)
    {
        var name = $"store/{Codes.Qualify(tile.Category, tile.Code)}";
        return game.Host.Art.Has(name) ? name : null;
    }

    static SceneObject DrawCoins(IUIParent on, int amount)
    {
        var (_, picture, scale) = Heaps.Last(heap => heap.From <= amount);
        return Stand(on, picture, scale);
    }

    static SceneObject DrawBox(IUIParent on, MainGameHandler game, string type)
    {
        var look = game.CommonBoxTextureManager.GetBoxMaterialInfo(type);
        return Stand(on, $"boxes/{look.Name}", BoxScale * look.SlotScale);
    }

    static SceneObject DrawBall(IUIParent on, string id, Vector2 place, float size, float turn)
    {
        var ball = on.Part("Ball", BallItem.BallSize, BallItem.BallSize);
        (ball.Object.Position, ball.Object.Scale) = (place, new(size / BallItem.BallSize));
        BallPicture.Build(ball, id, BallItem.BallSize).Object.Rotation = turn;
        return ball.Object;
    }

    /// <summary>Adds a card as it looks in a match: without its name, which would be too small to read.</summary>
    static SceneObject DrawCard(IUIParent on, MainGameHandler game, string id, Vector2 place, float scale, float turn)
    {
        var card = on.Part("Card", CardPicture.Width, CardPicture.Height).Object;
        (card.Position, card.Scale, card.Rotation) = (place, new(CardScale * scale), turn);
        if (game.rgVDDataHolder.GetCardItemWithID(id) is not { } model) return card;
        SelectedCard.Build(card.Get<Area>(), model, game).Object.Scale = new(1 / CardScale);
        return card;
    }

    /// <summary>Adds a bundle's open box, with its cards and balls around it.</summary>
    static SceneObject DrawBundle(IUIParent on, MainGameHandler game, StoreTile tile)
    {
        var bundle = on.Part("Bundle");
        if (FindOwn(game, tile) is { } own)
        {
            Stand(bundle, own, 1);
            return bundle.Object;
        }
        if (tile.Contents.FirstOrDefault(static thing => thing.rewardType == SG_REWARD_TYPE.BOX) is { } box)
            Stand(bundle, $"boxes/{game.CommonBoxTextureManager.GetBoxMaterialInfo(box.id).Name}-open", 1.22f);
        else
            Stand(bundle, "store/wheelbarrow", 1.22f);
        var things = tile.Contents.Where(static thing => thing.rewardType is SG_REWARD_TYPE.CARD or SG_REWARD_TYPE.BALL).ToList();
        // Show each card and ball once. If there is space left, show those with several copies a second time.
        things.AddRange(things.Where(static thing => thing.value > 1).ToList());
        foreach (var (thing, (x, y, size, turn)) in things.Zip(Around))
        {
            if (thing.rewardType == SG_REWARD_TYPE.BALL) DrawBall(bundle, thing.id, new(x, y), size, turn);
            else DrawCard(bundle, game, thing.id, new(x, y), size / 120, turn);
        }
        return bundle.Object;
    }

    static SceneObject Stand(IUIParent on, string picture, float scale)
    {
        var it = on.Picture(picture).Object;
        (it.Position, it.Scale) = (Vector2.Zero, new(scale));
        return it;
    }
}
