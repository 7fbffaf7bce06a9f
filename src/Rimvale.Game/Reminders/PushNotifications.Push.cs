using System.Text;

namespace Rimvale.Game;

// Messages from friends. They arrive through the chat's connection, and are shown on the desktop if the player isn't looking at the game.
partial class PushNotifications
{
    const string FriendIcon = "reminder-friend";

    /// <summary>The delay after the click on a notification, so that the player can get back into the game first. Real seconds.</summary>
    const float DelayAfterClick = 1;

    /// <summary>
    /// A friend's next notification appears at the earliest after this time. Friends could otherwise fill the player's desktop.
    /// </summary>
    static readonly TimeSpan BetweenNotices = TimeSpan.FromSeconds(30);

    /// <summary>The last notification about each friend since the player has looked at the game, by the friend's user id.</summary>
    readonly Dictionary<string, FriendsNotice> _notices = [];

    string token = "";

    /// <summary>Called with the message when the player has clicked on its notification.</summary>
    public Action<string>? OnPushMessageRecieved { get; set; }

    /// <summary>
    /// Sends a friend a message. If they aren't looking at their game, a notification appears on their desktop. A click on it opens the
    /// message in the game.
    /// </summary>
    /// <param name="friend">The friend's user id.</param>
    /// <param name="answered">Called with whether the message has reached the friend's game.</param>
    public void SendPush(string friend, string message, Action<bool>? answered = null) => game.webRequestHandler.SendRequest(
        new SendPushRequest(game.gameSessionManager.UserID, friend, Convert.ToBase64String(Encoding.UTF8.GetBytes(message))),
        reply => answered?.Invoke(reply is not null), this);

    protected override void OnCreated()
    {
        var chat = game.chatServiceHelper.chatController;
        Listen(chat.OnTokenReceived, OnTokenReceived);
        Listen(chat.OnPushReceived, OnMessageReceived);
        Listen(game.fbManager.OnLoginChanged, processNotifiToken);
    }

    protected override void OnFrame()
    {
        if (Host.IsInFront) _notices.Clear();
    }

    /// <summary>
    /// Called after each new connection to the chat, with the token that the server needs to send push messages to this machine.
    /// </summary>
    void OnTokenReceived(string deviceToken)
    {
        token = deviceToken;
        if (game.gameSessionManager.userLocalDB.deviceToken != token) SendDeviceTokenToServer();
    }

    void processNotifiToken()
    {
        if (token is not "" && game.fbManager.IsLoggedIn) SendDeviceTokenToServer();
    }

    void SendDeviceTokenToServer()
    {
        var (session, sent) = (game.gameSessionManager, token);
        session.SendDeviceTokenToServer(sent, () =>
        {
            session.userLocalDB.deviceToken = sent;
            session.SaveUserLocalDB();
        });
    }

    void OnMessageReceived(PushMessage message)
    {
        // No notification is needed while the player is looking at the game: friends' challenges appear in its window.
        if (Host.IsInFront) return;
        string payload;
        try
        {
            payload = Encoding.UTF8.GetString(Convert.FromBase64String(message.Key1));
        }
        catch (FormatException)
        {
            return;
        }
        // Ignore a challenge that names another player than its sender.
        if (InGameMessage.Read(payload)?.ReadChallenge() is { } challenge && challenge.userId != message.Sender) return;
        if (_notices.TryGetValue(message.Sender, out var last) && (Clock.UtcNow - last.Shown).Duration() < BetweenNotices)
        {
            last.Payload = payload;
            return;
        }
        var notice = _notices[message.Sender] = new(Clock.UtcNow) { Payload = payload };
        var text = new Wording("push_friend", Parameter: message.Name).In(LocalizationManager.Of(Host));
        Host.Notices.Show(MakeNotice(text, FriendIcon) with { Clicked = () => Run(ProcessNotification(notice.Payload)) });
    }

    IEnumerator<Wait> ProcessNotification(string payload)
    {
        yield return Wait.RealSeconds(DelayAfterClick);
        OnPushMessageRecieved?.Invoke(payload);
    }

    sealed class FriendsNotice(DateTimeOffset shown)
    {
        public DateTimeOffset Shown => shown;

        /// <summary>The friend's latest message, which a click on the notification opens.</summary>
        public required string Payload { get; set; }
    }
}
