namespace Rimvale.Game;

// The mail, and the cards that members of the player's team gave.
partial class VDApiHandler
{
    /// <summary>The gifts that this run has taken. An answer may still be on its way that names them.</summary>
    readonly HashSet<string> _taken = [];

    readonly AnswerOrder _mailAnswers = new();

    /// <summary>The letters that wait, in the order in which they came.</summary>
    public List<EmailModel> allEmails { get; } = [];

    /// <summary>The server has told which letters there are.</summary>
    public Signal<Action> OnMailRead { get; } = new();

    /// <summary>What others in the team have given to the player and the player hasn't yet.</summary>
    public List<GivenCard> donatedCardsList { get; private set; } = [];

    /// <summary>Something was given to the player, or they have taken it.</summary>
    public Signal<Action> OnGiftsChanged { get; } = new();

    /// <summary>Fetches the letters. Without an answer those stay that are known.</summary>
    public void GetMail(Action<bool>? callBack = null)
    {
        var question = _mailAnswers.NextNumber();
        game.webRequestHandler.SendRequest(new MailRequest(game.gameSessionManager.UserID), mail =>
        {
            // A late response may lack what a later question has already found.
            if (mail is not null && _mailAnswers.TryAccept(question))
            {
                allEmails.Clear();
                allEmails.AddRange(mail.messages);
                OnMailRead.Tell?.Invoke();
            }
            callBack?.Invoke(mail is not null);
        }, this);
    }

    /// <summary>Writes to somebody. The player is told whether it can reach them.</summary>
    public void SendMail(string otherUserID, EMailMessageType type, string message, Action<bool> callBack) =>
        game.webRequestHandler.SendRequest(
            new WriteMailRequest(game.gameSessionManager.UserID, otherUserID, type, message), sent =>
            {
                game.CreateAlert(new(sent is not null
                    ? RVConstants.Alert_InviteSentSuccessfully
                    : RVConstants.Alert_ErrorRequestCannnotBeSent) { Title = "mail" });
                callBack(sent is not null);
            }, this);

    /// <summary>Throws letters away.</summary>
    /// <param name="msgIDs">Their ids.</param>
    public void MarkMailRead(List<string> msgIDs, Action<bool>? callBack = null) =>
        game.webRequestHandler.SendRequest(new MarkMailReadRequest(game.gameSessionManager.UserID, msgIDs),
            done => callBack?.Invoke(done is not null), this);

    /// <summary>Lets the player have what was given to them. Only then it is theirs, and the game may count it.</summary>
    /// <param name="cardsList">The gifts' ids.</param>
    /// <param name="callBack">Hears which of them are the player's from now on. The others wait for the next time.</param>
    public void UpdateRequestedCardDataAFterClaiming(string receiverId, List<string> cardsList,
        Action<IReadOnlyList<GivenCard>> callBack) =>
        game.teamAPIHandler.TakeGifts(receiverId, cardsList, taken =>
        {
            _taken.UnionWith(taken.Select(static gift => gift.tid));
            LearnGifts(donatedCardsList);
            callBack(taken);
        });

    /// <summary>The server tells what waits. The player sees it at home.</summary>
    internal void LearnGifts(IEnumerable<GivenCard> gifts)
    {
        donatedCardsList = [.. gifts.Where(gift => !_taken.Contains(gift.tid))];
        if (donatedCardsList.Count > 0) game.runTimeInfoHandler.showCardsOnLaunch = true;
        OnGiftsChanged.Tell?.Invoke();
    }
}
