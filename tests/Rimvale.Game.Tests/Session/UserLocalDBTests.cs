namespace Rimvale.Game.Tests;

public sealed class UserLocalDBTests : IDisposable
{
    const string FileName = "GameDoc/LocalDB/UserInfo.json";

    readonly Host _host = new(HostOptions.Headless);

    public void Dispose() => _host.Dispose();

    [Theory]
    [InlineData(null)]
    [InlineData("an encryption key of 32 letters!")]
    public void The_players_id_outlives_a_damaged_file(string? key)
    {
        var session = Open(key);
        session.userLocalDB.vdID = "player";
        session.userLocalDB.UpdateCalendarData(5, 1, isClaimed: true);
        session.SaveUserLocalDB();
        session.SaveUserLocalDB();
        Assert.Equal(key is null, _host.Files.Player.ReadText(FileName)!.Contains("player"));
        File.WriteAllBytes(_host.Files.Player.PathOf(FileName), _host.Files.Player.ReadBytes(FileName)![..40]);

        var reopened = Open(key).userLocalDB;
        Assert.Equal("player", reopened.vdID);
        Assert.True(reopened.GetDayData(5, 1)!.isClaimed);
    }

    [Theory]
    [InlineData("{}")]
    [InlineData("null")]
    [InlineData("""{"vdID":"","gameLocalData":null}""")]
    [InlineData("""{"vdID":null}""")]
    public void A_record_without_its_parts_is_damaged(string record)
    {
        _host.Files.Player.Write(FileName, """{"vdID":"player"}""");
        _host.Files.Player.Write(FileName, record);
        Assert.Equal("player", Open(null).userLocalDB.vdID);
    }

    [Fact]
    public void The_game_ends_when_it_cannot_read_who_the_player_is()
    {
        _host.Files.Player.Write(FileName, """{"vdID":"player"}""");
        using (File.Open(_host.Files.Player.PathOf(FileName), FileMode.Open, FileAccess.Read, FileShare.None))
        {
            var session = Open(null);
            Assert.Contains("UserInfo.json", _host.Failure);
            Assert.False(session.SaveUserLocalDB());
        }
        Assert.Equal("player", Open(null).userLocalDB.vdID);
    }

    [Fact]
    public void A_plain_file_is_read_also_when_files_are_encrypted()
    {
        _host.Files.Player.Write(FileName, """{"vdID":"player"}""");
        var record = Open("an encryption key of 32 letters!").userLocalDB;
        Assert.Equal(("player", "en"), (record.vdID, record.gameLocalData.currentLanguage));
    }

    [Fact]
    public void The_calendar_and_the_visits_are_counted()
    {
        var record = new UserLocalDB();
        record.UpdateCalendarData(5, 1, isClaimed: false);
        record.UpdateCalendarData(5, 2, isClaimed: true);
        Assert.Equal((5, 1, true), (record.calendarData.currentMonth, record.calendarData.currentDay, record.GetDayData(5, 2)!.isClaimed));
        record.ClearMonthData(5);
        Assert.Null(record.GetMonthData(5));
        Assert.Equal([1, 2, 1], [record.UpdatePanelVisitData("MainMenu", 2), record.UpdatePanelVisitData("MainMenu", 2), record.UpdatePanelVisitData("MainMenu", 3)]);
    }

    GameSessionManager Open(string? key)
    {
        var servers = new ServerSettings("http://127.0.0.1:1", "http://127.0.0.1:1/graphql", "");
        var game = new MainGameHandler(servers, key is null ? null : new AESCryptography(key));
        return _host.Scenes.Kept.Root.Add("Game").Add(game).gameSessionManager;
    }
}
