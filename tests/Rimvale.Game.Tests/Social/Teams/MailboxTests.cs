namespace Rimvale.Game.Tests;

public sealed class MailboxTests : IDisposable
{
    readonly TestGame _game = new();

    Mailbox Mailbox => _game.Root.Mailbox;

    public MailboxTests() => _game.Root.vdApiHandler.allEmails.AddRange(
        [new("1", "Goats: the herd:7", EMailMessageType.TEAMJOIN), new("2", "Owls:8", EMailMessageType.TEAMJOIN)]);

    public void Dispose() => _game.Dispose();

    [Fact]
    public void An_invitation_to_a_team_disappears_when_the_player_has_accepted_or_declined_it()
    {
        Assert.Equal("mail_cant_join", Fail(Mailbox.Accept, (403, "{}")));
        Assert.Equal(RVConstants.Alert_Offline, Fail(Mailbox.Accept, null));
        // A team can only invite the player again after the server knows that they have declined.
        Assert.Equal(RVConstants.Alert_Offline, Fail(Mailbox.Decline, null));

        _game.Server.Answer = static _ => (200, """{"status":"success","role":"0","clanName":"Goats: the herd"}""");
        Assert.True(_game.Ask<bool>(answered => Mailbox.Accept(Mailbox.Letters[0], answered)));
        Assert.Equal(("7", "2"), (_game.Root.runTimeInfoHandler.currentUserClanId, Assert.Single(Mailbox.Letters).id));

        // Players who have a team can't accept another invitation.
        Assert.False(_game.Ask<bool>(answered => Mailbox.Accept(Mailbox.Letters[0], answered)));
        Assert.True(_game.Ask<bool>(answered => Mailbox.Decline(Mailbox.Letters[0], answered)));
        Assert.Empty(Mailbox.Letters);
        Assert.Equal("7", _game.Root.runTimeInfoHandler.currentUserClanId);

        string Fail(Action<EmailModel, Action<bool>> answer, (int, string)? response)
        {
            _game.Server.Answer = _ => response;
            Assert.False(_game.Ask<bool>(answered => answer(Mailbox.Letters[0], answered)));
            Assert.Equal(2, Mailbox.Letters.Count);
            var told = Assert.Single(_game.ShownAlerts).Description.Text;
            _game.Root.ClearPopups();
            return told;
        }
    }

    [Fact]
    public void The_invitation_of_a_team_that_no_longer_exists_disappears_when_the_player_tries_to_accept_it()
    {
        _game.Server.Answer = static question => question.Path.Contains("messages")
            ? (200, """{"status":"success","messages":[{"id":"2","message":"Owls:8","message_type":1}]}""")
            : (404, "{}");
        Assert.False(_game.Ask<bool>(answered => Mailbox.Accept(Mailbox.Letters[0], answered)));
        _game.RunUntil(() => Mailbox.Letters.Count == 1);
        Assert.Equal("2", Mailbox.Letters[0].id);
    }

    [Fact]
    public void A_late_response_does_not_remove_newer_mail()
    {
        var (gate, answers) = (new TaskCompletionSource(), 0);
        _game.Server.Wait = _ => gate.Task;
        _game.Root.vdApiHandler.GetMail(_ => answers++);
        _game.RunUntil(() => _game.Server.Questions.Count == 1);
        _game.Server.Wait = static _ => null;
        _game.Server.Answer = static _ => (200, """{"status":"success","messages":[{"id":"3","message":"Foxes:9","message_type":1}]}""");
        _game.Root.vdApiHandler.GetMail(_ => answers++);
        _game.RunUntil(() => answers == 1);

        _game.Server.Answer = static _ => (200, """{"status":"success","messages":[]}""");
        gate.SetResult();
        _game.RunUntil(() => answers == 2);
        Assert.Equal("3", Assert.Single(Mailbox.Letters).id);
    }

    [Fact]
    public void Invitations_count_as_new_until_the_player_has_seen_them()
    {
        Assert.Equal(2, Mailbox.Unseen);
        Mailbox.MarkSeen();
        _game.Root.vdApiHandler.allEmails.Add(new("3", "Foxes:9", EMailMessageType.TEAMJOIN));
        Assert.Equal((1, 3), (Mailbox.Unseen, Mailbox.Letters.Count));
    }

    [Fact]
    public void The_name_of_an_inviting_team_can_contain_colons() =>
        Assert.Equal(("Goats: the herd", "7"), Mailbox.TeamOf(Mailbox.Letters[0]));
}
