/*
 * Checks that the match log counts throws, baskets, cards and the winner correctly, and that logs
 * and single messages survive being written as JSON and read back. Some tests play a simulated
 * match and read the log of its GameManager, while others fill a log or build a message by hand to
 * reach one exact case.
 */
using static Rimvale.Match.MultiPlayerMessageType;

namespace Rimvale.Match.Tests;

public class MultiplayerMatchLogTests
{
    [Fact]
    public void The_match_log_records_the_actions_of_both_sides()
    {
        using var match = new SimulatedMatch(seed: 5, duration: 30) { Clumsiness = 0.05f };
        match.Begin();
        match.PlayCard(CARD_TYPE.CLEAN_SHOT);
        match.PlayCard(CARD_TYPE.FART_CLOUD, byOpponent: true);
        match.RunUntilDecided();

        var log = match.Driver.matchLog!;
        var (general, shots) = (log.data.generalData, match.Driver.GetShotStatistics());
        // The log keeps its own counts by zone, with one-point shots first. They are compared with
        // the statistics that the game keeps separately.
        Assert.Equal([shots.oneShotsMade, shots.twoShotsMade, shots.threeShotsMade], general.numMade);
        Assert.Equal(shots.NumShots, general.numThrown.Sum());
        Assert.Equal((match.State.LocalPlayerState.score, match.State.EnemyPlayerState.score),
            (general.localPlayerScore, general.enemyPlayerScore));
        Assert.Equal((1, 1), (general.usedLocalCards.Count, general.usedEnemyCards.Count));
        // In the log, each side plays on the right and throws to the left.
        Assert.All(log.data.gameLogEvents.Where(static it => it.message.mT == ThrowBall), static it => Assert.True(it.message.bV.X < 0));

        var text = log.ToJson();
        Assert.StartsWith("""{"data":{"gameLogEvents":[""", text, StringComparison.Ordinal);
        // Comparing the text after a second writing covers all fields that are written, without
        // listing them.
        Assert.Equal(text, MultiplayerMatchLog.FromJson(text).ToJson());
    }

    [Fact]
    public void A_basket_counts_for_the_zone_of_its_throw_even_if_it_scores_like_another_zone()
    {
        var log = new MultiplayerMatchLog();
        // The throw has to be logged first, because the result carries only the ball's id, and the
        // zone comes from the throw with the same id.
        log.LocalPlayerSentMessage(new(ThrowBall) { gBID = 7, a = 1 }, 0, 0, default);
        log.LocalPlayerSentMessage(new(BallResolved) { bR = new() { ballId = 7, didScore = true, pointArea = 3 } }, 1, 0, default);
        // The ball was thrown from zone 1 and scored as 3, so it counts at index 0 and not at
        // index 2.
        Assert.Equal([1, 0, 0], log.data.generalData.numMade);
        Assert.Equal([1, 0, 0], log.data.generalData.numThrown);
    }

    [Fact]
    public void A_player_who_leaves_in_the_lead_loses()
    {
        using var match = new SimulatedMatch();
        match.Begin();
        match.State.LocalPlayerState.score = 9;
        match.State.PlayerDisconnected();
        // The player led 9:0, so comparing the scores alone would wrongly give them the win.
        Assert.False(match.Driver.matchLog!.data.generalData.didWin);
    }

    [Fact]
    public void Messages_are_written_in_full_and_clock_ticks_in_a_short_form()
    {
        // A tick contains only its type, two times and the round; the fields that other messages
        // write even when empty are left out.
        Assert.Equal("""{"mT":11,"ts":1003.5,"pT":3.5,"cTRN":1}""",
            new MultiPlayerMessage(TimeTick) { ts = 1003.5f, pT = 3.5f, cTRN = 1 }.ConvertToTransmitString());

        // Only the card's id is set, so the checks below show how unset fields are written:
        // strings as "", lists as [] and the card context with its default values.
        var text = new MultiPlayerMessage(CardDrawn) { uCID = "7" }.ConvertToTransmitString();
        Assert.Contains("""
            "uID":"","uN":"",
            """, text, StringComparison.Ordinal);
        Assert.Contains("""
            "ccd":{"pos":{"x":0,"y":0},"randomSeed":0,"attackCounteredCardData":[]}
            """, text, StringComparison.Ordinal);
        Assert.Contains("\"bRL\":[]", text, StringComparison.Ordinal);
        var read = MultiPlayerMessage.ToMessage(text);
        // A missing ball result must come back as null, so that it can't be taken for a miss with
        // zero points.
        Assert.Equal(("7", null), (read.uCID, read.bR));
    }
}
