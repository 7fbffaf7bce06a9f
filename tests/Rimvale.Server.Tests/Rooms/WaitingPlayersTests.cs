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

    [Fact]
    public void WhoNeverComesKeepsOthersFromNobody()
    {
        // Eve lets Ann wait, and Bob find an empty room.
        Come("ann", Search("ann", 0));
        Assert.Equal("ann", Search("eve", 0.1).Opponent);
        _waiting.End("ann");
        for (var at = 1.0; at < 4; at += 0.1) Assert.Equal("", Search("eve", at).Opponent);
        var room = Search("ann", 4);
        Assert.Equal("", room.Opponent);
        Come("ann", room);
        for (var at = 4.1; at < 5; at += 0.1) Assert.Equal("", Search("eve", at).Opponent);
        var met = Search("bob", 5);
        Assert.Equal("ann", met.Opponent);
        Come("bob", met);

        // Who opens their room is met there.
        Come("eve", Search("eve", 6));
        Assert.Equal("eve", Search("bob", 7).Opponent);
    }

    [Fact]
    public void WhoComesAndGoesMeetsNobodyBeforeTheyHaveBegunAMatch()
    {
        Part(Meet("eve", 0));
        // Ann plays with somebody simulated meanwhile, and is back.
        _waiting.Begin("ann", "another match");
        Search("ann", 20);
        Assert.Equal("", Search("eve", 21).Opponent);
        Part(Meet("bob", 40));

        // Who leaves a match has lost it. That is enough.
        foreach (var player in new[] { "ann", "eve" }) _waiting.Begin(player, "another match");
        var room = Meet("eve", 60);
        foreach (var player in new[] { "ann", "eve" }) _waiting.Begin(player, room);
        Part(room);
        Meet("eve", 80);

        string Meet(string other, double at)
        {
            var room = Search("ann", at);
            Come("ann", room);
            Assert.Equal(room with { Opponent = "ann" }, Search(other, at + 1));
            Come(other, room);
            return room.Room;
        }

        void Part(string room) => _waiting.Part(new(room, 0, [("ann", LiveOutcome.WonEarly), ("eve", LiveOutcome.Lost)]));
    }

    [Fact]
    public void WhoIsMetBeforeTheirRoomIsOpenOpensItThen()
    {
        var room = Search("ann", 0);
        Assert.Equal("ann", Search("bob", 0.1).Opponent);
        Come("ann", room);
        Come("bob", room);
        Search("ann", 60);
        Assert.Equal("ann", Search("bob", 60.1).Opponent);
    }

    void Come(string player, Search search) => _waiting.Come(player, search.Room);

    Search Search(string player, double at, string court = "court") => _waiting.Search(player, court, Start.AddSeconds(at))!;
}
