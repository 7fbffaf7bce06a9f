namespace Rimvale.Game;

/// <summary>
/// Clickable links for a rich text, such as <c>&lt;link=https://…>read more&lt;/link></c>. Add this component to the label's own object.
/// </summary>
/// <param name="open">Called with the link that the player has clicked.</param>
public sealed class HyperlinksTouch(Action<string> open) : Component, IPointerClick
{
    public void OnPointerClick(Pointer pointer)
    {
        if (Object.Get<Label>().LinkAt(pointer.Point) is { } link) open(link);
    }

    protected override void OnCreated()
    {
        Object.Get<Label>().IsRich = true;
        Object.Get<Area>().TakesTouches = true;
    }
}
