/*
 * Checks how WaitingPlayers pairs players who search on the same court, and when it stops sending
 * others to a player who didn't come or left too early. The constructor reports three players as
 * seen at Start, and the tests pass times relative to it, so they never wait in real time. A
 * player's usual path is Search for a room, Come to it, Begin and Play for a match, then Part,
 * Miss or End. xUnit creates a new instance for each test case, so no wait or earlier offence
 * carries over.
 */
namespace Rimvale.Server.Tests;

public sealed class WaitingPlayersTests
{
    static readonly DateTimeOffset Start = new(2027, 1, 1, 12, 0, 0, TimeSpan.Zero);

    readonly WaitingPlayers _waiting = new();

    public WaitingPlayersTests()
    {
        // Search returns null for a player when nobody else was seen recently, so the others must
        // be known before a test relies on getting a room.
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
        // With Ann's wait ended, Eve finds nobody at 3, although Bob still waits on the other
        // court.
        _waiting.End("ann");
        Assert.Equal("", Search("eve", 3).Opponent);
        // Eve's own wait is nearly over, and a simulated opponent would come first.
        Assert.Equal("", Search("ann", 11).Opponent);
    }

    [Fact]
    public void WhoIsAloneOnlineWaitsForNobody()
    {
        // Bob and Eve were last seen 31 minutes before this, too long ago to count as online. In
        // the next test, 20 minutes still count.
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
        // Eve has searched again and again without coming to a room, so Ann gets an empty room
        // rather than Eve as her opponent.
        var room = Search("ann", 4);
        Assert.Equal("", room.Opponent);
        Come("ann", room);
        // Eve isn't sent to Ann's open room either, so it's still free when Bob searches at 5.
        for (var at = 4.1; at < 5; at += 0.1) Assert.Equal("", Search("eve", at).Opponent);
        var met = Search("bob", 5);
        Assert.Equal("ann", met.Opponent);
        Come("bob", met);

        // Who opens their room is met there.
        Come("eve", Search("eve", 6));
        Assert.Equal("eve", Search("bob", 7).Opponent);
    }

    [Theory]
    [InlineData("both leave before they play", 0, "WonEarly", false)]
    [InlineData("one leaves who says that they have begun", 1, "WonEarly", false)]
    [InlineData("one gives up before the other one has begun", 1, "Won", false)]
    [InlineData("one says that they have won, and the other one knows better", 2, "Void", false)]
    [InlineData("one leaves the match", 2, "WonEarly", true)]
    [InlineData("both have played", 2, "Won", true)]
    public void WhoSpoilsAMatchMeetsNobodyBeforeTheyHavePlayedOne(string what, int begun, string end, bool mayMeet)
    {
        var (outcome, room) = (Enum.Parse<LiveOutcome>(end), Search("ann", 0));
        Come("ann", room);
        Come("eve", Search("eve", 1));
        // Eve is first in the list, so with begun = 1 only she has begun, and with 2 both have.
        foreach (var player in new[] { "eve", "ann" }.Take(begun)) Begin(player, room.Room, 5);
        _waiting.Part(new(room.Room, 0, [("ann", outcome), ("eve", outcome == LiveOutcome.Void ? outcome : LiveOutcome.Lost)]));
        Assert.True(mayMeet == Meets("eve", 20), what);

        // To begin one isn't enough, nor to be done with it at once.
        Begin("eve", "another match", 40);
        Assert.Equal(mayMeet, Meets("eve", 41));
        // This match lasted two seconds, from 40 to 42, which is too short to clear Eve.
        _waiting.Play("eve", "another match", Start.AddSeconds(42));
        Assert.Equal(mayMeet, Meets("eve", 60));
        // The best are done in half the time.
        for (var match = 0; match < 2; match++)
        {
            // Each match here lasts ten seconds. After the first one, 85 to 95, a spoiler still
            // meets nobody at 100; after the second, 105 to 115, she is met again.
            Assert.Equal(mayMeet, Meets("eve", 80 + 20 * match));
            Begin("eve", $"{match}", 85 + 20 * match);
            _waiting.Play("eve", $"{match}", Start.AddSeconds(95 + 20 * match));
        }
        Assert.True(Meets("eve", 141));
    }

    [Fact]
    public void WhoOpensARoomAndLeavesItMeetsNobodyEither()
    {
        var room = Search("eve", 0);
        Come("eve", room);
        Assert.Equal("eve", Search("ann", 1).Opponent);
        // Ann gives up three seconds after she was sent to Eve's open room, and that counts
        // against Eve.
        _waiting.Miss("ann", room.Room, Start.AddSeconds(4));
        Assert.False(Meets("eve", 20));

        // Nobody has to wait longer than for a simulated opponent, nor for somebody who comes before the room is open.
        Come("ann", Search("ann", 40));
        room = Search("ann", 60);
        Assert.Equal("ann", Search("bob", 61).Opponent);
        // Ann hasn't come to her room yet, so this miss must not count against her.
        _waiting.Miss("bob", room.Room, Start.AddSeconds(61));
        Come("ann", room);
        // Ten seconds after his search, Bob has waited long enough, so this miss doesn't count
        // against Ann either.
        _waiting.Miss("bob", room.Room, Start.AddSeconds(71));
        Assert.True(Meets("ann", 80));
    }

    [Fact]
    public void TwoPartInPeaceAfterTheirMatches()
    {
        // The outcomes are those that mark Eve in the theory above, but the report has 1 where
        // that one has 0, and Eve can still be met.
        _waiting.Part(new("room", 1, [("ann", LiveOutcome.WonEarly), ("eve", LiveOutcome.Lost)]));
        Assert.True(Meets("eve", 0));
    }

    [Fact]
    public void WhoIsMetBeforeTheirRoomIsOpenOpensItThen()
    {
        var room = Search("ann", 0);
        Assert.Equal("ann", Search("bob", 0.1).Opponent);
        Come("ann", room);
        Come("bob", room);
        // Ann doesn't come this time. Bob is still sent to her, because her late arrival in the
        // first room counted as opening it.
        Search("ann", 60);
        Assert.Equal("ann", Search("bob", 60.1).Opponent);
    }

    /// <summary>Whether somebody new is sent to a player who waits.</summary>
    bool Meets(string player, double at)
    {
        Come(player, Search(player, at));
        var met = Search("dan", at + 1);
        Come("dan", met);
        // Both waits end here, so that neither player is left over as an opponent for a later
        // search in the same test.
        _waiting.End(player);
        _waiting.End("dan");
        return met.Opponent == player;
    }

    void Begin(string player, string match, double at) => _waiting.Begin(player, match, Start.AddSeconds(at));

    void Come(string player, Search search) => _waiting.Come(player, search.Room);

    Search Search(string player, double at, string court = "court") => _waiting.Search(player, court, Start.AddSeconds(at))!;
}
