using System.Reflection;
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

public sealed class OperationTests
{
    [Theory]
    [InlineData(nameof(Handlers.TakesAnUnsupportedType), "DateTime")]
    [InlineData(nameof(Handlers.TakesAValueThatGetsLost), "note")]
    [InlineData(nameof(Handlers.ReturnsTheWrongType), "LineSaid")]
    [InlineData(nameof(Handlers.LacksTheUsername), "username")]
    [InlineData(nameof(Handlers.TakesAValueOfALaterVersion), "newParameter")]
    [InlineData(nameof(Handlers.TakesAPropertyOfALaterVersion), "newValue")]
    [InlineData(nameof(Handlers.ReturnsAValueOfALaterVersion), "newAnswer")]
    [InlineData(nameof(Handlers.ReturnsASessionPartOfALaterVersion), "newProperty")]
    [InlineData(nameof(Handlers.IsFine), null)]
    public void Request_handlers_with_invalid_parameters_or_results_are_reported(string name, string? fault)
    {
        var method = typeof(Handlers).GetMethod(name, BindingFlags.Static | BindingFlags.Public)!;
        var found = new Operation(method, new RestCallAttribute()).FindFault();
        if (fault is null) Assert.Null(found);
        else Assert.Contains(fault, found);
    }

    [Post("test", "test")]
    sealed record TimedRequest(string username, DateTime time) : RestRequest;

    [Post("test", "test")]
    sealed record ListedRequest(List<TeamRole> roles) : RestRequest;

    [Post("test", "test")]
    sealed record NotedRequest(string username) : RestRequest
    {
        public string note { get; set; } = "";
    }

    [Update("test")]
    sealed record GrownRequest([Since("99.0")] int newParameter = 0) : UpdateRequest;

    [Update("test")]
    sealed record MarkedRequest([property: Since("99.0")] int newValue = 0) : UpdateRequest;

    [Update("test")]
    sealed record AnsweredRequest : UpdateRequest<GrownResult>;

    sealed record GrownResult([Since("99.0")] int newAnswer = 0) : UpdateResult;

    sealed record GrownPart(List<GrownEntry> entries);

    sealed record GrownEntry
    {
        [Since("99.0")] public int newProperty { get; set; }
    }

    static class Handlers
    {
        public static UpdateResult TakesAValueOfALaterVersion(Player player, GrownRequest request) => new();

        public static UpdateResult TakesAPropertyOfALaterVersion(Player player, MarkedRequest request) => new();

        public static GrownResult ReturnsAValueOfALaterVersion(Player player, AnsweredRequest request) => new();

        public static GrownPart ReturnsASessionPartOfALaterVersion(Player player) => new([]);

        public static RestAnswer TakesAValueThatGetsLost(NotedRequest request) => new();

        public static RestAnswer TakesAnUnsupportedType(TimedRequest request) => new();

        public static RestAnswer ReturnsTheWrongType(Player player, SayRequest request) => new();

        public static RestAnswer LacksTheUsername(Player player, ListedRequest request) => new();

        public static RestAnswer IsFine(Player player, AskToJoinTeamRequest request) => new();
    }
}
