namespace Rimvale.Game.Tests;

public sealed class FacebookControllerTests : IDisposable
{
    readonly ServedGame _served = new();
    readonly List<bool> _answers = [];

    SceneObject Popups => RVPopupCanvas.Of(_served.Game.Host).Object;

    public void Dispose() => _served.Dispose();

    [Fact]
    public void Who_signs_up_keeps_their_game_and_gets_the_gift_once()
    {
        SignIn("Ann", "a password");
        var coins = _served.Game.Session.HudInfo.coins;
        Popups.Press("Open");
        _served.Game.RunUntil(() => _served.Game.Session.HudInfo.coins > coins);
        _served.Game.Host.RunFor(1);
        Assert.Equal((1, true), (_answers.Count, _answers[^1]));
    }

    /// <summary>Signs in as a player does.</summary>
    void SignIn(string name, string password)
    {
        _served.Root.facebookController.Init(_answers.Add, isForceLogin: false);
        _served.Game.Host.RunFor(1);
        var (nameField, passwordField) = (FindField(0), FindField(1));
        (nameField.Text, passwordField.Text) = (name, password);
        Popups.Press("Sign in");
        _served.Game.RunUntil(() => !Popups.Texts().Contains("Sign in"));
        _served.Game.Host.RunFor(1);

        TextField FindField(int index)
        {
            var fields = new List<TextField>();
            Popups.CollectBelow(fields);
            return fields[index];
        }
    }
}
