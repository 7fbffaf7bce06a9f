namespace Rimvale.Game;

/// <summary>The button of a tab on the page of teams and friends. It is gold while its tab is open.</summary>
sealed class SocialTabButton(SocialTab tab, Action clicked) : Component, IUIParent
{
    public const float Height = 80;

    const float IconRoom = 88;
    const float Margin = 38;

    Sprite _face = null!;
    Label _name = null!;
    NoticeBadge _badge = null!;

    /// <summary>The width at which the button shows its text in full size.</summary>
    public float WantedWidth { get; private set; }

    public void ShowCurrent(bool isCurrent) => _face.Picture = Host.Art[isCurrent ? "kit/tile-gold" : "kit/tile-dusk"];

    public void ShowNotices(int count) => _badge.Count = count;

    protected override void OnCreated()
    {
        Object.Get<Area>().MakeButton(clicked);
        this.Picture("kit/shadow").Filling(top: 8, bottom: -8);
        _face = this.Picture("kit/tile-dusk").Filling();
        this.Picture(tab.Icon, 50, 50).AtLeft(25, 5);
        _name = this.Words(tab.Name, TextStyles.Button with { Size = 30 });
        _name.Align = Align.Start;
        WantedWidth = IconRoom + _name.Measure().X + Margin;
        _name.Filling(IconRoom, 0, 12, 10);
        _badge = this.Badge().AtTopRight(-16, -18);
    }
}
