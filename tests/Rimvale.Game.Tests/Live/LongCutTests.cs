namespace Rimvale.Game.Tests;

/// <summary>Matches that end because a player's connection is lost for too long, or because nobody plays any more.</summary>
public sealed class LongCutTests
{
    [Fact]
    public void A_player_who_is_disconnected_for_too_long_loses_the_match()
    {
        using var games = new LiveGames();
        var (ann, bob) = (games.Players[0], games.Players[1]);
        games.Meet();
        games.RunFor(1);
        ann.Line.IsCut = true;
        games.RunUntil(() => bob.Results?.IsComplete == true && ann.Root.popupController.Unanswered.Count > 0);
        Assert.Equal("Alert_Line_gone_for_too_long", ann.Root.popupController.Unanswered[0].Description.Text);
        games.Close(ann);
        ann = games.Add(0);
        games.RunUntil(() => ann.Root.runTimeInfoHandler.launchOperationsCompleted);
        Assert.Equal((2, 1), (ann.Has.Won, ann.Has.Lost));
        Assert.Null(games.FindDifference(matches: 1));

        // The main menu tells the player the result once, and the list of past matches has it.
        var (missed, name) = (ann.Root.MissedMatches.Next!, bob.Root.gameSessionManager.ProfileName);
        Assert.Equal((MissedEnd.Lost, name, -25), (missed.end, missed.opponent, missed.coins));
        games.RunUntil(() => ann.Root.BattleLogs.battleLogList?.recent is [{ win: false } match] && match.battleMetaData.en == name
            && match.matchId == missed.match_id);
        ann.Root.MissedMatches.MarkSeen(missed.match_id);
        games.Close(ann);
        ann = games.Add(0);
        games.RunUntil(() => ann.Root.runTimeInfoHandler.launchOperationsCompleted);
        Assert.Null(ann.Root.MissedMatches.Next);
    }

    [Fact]
    public void A_match_in_which_nobody_throws_any_more_counts_for_neither_player()
    {
        using var games = new LiveGames(speed: 4);
        games.Meet();
        foreach (var player in games.Players) player.IsIdle = true;
        games.Shorten(0);
        games.RunUntil(() => games.Players.TrueForAll(static player =>
            player.Root.popupController.Unanswered is [{ Description.Text: "Alert_Match_forgotten" }]));
        Assert.All(games.Players, static player => Assert.Null(player.Host.Find<WaitBoard>()));
        Assert.All(games.Players, static player => Assert.Equal((500, 0), (player.Has.Coins, player.Has.Lost)));

        // The players have read that the match is over, so the main menu doesn't tell them again.
        games.Close(games.Players[0]);
        var ann = games.Add(0);
        games.RunUntil(() => ann.Root.runTimeInfoHandler.launchOperationsCompleted);
        Assert.Null(ann.Root.MissedMatches.Next);
        Assert.Equal((500, 0), (ann.Has.Coins, ann.Has.Lost));
    }
}
