namespace Rimvale.Match;

/// <summary>The court of a match: its floor with the zones, and both hoops.</summary>
public class CourtPack : Component
{
    /// <summary>The height at which balls and shadows meet the floor.</summary>
    public static float GroundY => DesignSheet.At(0, 912).Y;

    // Where the lines between the zones meet the shadows of balls.
    const float OuterLine = 5.52f;
    const float InnerLine = 1.84f;

    /// <summary>How far a ball keeps from the rim when it appears.</summary>
    const float DistanceToRim = 0.3f;

    GameManager _gameManager = null!;

    /// <summary>The hoop that the local side plays on.</summary>
    public BasketPost leftBasketPost { get; private set; } = null!;

    /// <summary>The opponent's hoop, the mirror image.</summary>
    public BasketPost rightBasketPost { get; private set; } = null!;

    public CourtSettings courtSettings { get; private set; } = null!;

    public SpawnAreas spawnAreas { get; private set; } = null!;

    // What marks the zone that the next ball is thrown from.
    public required SceneObject areaOneDisplay { get; init; }
    public required SceneObject areaTwoDisplay { get; init; }
    public required SceneObject areaThreeDisplay { get; init; }

    /// <summary>The zones' numbers.</summary>
    public required SceneObject pointAreaUIParent { get; init; }

    public void Init(GameManager gameManager)
    {
        _gameManager = gameManager;
        var order = gameManager.gameStartParameters;
        var physics = gameManager.physicsManager;
        courtSettings = order.GetDeterminedCourtSettings();
        var court = courtSettings.courtModel;
        physics.CreateMaterials(court);

        leftBasketPost = BasketPost.Build(Object, isEnemy: false);
        rightBasketPost = BasketPost.Build(Object, isEnemy: true);
        leftBasketPost.SwitchToNormalHoopScaleWithNoAnimation(courtSettings.hoopScale);
        rightBasketPost.SwitchToNormalHoopScaleWithNoAnimation(courtSettings.hoopScale);
        var rimHeight = court is { useSpecificCourtParameters: true } ? court.basketHeight : 0;
        leftBasketPost.Init(physics.leftCourtBackBoardMaterial, physics.leftCourtRimMaterial, gameManager.gameEventManager, rimHeight);
        rightBasketPost.Init(physics.rightCourtBackBoardMaterial, physics.rightCourtRimMaterial, gameManager.gameEventManager, rimHeight);
        rightBasketPost.Object.IsOn = !order.ShouldInitiallyHideEnemyBasket();
        if (order.gamePlayTutorial is { disablePointAreaDisplays: true }) HidePointAreaUI();
        if (gameManager.rules.useTugOfWar) ShowTugOfWarNumbers();

        var nearest = leftBasketPost.GetInvariantHoopEdgePosition().X + DistanceToRim;
        spawnAreas = new(Host.Random, court, nearest, -nearest, new(
            -OuterLine, -InnerLine, InnerLine, OuterLine, courtSettings.minSpawnY, courtSettings.maxSpawnY));
        spawnAreas.LoadSpawnBoxModels(gameManager.metaGameAdapter.GetSpawnBoxesModel(court?.spawnWeightsId)?.spawnBoxes, addSafetyBoxes: true);
    }

    public void ShowRightBasketPost() => rightBasketPost.Object.IsOn = true;

    public void HidePointAreaUI() => pointAreaUIParent.IsOn = false;

    public void ShowPointAreaUI() => pointAreaUIParent.IsOn = true;

    /// <summary>Puts other boxes for balls in place, if the configuration has them.</summary>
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

    /// <summary>Lets the host build the courts.</summary>
    internal static void Register(Templates templates)
    {
        foreach (var court in Enum.GetValues<Court>())
            if (RimvaleGameResourceConstants.PathOf(court) is { } path)
                templates.Add(path, Build);
    }

    /// <summary>On the bar a point counts fifty.</summary>
    void ShowTugOfWarNumbers()
    {
        foreach (var number in pointAreaUIParent.Children)
            if (number.Get<Sprite>() is { Picture: { } picture } sprite)
                sprite.Picture = Host.Art[$"{picture.Name}-tug"];
    }

    static SceneObject Build(SceneObject parent)
    {
        var court = parent.Add("Court");
        // The floor lies below everything that stands or flies, and above what lies behind the court.
        var floor = court.Add("Floor");
        floor.Depth = 10;
        for (var zone = 1; zone <= 3; zone++) DesignSheet.Add(floor, $"match/zone-{zone}", 0, 0);
        var numbers = floor.Add("Numbers");
        for (var zone = 1; zone <= 3; zone++) DesignSheet.Add(numbers, $"match/zone-{zone}-number", 0, 0);
        DesignSheet.Add(floor, "match/zone-lines", 0, 0);

        court.Add(new CourtPack
        {
            pointAreaUIParent = numbers,
            areaOneDisplay = AddMarker(1),
            areaTwoDisplay = AddMarker(2),
            areaThreeDisplay = AddMarker(3),
        });
        AddGround(court);
        var vignette = floor.Add("Vignette");
        DesignSheet.Add(vignette, "match/vignette", 0, 0);
        vignette.Add<WindowCover>();
        return court;

        SceneObject AddMarker(int zone)
        {
            var marker = DesignSheet.Add(floor, $"match/zone-{zone}-active", 0, 0).Object;
            marker.IsOn = false;
            return marker;
        }
    }

    static void AddGround(SceneObject court)
    {
        const float Thickness = 2;
        var ground = court.Add("Ground");
        ground.Position = new(0, GroundY - Thickness / 2);
        ground.Add(new BoxCollider { Size = new(60, Thickness), Tag = RGBall.GroundTag, Friction = 0.6f, Bounce = 0.55f });
    }
}
