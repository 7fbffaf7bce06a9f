/*
 * Plays one challenge in a served game and follows its free entries across three calls of Leave.
 * The count free_tickets drops as soon as the server accepts an entry, but FreeMatches drops only
 * once the match has begun. Find looks the challenge up anew at each use, so a check sees the
 * current managers.
 */
namespace Rimvale.Game.Tests;

public sealed class ChallengeTicketTests : IDisposable
{
    readonly ServedGame _served = new();

    public void Dispose() => _served.Dispose();

    [Fact]
    public void A_challenge_match_that_was_paid_for_but_never_began_is_free_the_next_time()
    {
        Assert.NotNull(_served.Game);
        _served.Change("json_set(state, '$.rooms', json('[{\"room_id\":\"o22\"},{\"room_id\":\"o23\"},{\"room_id\":\"o24\"}]'))");
        var free = Find().sessionInfo.FreeMatches;
        // Without a free entry to begin with, the counts below couldn't show that one is used up.
        Assert.True(free > 0);
        // The server accepts the entry, but the game is closed before the match begins.
        _served.Root.serverGameState.UpdateGameState(new EventEntryRequest("o85", unique_id: Find().timersInfo.unique_id, challenge_id: 1));
        _served.Leave();
        Assert.Equal((free - 1, free), (Find().sessionInfo.free_tickets, Find().sessionInfo.FreeMatches));

        Assert.True(_served.Game.Ask<bool>(answered => Challenges.Play(Find(), isPaidByVideo: false, answered)));
        Assert.Equal((free - 1, free - 1), (Find().sessionInfo.free_tickets, Find().sessionInfo.FreeMatches));
        // A match that has begun is reported, and can't be played again for free.
        _served.Leave();
        _served.Settle();
        _served.Leave();
        Assert.Equal((free - 1, free - 1), (Find().sessionInfo.free_tickets, Find().sessionInfo.FreeMatches));
    }

    RV_ChallegeDataManager Challenges => _served.Root.Managers!.rvChallengeDataManager;

    ActiveChallengeData Find() => Challenges.activeChallenges.Find(static challenge => challenge.mainConfigInfo.objectId == 1)!;
}
