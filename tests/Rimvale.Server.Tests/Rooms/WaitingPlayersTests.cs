namespace Rimvale.Server.Tests;

public sealed class WaitingPlayersTests
{
    static readonly DateTimeOffset Start = new(2027, 1, 1, 12, 0, 0, TimeSpan.Zero);

    readonly WaitingPlayers _waiting = new();

    public WaitingPlayersTests()
    {
        foreach (var player in new[] { "ann", "bob", "eve" }) _waiting.See(player, Start);
    }

    [Fact]
    public void TwoMeetAndAThirdWaits()
    {
        var (first, second, third) = (Search("ann", 0), Search("bob", 3), Search("eve", 3));
        Assert.Equal("", first.Opponent);
        Assert.Equal(first with { Opponent = "ann" }, second);
        Assert.Equal("", third.Opponent);
        Assert.NotEqual(first.Room, third.Room);
    }

    [Fact]
    public void NobodyMeetsThemselvesOrWhoIsAwayOrElsewhere()
    {
        Search("ann", 0);
        Assert.Equal("", Search("ann", 1).Opponent);
        Assert.Equal("", Search("bob", 2, "another court").Opponent);
        _waiting.End("ann");
        Assert.Equal("", Search("eve", 3).Opponent);
        // Eve's own wait is nearly over, and a simulated opponent would come first.
        Assert.Equal("", Search("ann", 11).Opponent);
    }

    [Fact]
    public void WhoIsAloneOnlineWaitsForNobody()
    {
        _waiting.See("ann", Start.AddMinutes(31));
        Assert.Null(_waiting.Search("ann", "court", Start.AddMinutes(31)));
    }

    [Fact]
    public void TwoMeetWhoTalkedForAWhileBeforeTheyPlay()
    {
        _waiting.See("ann", Start.AddMinutes(20));
        Assert.NotNull(_waiting.Search("ann", "court", Start.AddMinutes(20)));
    }

    Search Search(string player, double at, string court = "court") => _waiting.Search(player, court, Start.AddSeconds(at))!;
}
