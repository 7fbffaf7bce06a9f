namespace Rimvale.Rules.Tests;

public class RequestProofTests
{
    [Theory]
    [InlineData("other", "ann", "1", "/a?b=1", "body")]
    [InlineData("secret", "ben", "1", "/a?b=1", "body")]
    [InlineData("secret", "ann", "2", "/a?b=1", "body")]
    [InlineData("secret", "ann", "1", "/a?b=2", "body")]
    [InlineData("secret", "ann", "1", "/a?b=1", "Body")]
    [InlineData("secret", "an", "n1", "/a?b=1", "body")]
    public void The_proof_of_a_request_is_not_valid_for_any_other_request(
        string secret, string asker, string nonce, string address, string body) =>
        Assert.NotEqual(RequestProof.Make("secret", "ann", "1", "/a?b=1", "body"u8),
            RequestProof.Make(secret, asker, nonce, address, System.Text.Encoding.UTF8.GetBytes(body)));
}
