namespace Rimvale.Game.Tests;

public sealed class ProfilePanelTests : IDisposable
{
    readonly TestGame _game = new();

    GameSessionManager Session => _game.Session;

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData("1 -1", "")]
    [InlineData("-1", "")]
    [InlineData("1 1 -1 1", "profilePicColour:2")]
    [InlineData("1 1 1 1 1 1 1 1 1 1 1 1", "profilePicColour:9")]
    public void A_new_profile_colour_is_shown_at_once_and_sent_once_when_the_panel_closes(string steps, string sent)
    {
        _game.Server.Answer = static _ => (200, StubServer.Done);
        var panel = _game.Root.OpenPanel(new ProfilePanel());
        _game.Host.RunFor(1);
        var arrows = panel.Object.Find("Card")!.Children.Select(static child => child.Find<Button>()).OfType<Button>()
            .Where(static button => button.Repeats).ToArray();
        foreach (var step in steps.Split(' ')) arrows[step == "1" ? 1 : 0].Click();
        Assert.Equal(_game.Root.runTimeInfoHandler.profileColors[Session.UserProfileColorIndex],
            _game.Root.runTimeInfoHandler.selectedProfileColor);
        Assert.Equal((Session.UserProfileColorIndex > 0, Session.UserProfileColorIndex < 9), (arrows[0].IsEnabled, arrows[1].IsEnabled));
        Assert.Empty(_game.Server.Questions);

        panel.OnClose();
        _game.Host.RunFor(1);
        // Send one more request. Once it has arrived, so has everything that the panel has sent before.
        Session.UpdateUserProfileInfo(UPDATE_PRIFILE_TYPE.MUSIC);
        _game.RunUntil(() => _game.Server.Questions.Exists(static question => question.Body.Contains("music")));
        Assert.Equal(sent is "" ? 1 : 2, _game.Server.Questions.Count);
        Assert.Contains(sent, _game.Server.Questions[0].Body);
    }

    [Fact]
    public void The_profile_is_hidden_while_the_past_matches_are_open()
    {
        _game.Root.InstallConfiguration(ShippedCards.Configuration);
        var profile = GamePanels.Open(_game.Root, GamePanels.Profile)!;
        _game.Host.RunFor(1);
        profile.Object.Press("Matches");
        _game.Host.RunFor(1);
        Assert.True(profile.IsHidden);

        _game.Host.Find<BattleLogPanel>()!.OnClose();
        _game.Host.RunFor(1);
        Assert.False(profile.IsHidden);
    }

    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(2, 3, 67)]
    [InlineData(5, 11, 45)]
    [InlineData(7, 7, 100)]
    public void Percentages_are_rounded(long part, long whole, int percent) =>
        Assert.Equal(percent, StatisticsPanel.GetPercent(part, whole));

    [Fact]
    public void The_profile_shows_points_on_the_same_scale_as_a_match()
    {
        _game.Root.InstallConfiguration(ShippedCards.Configuration);
        (Session.UserProfile.stats.best_game_points, Session.UserProfile.stats.total_game_points) = (58, 3120);
        var panel = _game.Root.OpenPanel(new ProfilePanel());
        _game.RunUntil(() => panel.Object.Texts().Contains("2,900") && panel.Object.Texts().Contains("156,000"));
    }

    [Theory]
    [InlineData(LocalizationConst.ENGLISH, "DE", "Germany")]
    [InlineData(LocalizationConst.Spanish_Latin_American, "DE", "Alemania")]
    [InlineData(LocalizationConst.PORTUGUESE, "DE", "Alemanha")]
    // A code that the system doesn't know.
    [InlineData(LocalizationConst.ENGLISH, "?!", "?!")]
    public void The_profile_names_the_machines_country_in_the_games_language(string language, string code, string country)
    {
        using var game = new TestGame(country: code);
        LocalizationManager.Of(game.Host).LoadLanguage(language);
        game.Server.Answer = static _ => (200, """{"data":{"getUserProfile":{"name":"Ann","country_name":""}}}""");
        var isLoaded = false;
        game.Root.serverGameState.RefreshQuietly<UserProfile>(() => isLoaded = true);
        game.RunUntil(() => isLoaded);
        Assert.Contains(country, game.Root.OpenPanel(new ProfilePanel()).Object.Texts());
    }

    [Fact]
    public void The_profile_shows_the_device_name_until_the_player_has_chosen_a_name()
    {
        Session.UserProfile.device_name = "Attic";
        var panel = _game.Root.OpenPanel(new ProfilePanel());
        Assert.Contains("Attic", panel.Object.Texts());
        Session.SetProfileName("<b>Ann: {0}", isFromFBSync: false);
        Assert.Contains("<b>Ann: {0}", panel.Object.Texts());
    }
}
