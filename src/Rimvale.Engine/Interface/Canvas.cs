namespace Rimvale.Engine;

/// <summary>
/// A sheet of the interface with a place of its own in the pile: what has the higher order lies above, wherever in
/// the tree it hangs. Put on a control at run time, it lifts that one above everything else.
/// </summary>
public sealed class Canvas : Component
{
    public int Order
    {
        get;
        set
        {
            if (value == field) return;
            field = value;
            OrderChanged();
        }
    }
}

/// <summary>
/// Lets the canvas on its object hear touches. A canvas without one hears none, and switched off it makes everything
/// below its object deaf, on a canvas or not.
/// </summary>
public sealed class TouchReceiver : Component;
