using Rimvale.Rules.Catalogue;

namespace Rimvale.Game.Tests;

public sealed class TournamentPosterTests : IDisposable
{
    readonly TestGame _game = new();

    public TournamentPosterTests()
    {
        _game.Root.InstallConfiguration(
            RG_VDDataRefiner.RefineArchive(GameCatalogue.Load(HostOptions.Headless.ContentFolder + "/config").ToArchive().Zip));
        _game.Root.IntializeAllManagers();
    }

    public void Dispose() => _game.Dispose();

    /// <param name="league">The player's league.</param>
    /// <param name="isIn">Whether the player has joined the tournament.</param>
    /// <param name="hours">The hours since the start of the tournament.</param>
    /// <param name="expected">The text on the poster, and the one on its button.</param>
    [Theory]
    [InlineData("4", false, -60, "Three rounds, coming soon: look")]
    [InlineData("4", false, 12, "One cup, three rounds: play")]
    [InlineData("4", false, 23.9, "One cup, three rounds: look")]
    [InlineData("4", false, 80, "Next cup in 10d 16h: look")]
    [InlineData("4", false, 168, "Next cup in 7d: look")]
    [InlineData("4", false, 215, "Next cup in 5d 1h: look")]
    [InlineData("4", false, 217, "Three rounds, coming soon: look")]
    [InlineData("4", false, 335, "Three rounds, coming soon: look")]
    [InlineData("4", true, 12, "One cup, three rounds: play")]
    [InlineData("4", true, 80, "One cup, three rounds: look")]
    [InlineData("4", true, 167.8, "Waiting for results: look")]
    [InlineData("4", true, 168, "Your prize is here: tournament_claim")]
    [InlineData("1", false, -60, "Climb one league to join: locked")]
    [InlineData("1", false, 12, "Climb one league to join: locked")]
    [InlineData("1", false, 168, "Climb one league to join: locked")]
    public void The_tournaments_poster_says_what_the_player_can_do(string league, bool isIn, double hours, string expected)
    {
        var tournament = _game.Root.Tournament;
        var start = tournament.Event.TournamentRounds.qr1_st;
        _game.Root.serverTimer.ServerStartTimeInMilliSec = (start + (long)(hours * 3600)) * 1000;
        _game.Root.league.currentLeagueId = league;
        if (isIn) tournament.Info.Join(start, hours < 24 ? 0 : TournamentTimers.OpeningRound, league);
        // In the opening round, a player who has joined has already played all matches.
        if (hours is 80) tournament.Info.playCount = 8;
        if (isIn && hours is 168) tournament.Info.rank = 12;

        var news = TournamentPoster.Of(_game.Root).Single().Now();
        Assert.Equal(expected, $"{news!.About.In(LocalizationManager.Of(_game.Host))}: {news.Button.Text}");
    }

    /// <param name="hours">The hours since the start of the tournament.</param>
    /// <param name="left">The hours that the clock shows.</param>
    [Theory]
    [InlineData("the end of the player's round", 118.75, 1)]
    [InlineData("the start of their next round, if they have qualified early", 25, 47)]
    public void The_clock_on_the_tournaments_poster_shows_the_time_until(string _, double hours, int left)
    {
        var tournament = _game.Root.Tournament;
        var start = tournament.Event.TournamentRounds.qr1_st;
        _game.Root.league.currentLeagueId = "4";
        _game.Root.serverTimer.ServerStartTimeInMilliSec = (start + (long)(hours * 3600)) * 1000;
        tournament.Info.Join(start, TournamentTimers.OpeningRound, "4");

        Assert.Equal(left * 3600, TournamentPoster.Of(_game.Root).Single().Now()!.Clock);
    }
}
