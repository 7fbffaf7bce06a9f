namespace Rimvale.Game;

/// <summary>
/// Brings the player from one scene to another, with all that the new one needs. Everybody asks through
/// <see cref="MainGameHandler.LoadScene"/>, and the last who asks has their way.
/// </summary>
public sealed class SceneSwitcher(MainGameHandler game) : Component
{
    /// <summary>The real seconds until enough of the dark between two scenes has gone to see how things arrive.</summary>
    public const float Dawn = 0.2f;

    /// <summary>A court that looks the same everywhere.</summary>
    const string GenericCourt = "genericcourt";

    TransitionSceneHandler _transition = null!;
    Routine? _change;

    /// <summary>The wanted scene is there, and the one before it gone.</summary>
    public Signal<Action<string>> OnLevelLoaded { get; } = new();

    /// <summary>The player sees all of the new scene.</summary>
    public Signal<Action> OnFinishLoadingCallBack { get; } = new();

    /// <summary>The scene that the player is in, or on the way to.</summary>
    public string GetCurrentlyLoadingLevel { get; private set; } = RVConstants.GetSceneNameWithSceneType(RVConstants.SCENE.LAUNCH);

    /// <summary>The scene that the player came from.</summary>
    public string GetPreviousLevel { get; private set; } = "";

    /// <param name="showAnim">Whether everything gets dark in between.</param>
    /// <param name="currentSceneUnloaded">Called when the scene is gone that is open now.</param>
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
        // A scene that needs no pack gets ready while everything gets dark.
        var load = pack is null ? Host.Scenes.Load(sceneName, hold: true) : null;
        try
        {
            // Whoever goes back now would do so in a scene that they have left already.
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
            // Somebody may want another scene meanwhile.
            load?.Cancel();
        }
        currentSceneUnloaded?.Invoke();
        OnLevelLoaded.Tell?.Invoke(sceneName);
        yield return Wait.For(_transition.FadeBack());
        OnFinishLoadingCallBack.Tell?.Invoke();
    }

    /// <summary>The pack that the court of the ordered match may have; nothing when it looks the same everywhere.</summary>
    string? FindCourtPack()
    {
        var court = game.gameStartParameters is { } order
            ? order.DetermineCourtType(isBotGame: !order.IsSinglePlayerGame()).courtModel
            : null;
        return court?.assetBundleName?.ToLowerInvariant() is { Length: > 0 } name and not GenericCourt ? name : null;
    }

    /// <summary>Gets a court's pack, as often as the player wants to try.</summary>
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
