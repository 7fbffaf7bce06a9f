/*
 * Checks that a file operation is repeated while its file is in use, that the last error gets
 * through in the end, and that other errors aren't retried.
 */
namespace Rimvale.Engine.Tests;

public sealed class RetryingFileTests
{
    /// <summary>
    /// The hexadecimal code is larger than the greatest int, so the constant only compiles as
    /// unchecked.
    /// </summary>
    static readonly IOException InUse = new("in use", OperatingSystem.IsWindows() ? unchecked((int)0x80070020) : 16);

    [Fact]
    public void Operations_on_files_in_use_are_retried()
    {
        var tries = 0;
        RetryingFile.Retry(() =>
        {
            if (++tries < 4) throw InUse;
        });
        Assert.Equal(4, tries);
        // An operation that keeps failing must end with the very same exception, not a wrapped
        // one.
        Assert.Same(InUse, Assert.Throws<IOException>(static () => RetryingFile.Retry(static () => throw InUse)));
    }

    [Fact]
    public void Errors_other_than_a_file_in_use_are_thrown_at_once()
    {
        var tries = 0;
        Assert.Throws<FileNotFoundException>(() => RetryingFile.Retry(() =>
        {
            tries++;
            throw new FileNotFoundException();
        }));
        Assert.Equal(1, tries);
    }
}
