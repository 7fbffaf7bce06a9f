/*
 * Tests the panel of the team chat without a real chat server. The constructor puts the player
 * into a team of three and builds the panel, and Join then opens a TeamChannel whose load and send
 * functions are answered from _lines and the two server flags. Hear only records a line on that
 * pretended server; a channel that is already open learns of it when the test also calls
 * channel.Hear. Tests that need earlier lines or a failing load therefore prepare them before
 * Join. Requests that don't go through the channel, such as refusing a new member, are answered by
 * the test game's own server.
 */
namespace Rimvale.Game.Tests;

public sealed class ChatRoomPanelTests : IDisposable
{
    readonly TestGame _game = new();
    readonly ChatRoomPanel _room;
    /// <summary>
    /// All chat lines that the pretended server knows, oldest first. They are the answer to each
    /// successful load.
    /// </summary>
    readonly List<MessagesDataInfo> _lines = [];
    /// <summary>
    /// While this is false, loads and sent lines are answered with null, which the channel takes as
    /// a failure.
    /// </summary>
    bool _isServerThere = true;
    bool _isServerSlow;
    /// <summary>
    /// The latest refusal that a slow server still holds back. Each further line sent replaces it,
    /// so a test that needs an earlier one must copy it first.
    /// </summary>
    Action? _refuse;

    public ChatRoomPanelTests()
    {
        var run = _game.Root.runTimeInfoHandler;
        (run.currentUserClanId, run.currentUserRole) = ("7", "1");
        _game.Root.OwnTeam.ApplyServerData(
            new(new("7", "Goats", "01"), [new("ann", "Ann", 2), new("ben", "Ben"), new(_game.Session.UserID, "Me", 1)]));
        _room = _game.Host.Scenes.Persistent.Root.Screen("Page").Object.Add(new ChatRoomPanel());
        // The panel has to be built completely before a channel can join it.
        _game.Host.RunUntil(_room.Run(_room.Build()));
    }

    IReadOnlyList<string> Texts => _room.Object.Texts();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void The_chat_can_be_reloaded_after_an_error()
    {
        _isServerThere = false;
        Hear("ben", "Hello", ChatMessageType.GENERAL_CHAT);
        Join();
        Assert.Contains("Try again", Texts);
        Assert.DoesNotContain("Write to your team", Texts);

        _isServerThere = true;
        _room.Object.Press("Try again");
        _game.Host.RunFor(0.5f);
        Assert.Contains("Hello", Texts);
        Assert.Contains("Write to your team", Texts);
    }

    [Fact]
    public void Enter_sends_a_chat_line_and_a_refused_line_returns_to_the_text_field()
    {
        var channel = Join();
        Assert.Contains("Say hello!", Texts);
        var field = _room.Object.FindBelow<TextField>()!;
        _game.Host.Focus.Set(field);
        var input = new SimulatedInput(_game.Host);
        input.Type(" <b>Hi</b> ");
        input.Strike(Key.Enter);
        _game.Host.RunFor(0.5f);
        // The spaces around the text are removed, while the tags are sent and shown as plain
        // characters. The field is empty again but keeps the focus, so the player can go on
        // writing.
        Assert.Equal(("<b>Hi</b>", "", true), (channel.Lines[^1].message, field.Text, field.IsFocused));
        Assert.Contains("<b>Hi</b>", Texts);

        _isServerThere = false;
        input.Type("Bye");
        input.Strike(Key.Enter);
        _game.Host.RunFor(0.5f);
        // The accepted line came to the channel twice, by the answer and by Hear, but counts once.
        // The refused one is not added and its text is back in the field.
        Assert.Equal((1, "Bye"), (channel.Lines.Count, field.Text));

        // The server refuses two chat lines when the player is already writing the next one.
        _isServerSlow = true;
        input.Strike(Key.Enter);
        _game.Host.RunFor(0.1f);
        // The next line sent overwrites _refuse, so the first refusal is kept here.
        var refuseFirst = _refuse!;
        input.Type("to");
        input.Strike(Key.Enter);
        _game.Host.RunFor(0.1f);
        input.Type("all");
        _game.Host.RunFor(0.1f);
        refuseFirst();
        // A refused text goes in front of what is being typed. The second refusal then puts "to"
        // between "Bye" and "all", which restores the order of writing.
        Assert.Equal("Bye all", field.Text);
        _refuse!();
        Assert.Equal("Bye to all", field.Text);
    }

