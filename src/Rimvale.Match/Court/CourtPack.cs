namespace Rimvale.Match;

/// <summary>The court of a match: its floor with the zones, and both hoops.</summary>
public class CourtPack : Component
{
    /// <summary>The height at which balls and their shadows touch the floor, on the design sheet.</summary>
    public const float GroundOnSheet = 912;

    // The X positions of the zones' borders, unless the configuration sets others. Because of the floor's perspective, they are measured
    // where the balls' shadows are.
    public const float OuterLine = 5.52f;
    public const float InnerLine = 1.84f;

    /// <summary>The minimum horizontal distance from the rim at which balls appear, in world units.</summary>
    const float DistanceToRim = 0.3f;

    GameManager _gameManager = null!;

    /// <summary>The height at which balls and their shadows touch the floor, in the world.</summary>
    public static float GroundY => DesignSheet.At(0, GroundOnSheet).Y;

    /// <summary>The player's hoop.</summary>
    public BasketPost leftBasketPost => _gameManager.Own.Hoop;

    /// <summary>The opponent's hoop.</summary>
    public BasketPost rightBasketPost => _gameManager.Opponent.Hoop;

    public CourtSettings courtSettings { get; private set; } = null!;

    public SpawnAreas spawnAreas { get; private set; } = null!;

    /// <summary>The zones as they are drawn on the floor.</summary>
    public required PointAreaVisual PointAreas { get; init; }

    public void Init(GameManager gameManager)
    {
        _gameManager = gameManager;
        var parameters = gameManager.gameStartParameters;
        var physics = gameManager.physicsManager;
        courtSettings = parameters.GetDeterminedCourtSettings();
        var court = courtSettings.courtModel;
        physics.CreateMaterials(court);

        BasketPost.Build(Object, gameManager.Own);
        BasketPost.Build(Object, gameManager.Opponent);
        leftBasketPost.SwitchToNormalHoopScaleWithNoAnimation(courtSettings.hoopScale);
        rightBasketPost.SwitchToNormalHoopScaleWithNoAnimation(courtSettings.hoopScale);
        var rimHeight = court is { useSpecificCourtParameters: true } ? court.basketHeight : 0;
        leftBasketPost.Init(physics.leftCourtBackBoardMaterial, physics.leftCourtRimMaterial, gameManager.gameEventManager, rimHeight);
        rightBasketPost.Init(physics.rightCourtBackBoardMaterial, physics.rightCourtRimMaterial, gameManager.gameEventManager, rimHeight);
        rightBasketPost.Object.IsOn = !parameters.ShouldInitiallyHideEnemyBasket();

        var nearest = leftBasketPost.GetInvariantHoopEdgePosition().X + DistanceToRim;
        spawnAreas = new(Host.Random, court, nearest, -nearest, new(
            -OuterLine, -InnerLine, InnerLine, OuterLine, courtSettings.minSpawnY, courtSettings.maxSpawnY));
        spawnAreas.LoadSpawnBoxModels(gameManager.metaGameAdapter.GetSpawnBoxesModel(court?.spawnWeightsId)?.spawnBoxes,
            addSafetyBoxes: true);
        PointAreas.Setup(spawnAreas, gameManager.rules.useTugOfWar);
        if (parameters.gamePlayTutorial is { disablePointAreaDisplays: true }) HidePointAreaUI();
    }

    public void HidePointAreaUI() => PointAreas.Numbers.IsOn = false;

    public void ShowPointAreaUI() => PointAreas.Numbers.IsOn = true;

    /// <summary>Replaces the boxes in which balls appear, if the configuration has boxes with this id.</summary>
    public void LoadSpawnWeights(string spawnWeightsId)
    {
        if (_gameManager.metaGameAdapter.GetSpawnBoxesModel(spawnWeightsId) is { } boxes)
            spawnAreas.LoadSpawnBoxModels(boxes.spawnBoxes, addSafetyBoxes: false);
    }

    public virtual void GameDidBegin()
    {
    }

    public virtual void BallScored(RGBall ball)
    {
    }

    /// <summary>Registers the templates of all courts.</summary>
    internal static void Register(Templates templates)
    {
        foreach (var court in Enum.GetValues<Court>())
            if (RimvaleGameResourceConstants.PathOf(court) is { } path)
                templates.Add(path, Build);
    }

    static SceneObject Build(SceneObject parent)
    {
        var court = parent.Add("Court");
        // The floor is behind everything that stands or flies, and in front of the scenery.
        var floor = court.Add("Floor");
        floor.Depth = 10;
        court.Add(new CourtPack { PointAreas = floor.Add("Zones").Add<PointAreaVisual>() });
        AddGround(court);
        var vignette = floor.Add("Vignette");
        DesignSheet.Add(vignette, "match/vignette", 0, 0);
        vignette.Add<WindowCover>();
        return court;
    }

    static void AddGround(SceneObject court)
    {
        const float Thickness = 2;
        var ground = court.Add("Ground");
        ground.Position = new(0, GroundY - Thickness / 2);
        ground.Add(new BoxCollider { Size = new(60, Thickness), Tag = RGBall.GroundTag, Friction = 0.6f, Bounce = 0.55f });
    }
}
