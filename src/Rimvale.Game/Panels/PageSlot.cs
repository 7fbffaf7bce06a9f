namespace Rimvale.Game;

/// <summary>
/// The area of a <see cref="MenuPage"/>. If the page can't be built, its area shows an error, and the other pages still work.
/// </summary>
public sealed class PageSlot(Func<MenuPage> make) : Component, IUIParent
{
    Area _sheet = null!;
    Tint _veil = null!;
    Sprite? _spinner;
    MenuPage? _page;
    bool _isBuilt;
    bool _isInSight;

    public string panelName => _page?.panelName ?? "";

    /// <summary>
    /// Loads the page's images and builds the page. If neither needs any waiting, the page is complete when this returns.
    /// </summary>
    public Routine Load() => Run(Steps());

    /// <summary>Notifies the page that it has become visible, or no longer is.</summary>
    public void Show(bool isInSight)
    {
        _isInSight = isInSight;
        if (!_isBuilt) return;
        if (isInSight) _page!.ShowPanel();
        else _page!.HidePanel();
    }

    protected override void OnCreated() => Clear();

    void Clear()
    {
        _sheet?.Object.Destroy();
        _spinner.IfAlive()?.Object.Destroy();
        _sheet = this.Part("Sheet", View.Size.X, View.Size.Y);
    }

    IEnumerator<Wait> Steps()
    {
        _page = make();
        var pictures = Host.Art.Load(_page.Pictures.Select(name => Host.Art[name]));
        if (!pictures.IsDone)
        {
            _spinner = this.Spinner();
            yield return Wait.For(pictures);
        }
        // The page is invisible until it is complete.
        _veil = _sheet.Object.Add(new Tint());
        _veil.Alpha = 0;
        _sheet.Object.Add(_page);
        var building = _page.Run(BuildPage());
        if (!building.IsDone) yield return Wait.For(building);
        if (_isBuilt) yield break;

        Clear();
        _sheet.Words(RVConstants.Alert_Error, TextStyles.Heading).At(88, 60);
        _sheet.SecondaryButton(RVConstants.Try_Again, () =>
        {
            Clear();
            Load();
        }).Sized(320, 96).At(88, -60);
    }

    IEnumerator<Wait> BuildPage()
    {
        using var steps = _page!.Build();
        while (steps.MoveNext()) yield return steps.Current;
        _isBuilt = true;
        _veil.Alpha = 1;
        _spinner.IfAlive()?.Object.Destroy();
        if (_isInSight) _page.ShowPanel();
        // Layouts need a frame to place everything.
        yield return Wait.NextFrame;
        using var rehearsal = Host.Art.Rehearse(_page.Object);
        while (rehearsal.MoveNext()) yield return rehearsal.Current;
    }
}
