namespace Rimvale.Server.Tests;

public sealed class MatchmakerTests
{
    static readonly DateTimeOffset Start = new(2027, 1, 1, 12, 0, 0, TimeSpan.Zero);

    readonly Matchmaker _matchmaker = new();

    public MatchmakerTests()
    {
        foreach (var player in new[] { "ann", "bob", "eve" }) _matchmaker.MarkOnline(player, Start);
    }

    [Fact]
    public void The_matchmaker_pairs_two_players_and_a_third_one_waits()
    {
        var room = Wait("ann", 0);
        Assert.Equal(new(room, "ann"), Search("bob", 3));
        _matchmaker.MarkArrived("bob", room);
        Assert.Equal("", Search("eve", 3.1).Opponent);
    }

    [Fact]
    public void Players_are_only_sent_to_opponents_who_still_wait_on_the_same_court()
    {
        Wait("ann", 0);
        Assert.Equal("", Search("ann", 1).Opponent);
        Wait("ann", 1);
        Assert.Equal("", Search("bob", 2, court: "another court").Opponent);
        // Ann's game is about to give her a bot.
        Assert.Equal("", Search("bob", 10).Opponent);
        Wait("ann", 11);
        _matchmaker.CancelSearch("ann");
        Assert.Equal("", Search("bob", 12).Opponent);
        var room = Wait("ann", 13);
        _matchmaker.RemoveRoom(room);
        Assert.Equal("", Search("bob", 14).Opponent);
    }

    [Fact]
    public void A_player_does_not_wait_for_an_opponent_if_nobody_else_is_online()
    {
        _matchmaker.MarkOnline("ann", Start.AddMinutes(20));
        Assert.NotNull(_matchmaker.Search("ann", "court", Start.AddMinutes(20)));
        _matchmaker.MarkOnline("ann", Start.AddMinutes(51));
        Assert.Null(_matchmaker.Search("ann", "court", Start.AddMinutes(51)));
    }

    [Fact]
    public void Two_players_who_open_rooms_at_the_same_moment_meet_when_their_games_ask_again()
    {
        var (first, second) = (Search("ann", 0).Room, Search("bob", 0).Room);
        _matchmaker.MarkArrived("ann", first);
        _matchmaker.MarkArrived("bob", second);
        Assert.Equal(new(second, "bob"), Search("ann", 1, first));
        // Ann is on her way to Bob's room, so he stays in it, also after she has arrived.
        Assert.Equal(new(second), Search("bob", 1, second));
        _matchmaker.MarkArrived("ann", second);
        Assert.Equal(new(second), Search("bob", 2, second));
    }

    [Fact]
    public void Accounts_that_search_but_never_enter_a_room_do_not_take_opponents_from_others()
    {
        for (var at = 0.0; at < 5; at += 0.1)
        {
            Search("eve", at);
            if (at is > 1 and < 1.1) Wait("ann", at);
        }
        Assert.Equal("ann", Search("bob", 5).Opponent);
    }

    [Fact]
    public void At_first_regulars_are_only_matched_with_other_regulars()
    {
        _matchmaker.MarkMatchFinished("ann");
        var room = Wait("ann", 0);
        Wait("eve", 0);
        Assert.Equal("", Search("eve", 3, court: "court").Opponent);
        Wait("eve", 3);
        // Ann is a regular, so her game only gets a newcomer as the opponent after it has waited longer for a regular.
        Assert.Equal("", Search("ann", 3.5, room).Opponent);
        _matchmaker.MarkMatchFinished("bob");
        Assert.Equal("ann", Search("bob", 3.9).Opponent);
        Assert.Equal("eve", Search("ann", 4, room).Opponent);
    }

    [Fact]
    public void A_regular_who_stops_finishing_matches_becomes_a_newcomer()
    {
        _matchmaker.MarkMatchFinished("ann");
        _matchmaker.MarkMatchFinished("eve");
        for (var meeting = 0; meeting < 3; meeting++)
        {
            // Ann has finished a match in between.
            _matchmaker.MarkMatchFinished("ann");
            _matchmaker.MarkArrived("eve", Wait("ann", 20 * meeting));
        }
        Wait("ann", 100);
        Assert.Equal("", Search("eve", 101).Opponent);

        // Ann stays a regular even if newcomers leave their matches with her unfinished.
        for (var meeting = 0; meeting < 5; meeting++) _matchmaker.MarkArrived("eve", Wait("ann", 200 + 20 * meeting));
        _matchmaker.MarkMatchFinished("bob");
        Wait("ann", 300);
        Assert.Equal("ann", Search("bob", 300.5).Opponent);
    }

    [Fact]
    public void After_a_restart_players_who_have_played_before_are_regulars_until_they_leave_several_matches_unfinished()
    {
        Wait("ann", 0, isKnown: true);
        Assert.Equal("", Search("eve", 1).Opponent);
        Assert.Equal("ann", Search("bob", 1, isKnown: true).Opponent);

        for (var meeting = 1; meeting <= 3; meeting++) _matchmaker.MarkArrived("bob", Wait("ann", 20 * meeting));
        // Bob has left too many matches unfinished, and a pause doesn't change that.
        foreach (var player in new[] { "ann", "bob" }) _matchmaker.MarkOnline(player, Start.AddHours(2));
        _matchmaker.MarkMatchFinished("ann");
        Wait("ann", 7200);
        Assert.Equal("", Search("bob", 7201, isKnown: true).Opponent);
    }

    /// <summary>Lets a player search for an opponent, and enter the room that the matchmaker assigns.</summary>
    string Wait(string player, double at, bool isKnown = false)
    {
        _matchmaker.CancelSearch(player);
        var room = Search(player, at, isKnown: isKnown).Room;
        _matchmaker.MarkArrived(player, room);
        return room;
    }

    Search Search(string player, double at, string room = "", string court = "court", bool isKnown = false) =>
        _matchmaker.Search(player, court, Start.AddSeconds(at), room, isKnown)!;
}
