namespace Rimvale.Game;

/// <summary>The invitations to teams that the player hasn't answered, in the order in which they arrived.</summary>
public sealed class Mailbox(MainGameHandler game)
{
    /// <summary>
    /// The ids of the invitations that the player has answered. A late response may still contain them.
    /// </summary>
    readonly HashSet<string> _answered = [];

    readonly HashSet<string> _seen = [];

    /// <summary>The invitations have changed, or the player has seen them.</summary>
    public Signal<Action> OnChanged => game.vdApiHandler.OnMailRead;

    public IReadOnlyList<EmailModel> Letters =>
        game.vdApiHandler.allEmails.FindAll(mail => mail.type == EMailMessageType.TEAMJOIN && !_answered.Contains(mail.id));

    /// <summary>The number of invitations that the player hasn't looked at since the game started.</summary>
    public int Unseen => Letters.Count(mail => !_seen.Contains(mail.id));

    /// <summary>
    /// Returns the name and id of the team that sent an invitation. A colon separates them, but the name can contain colons, too.
    /// </summary>
    public static (string Name, string Id) TeamOf(EmailModel mail)
    {
        var end = mail.message.LastIndexOf(':');
        return end < 0 ? (mail.message, "") : (mail.message[..end], mail.message[(end + 1)..]);
    }

    /// <summary>Joins the team. If that fails, the invitation stays, unless the server has deleted it.</summary>
    /// <param name="answered">Called with whether the player has joined.</param>
    public void Accept(EmailModel mail, Action<bool> answered)
    {
        if (game.teamAPIHandler.HasTeam)
        {
            game.CreateAlert(new("mail_has_team"));
            answered(false);
            return;
        }
        game.teamAPIHandler.JoinUserToClanByInvite(TeamOf(mail).Id, game.gameSessionManager.UserID, isIn =>
        {
            game.CreateAlertAfterMatch(isIn
                ? new(new Wording("link_joined", Parameter: TeamOf(mail).Name)) { Title = "mail" }
                : new(game.teamAPIHandler.ExplainFailure("mail_cant_join")));
            answered(isIn);
            if (!isIn)
            {
                // The team may no longer exist. The server has then deleted the invitation, too.
                game.vdApiHandler.GetMail();
                return;
            }
            game.vdApiHandler.MarkMailRead([mail.id]);
            Hide(mail);
        });
    }

    /// <summary>
    /// Declines an invitation. If that fails, the invitation stays, because its team can't send another one until the server knows.
    /// </summary>
    /// <param name="answered">Called with whether the invitation is declined.</param>
    public void Decline(EmailModel mail, Action<bool> answered) => game.vdApiHandler.MarkMailRead([mail.id], isDeclined =>
    {
        if (!isDeclined) game.CreateAlertAfterMatch(new(RVConstants.Alert_No_internet));
        answered(isDeclined);
        if (isDeclined) Hide(mail);
    });

    public void MarkSeen()
    {
        if (Unseen == 0) return;
        _seen.UnionWith(Letters.Select(static mail => mail.id));
        OnChanged.Listeners?.Invoke();
    }

    void Hide(EmailModel mail)
    {
        _answered.Add(mail.id);
        OnChanged.Listeners?.Invoke();
    }
}
