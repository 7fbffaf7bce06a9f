/*
 * Tests the saved copy of a refined configuration: a good one comes back equal, and a missing or
 * damaged one gives null.
 */
using Xunit;

namespace Rimvale.Rules.Tests;

public sealed class RefinedCopyTests : IDisposable
{
    /// <summary>
    /// A new path for each test keeps them apart. File.Delete accepts that the file may be gone
    /// already.
    /// </summary>
    readonly string path = Path.Combine(Path.GetTempPath(), $"{Guid.NewGuid()}.json");

    public void Dispose() => File.Delete(path);

    [Fact]
    public void A_saved_configuration_comes_back_equal()
    {
        RefinedCopy.SaveToFile(SampleConfiguration.Holder, path);

        Assert.Equivalent(SampleConfiguration.Holder, RefinedCopy.LoadSavedData(path), strict: true);
    }

    [Fact]
    public void A_copy_that_cannot_be_read_makes_room_for_a_new_one()
    {
        Assert.Null(RefinedCopy.LoadSavedData(path));

        RefinedCopy.SaveToFile(SampleConfiguration.Holder, path);
        File.WriteAllText(path, File.ReadAllText(path)[..1000]);

        Assert.Null(RefinedCopy.LoadSavedData(path));
        // The damaged file must be deleted by the load itself.
        Assert.False(File.Exists(path));
    }
}
