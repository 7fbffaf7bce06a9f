/*
 * Exercises account sign-in, sign-out, picture lookup and server switching through a served game.
 * Ask turns each callback into a return value the test can assert on, and Leave stands for a
 * restart. xUnit builds a new instance per test, so each one starts with its own ServedGame and
 * disposes it afterwards.
 */
namespace Rimvale.Game.Tests;

public sealed class FBManagerTests : IDisposable
{
    readonly ServedGame _served = new();

    /// <summary>
    /// Looked up on every use, so calls after Leave reach whichever manager the root then holds.
    /// </summary>
    FBManager Network => _served.Root.fbManager;

    public void Dispose() => _served.Dispose();

    [Fact]
    public void An_account_stays_signed_in_after_a_restart_and_gives_the_game_its_name_and_picture()
    {
        Assert.Equal("", Login("a password"));
        var id = Network.userID;
        Assert.True(_served.Game.Ask<bool>(Network.LinkGame));
        Assert.Equal((id, "Ann"), (_served.Game.Session.UserID, _served.Game.Session.ProfileName));

        _served.Leave();
        Assert.Equal((true, id, id), (Network.IsLoggedIn, Network.userID, _served.Game.Session.UserID));
        Assert.NotNull(_served.Game.Ask<Picture?>(tell => Network.GetProfilePic(id, tell, IsSkipLoggedIn: false)));

        Network.Logout();
        Assert.Null(_served.Game.Ask<Picture?>(tell => Network.GetProfilePic(id, tell, IsSkipLoggedIn: false)));
        // Tuple items evaluate left to right, so IsLoggedIn is read after the rejected login.
        Assert.Equal((SignInRules.WrongPassword, false), (Login("another password"), Network.IsLoggedIn));
        _served.Leave();
        Assert.False(Network.IsLoggedIn);
    }

    [Fact]
    public void The_game_can_read_the_response_about_an_account_that_does_not_exist()
    {
        var answer = _served.Game.Ask<FaceAnswer?>(tell => _served.Root.webRequestHandler.SendRequest(new FaceRequest("nobody"), tell));
        Assert.Equal(new FaceAnswer(picture: null), answer);
    }

    [Fact]
    public void Playing_on_a_server_without_an_id_keeps_the_sign_ins_at_other_servers()
    {
        Assert.Equal("", Login("a password"));
        // Read before EnterServer(""), since the test needs this id to return.
        var server = _served.Root.PlayerIdentity.Keys.Current.Server;
        Network.EnterServer("");
        Assert.False(Network.IsLoggedIn);
        Network.EnterServer(server);
        Assert.Equal("Ann", Network.profileName);
    }

    /// <summary>Signs in like the game's screens, which set the callback only after the call.</summary>
    string Login(string password) => _served.Game.Ask<string>(tell =>
    {
        // An answer delivered inside Login would miss tell, so this order requires a later
        // callback.
        Network.Login("Ann", password);
        Network.FacebookLogincallBack = tell;
    });
}
