namespace Rimvale.Game;

/// <summary>Has the films, of which there is always one to be seen.</summary>
public sealed class RVAdMediation(MainGameHandler game)
{
    FilmScreen? _screen;

    /// <summary>Whether a film can begin. There is only one screen for them.</summary>
    public bool IsRewardedVideoAdAvailable => _screen is null or { IsDone: true };

    /// <param name="turn">How many were shown before, for they take turns.</param>
    public FilmScreen ShowRewardedVideoAd(int turn) => _screen = game.OpenPanel(new FilmScreen(Film.All[turn % Film.All.Count]));
}
