namespace Rimvale.Engine;

/// <summary>
/// A layer of the interface. Everything on and below its object is drawn above canvases with a lower <see cref="Order"/>, wherever they are
/// in the tree. A canvas with a high order, added to a control at run time, brings that control to the front.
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
/// A component that lets the canvas on its object receive touches. A canvas without one receives none. While it is switched off, its object
/// and everything below receive no touches, whether they are on a canvas of their own or not.
/// </summary>
public sealed class TouchReceiver : Component;
