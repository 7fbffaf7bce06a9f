namespace Rimvale.Game;

/// <summary>
/// The switcher between scenes. It also loads the asset bundle that a match's court needs. All scene changes go through
/// <see cref="MainGameHandler.LoadScene"/>, and a new request replaces an unfinished one.
/// </summary>
public sealed class SceneSwitcher(MainGameHandler game) : Component
{
    /// <summary>The delay until a new scene has faded in far enough for its animations to be seen, in real seconds.</summary>
    public const float FadeInDelay = 0.2f;

    /// <summary>The bundle name of a court that needs no asset bundle.</summary>
    const string GenericCourt = "genericcourt";

    TransitionSceneHandler _transition = null!;
    Routine? _change;

    /// <summary>Raised with the scene's name when a scene has opened and the previous one has closed.</summary>
    public Signal<Action<string>> OnLevelLoaded { get; } = new();

    /// <summary>Raised when a new scene has completely faded in.</summary>
    public Signal<Action> OnFinishLoadingCallBack { get; } = new();

    /// <summary>The current scene, or the one that is being loaded.</summary>
    public string GetCurrentlyLoadingLevel { get; private set; } = RVConstants.GetSceneNameWithSceneType(RVConstants.SCENE.LAUNCH);

    /// <summary>The scene that was open before the last change.</summary>
    public string GetPreviousLevel { get; private set; } = "";

    /// <param name="showAnim">Whether the screen fades out in between.</param>
    /// <param name="currentSceneUnloaded">Called when the scene that is open now has closed.</param>
    public void LoadLevelAsynchrounously(string sceneName, bool showAnim, Action? currentSceneUnloaded)
    {
        var pack = sceneName == GameScene.Name ? FindCourtPack() : null;
        GetPreviousLevel = Host.Scenes.Open is [.., var open] ? open.Name : "";
        GetCurrentlyLoadingLevel = sceneName;
        _change?.Stop();
        _change = Run(Change(sceneName, pack, showAnim, currentSceneUnloaded));
        Host.CurrentAction?.Await(_change);
    }

    protected override void OnCreated() => _transition = Object.Add("TransitionScene").Add(new TransitionSceneHandler(game));

    IEnumerator<Wait> Change(string sceneName, string? pack, bool showAnim, Action? currentSceneUnloaded)
    {
        // A scene that needs no bundle can load during the fade.
        var load = pack is null ? Host.Scenes.Load(sceneName, hold: true) : null;
        try
        {
            // Lock the back key, because it would act on the scene that the player is leaving.
            if (showAnim)
                using (game.Holds.lockBackBtnAction.Take())
                    yield return Wait.For(_transition.FadeToBlack(
                        isForOpponent: sceneName == RVConstants.GetSceneNameWithSceneType(RVConstants.SCENE.VERSES_SCENE)));
            if (pack is not null)
            {
                var isThere = false;
                yield return Wait.For(Run(LoadGamePlayAssetBundles(pack, () => isThere = true)));
                if (!isThere)
                {
                    game.LoadScene(RVConstants.SCENE.MAINMENU);
                    yield break;
                }
            }

            load ??= Host.Scenes.Load(sceneName, hold: true);
            using (game.Holds.lockBackBtnAction.Take())
            {
                yield return Wait.Until(() => load.IsReady);
                load.Release();
                yield return Wait.For(load);
            }
        }
        finally
        {
            // Cancel the load if another scene has been requested in the meantime. This does nothing if the scene has opened.
            load?.Cancel();
        }
        currentSceneUnloaded?.Invoke();
        OnLevelLoaded.Listeners?.Invoke(sceneName);
        yield return Wait.For(_transition.FadeBack());
        OnFinishLoadingCallBack.Listeners?.Invoke();
    }

    /// <summary>Returns the name of the asset bundle with the next match's court, or null if the court needs none.</summary>
    string? FindCourtPack()
    {
        var court = game.gameStartParameters is { } parameters
            ? parameters.DetermineCourtType(isBotGame: !parameters.IsSinglePlayerGame()).courtModel
            : null;
        return court?.assetBundleName?.ToLowerInvariant() is { Length: > 0 } name and not GenericCourt ? name : null;
    }

    /// <summary>Downloads a court's asset bundle. After a failure, the player chooses whether to try again.</summary>
    IEnumerator<Wait> LoadGamePlayAssetBundles(string pack, Action loaded)
    {
        while (true)
        {
            var isThere = false;
            using (game.Holds.lockBackBtnAction.Take())
                yield return Wait.For(game.assetBundleManager.LoadAssetBundlesOnHeap([pack], found => isThere = found));
            if (isThere)
            {
                loaded();
                yield break;
            }

            var run = game.runTimeInfoHandler;
            (run.connectionALertType, run.EventdebugResponseStr) = ("asset_download_failure", $"Not able to download {pack}");
            bool? goesOn = null;
            game.AskToTryAgain(() => goesOn = true, () => goesOn = false);
            yield return Wait.Until(() => goesOn is not null);
            if (goesOn is false) yield break;
        }
    }
}
