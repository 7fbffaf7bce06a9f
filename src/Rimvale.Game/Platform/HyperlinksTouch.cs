namespace Rimvale.Game;

/// <summary>Makes the links of a rich text work: <c>&lt;link=https://…>read more&lt;/link></c>. It goes onto the text's own object.</summary>
public sealed class HyperlinksTouch(RVNativeHelper system) : Component, IPointerClick
{
    public void OnPointerClick(Pointer pointer)
    {
        if (Object.Get<Label>().LinkAt(pointer.Point) is { } link) system.OpenLink(link);
    }

    protected override void OnCreated()
    {
        Object.Get<Label>().IsRich = true;
        Object.Get<Area>().TakesTouches = true;
    }
}
