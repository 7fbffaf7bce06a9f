namespace Rimvale.Rules.Tests;

public sealed class MessagesDataInfoTests
{
    [Fact]
    public void What_separates_the_parts_of_a_line_also_arrives_in_its_words_and_older_games_still_read_it()
    {
        var line = new MessagesDataInfo("ann", "A:nn", "18:30? :)", ChatMessageType.GENERAL_CHAT, TeamRole.Elder, 1000, 7);
        Assert.Equal(line, MessagesDataInfo.Read(line.Write()));
        Assert.Equal(["ann", "A⁚nn", "18⁚30? ⁚)", "4", "Elder", "1000"], line.Write().Split(':').Take(6));
    }
}