    [Fact]
    public void A_request_to_join_the_team_has_buttons_until_somebody_has_answered_it()
    {
        Hear("pim", "Pim", ChatMessageType.JOIN_TEAM_REQUEST);
        var channel = Join();
        Assert.Equal(2, Answers());
        Hear("pim", "Pim", ChatMessageType.JOIN_TEAM);
        // The recorded line still has to be delivered to the open channel. It comes from the same
        // player as the request and thereby settles it.
        channel.Hear(_lines[^1]);
        _game.Host.RunFor(0.5f);
        Assert.Contains("Pim joined the team", Texts);
        Assert.Equal(0, Answers());

        // Counts the visible parts with a button in the bubbles of all visible rows. Rows without
        // a bubble count as zero.
        int Answers() => _room.Object.FindBelow<ScrollView>()!.Content.Object.Children.Where(static row => row.IsActiveInHierarchy)
            .Sum(static row =>
                row.Find("Bubble")?.Children.Count(static part => part.IsActiveInHierarchy && part.Find<Button>() is not null) ?? 0);
    }

    [Fact]
    public void A_request_to_join_the_team_stays_open_until_the_server_has_accepted_the_refusal()
    {
        Hear("pim", "Pim", ChatMessageType.JOIN_TEAM_REQUEST);
        Join();
        var buttons = new List<Button>();
        _room.Object.FindBelow<ScrollView>()!.Content.Object.CollectBelow(buttons);
        // The button has no text to search for, so it is recognised by its picture.
        var refuse = buttons.Single(button => button.Face?.FindBelow<Sprite>()?.Picture == _game.Host.Art["icons/cross"]);
        _game.Server.Answer = static _ => (500, "{}");
        refuse.Click();
        _game.RunUntil(() => _game.ShownAlerts is not []);
        // After the error the request is still unanswered, so the player must be able to try
        // again.
        Assert.True(refuse.IsActiveInHierarchy);

        _game.Server.Answer = static _ => (200, """{"status":"success"}""");
        _game.Root.ClearPopups();
        _game.RunUntil(() =>
        {
            // After a click, the button ignores further clicks for a moment.
            if (refuse.IsActiveInHierarchy) refuse.Click();
            return !refuse.IsActiveInHierarchy;
        });
    }

    [Fact]
    public void Players_are_told_if_they_have_no_copy_of_a_requested_card_to_give()
    {
        Hear("ben", new CardWish("Anyone?", isBall: false, "o50").Write(), ChatMessageType.REQUEST_CARD);
        Join();
        _room.Object.Press("Give");
        Assert.Equal("You have no copy to give.",
            LocalizationManager.Of(_game.Host).GetText(Assert.Single(_game.ShownAlerts).Description.Text));
    }

    [Fact]
    public void The_team_members_stay_visible_while_the_teams_tab_closes_after_the_player_has_left()
    {
        var members = _room.Object.Find("Team")!;
        Assert.Contains("Ann", members.Texts());
        var run = _game.Root.runTimeInfoHandler;
        (run.currentUserClanId, run.currentUserRole) = ("", "");
        // Raises the event directly, as if the game had just learned that the player is no longer
        // in a team.
        _game.Root.teamAPIHandler.OnTeamChanged.Listeners!();
        // The list must still be able to scroll and refresh.
        members.FindBelow<ScrollView>()!.NormalizedPosition = Vector2.Zero;
        members.FindBelow<ListView>()!.Refresh();
        _game.Host.RunFor(0.2f);
        Assert.Contains("Ann", members.Texts());
    }

    [Fact]
    public void A_request_for_a_card_shows_the_new_number_of_copies_as_soon_as_one_is_given()
    {
        Hear(_game.Session.UserID, new CardWish("Anyone?", isBall: false, "o50").Write(), ChatMessageType.REQUEST_CARD);
        Join();
        Assert.Contains("You have 0", Texts);
        // Only the first gift is the requested card, so the number becomes 1 and not 2. The game
        // doesn't run in between, so the text must change during this call.
        _game.Root.vdApiHandler.LearnGifts([new("1", 1, "o50", isBall: false, "Ann"), new("2", 1, "o14", isBall: false, "Ann")]);
        Assert.Contains("You have 1", Texts);
    }

