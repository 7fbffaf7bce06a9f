/*
 * Checks signing in to named accounts through a running TestServer: who gets an account, how long
 * its token lasts and when guessing is stopped. Each test adds players and sends network calls
 * through a TestClient. A refusal comes back as an error description in the answer, which GetFault
 * turns into a string that can be compared.
 */
using System.Text;
using System.Text.Json.Nodes;
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

public sealed class SocialSignInTests : IDisposable
{
    const string Password = "correct horse";

    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Fact]
    public async Task A_name_belongs_to_one_account_and_its_token_keeps_the_player_signed_in()
    {
        using var client = _server.Connect();
        var (ann, ben) = (await client.AddPlayer(), await client.AddPlayer());
        var account = await SignIn(client, ann, "Ann", Password);
        var token = (string)account["token"]!;

        // Spaces around the name and its case don't matter, so Ben reaches Ann's account instead
        // of creating a second one.
        Assert.Equal((string)account["id"]!, (string)(await SignIn(client, ben, " aNN ", Password))["id"]!);
        Assert.Equal(SignInRules.WrongPassword, GetFault(await SignIn(client, ben, "Ann", "wrong horse")));
        Assert.Equal(SignInRules.BadPassword, GetFault(await SignIn(client, ben, "Cleo", "short")));
        Assert.Equal(SignInRules.BadName, GetFault(await SignIn(client, ben, " ", Password)));
        // With mustExist, the server never creates an account for a mistyped name. So the game can ask the player first.
        for (var attempt = 0; attempt < 2; attempt++)
        {
            // Asking twice shows that the first call created nothing: otherwise the second one
            // would find the account and succeed.
            var refusal = await client.AskNetwork("signIn", ben, ("name", "Anm"), ("password", Password), ("mustExist", "1"));
            Assert.Equal(SignInRules.NewName, GetFault(refusal));
        }

        // The token and the account have to come from the stored data now. Ben's sign-ins to the
        // same account haven't ended Ann's token either.
        _server.Restart();
        using var later = _server.Connect();
        var profile = await later.AskNetwork("me", ann, ("token", token));
        Assert.Equal(("Ann", (string)account["picture"]!), ((string)profile["first_name"]!, (string)profile["picture"]!));
        await later.AskNetwork("signOut", ann, ("token", token));
        Assert.Equal(SignInRules.SignedOut, GetFault(await later.AskNetwork("me", ann, ("token", token))));

        // Passwords and tokens must not be readable in the data.
        var data = string.Concat(
            new[] { _server.Data, $"{_server.Data}-wal" }.Select(static file => Encoding.Latin1.GetString(File.ReadAllBytes(file))));
        // Latin-1 turns each byte into one character, so text can be found within binary data. The
        // -wal file is searched too, because recent changes may not be in the main file yet.
        Assert.DoesNotContain(Password, data);
        Assert.DoesNotContain(token, data);
    }

    [Fact]
    public async Task Too_many_password_attempts_are_refused()
    {
        using var client = _server.Connect();
        var (ann, eve) = (await client.AddPlayer(), await client.AddPlayer());
        await SignIn(client, ann, "Ann", Password);

        // The guesses run at the same time, so the limit must also hold for attempts that overlap.
        var guesses = await Task.WhenAll(Enumerable.Range(0, 12).Select(number => SignIn(client, eve, "Ann", $"guess number {number}")));

        Assert.Contains(guesses, static guess => GetFault(guess) == SignInRules.TooManyTries);
        // Even the right password is refused now, but the same player can still sign in under
        // another name.
        Assert.Equal(SignInRules.TooManyTries, GetFault(await SignIn(client, eve, "Ann", Password)));
        Assert.Equal("", GetFault(await SignIn(client, eve, "Eve", Password)));
    }

    static Task<JsonNode> SignIn(TestClient client, string player, string name, string password) =>
        client.AskNetwork("signIn", player, ("name", name), ("password", password));

    /// <summary>
    /// A successful answer has no errorDescription, so an empty string means that there was no
    /// fault.
    /// </summary>
    static string GetFault(JsonNode answer) => (string?)answer["errorDescription"] ?? "";
}
