namespace Rimvale.Rules.Tests;

public sealed class MessagesDataInfoTests
{
    [Fact]
    public void Colons_in_a_line_arrive_and_older_games_can_still_read_it()
    {
        var line = new MessagesDataInfo("ann", "A:nn", "18:30? :)", ChatMessageType.GENERAL_CHAT, TeamRole.Elder, 1000, 7);
        Assert.Equal(line, MessagesDataInfo.Read(line.Write()));
        Assert.Equal(["ann", "A⁚nn", "18⁚30? ⁚)", "4", "Elder", "1000"], line.Write().Split(':').Take(6));
    }
}