    [Theory]
    [InlineData("ben", "", true)]
    [InlineData("ben", "Add me: ", false)]
    [InlineData("ann", "", false)]
    public void A_chat_line_offers_friendship_only_if_it_consists_of_its_writers_own_friend_link(string writer, string before, bool isOffer)
    {
        // The link always names ben. It is therefore no offer when ann writes it, nor when other
        // text precedes it.
        var link =
            $"http://server{LinkPayload.Page}{LinkPayload.Write(new FriendModel("Ben", "ben", GameInviteType.GameIviteAll, "code"))}";
        Hear(writer, before + link, ChatMessageType.GENERAL_CHAT);
        Join();
        Assert.Equal(isOffer, Texts.Contains("wants to be friends"));
        if (!isOffer) return;
        var yes = _room.Object.FindBelow<ScrollView>()!.Content.Object.FindBelow<Button>()!;
        yes.Click();
        Assert.Equal(link, _game.Host.OpenedLink);
        // As soon as the writer is a friend, the offer has no more use and its button must
        // disappear.
        _game.Root.FriendRecords.SetFriends([new("ben", "ben", "Ben")]);
        _game.Host.RunFor(0.5f);
        Assert.False(yes.IsActiveInHierarchy);
    }

    [Theory]
    [InlineData(TeamRole.Member, "")]
    [InlineData(TeamRole.Leader, "team_leave_lead")]
    public void Only_the_leader_is_asked_before_leaving_the_team(TeamRole role, string question)
    {
        _game.Root.runTimeInfoHandler.currentUserRole = $"{(int)role}";
        var buttons = new List<Button>();
        _room.Object.CollectBelow(buttons);
        buttons.Single(button => button.Face?.FindBelow<Sprite>()?.Picture == _game.Host.Art["icons/info"]).Click();
        _game.Host.RunFor(0.5f);
        _room.Object.Press("Leave");
        // Waits for whichever comes first: the question to the leader, or the request that a
        // member's game sends without asking. In the second case there is no alert, and the empty
        // text is expected.
        _game.RunUntil(() => _game.Root.popupController.CurrentAlertInfo is not null || _game.Server.Questions.Count > 0);
        Assert.Equal(question, _game.Root.popupController.CurrentAlertInfo?.Description.Text ?? "");
    }

    [Fact]
    public void Only_new_chat_lines_mark_their_writer_as_online()
    {
        Hear("ann", "One", ChatMessageType.GENERAL_CHAT);
        Hear("ben", "Two", ChatMessageType.GENERAL_CHAT);
        var channel = Join();
        Hear("ben", "Three", ChatMessageType.GENERAL_CHAT);
        // Ben's third line arrives while the channel is open and marks him as online. Ann's only
        // line was loaded as history and must not do so.
        channel.Hear(_lines[^1]);
        Assert.Equal((false, true), (_game.Root.OwnTeam.IsOnline("ann"), _game.Root.OwnTeam.IsOnline("ben")));
    }

    TeamChannel Join()
    {
        TeamChannel channel = null!;
        // The send function uses the channel itself, which is why the variable is declared before
        // it is assigned. It records the line, answers with its number, for example 1 for the
        // first, and then delivers it as the server would to every member.
        channel = new(_game.Root, answered => answered(_isServerThere ? _lines : null), (type, text, answered) =>
        {
            if (_isServerThere) Hear(_game.Session.UserID, text, type);
            if (_isServerSlow) _refuse = () => answered(null);
            else answered(_isServerThere ? _lines.Count : null);
            if (_isServerThere) channel.Hear(_lines[^1]);
        });
        _room.Join(channel);
        _game.Host.RunFor(0.5f);
        return channel;
    }

    /// <summary>
    /// Adds a line to the pretended server, numbered from 1 in the order of the calls. The id also
    /// serves as the name, except for pim.
    /// </summary>
    void Hear(string id, string text, ChatMessageType type) =>
        _lines.Add(new(id, id == "pim" ? "Pim" : id, text, type, TeamRole.Member, 1000, _lines.Count + 1));
}
