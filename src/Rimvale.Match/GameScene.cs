namespace Rimvale.Match;

/// <summary>The scene in which a match is played.</summary>
public static class GameScene
{
    public const string Name = "GameScene";

    /// <summary>Registers the scene with the host.</summary>
    /// <param name="host">The host.</param>
    /// <param name="connect">Creates the adapter that connects a match to the rest of the game. Called once per match.</param>
    public static void Register(Host host, Func<MetaGameAdapter> connect)
    {
        CourtPack.Register(host.Templates);
        LightedBall.Register(host.Templates);
        MetaGameAdapter adapter = null!;
        var isFirst = true;
        host.Scenes.Add(
            Name,
            scene => Build(scene.Root, adapter, isFirst),
            () =>
            {
                isFirst = host.Scenes.Open.Count == 0;
                return Prepare(host, adapter = connect(), isFirst);
            });
    }

    /// <summary>
    /// Loads the pictures that are visible from the first frame on, or the court would appear piece by piece. To load them before the
    /// match opens, a caller can go through the returned steps, one per frame.
    /// </summary>
    public static IEnumerable<ArtLoad> LoadArt(Host host, GameStartParameters parameters)
    {
        yield return host.Art.Load(Backdrop.PicturesOf(host, Backdrop.Find(host, parameters)));
        foreach (var folder in (string[])["match", "balls", "portraits", "effects"]) yield return host.Art.Load(folder);
        yield return host.Art.Load(new[] { parameters.LocalPicture, parameters.EnemyPicture }.OfType<Picture>());
        if (parameters.isReplay) yield return ReplayMenu.LoadArt(host);
        if (parameters.gamePlayTutorial is not null) yield return CoachBoard.LoadArt(host);
    }

    static IEnumerator<Wait> Prepare(Host host, MetaGameAdapter metaGameAdapter, bool isFirst)
    {
        var loads = LoadArt(host, metaGameAdapter.GetGameStartParameters()).ToArray();
        // Don't wait in the first scene: there is no other scene to show meanwhile, so it stays behind its curtain until everything is
        // drawn.
        if (isFirst) yield break;
        foreach (var load in loads) yield return Wait.For(load);
    }

    /// <summary>
    /// Builds the scene. The order matters, because components are updated in the order in which they are added: physics and touches come
    /// before the <see cref="GameManager"/>.
    /// </summary>
    static void Build(SceneObject scene, MetaGameAdapter metaGameAdapter, bool isFirst)
    {
        Curtain.Build(scene, isFirst);
        scene.Add<GameSceneHierarchy>();
        scene.Add<PhysicsWorld>();
        scene.Add("Backdrop").Add(new Backdrop { Folder = Backdrop.Find(scene.Host, metaGameAdapter.GetGameStartParameters()) });
        var physicsManager = scene.Add<PhysicsManager>();
        var camera = CameraController.Build(scene);
        Ghosts.Build(scene);
        var touchInput = scene.Add(new RGTouchInput { mainCamera = camera.camera });
        var own = new MatchSide();
        scene.Add("GameManager").Add(new GameManager
        {
            metaGameAdapter = metaGameAdapter,
            physicsManager = physicsManager,
            touchInput = touchInput,
            cameraController = camera,
            ballInput = AddTouchArea(scene),
            lineDotter = LineDotter.Build(scene),
            powerBar = PowerBar.Build(scene),
            aimGuide = AimGuide.Build(scene),
            arrowRenderer = scene.Add("Arrow").Add(new Line { IsOn = false, Color = LineDotter.Yellow }),
            dragTutorial = DragTutorial.Build(scene),
            gsm = scene.Add(new GameStateManager { Pace = scene.Add<MatchPace>() }),
            Own = AddCourts(scene, own),
            audioManager = scene.Add<GamePlayAudioManager>(),
            resourceManager = scene.Add<GamePlayResourceManager>(),
            effectsManager = scene.Add("Effects").Add<EffectsManager>(),
            hudManager = scene.Add("HUD").Add(new HUDManager { Own = own }),
            animationManager = scene.Add("Announcements").Add<AnimationManager>(),
            gameStartTimer = scene.Add("Countdown").Add<GameStartTimer>(),
        });
    }

    static MatchSide AddCourts(SceneObject scene, MatchSide own)
    {
        own.Court = scene.Add("LocalSide").Add(new WorldSimulation { Side = own });
        own.Other.Court = scene.Add("EnemySide").Add(new WorldSimulation { Side = own.Other });
        return own;
    }

    /// <summary>Adds the area in which drags can begin: the whole court.</summary>
    static SceneObject AddTouchArea(SceneObject scene)
    {
        var area = scene.Add("BallInput");
        area.Layer = RimvaleGameConstants.UIInputLayer;
        // Place the area behind the cards and buttons on the court, so that touches on a card or button don't start a drag.
        area.Depth = 100;
        area.Add(new BoxCollider { Size = View.Cover * DesignSheet.UnitsPerPoint, IsTrigger = true });
        return area;
    }
}
