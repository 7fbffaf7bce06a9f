namespace Rimvale.Game.Tests;

/// <summary>What happens to somebody whose own line is cut for too long. They hear of it when they are back.</summary>
public sealed class LongCutTests
{
    [Fact]
    public void Who_could_not_be_reached_has_lost_whatever_they_saw()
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
    }
}
