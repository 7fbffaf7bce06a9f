using System.Reflection;
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

public sealed class OperationTests
{
    [Theory]
    [InlineData(nameof(Handlers.TakesWhatCannotTravel), "DateTime")]
    [InlineData(nameof(Handlers.TakesMoreThanTravels), "note")]
    [InlineData(nameof(Handlers.ReturnsAnother), "LineSaid")]
    [InlineData(nameof(Handlers.NeedsAPlayer), "username")]
    [InlineData(nameof(Handlers.IsFine), null)]
    public void What_can_never_work_is_told_before_anybody_asks(string name, string? fault)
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

    static class Handlers
    {
        public static RestAnswer TakesMoreThanTravels(NotedRequest request) => new();

        public static RestAnswer TakesWhatCannotTravel(TimedRequest request) => new();

        public static RestAnswer ReturnsAnother(Player player, SayRequest request) => new();

        public static RestAnswer NeedsAPlayer(Player player, ListedRequest request) => new();

        public static RestAnswer IsFine(Player player, AskToJoinTeamRequest request) => new();
    }
}
