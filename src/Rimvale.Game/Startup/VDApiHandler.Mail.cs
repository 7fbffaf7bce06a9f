using System.Text.Json.Serialization;

namespace Rimvale.Game;

// The mail, and the cards that members of the player's team gave.
partial class VDApiHandler
{
    /// <summary>The gifts that this run has taken. An answer may still be on its way that names them.</summary>
    readonly HashSet<string> _taken = [];

    /// <summary>The letters that wait, in the order in which they came.</summary>
    public List<EmailModel> allEmails { get; } = [];

    /// <summary>The server has told which letters there are.</summary>
    public Signal<Action> onMailRead { get; } = new();

    /// <summary>What others in the team have given to the player and the player hasn't yet.</summary>
    public List<GivenCard> donatedCardsList { get; private set; } = [];

    /// <summary>Fetches the letters. Without an answer those stay that are known.</summary>
    public void GetMail(Action<bool>? callBack = null) => Run(game.webRequestHandler.Request(
        WEB_REQUEST_TYPE.GET, RVWebRequestHandler.AddQuery($"{game.URL_PREFIX}/messages/get.json", ("username", game.gameSessionManager.UserID)), "getMail", reply =>
        {
            var mail = reply.Read(MailFormat.Default.MailReply, "The mail") is { status: "success" } answer ? answer.messages : null;
            if (mail is not null)
            {
                allEmails.Clear();
                allEmails.AddRange(mail.Select(static it => new EmailModel(it.id, it.message, (EMailMessageType)it.message_type)));
                onMailRead.Tell?.Invoke();
            }
            callBack?.Invoke(mail is not null);
        }));

    /// <summary>Writes to somebody. The player is told whether it can reach them.</summary>
    public void SendMail(string otherUserID, EMailMessageType type, string message, Action<bool> callBack) => Send(
        "sendMail", "messages/write", isSent =>
        {
            game.CreateAlert(new(isSent ? RVConstants.Alert_InviteSentSuccessfully : RVConstants.Alert_ErrorRequestCannnotBeSent) { Title = "mail" });
            callBack(isSent);
        }, ("neighbours", otherUserID), ("messageType", $"{(int)type}"), ("message", message));

    /// <summary>Throws letters away.</summary>
    /// <param name="msgIDs">Their ids, joined by ",".</param>
    public void MarkMailRead(string msgIDs, Action<bool>? callBack = null) =>
        Send("markMailRead", "messages/mark-read", isDone => callBack?.Invoke(isDone), ("messageId", msgIDs));

    /// <summary>Lets the player have what was given to them. Only then it is theirs, and the game may count it.</summary>
    /// <param name="cardsList">The gifts' ids, joined by ",".</param>
    /// <param name="callBack">Hears which of them are the player's from now on. The others wait for the next time.</param>
    public void UpdateRequestedCardDataAFterClaiming(string receiverId, string cardsList, Action<IReadOnlyList<GivenCard>> callBack) =>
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
    }

    void Send(string name, string call, Action<bool> answered, params IEnumerable<(string, string)> query)
    {
        var steps = Run(game.webRequestHandler.Request(
            WEB_REQUEST_TYPE.GET, RVWebRequestHandler.AddQuery($"{game.URL_PREFIX}/{call}.json", [("username", game.gameSessionManager.UserID), .. query]), name,
            reply => answered(reply.isSuccess)));
        // A button that asks rests until then.
        Host.Errand?.Await(steps);
    }
}

/// <summary>A letter from another player.</summary>
public sealed record EmailModel(string id, string message, EMailMessageType type);

sealed record MailReply(string status, IReadOnlyList<SentMail> messages);

sealed record SentMail(string id, string message, int message_type);

[JsonSourceGenerationOptions(
    RespectNullableAnnotations = true, RespectRequiredConstructorParameters = true, NumberHandling = JsonNumberHandling.AllowReadingFromString)]
[JsonSerializable(typeof(MailReply))]
[JsonSerializable(typeof(IReadOnlyList<GivenCard>))]
sealed partial class MailFormat : JsonSerializerContext;
