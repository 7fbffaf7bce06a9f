namespace Rimvale.Match;

/// <summary>The scenery behind a court, with its crowd. While the player aims, it stands still, except for reactions to shots.</summary>
public sealed class Backdrop : Scenery
{
    GameManager? _gameManager;
    Crowd _crowd = null!;
    SceneObject? _animal;
    Vector2 _animalSize;
    int _guests;

    /// <summary>How lively the scenery is: 1 normally, 0 while the player aims.</summary>
    public float Breath { get; private set; } = 1;

    /// <summary>Returns the folder with the pictures for the court of a match.</summary>
    public static string Find(Host host, GameStartParameters parameters)
    {
        var court = parameters.courtSettings ?? parameters.gamePlayTutorial?.courtSettings;
        return FolderOf(host, court?.assetBundleName ?? parameters.courtModel?.assetBundleName);
    }

    /// <summary>Returns all pictures of a court, including those that it shares with other courts.</summary>
    public static new IEnumerable<Picture> PicturesOf(Host host, string folder)
    {
        foreach (var picture in Scenery.PicturesOf(host, folder))
        {
            yield return picture;
            foreach (var face in Faces.Of(host, picture.Name)) yield return face;
            if (Onlooker.FindAwake(host, picture.Name) is { } awake) yield return awake;
        }
    }

    protected override void OnCreated()
    {
        Object.Add(new SortingGroup { SortingOrder = RimvaleGameConstants.backgroundSortingOrder });
        _crowd = Object.Add(new Crowd { Backdrop = this });
        base.OnCreated();
    }

    protected override void OnStarted() => _gameManager = Host.Find<GameManager>();

    protected override void OnFrame()
    {
        var isAiming = _gameManager.IfAlive()?.inputHelper.GetIsDragging() == true;
        Breath = Math.Clamp(Breath + (isAiming ? -3 : 1.5f) * Clock.Delta / RimvaleConstants.timeScaleCorrection, 0, 1);
        Pace = Breath / RimvaleConstants.timeScaleCorrection;
        base.OnFrame();
    }

    protected override void AddFan(Sprite fan) => _crowd.Add(fan);

    protected override void AddHead(Sprite head)
    {
        head.Object.Add<Onlooker>();
        _animal = head.Object.Parent!;
        _animalSize = _animal.Scale;
    }

    /// <summary>The position of the court's animal, or null while the animal is shown elsewhere.</summary>
    public Vector2? AnimalPlace => _guests > 0 ? null : _animal.IfAlive()?.WorldPosition;

    /// <summary>
    /// Hides the court's animal, because it is shown elsewhere. Each call needs a later call of <see cref="AnimalReturns"/>.
    /// </summary>
    public void AnimalLeaves()
    {
        if (_guests++ == 0) Resize(Vector2.Zero);
    }

    /// <summary>Shows the court's animal again, unless it is still shown elsewhere.</summary>
    public void AnimalReturns()
    {
        if (--_guests == 0) Resize(_animalSize);
    }

    void Resize(Vector2 size)
    {
        if (_animal.IfAlive() is not { } animal) return;
        animal.StopTweens();
        animal.TweenScale(size, 0.3f).Ease(size == Vector2.Zero ? Easing.InBack : Easing.OutBack).InRealTime();
    }
}
