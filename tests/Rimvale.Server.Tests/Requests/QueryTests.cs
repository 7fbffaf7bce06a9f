namespace Rimvale.Server.Tests;

public class QueryTests
{
    [Fact]
    public void Queries_are_parsed_with_all_the_syntax_that_games_use()
    {
        var queries = Query.ReadAll(" { a{b,c d , e{f}g} h ( i:-1,j : true,k:\"\\\"}{\\\\\\u00e9\" ) { l }m(){n}} ");

        Assert.Equal(["a", "h", "m"], queries.Select(static query => query.Name));
        Assert.Equal(["b", "c", "d", "e", "g"], queries[0].Parts.Select(static part => part.Name));
        Assert.Equal("f", Assert.Single(queries[0].Parts[3].Parts).Name);
        Assert.Equal(new Dictionary<string, object> { ["i"] = -1L, ["j"] = true, ["k"] = "\"}{\\é" }, queries[1].Arguments);
    }

    [Theory]
    [InlineData("")]
    [InlineData("{}")]
    [InlineData("{a}")]
    [InlineData("{a{}}")]
    [InlineData("{a{b}")]
    [InlineData("{a{b}}}")]
    [InlineData("{a{b,}}")]
    [InlineData("{a{b,,c}}")]
    [InlineData("{a{b b}}")]
    [InlineData("{a{b}a{b}}")]
    [InlineData("{a(b){c}}")]
    [InlineData("{a(b:1,){c}}")]
    [InlineData("{a(b:1 c:2){c}}")]
    [InlineData("{a(b:1,b:2){c}}")]
    [InlineData("{a(b:1.5){c}}")]
    [InlineData("{a(b:99999999999999999999){c}}")]
    [InlineData("{a(b:x){c}}")]
    [InlineData("{a(b:\"x){c}}")]
    [InlineData("{a(b:\"\\")]
    [InlineData("{a(b:\"\\x\"){c}}")]
    [InlineData("{a(b:\"\\ud800\"){c}}")]
    [InlineData("{a(b:\"\n\"){c}}")]
    [InlineData("mutation {a{b}}")]
    public void Malformed_queries_are_refused(string text) => Assert.Throws<RequestException>(() => Query.ReadAll(text));

    [Fact]
    public void Queries_with_too_many_levels_are_refused() =>
        Assert.Throws<RequestException>(static () => Query.ReadAll(string.Concat(Enumerable.Repeat("{a", 100_000))));
}
