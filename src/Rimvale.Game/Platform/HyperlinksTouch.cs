namespace Rimvale.Game;

/// <summary>
/// Makes the links of a rich text work: <c>&lt;link=https://…>read more&lt;/link></c>. It goes onto the text's own object.
/// </summary>
public sealed class HyperlinksTouch(RVNativeHelper system) : Component, IPointerClick
{
    /// <summary>The player has followed a link.</summary>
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
