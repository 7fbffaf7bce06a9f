namespace Rimvale.Game;

/// <summary>The scrollable list of one ranking. It doesn't contain the first three, who are shown on pennants.</summary>
/// <param name="pages">The view that turns from one ranking to the other.</param>
/// <param name="load">Requests the ranking again.</param>
/// <param name="build">Builds a row, and returns the function that shows an entry in it.</param>
sealed class RankingList(ScrollView pages, Action load, Func<Area, Action<int>> build) : Component, IUIParent
{
    // Points of the design sheet.
    public const float Height = 800;
    const float RowWidth = 704;
    const float RowHeight = 100;
    const float Gap = 12;

    ScrollView _view = null!;
    ListView _list = null!;
    Label _info = null!;
    Button _again = null!;
    Sprite _spinner = null!;

    /// <summary>Empties the list, and shows a spinner until the ranking arrives.</summary>
    public void Wait()
    {
        _list.Count = 0;
        _view.NormalizedPosition = new(0, 1);
        (_spinner.Object.IsOn, _info.Object.IsOn, _again.Object.IsOn) = (true, false, false);
    }

    /// <param name="count">The number of entries; null if the request failed.</param>
    public void Show(int? count)
    {
        _list.Count = count ?? 0;
        _list.Refresh();
        (_spinner.Object.IsOn, _info.Object.IsOn, _again.Object.IsOn) = (false, count is null or 0, count is null);
        _info.Object.Get<TextLocalizer>().Wording = count is null ? RVConstants.Alert_No_internet : "ranking_rest";
    }

    protected override void OnCreated()
    {
        _view = this.Scroll(RowWidth, Height, hasBar: false);
        _view.OuterScrollView = pages;
        _list = _view.List(RowHeight, Gap, build);
        _info = this.Words(RVConstants.Alert_No_internet, TextStyles.Text with { Size = 34, Weight = FontWeight.SemiBold })
            .Sized(640, 80).At(0, 60);
        _again = this.SecondaryButton(RVConstants.Try_Again, load).Sized(320, 96).At(0, -60);
        _spinner = this.Spinner();
        Wait();
    }
}
