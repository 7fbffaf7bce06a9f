namespace Rimvale.Game.Tests;

public sealed class RVSettingsPanelTests : IDisposable
{
    readonly List<Uri> _opened = [];
    readonly List<HapticsMode> _felt = [];
    readonly PlatformServices _services = new();
    TestGame _game;
    Task<bool> _hasBrowser = Task.FromResult(true);

    public RVSettingsPanelTests() =>
        _game = new(machine: new() { Browse = Browse, GameVersion = "1.2.3", DeviceModel = "A&B", OSVersion = "OS #1" });

    UserProfile Profile => _game.Session.UserProfile;

    RGMasterValues Values => _game.Root.rgVDDataHolder.RGMasterValues;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void The_music_and_sound_switches_show_the_current_settings_and_take_effect_at_once()
    {
        _game.Server.Answer = static _ => (200, StubServer.Done);
        (Profile.music, Profile.sounds) = (false, true);
        var panel = Open();
        var toggles = FindToggles(panel);
        Assert.Equal([false, true], toggles.Select(static toggle => toggle.IsChecked));
        Assert.Empty(_game.Server.Questions);

        foreach (var toggle in toggles) toggle.OnPointerClick(null!);
        Assert.Equal(new SoundSwitches(music: true, sounds: false), SoundManager.Of(_game.Host).Switches);
        _game.RunUntil(() => _game.Server.Questions.Count == 2);
        Assert.Contains("(music:true)", _game.Server.Questions[0].Body);
        Assert.Contains("(sounds:false)", _game.Server.Questions[1].Body);
    }

    [Fact]
    public void Vibration_and_game_services_are_offered_if_the_machine_has_them()
    {
        Assert.DoesNotContain("Vibration", Open().Object.Texts());
        Assert.DoesNotContain("Game services", Open().Object.Texts());

        _game.Dispose();
        _game = new(machine: new() { Vibrate = _felt.Add, GameServices = _services });
        _game.Server.Answer = static _ => (200, StubServer.Done);
        _game.Root.InstallConfiguration(new() { hapticsConfigModel = new() { hapticsStatus = true } });
        _game.Root.IntializeAllManagers();
        Profile.haptic = false;
        var panel = Open();
        var sounds = SoundManager.Of(_game.Host);
        sounds.PlayHaptic(HapticsMode.ImpactLight);
        FindToggles(panel)[2].OnPointerClick(null!);
        sounds.PlayHaptic(HapticsMode.ImpactHeavy);
        Assert.Equal([HapticsMode.ImpactLight], _felt);

        panel.Object.Press("Sign in");
        _services.Answer("Mila at play");
        _game.RunUntil(() => panel.Object.Texts().Contains("Sign out"));
        Assert.Contains("Mila at play", panel.Object.Texts());
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_settings_offer_accounts_only_if_friends_are_enabled(bool hasFriends)
    {
        Values.isVsFriendsEnabled = hasFriends;
        Assert.Equal(hasFriends, Open().Object.FindBelow<AccountTile>() is not null);
    }

    [Fact]
    public void Links_in_the_settings_open_the_configured_pages_and_are_hidden_if_no_page_is_configured()
    {
        (Values.supportMail, Values.PrivacyPolicy, Values.TermsofService) = ("/pages/help", "https://rimvale.example/privacy", "");
        var panel = Open();
        panel.Object.Press("Get help");
        panel.Object.Press("Privacy");
        Assert.Equal([$"{_game.Server.Address}/pages/help?language=en", "https://rimvale.example/privacy"],
            _opened.Select(static page => page.AbsoluteUri));
        Assert.DoesNotContain("Terms", panel.Object.Texts());
    }

    [Fact]
    public void The_help_button_can_open_a_mail_with_the_players_name()
    {
        Values.supportMail = "help+us@rimvale.example";
        Profile.name = "Mila";
        Open().Object.Press("Get help");
        var mail = Assert.Single(_opened).AbsoluteUri;
        Assert.StartsWith("mailto:help%2Bus@rimvale.example?subject=Rimvale%20Support&body=", mail, StringComparison.Ordinal);
        Assert.EndsWith("Profile name: Mila\nClient Version: 1.2.3\nDevice model: A&B\nOS Version: OS #1", Uri.UnescapeDataString(mail),
            StringComparison.Ordinal);
    }

    [Theory]
    [InlineData("https://rimvale.example/help?of=game", "https://rimvale.example/help", "https://rimvale.example/help?of=game")]
    [InlineData("help+us@rimvale.example", "help+us@rimvale.example", "help+us@rimvale.example")]
    public void Players_can_copy_the_address_if_nothing_on_their_computer_opens_it(string help, string shown, string copied)
    {
        var answer = new TaskCompletionSource<bool>();
        _hasBrowser = answer.Task;
        Values.supportMail = help;
        var panel = Open().Object;
        // The player presses the button again while the system still looks for a program.
        for (var press = 0; press < 2; press++)
        {
            panel.Press("Get help");
            _game.Host.RunFor(1);
        }
        answer.SetResult(false);
        _game.Host.RunFor(1);
        Assert.Equal(shown, Assert.Single(_game.ShownAlerts).Description.Parameter);
        _game.Root.popupController.Object.Press("Copy");
        _game.Host.RunFor(1);
        Assert.Equal(copied, _game.Host.Input.Clipboard.Text);
    }

    [Theory]
    [InlineData("", "")]
    [InlineData("Mila", "", "Account name: Mila")]
    [InlineData("Mila", "mila + 7", "Account name: Mila", "Game services nickname: mila + 7")]
    public void The_support_mail_contains_all_details_unchanged(string account, string services, params string[] names)
    {
        const string Name = "\"Bo\" & a+b: 100%";
        var link = new SupportMail("7", Name, account, services, _game.Root.RVNativeHelper).GetMailtoLink("help+us@rimvale.example");
        _game.Root.OpenLink(link);

        var query = _opened[0].AbsoluteUri.Split('?')[1].Split('&');
        Assert.Equal(2, query.Length);
        Assert.DoesNotContain('+', query[1]);
        Assert.Equal(
            ["User ID: 7", $"Profile name: {Name}", .. names, "Client Version: 1.2.3", "Device model: A&B", "OS Version: OS #1"],
            Uri.UnescapeDataString(query[1]["body=".Length..]).Split('\n'));
    }

    Task<bool> Browse(Uri page)
    {
        _opened.Add(page);
        return _hasBrowser;
    }

    RVSettingsPanel Open()
    {
        var panel = _game.Root.OpenPanel(new RVSettingsPanel());
        _game.Host.RunFor(1);
        return panel;
    }

    static Toggle[] FindToggles(RVSettingsPanel panel) =>
        [.. panel.Object.Children[0].Children.Select(static row => row.FindBelow<Toggle>()).OfType<Toggle>()];
}
