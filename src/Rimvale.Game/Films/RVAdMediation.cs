namespace Rimvale.Game;

/// <summary>The source of rewarded videos and interstitials. These are the game's own films, so there is always one to show.</summary>
public sealed class RVAdMediation(MainGameHandler game)
{
    FilmScreen? _screen;

    /// <summary>Whether a film can begin. Only one can be shown at a time.</summary>
    public bool IsRewardedVideoAdAvailable => _screen is null or { IsDone: true };

    /// <param name="turn">How many films were shown before. This selects the next one.</param>
    public FilmScreen ShowRewardedVideoAd(int turn) => _screen = game.OpenPanel(new FilmScreen(Film.All[turn % Film.All.Count]));
}
