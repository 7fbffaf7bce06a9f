namespace Rimvale.Game;

/// <summary>Has the films, of which there is always one to be seen. They take turns, also from one run of the game to the next.</summary>
public sealed class RVAdMediation(MainGameHandler game)
{
    int? _next;
    FilmScreen? _screen;

    /// <summary>Whether a film can begin. There is only one screen for them.</summary>
    public bool IsRewardedVideoAdAvailable => _screen is null or { IsDone: true };

    public FilmScreen ShowRewardedVideoAd()
    {
        var next = _next ?? game.gameSessionManager.userLocalDB.watchCount;
        _next = next + 1;
        return _screen = game.OpenPanel(new FilmScreen(Film.All[next % Film.All.Count]));
    }
}
