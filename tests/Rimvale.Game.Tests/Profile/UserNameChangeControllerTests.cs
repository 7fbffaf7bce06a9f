namespace Rimvale.Game.Tests;

public sealed class UserNameChangeControllerTests : IDisposable
{
    readonly TestGame _game = new();
    readonly SimulatedInput _input;

    public UserNameChangeControllerTests()
    {
        _input = new(_game.Host);
        _game.Session.SetProfileName("Ann", isFromFBSync: false);
    }

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData("Ñandú 🏀 ", "andú")]
    [InlineData(" \"Bo\" <b>&+:", "\"Bo\" <b>&+:")]
    [InlineData("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmn", "ABCDEFGHIJKLMNOP")]
    [InlineData("ann", "ann")]
    public void A_new_player_name_loses_invalid_characters_and_is_not_replaced_by_an_accounts_name(string typed, string name)
    {
        _game.Server.Answer = static _ => (200, StubServer.Done);
        var panel = Type(typed);
        panel.Object.Press("Save");
        _game.RunUntil(() => panel.IsDestroyed);
        Assert.Equal(name, _game.Session.ProfileName);
        Assert.Contains($"PelloraProfileChange old_name=Ann new_name={name}", _game.Events);
        _game.Session.SetProfileName("From an account", isFromFBSync: true);
        Assert.Equal(name, _game.Session.ProfileName);
    }

    [Theory]
    [InlineData("   ", "Type a name first")]
    [InlineData("🏀", "Type a name first")]
    [InlineData("Ben", "That didn't work")]
    public void An_invalid_or_rejected_name_can_be_corrected(string typed, string told)
    {
        _game.Server.Answer = static _ => (400, """{"errorDescription":"No."}""");
        var panel = Type(typed);
        panel.Object.Press("Save");
        _game.RunUntil(() => _game.Host.Scenes.Persistent.Root.Texts().Contains(told));
        _game.Host.RunFor(1);
        Assert.True(panel is { IsActiveInHierarchy: true, IsClosing: false });
        Assert.Equal("Ann", _game.Session.ProfileName);
        _input.Type("x");
        _game.Host.RunFor(0.1f);
        Assert.EndsWith("x", panel.Object.FindBelow<TextField>()!.Text);
    }

    [Theory]
    [InlineData("Ann", "Ann")]
    [InlineData("Maximiliane von Wolkenstein", "Maximiliane von")]
    public void An_unchanged_player_name_is_not_sent_to_the_server(string name, string typed)
    {
        _game.Session.SetProfileName(name, isFromFBSync: false);
        var panel = Type(typed);
        panel.Object.Press("Save");
        _game.Host.RunFor(1);
        Assert.True(panel.IsDestroyed);
        Assert.Equal(name, _game.Session.ProfileName);
        Assert.Empty(_game.Server.Questions);
        Assert.Empty(_game.Events);
    }

    /// <summary>Opens the popup and types a name in place of the old one.</summary>
    UserNameChangeController Type(string name)
    {
        var panel = _game.Root.OpenPanel(new UserNameChangeController());
        _game.Host.RunFor(1);
        panel.Object.FindBelow<TextField>()!.SelectAll();
        _input.Type(name);
        _game.Host.RunFor(0.1f);
        return panel;
    }
}
