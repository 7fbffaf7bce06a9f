namespace Rimvale.Game;

/// <summary>Keeps the player at the chat while they are signed in, tells their friends whether they play, and lets them talk with their team.</summary>
public sealed class ChatServiceHelper(MainGameHandler game) : Component
{
    public ChatController chatController { get; } = new(game);

    /// <summary>Opens a team's chat, until what this gives back is disposed. Only members can read and write in it, and only while they are signed in.</summary>
    /// <param name="teamId">The team, if not the player's own.</param>
    public TeamChannel SubscribeToChannel(string teamId = "") =>
        TeamChannel.Open(game, teamId is "" ? game.runTimeInfoHandler.currentUserClanId : teamId);

    /// <summary>Lets a team know that the player, who is signed in, would like to join. Its leader or an elder decides.</summary>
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
        Listen(game.sceneSwitcher.OnLevelLoaded, scene => chatController.ChangePlayerStatus(
            scene == RVConstants.GetSceneNameWithSceneType(RVConstants.SCENE.MAINMENU) ? PlayerStatus.Online : PlayerStatus.Playing));
        // Also what has happened while there was no line.
        Listen(chatController.OnConnectionSuccess, ReadTeam);
        Listen(chatController.OnTeamNews, ReadTeam);
    }

    protected override void OnFrame() => chatController.OnUpdate();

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
