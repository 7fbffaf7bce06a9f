using Response = Rimvale.Game.NotificationData.NotificationRespose;

namespace Rimvale.Game;

// The challenges whose notification the player has clicked on their desktop. They are accepted without asking again.
partial class PlayVsFriendsController
{
    /// <summary>How long the game's window takes to become visible after the player has clicked a notification, in real seconds.</summary>
    const float DelayAfterClick = 2;

    void OnPushPayloadReceived(string payload)
    {
        if (InGameMessage.Read(payload) is { messageType: InGameMessageType.PushNotification } message
            && message.ReadChallenge() is { } challenge)
            Run(ProcessPush(challenge));
    }

    /// <summary>
    /// Accepts a challenge whose notification the player has clicked. The challenge has also arrived through the chat, so it is among the
    /// notices.
    /// </summary>
    IEnumerator<Wait> ProcessPush(PvpRequestModel challenge)
    {
        yield return Wait.RealSeconds(DelayAfterClick);
        var notice = _notices.Find(challenge.userId, challenge.requestId);
        if (notice is null)
        {
            // The challenge has ended. Tell the player, unless they have begun something else by now.
            if (IsReachable) TellOff();
            yield break;
        }
        // The friend may be reconnecting at this moment, so wait until they are online.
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
            // This also waits for the store that the question can lead to.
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
