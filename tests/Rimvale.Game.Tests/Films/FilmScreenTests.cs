namespace Rimvale.Game.Tests;

public sealed class FilmScreenTests : IDisposable
{
    readonly TestGame _game = new();
    readonly List<bool> _ends = [];

    public static TheoryData<string> Films => [.. Film.All.Select(static film => film.Name)];

    public void Dispose() => _game.Dispose();

    [Theory, MemberData(nameof(Films))]
    public void A_film_shows_its_title_and_closes_at_its_end(string name)
    {
        var film = Film.All.Single(film => film.Name == name);
        var screen = Open(film);
        _game.Host.RunFor(film.Seconds - 1);
        Assert.Contains("1", screen.Object.Texts());
        Assert.Contains(_game.Root.GetText($"film_{name.Replace('-', '_')}"), screen.Object.Texts());

        _game.Host.RunFor(2);
        Assert.Equal([true], _ends);
        Assert.True(screen.IsDestroyed);
    }

    [Fact]
    public void Closing_a_film_early_reports_it_as_unseen_and_restores_the_music()
    {
        Open(Film.All[0]);
        _game.Host.RunFor(2);
        Assert.Equal(0, _game.Host.Sound.Music.Volume);

        _game.Root.AndroidNativeHandle.OnBackButtonAction();
        _game.Host.RunFor(1);
        Assert.Equal([false], _ends);
        Assert.Equal(1, _game.Host.Sound.Music.Volume);
    }

    FilmScreen Open(Film film)
    {
        var screen = _game.Root.OpenPanel(new FilmScreen(film, _ends.Add));
        _game.RunUntil(() => screen.HasBegun);
        return screen;
    }
}
