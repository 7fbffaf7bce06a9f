namespace Rimvale.Game;

/// <summary>
/// The component that keeps the player connected to the chat while they are signed in. It also tells friends whether the player is in a
/// match, and opens team chats.
/// </summary>
public sealed class ChatServiceHelper(MainGameHandler game) : Component
{
    bool _isPlaying;

    public ChatController chatController { get; } = new(game);

    /// <summary>
    /// Opens a team's chat until the returned channel is disposed. Only members can read and write in it. To read it, the player must also
    /// be signed in.
    /// </summary>
    /// <param name="teamId">The team's id; empty for the player's own team.</param>
    public TeamChannel SubscribeToChannel(string teamId = "") =>
        TeamChannel.Open(game, teamId is "" ? game.runTimeInfoHandler.currentUserClanId : teamId);

    /// <summary>Asks a team to accept the player, who must be signed in. The team's leader or an elder decides.</summary>
    public void AskToJoin(string teamId, Action<bool> answered)
    {
        if (game.fbManager.IsLoggedIn) game.teamAPIHandler.AskToJoin(teamId, answered);
        else answered(false);
    }

    protected override void OnCreated()
    {
        Listen(game.OnGameInfoLoaded, ComeOrGo);
        Listen(Host.BackgroundTick, chatController.OnRested);
        Listen(game.fbManager.OnLoginChanged, ComeOrGo);
        // Reload the team after each connect, because changes may have been missed without a connection.
        Listen(chatController.OnConnectionSuccess, ReadTeam);
        Listen(chatController.OnTeamNews, ReadTeam);
        // The server sends the lines of the team's chat even if the player hasn't opened it.
        Listen(chatController.TeamMessgeRecived, (team, line) =>
        {
            if (team == game.runTimeInfoHandler.currentUserClanId
                && line.message_type is ChatMessageType.JOIN_TEAM or ChatMessageType.LEFT_TEAM)
                game.OwnTeam.Load();
        });
    }

    protected override void OnFrame()
    {
        // Compare this in each frame instead of listening to everything that can begin or end a match, so that the status can't get stuck.
        if (_isPlaying != game.playVsFriendsController.IsPlaying)
        {
            _isPlaying = !_isPlaying;
            chatController.ChangePlayerStatus(_isPlaying ? PlayerStatus.Playing : PlayerStatus.Online);
        }
        chatController.OnUpdate();
    }

    protected override void OnDestroyed() => chatController.DisConnect();

    void ReadTeam()
    {
        game.teamAPIHandler.GetCurrentUserClanDetails(isKnown =>
        {
            if (isKnown && game.teamAPIHandler.HasTeam) game.OwnTeam.Load();
        });
        game.vdApiHandler.GetMail();
    }

    void ComeOrGo()
    {
        if (game.fbManager.IsLoggedIn) chatController.Connect();
        else chatController.DisConnect();
    }
}
