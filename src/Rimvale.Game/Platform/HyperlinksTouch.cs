namespace Rimvale.Game;

/// <summary>
/// Clickable links for a rich text, such as <c>&lt;link=https://…>read more&lt;/link></c>. Add this component to the label's own object.
/// </summary>
public sealed class HyperlinksTouch(RVNativeHelper system) : Component, IPointerClick
{
    /// <summary>Raised when the player has clicked a link.</summary>
    public event Action<string>? Opened;

    public void OnPointerClick(Pointer pointer)
    {
        if (Object.Get<Label>().LinkAt(pointer.Point) is not { } link) return;
        system.OpenLink(link);
        Opened?.Invoke(link);
    }

    protected override void OnCreated()
    {
        Object.Get<Label>().IsRich = true;
        Object.Get<Area>().TakesTouches = true;
    }
}
