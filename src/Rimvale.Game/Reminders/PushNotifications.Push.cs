using System.Text;

namespace Rimvale.Game;

// What friends send to who may not be looking, while the player is at the chat.
partial class PushNotifications
{
    const string FriendIcon = "reminder-friend";

    /// <summary>The real seconds that the player has to arrive.</summary>
    const float Arrival = 1;

    string token = "";

    /// <summary>Gets a message that the player has clicked on.</summary>
    public Action<string>? OnPushMessageRecieved { get; set; }

    /// <summary>Sends a friend a message that their desktop tells of. They find it in their game when they click there.</summary>
    /// <param name="friend">Their user id.</param>
    /// <param name="answered">Hears whether their game is open.</param>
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

    /// <summary>Each connection to the chat brings it.</summary>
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
        session.SendDeviceTokenToServer(sent, isKnown =>
        {
            session.userLocalDB.deviceToken = isKnown ? sent : "";
            session.SaveUserLocalDB();
        });
    }

    void OnMessageReceived(PushMessage message)
    {
        // Who looks at the game is called there.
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
        // Nobody challenges in another one's name.
        if (InGameMessage.Read(payload)?.ReadChallenge() is { } challenge && challenge.userId != message.Sender) return;
        var text = new Wording("push_friend", Parameter: message.Name).In(LocalizationManager.Of(Host));
        Host.Notices.Show(MakeNotice(text, FriendIcon) with { Clicked = () => Run(ProcessNotification(payload)) });
    }

    IEnumerator<Wait> ProcessNotification(string payload)
    {
        yield return Wait.RealSeconds(Arrival);
        OnPushMessageRecieved?.Invoke(payload);
    }
}
