/*
 * Tests the placing of rectangles on square pages, both one at a time with removals in between and
 * as a whole set with Pack. Fixed seeds make the random sizes repeatable, and the tests check
 * overlaps themselves instead of relying on the packer.
 */
namespace Rimvale.Engine.Tests;

public sealed class ShelfPackerTests
{
    [Fact]
    public void Rectangles_never_overlap_and_removed_ones_free_their_space()
    {
        const int Size = 512;
        var shelfPacker = new ShelfPacker(Size);
        var random = new Random(3);
        var taken = new List<(int Left, int Top, int Width, int Height)>();
        var refused = 0;
        for (var i = 0; i < 5000; i++)
        {
            // Two of five rounds remove a rectangle, so the page still fills up and some additions
            // are refused.
            if (taken.Count > 0 && random.Next(5) < 2)
            {
                var gone = taken[random.Next(taken.Count)];
                taken.Remove(gone);
                shelfPacker.Remove(gone.Left, gone.Top);
                continue;
            }
            var (width, height) = (random.Next(1, 60), random.Next(1, 60));
            if (shelfPacker.Add(width, height) is not var (left, top))
            {
                refused++;
                continue;
            }
            Assert.True(left >= 0 && top >= 0 && left + width <= Size && top + height <= Size);
            // Two rectangles overlap if each starts before the other ends on both axes. Touching
            // edges are allowed.
            Assert.DoesNotContain(taken, it =>
                left < it.Left + it.Width && it.Left < left + width && top < it.Top + it.Height && it.Top < top + height);
            taken.Add((left, top, width, height));
        }
        Assert.True(refused > 0);
        // Even after many removals, more than half of a full page is used.
        Assert.True(taken.Sum(it => it.Width * it.Height) > Size * Size / 2);

        foreach (var it in taken) shelfPacker.Remove(it.Left, it.Top);
        Assert.True(shelfPacker.IsEmpty);
        // A rectangle of the full page size fits only if the removals left no space divided up.
        Assert.Equal((0, 0), shelfPacker.Add(Size, Size));
    }

    [Fact]
    public void Pack_places_all_rectangles_densely_or_returns_null()
    {
        const int Size = 512;
        var random = new Random(3);
        // The rectangles fill at least 1.7 pages, so one page can't hold them, and two must be
        // filled to 85 percent.
        var all = new List<(int Width, int Height)>();
        while (all.Sum(static it => it.Width * it.Height) < 1.7 * Size * Size) all.Add((random.Next(4, 60), random.Next(4, 60)));

        Assert.Null(ShelfPacker.Pack([.. all], [new(Size)]));
        var places = ShelfPacker.Pack([.. all], [new(Size), new(Size)])!;
        // Holds every covered pixel with its page. Adding a pixel twice returns false, which
        // reveals an overlap.
        var pixels = new HashSet<(int, int, int)>();
        foreach (var ((width, height), (page, left, top)) in all.Zip(places))
            for (var i = 0; i < width * height; i++)
                Assert.True(pixels.Add((page, left + i % width, top + i / width)));
        Assert.All(pixels, static it => Assert.True(it is { Item1: 0 or 1, Item2: >= 0 and < Size, Item3: >= 0 and < Size }));
    }
}
