using Response = Rimvale.Game.NotificationData.NotificationRespose;

namespace Rimvale.Game;

// A challenge that the player has clicked on their desktop. It is accepted without another question.
partial class PlayVsFriendsController
{
    /// <summary>The real seconds until the game is seen.</summary>
    const float Arrival = 2;

    void OnPushPayloadReceived(string payload)
    {
        if (InGameMessage.Read(payload) is { messageType: InGameMessageType.PushNotification } message
            && message.ReadChallenge() is { } challenge)
            Run(ProcessPush(challenge));
    }

    /// <summary>The challenge itself has come over the chat, and waits among the notices.</summary>
    IEnumerator<Wait> ProcessPush(PvpRequestModel challenge)
    {
        yield return Wait.RealSeconds(Arrival);
        var notice = _notices.Find(challenge.userId, challenge.requestId);
        if (notice is null)
        {
            // Who has begun something else by now isn't called away from it.
            if (IsReachable) TellOff();
            yield break;
        }
        // Whose line is just coming back is still the one who called.
        yield return Wait.Until(() => !_notices.Has(notice) || (IsReachable && friendsManager.IsFriendOnline(notice.Friend)));
        if (!_notices.Has(notice)) yield break;
        if (!IsAffordable(notice.Court!))
        {
            var isWanted = false;
            var question = new AlertContainer(new("Alert_Insufficent_Coins_For_Pvp", Parameter: notice.Court!.Name),
                [RVConstants.Cancel, RVConstants.Yes], answer =>
                {
                    isWanted = answer == RVConstants.Yes;
                    if (isWanted) Session.isCoinsAvailable($"{notice.Court.Cost[0].Coins}");
                });
            game.CreateAlert(question);
            // It lasts as long as the store that it leads to.
            yield return Wait.For(question);
            if (!isWanted || !IsAffordable(notice.Court))
            {
                _notices.Answer(notice, Response.NegativeAction);
                yield break;
            }
        }
        _notices.Answer(notice, Response.PositiveAction);
    }
}
