namespace Rimvale.Game;

/// <summary>
/// The way back: whoever can be closed with the back key stands on a pile, and the key takes what lies on top. Without anybody there it
/// does nothing.
/// </summary>
public sealed class AndroidNativeHandle(Holds holds) : Component
{
    readonly List<BackContainer> callBacks = [];

    /// <summary>Puts a handler on top of the pile, or beside the one that stands there under the same name.</summary>
    /// <param name="panelName">The name of the panel.</param>
    /// <param name="handler">Called once, when the back key takes it off.</param>
    /// <param name="order">The place of the panel's canvas: what lies above others goes before them, whenever it came.</param>
    /// <returns>The entry, which ends when it is disposed.</returns>
    public BackEntry Subscribe(string panelName, Action handler, int order = 0)
    {
        var container = callBacks.Find(container => container.panelName == panelName);
        if (container is null)
        {
            container = new(panelName, order);
            callBacks.Insert(callBacks.FindLastIndex(other => other.Order <= order) + 1, container);
        }
        var entry = new BackEntry(this, container, handler);
        container.callBacks.Add(entry);
        return entry;
    }

    /// <summary>Whether there is nothing to go back from.</summary>
    public bool IsEmpty => callBacks is [];

    public bool ContainsEvent(string panelName) => callBacks.Exists(container => container.panelName == panelName);

    /// <summary>Goes one step back. Answers whether there was one to go.</summary>
    public bool OnBackButtonAction()
    {
        if (holds.lockBackBtnAction.IsTaken || callBacks is not [.., var top]) return false;
        callBacks.Remove(top);
        foreach (var entry in top.callBacks) entry.Handler();
        return true;
    }

    /// <summary>Goes back from everything that is open now.</summary>
    public void CloseAllPopups()
    {
        for (var left = callBacks.Count; left > 0; left--) OnBackButtonAction();
    }

    protected override void OnFrame()
    {
        if (Host.Focus.WentBack) OnBackButtonAction();
    }

    internal void Remove(BackEntry entry)
    {
        // The key may be calling this very container, which is off the pile by then.
        if (!callBacks.Contains(entry.Container)) return;
        entry.Container.callBacks.Remove(entry);
        if (entry.Container.callBacks is []) callBacks.Remove(entry.Container);
    }

    internal bool Has(BackEntry entry) => callBacks.Contains(entry.Container) && entry.Container.callBacks.Contains(entry);
}

/// <summary>Those who go back together.</summary>
sealed record BackContainer(string panelName, int Order)
{
    public List<BackEntry> callBacks { get; } = [];
}

/// <summary>Somebody's place on the way back.</summary>
public sealed class BackEntry : IDisposable
{
    readonly AndroidNativeHandle _handle;

    internal BackEntry(AndroidNativeHandle handle, BackContainer container, Action handler) =>
        (_handle, Container, Handler) = (handle, container, handler);

    /// <summary>Whether the back key can still take it.</summary>
    public bool IsWaiting => _handle.Has(this);

    internal BackContainer Container { get; }

    internal Action Handler { get; }

    public void Dispose() => _handle.Remove(this);
}
