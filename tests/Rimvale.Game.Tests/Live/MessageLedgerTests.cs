namespace Rimvale.Game.Tests;

public class MessageLedgerTests
{
    [Fact]
    public void Lost_messages_are_sent_again_and_none_arrives_twice_or_out_of_order()
    {
        var (sent, heard) = (new MessageLedger(), new MessageLedger());
        List<int> done = [];
        for (var i = 1; i <= 3; i++) Deliver(Add(i, now: i));
        _ = Add(4, now: 4);
        // The connection is back before the sender knows that message 4 was lost, so message 5 arrives too early.
        Deliver(Add(5, now: 5));
        foreach (var (text, _) in sent.Resend(now: 6)) Deliver(text);
        Deliver(Add(6, now: 7));
        Assert.Equal([1, 2, 3, 4, 5, 6], done);

        // Messages that arrived long ago are no longer kept.
        _ = Add(7, now: 60);
        Assert.Single(sent.Resend(now: 60));

        string Add(int ball, double now) => sent.Add(new(MultiPlayerMessageType.ThrowBall) { gBID = ball }, now, isOtherThere: true);

        void Deliver(string text)
        {
            var message = MultiPlayerMessage.ToMessage(text);
            if (heard.TryAccept(message.messageID)) done.Add(message.gBID);
        }
    }

    [Theory]
    [InlineData("""{"mT":4,"gBID":3,"bV":{"x":7,"y":9}}""", true)]
    [InlineData("""{"mT":4,"gBID":3,"bV":{"x":7,"y":1e30}}""", false)]
    [InlineData("""{"mT":4,"gBID":3,"bV":{"x":"fast"}}""", false)]
    [InlineData("""{"mT":9,"gBID":3,"a":4}""", false)]
    [InlineData("""{"mT":10,"gBID":3}""", false)]
    [InlineData("""{"mT":10,"bRL":[{"deltaLocalScore":2}]}""", true)]
    [InlineData("""{"mT":10,"bRL":[{"deltaLocalScore":2000000000}]}""", false)]
    [InlineData("""{"mT":10,"bRL":[{"scoreAnimSteps":null}]}""", false)]
    [InlineData("""{"mT":10,"bRL":[{"localTargetCards":[null]}]}""", false)]
    [InlineData("""{"mT":5,"cData":[null]}""", false)]
    [InlineData("""{"mT":1,"uID":"longer than any identifier that there is"}""", false)]
    [InlineData("""{"mT":8}""", false)]
    [InlineData("""{"mT":20,"cCID":"o50","sI":3}""", false)]
    [InlineData("""{"mT":99}""", false)]
    [InlineData("""{"mT":4,""", false)]
    [InlineData("null", false)]
    public void Only_messages_that_a_real_game_could_send_are_accepted(string text, bool isSound) => 
        Assert.Equal(isSound, PeerMessages.Read(text, path: null) is { } message && PeerMessages.IsSound(message));
}
