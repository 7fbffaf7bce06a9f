using System.Text;

namespace Rimvale.Game.Tests;

public sealed class PlayerPicturesTests : IDisposable
{
    const string Portrait = """<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 8 8"><rect width="8" height="8"/></svg>""";

    readonly TestGame _game = new();

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData("<html>Sign in to this hotel")]
    [InlineData("<!DOCTYPE html><html><body>Sign in</body></html>")]
    [InlineData("Sign in")]
    public void Only_responses_that_contain_a_profile_picture_are_saved(string page)
    {
        _game.Server.Answer = _ => (200, page);
        Assert.Null(Find());
        // An earlier version of the game may have saved the page.
        _game.Root.LocalFiles.Write("MatchMakingBotIcons/nobody.svg", Encoding.UTF8.GetBytes(page));

        _game.Server.Answer = static _ => (200, Portrait);
        Assert.Equal(new(8, 8), Find()?.Size);
        Assert.Equal(new(8, 8), Find()?.Size);
        Assert.Equal(2, _game.Server.Questions.Count);
    }

    Picture? Find()
    {
        Picture? found = null;
        var search = _game.Root.Run(new PlayerPictures(_game.Root).Find("nobody.svg", picture => found = picture));
        _game.RunUntil(() => search.IsDone);
        return found;
    }
}
