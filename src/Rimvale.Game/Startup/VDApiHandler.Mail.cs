namespace Rimvale.Game;

// The player's mail, and the gifts from members of their team.
partial class VDApiHandler
{
    /// <summary>The ids of the gifts that the player has claimed since the game started. A late response may still list them.</summary>
    readonly HashSet<string> _taken = [];

    readonly AnswerOrder _mailAnswers = new();

    /// <summary>The player's mails, the oldest first.</summary>
    public List<EmailModel> allEmails { get; } = [];

    /// <summary>Raised when the mails have been loaded.</summary>
    public Signal<Action> OnMailRead { get; } = new();

    /// <summary>The gifts from members of the player's team that the player hasn't claimed yet.</summary>
    public List<GivenCard> donatedCardsList { get; private set; } = [];

    /// <summary>Raised when the list of unclaimed gifts has been updated.</summary>
    public Signal<Action> OnGiftsChanged { get; } = new();

    /// <summary>Loads the mails. If the request fails, the present list is kept.</summary>
    /// <param name="callBack">Called with whether the request succeeded.</param>
    public void GetMail(Action<bool>? callBack = null)
    {
        var question = _mailAnswers.NextNumber();
        game.webRequestHandler.SendRequest(new MailRequest(game.gameSessionManager.UserID), mail =>
        {
            // Ignore a late response if a newer request has already been answered: it may lack the latest mails.
            if (mail is not null && _mailAnswers.TryAccept(question))
            {
                allEmails.Clear();
                allEmails.AddRange(mail.messages);
                OnMailRead.Listeners?.Invoke();
            }
            callBack?.Invoke(mail is not null);
        }, this);
    }

    /// <summary>Sends a mail to another player, and shows an alert that says whether it was sent.</summary>
    public void SendMail(string otherUserID, EMailMessageType type, string message, Action<bool> callBack) =>
        game.webRequestHandler.SendRequest(
            new WriteMailRequest(game.gameSessionManager.UserID, otherUserID, type, message), sent =>
            {
                game.CreateAlertAfterMatch(new(sent is not null
                    ? RVConstants.Alert_InviteSentSuccessfully
                    : RVConstants.Alert_ErrorRequestCannnotBeSent) { Title = "mail" });
                callBack(sent is not null);
            }, this);

    /// <summary>Marks mails as read, which deletes them.</summary>
    public void MarkMailRead(List<string> msgIDs, Action<bool>? callBack = null) =>
        game.webRequestHandler.SendRequest(new MarkMailReadRequest(game.gameSessionManager.UserID, msgIDs),
            done => callBack?.Invoke(done is not null), this);

    /// <summary>
    /// Claims gifts, and adds them to the collection once the server has confirmed that the player owns them. That also happens if the
    /// screen that claimed them is closed by then.
    /// </summary>
    /// <param name="cardsList">The gifts' ids.</param>
    /// <param name="callBack">Receives the gifts that the player owns now. The others can be claimed later.</param>
    public void UpdateRequestedCardDataAFterClaiming(string receiverId, List<string> cardsList,
        Action<IReadOnlyList<GivenCard>> callBack) =>
        game.teamAPIHandler.TakeGifts(receiverId, cardsList, taken =>
        {
            _taken.UnionWith(taken.Select(static gift => gift.tid));
            LearnGifts(donatedCardsList);
            foreach (var gift in taken)
                if (gift.isBall) game.collection.AddBall(new(gift.id, gift.qty));
                else game.collection.AddCard(new(gift.id, gift.qty));
            callBack(taken);
        });

    /// <summary>Updates the list of unclaimed gifts. If there are any, the main menu will show them.</summary>
    internal void LearnGifts(IEnumerable<GivenCard> gifts)
    {
        donatedCardsList = [.. gifts.Where(gift => !_taken.Contains(gift.tid))];
        if (donatedCardsList.Count > 0) game.runTimeInfoHandler.showCardsOnLaunch = true;
        OnGiftsChanged.Listeners?.Invoke();
    }
}
