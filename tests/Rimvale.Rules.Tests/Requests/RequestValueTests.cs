using System.Collections;
using System.Globalization;

namespace Rimvale.Rules.Tests;

public sealed class RequestValueTests
{
    public static TheoryData<object, string> Values => new()
    {
        { "a,b \\ \"c\"", "a,b \\ \"c\"" },
        { -5, "-5" },
        { 0.5f, "0.5" },
        { 5_000_000_000, "5000000000" },
        { true, "1" },
        { TeamType.Invite, "2" },
        { VideoRewardTypeEnum.NONE, "-1" },
        { new List<string>(), "" },
        { new List<string> { "" }, "\\" },
        { new List<string> { "o1", "", "a,b", "c\\" }, "o1,,a\\,b,c\\\\" },
        { new List<TeamRole> { TeamRole.Leader, TeamRole.Member }, "2,0" },
        { new ProgressedQuestInfo("a", 1, 2), "eyJxdWVzdF9pZCI6ImEiLCJwcm9ncmVzcyI6MSwiZW5kX3RpbWUiOjJ9" },
        { new List<ProgressedQuestInfo> { new("a", 1, 2), new("a", 1, 2) },
            "eyJxdWVzdF9pZCI6ImEiLCJwcm9ncmVzcyI6MSwiZW5kX3RpbWUiOjJ9,eyJxdWVzdF9pZCI6ImEiLCJwcm9ncmVzcyI6MSwiZW5kX3RpbWUiOjJ9" },
    };

    [Theory]
    [MemberData(nameof(Values))]
    public void Request_values_can_be_read_again_after_they_were_written(object value, string text)
    {
        Assert.True(RequestValue.CanBeSent(value.GetType()));
        Assert.Equal(text, RequestValue.Write(value));
        var read = RequestValue.Read(text, value.GetType());
        if (value is IList list) Assert.Equal(list, (IList)read!);
        else Assert.Equal(value, read);
    }

    [Fact]
    public void Numbers_are_written_in_the_same_way_in_every_language()
    {
        // In Arabic, an invisible character comes before the minus.
        CultureInfo.CurrentCulture = CultureInfo.GetCultureInfo("ar-SA");
        Assert.Equal("-1", RequestValue.Write(VideoRewardTypeEnum.NONE));
    }

    [Theory]
    [InlineData("99", typeof(TeamType))]
    [InlineData("99999999999", typeof(int))]
    [InlineData("loud", typeof(bool?))]
    [InlineData("1,x", typeof(List<int>))]
    [InlineData("no Base64", typeof(QuestDataList))]
    [InlineData("eyJxdWVzdHNMaXN0IjpudWxsfQ==", typeof(QuestDataList))] // {"questsList":null}
    [InlineData("eyJxdWVzdHNMaXN0IjpbbnVsbF19", typeof(QuestDataList))] // {"questsList":[null]}
    public void Invalid_request_values_are_read_as_null(string text, Type type) => Assert.Null(RequestValue.Read(text, type));
}
