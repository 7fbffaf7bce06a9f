namespace Rimvale.Rules.Tests;

public sealed class MessagesDataInfoTests
{
    [Fact]
    public void Chat_lines_can_contain_colons_and_older_games_can_still_read_them()
    {
        var line = new MessagesDataInfo("ann", "A:nn", "18:30? :)", ChatMessageType.GENERAL_CHAT, TeamRole.Elder, 1000, 7);
        Assert.Equal(line, MessagesDataInfo.Read(line.Write()));
        Assert.Equal(["ann", "A⁚nn", "18⁚30? ⁚)", "4", "Elder", "1000"], line.Write().Split(':').Take(6));
    }
}
