namespace Rimvale.Game;

/// <summary>Keeps the player at the chat while they are signed in, and tells their friends whether they play.</summary>
public sealed class ChatServiceHelper(MainGameHandler game) : Component
{
    public ChatController chatController { get; } = new(game);

    protected override void OnCreated()
    {
        Listen(game.OnGameInfoLoaded, ComeOrGo);
        Listen(game.fbManager.OnLoginChanged, ComeOrGo);
        Listen(game.sceneSwitcher.OnLevelLoaded, scene => chatController.ChangePlayerStatus(
            scene == RVConstants.GetSceneNameWithSceneType(RVConstants.SCENE.MAINMENU) ? PlayerStatus.Online : PlayerStatus.Playing));
    }

    protected override void OnFrame() => chatController.OnUpdate();

    protected override void OnDestroyed() => chatController.DisConnect();

    void ComeOrGo()
    {
        if (game.fbManager.IsLoggedIn) chatController.Connect();
        else chatController.DisConnect();
    }
}
