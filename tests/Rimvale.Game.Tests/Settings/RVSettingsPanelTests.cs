namespace Rimvale.Game.Tests;

public sealed class RVSettingsPanelTests : IDisposable
{
    readonly TestGame _game = new();

    UserProfile Profile => _game.Session.UserProfile;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Switches_show_what_is_set_and_work_at_once()
    {
        _game.Server.Answer = static _ => (200, StubServer.Done);
        (Profile.music, Profile.sounds, Profile.haptic) = (false, true, false);
        var panel = _game.Root.OpenPanel(new RVSettingsPanel());
        _game.Host.RunFor(1);
        var toggles = panel.Object.Children[0].Children.Select(static row => row.FindBelow<Toggle>()).OfType<Toggle>().ToArray();
        Assert.Equal([false, true, true], toggles.Select(static toggle => toggle.IsChecked));
        Assert.Empty(_game.Server.Questions);

        foreach (var toggle in toggles) toggle.OnPointerClick(null!);
        Assert.Equal(new SoundSwitches(music: true, sounds: false, haptic: false), SoundManager.Of(_game.Host).Switches);
        _game.RunUntil(() => _game.Server.Questions.Count == 2);
        Assert.Contains("(music:true)", _game.Server.Questions[0].Body);
        Assert.Contains("(sounds:false)", _game.Server.Questions[1].Body);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Accounts_are_offered_only_where_there_are_friends(bool hasFriends)
    {
        _game.Root.rgVDDataHolder.RGMasterValues.isVsFriendsEnabled = hasFriends;
        var panel = _game.Root.OpenPanel(new RVSettingsPanel());
        Assert.Equal(hasFriends, panel.Object.FindBelow<AccountTile>() is not null);
    }

    [Theory]
    [InlineData("", 5)]
    [InlineData("mila + 7", 6)]
    public void The_mail_for_help_brings_everything_as_it_is(string socialName, int lines)
    {
        const string Name = "\"Bo\" & a+b: 100%";
        var machine = new RVNativeHelper { GameVersion = "1.2.3", DeviceModel = "A&B", OSVersion = "OS #1" };
        string? opened = null;
        var link = new SupportMail("7", Name, socialName, machine).WriteTo("help+us@rimvale.example");
        (machine with { Browse = page => opened = page.AbsoluteUri }).OpenLink(link);

        var (address, query) = (opened!.Split('?')[0], opened.Split('?')[1].Split('&'));
        Assert.Equal("help+us@rimvale.example", Uri.UnescapeDataString(address["mailto:".Length..]));
        Assert.Equal("subject=Rimvale%20Support", query[0]);
        Assert.Equal(2, query.Length);
        Assert.DoesNotContain('+', query[1]);
        var body = Uri.UnescapeDataString(query[1]["body=".Length..]).Split('\n');
        Assert.Equal(lines, body.Length);
        Assert.Equal(["User ID: 7", $"Profile name: {Name}"], body[..2]);
        Assert.Equal(["Client Version: 1.2.3", "Device model: A&B", "OS Version: OS #1"], body[^3..]);
    }
}
